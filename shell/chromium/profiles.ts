import { createHash } from 'node:crypto';
import { closeSync, openSync, readSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

/** The name of the snap that a program belongs to, also where a script starts it. */
function findSnap(program: string): string | undefined {
  const start = Buffer.alloc(2048);
  try {
    const file = openSync(program, 'r');
    readSync(file, start);
    closeSync(file);
  } catch {
    // Whoever starts it says what is wrong.
  }
  const script = start.toString('latin1');
  return /\/snap\/bin\/([\w-]+)/.exec(script.startsWith('#!') ? program + script : program)?.[1];
}

/** Where the browser keeps its profiles. A snap can't write to hidden folders, except for its own. */
export function getProfilesFolder(program: string, userData: string, home = homedir()): string {
  const snap = findSnap(program);
  if (!snap) return join(userData, 'partitions');
  const name = createHash('sha256').update(userData).digest('hex').slice(0, 12);
  return join(home, 'snap', snap, 'common', `kelvaro-${name}`);
}
