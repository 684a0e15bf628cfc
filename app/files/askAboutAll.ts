/**
 * Asks about the first path alone. Where its disk doesn't answer, the others would take all the threads that this process
 * has for files, also those of other disks.
 */
export async function askAboutAll<Answer>(
  paths: string[],
  ask: (path: string) => Promise<Answer>,
): Promise<Answer[]> {
  const first = await Promise.all(paths.slice(0, 1).map(ask));
  return [...first, ...(await Promise.all(paths.slice(1).map(ask)))];
}
