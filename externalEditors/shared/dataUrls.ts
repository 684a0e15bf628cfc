import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

export const readAsDataUrl = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

/** Ignores the URL's MIME type: local files arrive as text/plain. */
export const readDataUrl = async (dataUrl: string): Promise<Blob> =>
  new Blob([await (await fetch(dataUrl)).arrayBuffer()]);

/** A hash of the content, whatever its MIME type. */
export const hashDataUrl = (dataUrl: string): string =>
  bytesToHex(sha256(utf8ToBytes(dataUrl.slice(dataUrl.indexOf(',') + 1))));
