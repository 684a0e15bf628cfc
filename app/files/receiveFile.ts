import { createHash } from 'node:crypto';
import { open } from 'node:fs/promises';

interface Received {
  size: number;
  /** In lower-case hexadecimal. */
  digest: string;
}

/** Writes a download to a new file that only its owner can read. The caller checks what came, before using it. */
export async function receiveFile(
  body: AsyncIterable<Uint8Array>,
  file: string,
  algorithm: 'sha256' | 'sha512',
  /** Gets the size so far, before it is written. Ends the download by throwing. */
  onReceived: (size: number) => void,
): Promise<Received> {
  const hash = createHash(algorithm);
  let size = 0;
  const output = await open(file, 'wx', 0o600);
  try {
    for await (const chunk of body) {
      size += chunk.length;
      onReceived(size);
      hash.update(chunk);
      await output.writeFile(chunk);
    }
  } finally {
    await output.close();
  }
  return { size, digest: hash.digest('hex') };
}
