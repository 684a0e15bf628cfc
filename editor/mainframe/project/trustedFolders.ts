/**
 * Each window has preferences of its own, and users move their projects. So the folders of trusted projects are also
 * remembered for the whole computer, by what stays the same when a folder is moved.
 */
import type { FileMetadata } from '@editor/storage/FileMetadata';
import { desktopModules } from '@foundation/desktopBridge';

/** The file with the list, the line that stands for the project, and whether it is there. Null if there can't be one. */
async function findInList({ fileIdentifier, gameId = '' }: FileMetadata) {
  if (!desktopModules?.path.isAbsolute(fileIdentifier)) return null;
  const { path, fs, info } = desktopModules;
  const { identity } = await fs.promises.stat(path.dirname(fileIdentifier));
  if (!identity) return null;
  const list = path.join(info.userDataFolder, 'trusted-folders.txt');
  const line = JSON.stringify([identity, path.basename(fileIdentifier), gameId]);
  const text = (await fs.promises.exists(list)) ? await fs.promises.readText(list) : '';
  return { list, line, isListed: text.split('\n').includes(line) };
}

/** Never rejects. */
export const isInTrustedFolder = (file: FileMetadata): Promise<boolean> =>
  findInList(file).then(
    (found) => !!found?.isListed,
    () => false,
  );

/** Never rejects: without it, the user is asked again. */
export async function rememberTrustedFolder(file: FileMetadata): Promise<void> {
  try {
    const found = await findInList(file);
    if (found && !found.isListed) await desktopModules!.fs.promises.append(found.list, `${found.line}\n`);
  } catch (error) {
    console.warn('Unable to remember the folder of a trusted project:', error);
  }
}
