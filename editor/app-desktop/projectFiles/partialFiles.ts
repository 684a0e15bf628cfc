import { optionalRequire } from '@foundation/optionalRequire';
import { splitFolderNames } from './splitProject';

/** The file of what a split project refers to: "/layouts/menu" is "layouts/menu.json" beside the project. */
export function getPartialFilePath(projectFile: string, reference: string): string {
  const path = optionalRequire('path')!;
  return path.join(path.dirname(projectFile), `${reference}.json`);
}

/** The same for a reference that a project brings along, which must not pull in any other file of the computer. */
export async function getCheckedPartialFilePath(projectFile: string, reference: string): Promise<string> {
  const partialFile = getPartialFilePath(projectFile, reference);
  const isOwn = await optionalRequire('fs')!.promises.isFileOfProject(projectFile, partialFile);
  if (!isOwn || partialFile === optionalRequire('path')!.normalize(projectFile))
    throw new Error(`The project refers to a file outside of its folders: ${partialFile}`);
  return partialFile;
}

/** Files of other projects or of the user in the same folder, which must not be overwritten. */
export async function getReferencesOfOthers(
  projectFile: string,
  ownPartialFiles: string[],
): Promise<string[]> {
  const path = optionalRequire('path')!;
  const own = new Set(ownPartialFiles);
  const references = splitFolderNames.map(async (name) => {
    const folder = path.join(path.dirname(projectFile), name);
    const entries = await optionalRequire('fs')!
      .promises.readFolder(folder)
      .catch(() => []);
    return entries
      .filter((entry) => !own.has(path.join(folder, entry.name)))
      .map((entry) => `/${name}/${entry.name.toLowerCase().replace(/\.json$/, '')}`);
  });
  return (await Promise.all(references)).flat();
}
