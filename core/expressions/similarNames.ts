/**
 * The name that the user most likely meant: one in another case, a longer one, or one that differs by a letter or two.
 * Only the part after the last dot or colon of a name counts, so that `Speed` also finds `Jumper::Speed`.
 */
export function findSimilarName(typed: string, names: Iterable<string>): string | undefined {
  const wanted = typed.toLowerCase();
  let closest: string | undefined;
  let limit = wanted.length < 4 ? 1 : wanted.length < 8 ? 2 : 3;
  for (const name of names) {
    const own = name.slice(Math.max(name.lastIndexOf('.'), name.lastIndexOf(':')) + 1).toLowerCase();
    const goesOn = wanted.length > 2 && own.length > wanted.length && own.startsWith(wanted);
    const edits = goesOn ? 1 : countEdits(wanted, own, limit);
    if (edits >= limit) continue;
    closest = name;
    limit = edits;
    if (limit === 0) break;
  }
  return closest;
}

/** The edit distance, counting transpositions; capped at the limit. */
function countEdits(from: string, to: string, limit: number): number {
  let edits = Math.abs(from.length - to.length);
  while (edits < limit && !areEnough(edits, from, to)) edits++;
  return Math.min(edits, limit);
}

function areEnough(edits: number, from: string, to: string, fromStart = 0, toStart = 0): boolean {
  let [at, opposite] = [fromStart, toStart];
  while (at < from.length && from[at] === to[opposite]) {
    at++;
    opposite++;
  }
  if (Math.max(from.length - at, to.length - opposite) <= edits) return true;
  if (edits === 0) return false;
  const isSwapped = from[at] === to[opposite + 1] && from[at + 1] === to[opposite];
  return (
    areEnough(edits - 1, from, to, at + 1, opposite + 1) ||
    areEnough(edits - 1, from, to, at + 1, opposite) ||
    areEnough(edits - 1, from, to, at, opposite + 1) ||
    (isSwapped && areEnough(edits - 1, from, to, at + 2, opposite + 2))
  );
}
