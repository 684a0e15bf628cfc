/** Runs a step of a search and logs how long it took, so that its cost can be seen in the console. */
export function measure<Result>(step: () => Result, describe: (result: Result) => string): Result {
  const start = performance.now();
  const result = step();
  console.info(`${describe(result)} in ${(performance.now() - start).toFixed(3)}ms.`);
  return result;
}

/** In an order drawn by lot. */
export function shuffle<Item>(items: Item[]): Item[] {
  const shuffled = [...items];
  for (let index = shuffled.length - 1; index > 0; index--) {
    const other = Math.floor(Math.random() * (index + 1));
    [shuffled[index], shuffled[other]] = [shuffled[other]!, shuffled[index]!];
  }
  return shuffled;
}

/** Builds an index. A failure leaves the search without one. */
export function buildIndex<Index>(count: number, build: () => Index): Index | null {
  try {
    return measure(build, () => `Indexed ${count} items`);
  } catch (error) {
    console.error('Error while indexing items: ', error);
    return null;
  }
}

export const logSkippedSearch = () =>
  console.info('Search for items skipped because items are not ready - will be retried when ready');
