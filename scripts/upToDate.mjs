/** Runs a step only if its inputs have changed since it last succeeded. */
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const skipped = new Set(['node_modules', 'dist', '.git']);

/**
 * A digest of the paths, sizes and times of all files below some files and folders. "$NAME_" stands for the environment
 * variables that begin like that.
 * @param {string[]} sources
 */
function fingerprint(sources) {
  const digest = createHash('sha1');
  /** @param {string} start */
  const addVariables = (start) => {
    for (const [name, value] of Object.entries(process.env).sort())
      if (name.startsWith(start) && value) digest.update(`${name}=${value}\n`);
  };
  /** @param {string} path */
  const visit = (path) => {
    const stats = statSync(path, { throwIfNoEntry: false });
    if (!stats) return;
    if (!stats.isDirectory()) return void digest.update(`${path} ${stats.size} ${stats.mtimeMs}\n`);
    for (const name of readdirSync(path).sort()) if (!skipped.has(name)) visit(join(path, name));
  };
  for (const source of sources)
    if (source.startsWith('$')) addVariables(source.slice(1));
    else visit(source);
  return digest.digest('hex');
}

/** @param {string} stamp */
const readStamp = (stamp) => (existsSync(stamp) ? readFileSync(stamp, 'utf8') : null);

/**
 * Whether nothing that a step reads has changed since it last succeeded.
 * @param {string} stamp
 * @param {string[]} sources
 */
export const isUpToDate = (stamp, sources) => readStamp(stamp) === fingerprint(sources);

/**
 * Runs the step unless its stamp shows that nothing changed. Gives true when it ran.
 * @param {string} stamp
 * @param {string[]} sources
 * @param {() => unknown} step
 */
export async function whenChanged(stamp, sources, step) {
  // Computed first: a change while the step runs may have come too late for it.
  const current = fingerprint(sources);
  if (readStamp(stamp) === current) return false;
  await step();
  mkdirSync(dirname(stamp), { recursive: true });
  writeFileSync(stamp, current);
  return true;
}
