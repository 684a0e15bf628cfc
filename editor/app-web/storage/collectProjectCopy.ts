/*
 * Turns a project into the contents of an archive: a serialized copy of its data and the
 * downloaded files it refers to. Each resource first gets a distinct path, then the downloads run,
 * and only those that succeed have their path written into the copy. A resource that fails keeps
 * its former address and is reported, so one missing file doesn't stop the rest.
 */
import type { Project } from '@core/library';
import { isBlobURL, isURL } from '@editor/project/resourceUrls';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { getAllResources } from '@editor/resources/getAllResources';
import { parseLocalFilePathFromResourceMetadata } from '@editor/resources/resourceMetadata';
import type { ResourceTransferResult } from '@editor/storage/ResourceTransfers';
import { isBoughtFile } from '@foundation/files/boughtFiles';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { sanitizeFileName } from '@foundation/files/fileNames';
import {
  extractFilenameFromProjectResourceUrl,
  isProjectResourcesUrl,
} from '@foundation/files/projectResourcesUrls';
import type { BlobFile, TextFile } from '@foundation/files/zipArchives';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { extname } from 'pathe';

export interface ProjectCopy extends ResourceTransferResult {
  textFiles: TextFile[];
  blobFiles: BlobFile[];
}

/** The files of this page, of the templates beside it, of cloud projects and of the shop. Other URLs are public, and stay. */
const belongsInArchive = (url: string): boolean =>
  isBlobURL(url) ||
  isProjectResourcesUrl(url) ||
  isBoughtFile(url) ||
  url.startsWith(`${window.location.origin}/`);

/** The files of an archive that the desktop app opens: "game.json" and its assets. The project isn't changed. */
export async function collectProjectCopy(
  project: Project,
  onProgress: (done: number, total: number) => void,
): Promise<ProjectCopy> {
  // The paths are written into this object later. It is turned into text only at the end, when
  // they are all in place.
  const content = serializeToJSObject(project) as {
    resources: { resources: { name: string; file: string }[] };
  };
  const erroredResources: ProjectCopy['erroredResources'] = [];
  const takenPaths = new Set<string>();

  const downloads = getAllResources(project.getResourcesManager()).flatMap((resource) => {
    const resourceName = resource.getName();
    const url = resource.getFile();
    // Reported but not downloaded, as there is nothing to resolve a relative path against. An
    // empty address isn't reported.
    if (url && !isURL(url))
      erroredResources.push({
        resourceName,
        error: new Error('Unsupported relative file when downloading a copy.'),
      });
    if (!belongsInArchive(url)) return [];

    // A blob URL has no readable file name, so the name of the resource is used instead.
    const fileName = sanitizeFileName(
      isBlobURL(url) ? resourceName : extractFilenameFromProjectResourceUrl(url),
    );
    const { extension: keptExtension } = parseLocalFilePathFromResourceMetadata(resource);
    // An extension kept in the metadata is used only when it is a dot followed by word characters.
    // Something like "./../x" could lead out of the folder, and falls back to the extension of the
    // file name.
    const extension = /^\.\w+$/.exec(keptExtension ?? '')?.[0] ?? extname(fileName);
    // Keeps "hero.png" from becoming "hero.png.png". With an empty extension the slice covers the
    // whole name.
    const stem = fileName.endsWith(extension)
      ? fileName.slice(0, fileName.length - extension.length)
      : fileName;
    const toPath = (name: string) => `assets/${resource.getKind()}/${name}${extension}`;
    // Most disks ignore case.
    const filePath = toPath(generateUniqueName(stem, (name) => takenPaths.has(toPath(name).toLowerCase())));
    // Stored in lower case, as it is looked up: after "hero.png", a resource "Hero" with the
    // extension ".png" gets another name.
    takenPaths.add(filePath.toLowerCase());
    return { resourceName, url, filePath };
  });

  // Resources are matched by name, since the downloads carry names and not positions.
  const records = new Map(content.resources.resources.map((record) => [record.name, record]));
  const blobFiles: BlobFile[] = [];
  for (const { item, blob, error } of await downloadUrlsToBlobs({ urlContainers: downloads, onProgress })) {
    const { resourceName, filePath } = item;
    if (blob) {
      blobFiles.push({ filePath, blob });
      // Changed only once the blob is there, so that the copy doesn't point to a file that the
      // archive lacks.
      records.get(resourceName)!.file = filePath;
    } else
      erroredResources.push({ resourceName, error: error ?? new Error('Unknown error during download.') });
  }
  return {
    erroredResources,
    blobFiles,
    textFiles: [{ filePath: 'game.json', text: JSON.stringify(content) }],
  };
}
