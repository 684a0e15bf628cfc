/** What a console shows of a value that a game gives it, as a text. */
export function loggedText(value: unknown, describeError: (error: Error) => string): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return describeError(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}
