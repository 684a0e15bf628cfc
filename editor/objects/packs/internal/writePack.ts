/*
 * Builds an asset pack from a scene in three stages. `serializePackContent` turns the objects and
 * their extensions into JSON files and gathers the names of the resources in use.
 * `downloadAssetPackResources` takes these names and puts the fetched files into a map that the
 * caller owns. `archivePack` then zips the JSON files and that map. The paths written in the JSON
 * and those of the zip entries have to agree, so both go through the same replacement of dot
 * segments.
 */
import type { Layout, Project } from '@core/library';
import { getFoldersAround } from '@editor/project/folders';
import {
  serializeObjectToAsset,
  serializeToJSObject,
  withTrailingNewline,
} from '@editor/project/serialization/serialization';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { findModelCompanionFiles } from '@editor/resources/modelCompanionFiles';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import type { ResourceTransferResult } from '@editor/storage/ResourceTransfers';
import type { ObjectAsset } from '@editor/stores/install/objectAssets';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { archiveFilesToZipBlob, type TextFile } from '@foundation/files/zipArchives';
import { optionalRequire } from '@foundation/optionalRequire';
import { getAppVersion } from '@foundation/version';
import {
  getExtensionArchivePath,
  getObjectArchivePath,
  getPathBeside,
  getResourceArchivePath,
} from './packFormat';

/**
 * Objects of these types are skipped before serialization, so the extensions and resources that
 * they alone use stay out of the pack too.
 */
const excludedAssetExportObjectTypes = [
  'BBText::BBText',
  'Lighting::LightObject',
  'PrimitiveDrawing::Drawer',
  'TextEntryObject::TextEntry',
  'TextInput::TextInputObject',
  'TextObject::Text',
  'Video::VideoObject',
];

/** "PlayerShip_blue2" becomes "Player Ship Blue 2". */
export const humanizeObjectName = (name: string): string =>
  name
    .replace(/[A-Z]+|\d+/g, ' $&')
    .replace(/_(\w)/g, (_match, letter: string) => ` ${letter.toUpperCase()}`)
    .replaceAll('_', '')
    .replace(/\s+/g, ' ')
    .trim();

/** No entry may lead out of the archive's root. */
const withoutDotSegments = (path: string): string => path.replace(/(?<=^|[/\\])\.\.?(?=[/\\]|$)/g, '_');

const toJsonFile = (filePath: string, content: unknown): TextFile => ({
  filePath,
  text: withTrailingNewline(JSON.stringify(content, null, 2)),
});

export interface PackContent {
  textFiles: TextFile[];
  /** The resources whose files go with them. */
  resourceNames: string[];
}

/** The scene's own objects, and the extensions that they need. */
export function serializePackContent(project: Project, layout: Layout): PackContent {
  const textFiles: TextFile[] = [];
  // Handed to each `serializeObjectToAsset` call to be filled, so a resource shared by two objects
  // can appear twice until the `Set` at the end.
  const resourceNames: string[] = [];
  const extensionNames = new Set<string>();
  // Shared by the objects of the loop, and released in the `finally` even if one of them fails to
  // serialize.
  const cache = new vn.ExtensionDependencyCache();
  try {
    for (const node of layout.getObjects().getRootFolder().descendants()) {
      const object = node.item;
      // A node without an item, such as a folder, gives no file of its own; its name comes back
      // through `getFoldersAround` for the objects inside.
      if (!object || excludedAssetExportObjectTypes.includes(object.getType())) continue;
      const name = object.getName();
      // The readable name is passed along with the object, while the file below is named after the
      // raw one. For "Enemy__01" the replacements give " Enemy__ 01", then " Enemy _ 01", and
      // dropping the underscore and the extra spaces leaves "Enemy 01".
      const record = serializeObjectToAsset(project, object, humanizeObjectName(name), resourceNames, cache);
      for (const asset of (record as unknown as { objectAssets: ObjectAsset[] }).objectAssets) {
        for (const { extensionName } of asset.requiredExtensions) extensionNames.add(extensionName);
        // Changes the record in place, so it has to come before `toJsonFile` turns it into text.
        // "../images/a.png" becomes "_/images/a.png" here and again in
        // `downloadAssetPackResources`; if only one of them did it, the import would look for an
        // entry that isn't there.
        for (const resource of asset.resources) resource.file = withoutDotSegments(resource.file);
      }
      const folderNames = getFoldersAround(node).map(({ folderName }) => withoutDotSegments(folderName));
      textFiles.push(toJsonFile(getObjectArchivePath(folderNames, name), record));
    }
  } finally {
    cache.delete();
  }
  for (const name of extensionNames) {
    // A required extension that the project doesn't hold can't be serialized, so the pack goes
    // without it.
    if (!project.hasEventsFunctionsExtensionNamed(name)) continue;
    const record = serializeToJSObject(project.getEventsFunctionsExtension(name), 'serializeToExternal');
    textFiles.push(toJsonFile(getExtensionArchivePath(name), record));
  }
  textFiles.push({
    filePath: 'Metadata.json',
    text: JSON.stringify({ varnothVersion: getAppVersion() }, null, 2),
  });
  return { textFiles, resourceNames: [...new Set(resourceNames)] };
}

/** The file of a resource, and the textures beside it if it is a 3D model. */
async function listFilesOf(project: Project, resourceName: string): Promise<string[]> {
  const file = project.getResourcesManager().getResource(resourceName).getFile();
  // The record itself holds a data URL.
  if (file.startsWith('data:')) return [];
  // Without the `path` module there is no local folder to search, and the resource's file goes
  // alone.
  const path = optionalRequire('path');
  const companions = path ? await findModelCompanionFiles(path.resolve(getProjectFolder(project), file)) : [];
  // Companions are placed relative to the model's own file, so that they stay beside it in the
  // archive.
  return [file, ...companions.map((companion) => getPathBeside(file, companion))];
}

export interface PackDownload {
  project: Project;
  resourceNames: string[];
  /** Receives the files, by their path in the archive. */
  blobs: Map<string, Blob>;
}

/**
 * A failed download doesn't reject: it is returned in `erroredResources`, and the other files
 * still reach `blobs`. A failed texture is reported under the name of its model's resource.
 */
export async function downloadAssetPackResources(
  { project, resourceNames, blobs }: PackDownload,
  onProgress: (done: number, total: number) => void,
): Promise<ResourceTransferResult> {
  const files = await Promise.all(
    resourceNames.map(async (resourceName) =>
      (await listFilesOf(project, resourceName)).map((file) => ({
        resourceName,
        url: ResourcesLoader.getFullUrl(project, file),
        archivePath: getResourceArchivePath(withoutDotSegments(file)),
      })),
    ),
  );
  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  // Two resources with the same file share an archive path, so the map holds it once.
  for (const { item, blob, error } of await downloadUrlsToBlobs({ urlContainers: files.flat(), onProgress }))
    if (blob) blobs.set(item.archivePath, blob);
    else
      erroredResources.push({
        resourceName: item.resourceName,
        error: error ?? new Error('Unknown error during download.'),
      });
  return { erroredResources };
}

export const archivePack = (textFiles: TextFile[], blobs: Map<string, Blob>): Promise<Blob> =>
  archiveFilesToZipBlob({
    textFiles,
    blobFiles: Array.from(blobs, ([filePath, blob]) => ({ filePath, blob })),
    basePath: '',
    onProgress() {},
  });
