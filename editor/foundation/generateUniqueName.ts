/** Splits a name before its trailing number: "Object12" into "Object" and 12, "Object007" into "Object00" and 7. */
function splitTrailingNumber(text: string): { base: string; number: number | null } {
  for (let start = 0; start < text.length; start++) {
    if (text[start] === '0') continue;
    const number = Number(text.slice(start));
    // Adding one to far larger numbers changes nothing: the search for a free name would never end. A minus sign isn't
    // part of the number: "World 1-2" follows "World 1-1".
    if (Number.isInteger(number) && number > 0 && number < 2 ** 52)
      return { base: text.slice(0, start), number };
  }
  return { base: text, number: null };
}

/** Numbers that are tried one by one. */
const mostTries = 100;

/** Returns a free number, mostly the first. Among thousands of equal names, trying each number would take minutes. */
function findFreeNumber(first: number, isTaken: (number: number) => boolean): number {
  for (let number = first; number < first + mostTries; number++) if (!isTaken(number)) return number;
  let taken = first + mostTries - 1;
  let free = taken + 1;
  while (isTaken(free)) [taken, free] = [free, free + 2 * (free - taken)];
  while (free - taken > 1) {
    const middle = Math.floor((taken + free) / 2);
    if (isTaken(middle)) taken = middle;
    else free = middle;
  }
  return free;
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
  return base + findFreeNumber(number === null ? 2 : number + 1, (next) => isTaken(base + next));
}
