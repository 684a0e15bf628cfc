import { rmSync } from 'node:fs';
import { mkdtemp } from 'node:fs/promises';
import { onExit } from 'signal-exit';
import { remove } from './moveAndRemove';

/** The folder is removed in every case, also when this process exits meanwhile. */
export async function inTemporaryFolder<Result>(
  prefix: string,
  use: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(prefix);
  // Programs that still use it are ended before.
  const forget = onExit(() => rmSync(folder, { recursive: true, force: true }), { alwaysLast: true });
  try {
    return await use(folder);
  } finally {
    forget();
    await remove(folder).catch(() => {});
  }
}
