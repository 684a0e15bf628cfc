/** Texts as they are written in expressions. */

export const toStringLiteral = (text: string): string =>
  `"${text.replace(/["\\]/g, '\\$&').replaceAll('\n', '\\n')}"`;

/** Returns the text between the outer quotes, unescaped, or null when the expression isn't quoted. */
export function getStringLiteralContent(expression: string | null | undefined): string | null {
  const content = /^"(.*)"$/s.exec(expression?.trim() ?? '')?.[1];
  return content?.replace(/\\(["\\n])/g, (_, escaped) => (escaped === 'n' ? '\n' : escaped)) ?? null;
}
