/** Splits a name before its trailing number: "Object12" into "Object" and 12, "Object007" into "Object00" and 7. */
function splitTrailingNumber(text: string): { base: string; number: number | null } {
  for (let start = 0; start < text.length; start++) {
    if (text[start] === '0') continue;
    const number = Number(text.slice(start));
    // Adding one to a larger number changes nothing: the search for a free name would never end.
    if (Number.isSafeInteger(number) && Number.isSafeInteger(number + 1))
      return { base: text.slice(0, start), number };
  }
  return { base: text, number: null };
}

/** The name when it is free, else the prefixed name, else that name with the next free number. */
export function generateUniqueName(
  name: string,
  isTaken: (candidate: string) => boolean,
  prefix = '',
): string {
  if (!isTaken(name)) return name;
  if (prefix && !isTaken(prefix + name)) return prefix + name;
  const { base, number } = splitTrailingNumber(prefix + name);
  for (let counter = number === null ? 2 : number + 1; ; counter++)
    if (!isTaken(base + counter)) return base + counter;
}
