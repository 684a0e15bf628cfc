/** Formats a logged value as a string, as a console would. */
export function loggedText(value: unknown, describeError: (error: Error) => string): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return describeError(value);
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value);
  }
}
