/** Levenshtein distance. */
function getEditDistance(a: string, b: string): number {
  let previous = Array.from({ length: b.length + 1 }, (_, index) => index);
  for (let row = 1; row <= a.length; row++) {
    const current = [row];
    for (let column = 1; column <= b.length; column++)
      current[column] = Math.min(
        previous[column]! + 1,
        current[column - 1]! + 1,
        previous[column - 1]! + (a[row - 1] === b[column - 1] ? 0 : 1),
      );
    previous = current;
  }
  return previous[b.length]!;
}

const simplify = (name: string): string => name.toLowerCase().replace(/[\s_-]/g, '');

/** The candidate that `name` is probably a typo of. Case and separators don't count. */
export function findClosestName(name: string, candidates: Iterable<string>): string | undefined {
  const wanted = simplify(name);
  let closest: string | undefined;
  let limit = Math.ceil(wanted.length / 4) + 1;
  for (const candidate of candidates) {
    const simplified = simplify(candidate);
    if (Math.abs(simplified.length - wanted.length) >= limit) continue;
    const distance = getEditDistance(wanted, simplified);
    if (distance < limit) [closest, limit] = [candidate, distance];
  }
  return closest;
}
