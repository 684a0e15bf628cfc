import type { FilesChange } from '@app/channels';
import { optionalRequire } from '@foundation/optionalRequire';

/**
 * Writes the files of a project atomically: if one fails, none changes. Each file is read back before it replaces
 * anything.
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
