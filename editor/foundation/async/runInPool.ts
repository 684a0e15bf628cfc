/**
 * Runs an asynchronous operation on each item, in order, with at most `size` of them in flight. None starts after one has
 * failed.
 */
export async function runInPool<Item>(
  items: readonly Item[],
  size: number,
  operation: (item: Item) => Promise<void>,
): Promise<void> {
  // A loop that throws ends a generator, also for the other loops over it.
  const waiting = (function* () {
    yield* items;
  })();
  const worker = async () => {
    for (const item of waiting) await operation(item);
  };
  await Promise.all(Array.from({ length: Math.min(size, items.length) }, worker));
}
