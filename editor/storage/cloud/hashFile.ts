import { toHexDigits } from '@foundation/files/hashes';

/** The first half of the file's SHA-512 hash, as the service of cloud projects wants it. */
export async function hashFile(file: Blob): Promise<string> {
  const content = new Uint8Array(await file.arrayBuffer());
  const hash = crypto.subtle
    ? new Uint8Array(await crypto.subtle.digest('SHA-512', content))
    : // Only secure pages have the browser's own.
      (await import('@noble/hashes/sha2.js')).sha512(content);
  return toHexDigits(hash.subarray(0, 32));
}
