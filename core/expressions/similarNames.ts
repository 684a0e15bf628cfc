/**
 * The name that somebody most likely meant: one with other capitals, that goes on, or that differs by a letter or
 * two. Only what stands behind the last dot or colon of a name counts, so that `Speed` also finds `Jumper::Speed`.
 */
export function findSimilarName(typed: string, names: Iterable<string>): string | undefined {
  const wanted = typed.toLowerCase();
  let closest: string | undefined;
  let limit = wanted.length < 4 ? 1 : wanted.length < 8 ? 2 : 3;
  for (const name of names) {
    const own = name.slice(Math.max(name.lastIndexOf('.'), name.lastIndexOf(':')) + 1).toLowerCase();
    const goesOn = wanted.length > 2 && own.startsWith(wanted);
    const edits = own !== wanted && goesOn ? 1 : countEdits(wanted, own, limit);
    if (edits >= limit) continue;
    closest = name;
    limit = edits;
    if (limit === 0) break;
  }
  return closest;
}

/** How many letters have to be added, left out, changed or swapped; it may stop counting at the limit. */
function countEdits(from: string, to: string, limit: number): number {
  if (from === to) return 0;
  if (Math.abs(from.length - to.length) >= limit) return limit;
  let beforeLast: number[] = [];
  let last = Array.from({ length: to.length + 1 }, (_, index) => index);
  for (let row = 1; row <= from.length; row++) {
    const current = [row];
    for (let column = 1; column <= to.length; column++) {
      const isSame = from[row - 1] === to[column - 1];
      const isSwapped = from[row - 1] === to[column - 2] && from[row - 2] === to[column - 1];
      current[column] = Math.min(
        (last[column] as number) + 1,
        (current[column - 1] as number) + 1,
        (last[column - 1] as number) + (isSame ? 0 : 1),
        isSwapped ? (beforeLast[column - 2] as number) + 1 : limit,
      );
    }
    if (Math.min(...current) >= limit) return limit;
    [beforeLast, last] = [last, current];
  }
  return last[to.length] as number;
}
