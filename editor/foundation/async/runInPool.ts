/** Runs an asynchronous operation on each item, in order, with at most `size` of them in flight. */
export async function runInPool<Item>(
  items: readonly Item[],
  size: number,
  operation: (item: Item) => Promise<void>,
): Promise<void> {
  const waiting = items.values();
  const worker = async () => {
    for (const item of waiting) await operation(item);
  };
  await Promise.all(Array.from({ length: Math.min(size, items.length) }, worker));
}
