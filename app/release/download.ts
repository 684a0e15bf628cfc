import { createHash } from 'node:crypto';
import { open } from 'node:fs/promises';

const largestInstaller = 600 * 1024 * 1024;

/** Writes an installer to a new file, and throws unless it is exactly the one with that digest. */
export async function download(
  response: Response,
  file: string,
  digest: string,
  onProgress: (percent: number) => void,
): Promise<void> {
  const size = Number(response.headers.get('content-length'));
  if (!response.ok || !response.body || !Number.isInteger(size) || size <= 0 || size > largestInstaller)
    throw new Error('Invalid file size.');

  const hash = createHash('sha256');
  let received = 0;
  let lastPercent = -1;
  const output = await open(file, 'wx', 0o600);
  try {
    for await (const chunk of response.body) {
      received += chunk.length;
      if (received > size) throw new Error('Invalid download size.');
      hash.update(chunk);
      await output.writeFile(chunk);
      const percent = Math.floor((received * 100) / size);
      if (percent !== lastPercent) onProgress(percent);
      lastPercent = percent;
    }
  } finally {
    await output.close();
  }
  if (received !== size || hash.digest('hex') !== digest) throw new Error('The update failed verification.');
}
