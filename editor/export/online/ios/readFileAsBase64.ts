/*
 * Gives the content of a file as bare base64, without the prefix of its data URL.
 */
import { readBlobAsDataUrl } from '@foundation/files/blobs';

export async function readFileAsBase64(file: File): Promise<string> {
  const [, content] = (await readBlobAsDataUrl(file)).split(',');
  // An empty file ends here too.
  if (!content) throw new Error('Could not read base64 content from the file.');
  return content;
}
