import type { Stats } from 'node:fs';
import { stat } from 'node:fs/promises';
import { setTimeout as delay } from 'node:timers/promises';

/**
 * What waits for an answer is not asked again: where the disk is silent, each question keeps one of the few threads that
 * this process has for files.
 */
export function askOnce<Answer>(ask: (path: string) => Promise<Answer>): (path: string) => Promise<Answer> {
  const asked = new Map<string, Promise<Answer>>();
  return (path) => {
    const answer = asked.get(path) ?? ask(path).finally(() => asked.delete(path));
    asked.set(path, answer);
    return answer;
  };
}

/** Null if it is missing, and for broken links. */
export const getStats = askOnce((path): Promise<Stats | null> => stat(path).catch(() => null));

export const isFolder = async (path: string): Promise<boolean> =>
  (await getStats(path))?.isDirectory() ?? false;

/** As `getStats`, but undefined if there is no answer in time: a silent disk must not keep the others from being shown. */
export const getStatsSoon = (path: string, patience = 2000): Promise<Stats | null | undefined> =>
  Promise.race([getStats(path), delay(patience, undefined, { ref: false })]);

/** Whether a chooser can start in the folder. Its disk may have to wake up first. */
export const isWithinReach = async (path: string): Promise<boolean> =>
  (await getStatsSoon(path, 10_000))?.isDirectory() ?? false;
