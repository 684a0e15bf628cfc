/**
 * Resolves after at least the given time. It never rejects, and can't be cancelled.
 */
export const delay = (milliseconds: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds));
