import { optionalRequire } from '@foundation/optionalRequire';
import { findAsSpelled } from './findAsSpelled';
import { type KnownReferences, splitFolderNames } from './splitProject';

/** The file of what a split project refers to: "/layouts/menu" is "layouts/menu.json" beside the project. */
export function getPartialFilePath(projectFile: string, reference: string): string {
  const path = optionalRequire('path')!;
  return path.join(path.dirname(projectFile), `${reference}.json`);
}

/** The same for a reference that a project brings along, which must not pull in any other file of the computer. */
export async function getCheckedPartialFilePath(projectFile: string, reference: string): Promise<string> {
  const partialFile = await findAsSpelled(getPartialFilePath(projectFile, reference));
  const isOwn = await optionalRequire('fs')!.promises.isFileOfProject(projectFile, partialFile);
  if (!isOwn || partialFile === optionalRequire('path')!.normalize(projectFile))
    throw new Error(`The project refers to a file outside of its folders: ${partialFile}`);
  return partialFile;
}

/** What is in the split folders already. */
export async function findKnownReferences(
  projectFile: string,
  ownPartialFiles: string[],
): Promise<KnownReferences> {
  const path = optionalRequire('path')!;
  const own = new Set(ownPartialFiles);
  const references = splitFolderNames.map(async (name) => {
    const folder = path.join(path.dirname(projectFile), name);
    const entries = await optionalRequire('fs')!
      .promises.readFolder(folder)
      .catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'ENOENT') throw error;
        return [];
      });
    return entries.map((entry): [string, string | null] => {
      const fileName = entry.name.replace(/\.json$/i, '');
      const isOwn = own.has(path.join(folder, entry.name));
      return [`/${name}/${fileName.toLowerCase()}`, isOwn ? `/${name}/${fileName}` : null];
    });
  });
  const known = (await Promise.all(references)).flat();
  // Names that only differ in case can be the same file, so the null of a foreign one has to win.
  return new Map([...known, ...known.filter(([, reference]) => reference === null)]);
}
