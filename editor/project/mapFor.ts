/** Iterates over the core library's containers by index. */
export function mapFor<Result>(start: number, end: number, fn: (index: number) => Result): Result[] {
  const results: Result[] = [];
  for (let index = start; index < end; index++) results.push(fn(index));
  return results;
}

export const mapVector = <Item, Result>(
  vector: { size(): number; at(index: number): Item },
  fn: (item: Item, index: number) => Result,
): Result[] => mapFor(0, vector.size(), (index) => fn(vector.at(index), index));
