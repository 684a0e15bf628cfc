/** Formats a logged value as a string, as a console would. `replace` is that of `JSON.stringify`. */
export function loggedText(
  value: unknown,
  describeError: (error: Error) => string,
  replace?: (key: string, value: unknown) => unknown,
): string {
  if (typeof value === 'string') return value;
  if (value instanceof Error) return describeError(value);
  try {
    return JSON.stringify(value, replace) ?? String(value);
  } catch {
    return String(value);
  }
}
