import { isPathInsideFolder } from '@foundation/files/isPathInsideFolder';
import { optionalRequire } from '@foundation/optionalRequire';
import { splitFolderNames } from './splitProject';

/** The file of what a split project refers to: "/layouts/menu" is "layouts/menu.json" beside the project. */
export function getPartialFilePath(projectFile: string, reference: string): string {
  const path = optionalRequire('path')!;
  const folder = path.dirname(projectFile);
  const partialFile = path.join(folder, `${reference}.json`);
  // An untrusted project must not read files outside its folder.
  if (!isPathInsideFolder(folder, partialFile))
    throw new Error(`The project refers to a file outside of its folder: ${partialFile}`);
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
