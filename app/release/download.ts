/*
 * Streams the body of a response into a file while its digest is computed, and holds its size
 * against the declared length before, during and after the transfer.
 */
import { receiveFile } from '../files/receiveFile';
import { readBody } from '../requests';

const largestInstaller = 600 * 1024 * 1024;

/** Writes an installer to a new file, and throws unless it is exactly the one with that digest. */
export async function download(
  response: Response,
  signal: AbortSignal,
  file: string,
  digest: string,
  onProgress: (percent: number) => void,
): Promise<void> {
  // A missing header becomes 0, which is turned down below.
  const size = Number(response.headers.get('content-length'));
  if (!response.ok || !response.body || !Number.isInteger(size) || size <= 0 || size > largestInstaller)
    throw new Error('Invalid file size.');

  let lastPercent = -1;
  const received = await receiveFile(readBody(response, signal), file, 'sha256', (soFar) => {
    if (soFar > size) throw new Error('Invalid download size.');
    const percent = Math.floor((soFar * 100) / size);
    // Reports a percentage only when it changes, not for every piece; starting from -1 lets 0
    // through as well.
    if (percent !== lastPercent) onProgress(percent);
    lastPercent = percent;
  });
  if (received.size !== size || received.digest !== digest)
    throw new Error('The update failed verification.');
}
