import { rmSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';

/** The folder is removed in every case, also when this process exits meanwhile. */
export async function inTemporaryFolder<Result>(
  prefix: string,
  use: (folder: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(prefix);
  const removeNow = (): void => rmSync(folder, { recursive: true, force: true });
  process.once('exit', removeNow);
  try {
    return await use(folder);
  } finally {
    process.off('exit', removeNow);
    await rm(folder, { recursive: true, force: true, maxRetries: 2 }).catch(() => {});
  }
}
