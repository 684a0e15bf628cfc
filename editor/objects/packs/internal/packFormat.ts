/** An asset pack is a zip archive of objects, with the files and the extensions that they need. */
import { SafeExtractor } from '@foundation/SafeExtractor';

export const packFileExtension = 'vno';

const objectEntry = /^objects\/(.*)\.asset\.json$/s;

export const getObjectArchivePath = (folderNames: string[], objectName: string): string =>
  `objects/${[...folderNames, objectName].join('/')}.asset.json`;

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
    return [{ filePath, objectName: parts.at(-1)!, folderPathElements: parts.slice(0, -1).filter(Boolean) }];
  });
}

export const getResourceArchivePath = (file: string): string => `resources/${file}`.replace(/[\\/]+/g, '/');

/** The path of a file that a 3D model names, relative to its own. */
export const getPathBeside = (modelFile: string, file: string): string =>
  modelFile.replace(/[^/\\]*$/, () => file);

export const getExtensionArchivePath = (name: string): string => `extensions/${name}.json`;

export interface ResourceRecord {
  name: string;
  kind: string;
  file: string;
}

export interface ObjectAsset {
  object: { name: string; type: string };
  resources: ResourceRecord[];
  requiredExtensions: { extensionName: string; extensionVersion: string }[];
  variants: { objectType: string; variant: { name: string } }[];
}

/** The record, with each of the keys as a string. */
const withTexts = <Key extends string>(record: unknown, ...keys: Key[]) => ({
  ...SafeExtractor.extractObject(record),
  ...(Object.fromEntries(
    keys.map((key) => [key, SafeExtractor.extractStringProperty(record, key) ?? '']),
  ) as Record<Key, string>),
});

const readList = (record: unknown, key: string) => SafeExtractor.extractArrayProperty(record, key) ?? [];

/** Packs come from anyone, so no field is trusted to have its type. */
export function readObjectAssets(record: unknown): ObjectAsset[] {
  const assets = SafeExtractor.extractArrayProperty(record, 'objectAssets');
  if (!assets) throw new Error('The file describes no objects.');
  return assets.map((asset) => ({
    object: withTexts(SafeExtractor.extractObjectProperty(asset, 'object'), 'name', 'type'),
    resources: readList(asset, 'resources').map((each) => withTexts(each, 'name', 'kind', 'file')),
    requiredExtensions: readList(asset, 'requiredExtensions').map((each) =>
      withTexts(each, 'extensionName', 'extensionVersion'),
    ),
    variants: readList(asset, 'variants').map((each) => ({
      ...withTexts(each, 'objectType'),
      variant: withTexts(SafeExtractor.extractObjectProperty(each, 'variant'), 'name'),
    })),
  }));
}
