/** Joins a title and its subtitle, unless the subtitle says the title already. */
export function prefixWithEmDash(prefix: string, text: string | null | undefined): string {
  if (!text) return prefix;
  return text.toLowerCase().startsWith(prefix.toLowerCase()) ? text : `${prefix} — ${text}`;
}
