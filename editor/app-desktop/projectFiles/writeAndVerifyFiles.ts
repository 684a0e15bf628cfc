import type { FilesChange } from '@app/channels';
import { optionalRequire } from '@foundation/optionalRequire';

/**
 * Changes the files of a project, or leaves all as they are when one can't be written. What is written is read back
 * before it takes the place of anything.
 */
export async function writeAndVerifyFiles(
  mainFile: string,
  change: FilesChange<Uint8Array | Blob>,
): Promise<void> {
  const fs = optionalRequire('fs');
  if (!fs) throw new Error('Filesystem is not supported.');
  const isEmpty = (content: string | Uint8Array | Blob) =>
    (content instanceof Blob ? content.size : content.length) === 0;
  if (change.files.some(({ content }) => isEmpty(content)))
    throw new Error('The content to save on disk is empty. Aborting.');
  await fs.promises.replaceTogether(mainFile, change);
}
