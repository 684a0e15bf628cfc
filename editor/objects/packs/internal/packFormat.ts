/** An asset pack is a zip archive of objects, with the files and the extensions that they need. */
export const packFileExtension = 'vno';

const objectEntry = /^objects\/(.*)\.asset\.json$/s;

export const getObjectArchivePath = (folderNames: string[], objectName: string): string =>
  `objects/${[...folderNames, objectName].join('/')}.asset.json`;

/** Objects that are deeper go into the last of these folders: thousands of them can't be shown. */
const mostFolderLevels = 50;

/** An entry of a pack that holds an object. */
export interface ObjectFile {
  filePath: string;
  objectName: string;
  folderPathElements: string[];
}

export function listObjectFiles(entryNames: readonly string[]): ObjectFile[] {
  return entryNames.flatMap((filePath) => {
    const parts = objectEntry.exec(filePath)?.[1]?.split('/');
    if (!parts) return [];
    const folders = parts.slice(0, -1).filter(Boolean);
    return [{ filePath, objectName: parts.at(-1)!, folderPathElements: folders.slice(0, mostFolderLevels) }];
  });
}

export const getResourceArchivePath = (file: string): string => `resources/${file}`.replace(/[\\/]+/g, '/');

/** The path of a file that a 3D model names, relative to its own. */
export const getPathBeside = (modelFile: string, file: string): string =>
  modelFile.replace(/[^/\\]*$/, () => file);

export const getExtensionArchivePath = (name: string): string => `extensions/${name}.json`;
