/*
 * Fetches every resource that has a URL, except data URLs, and makes it name a file in the
 * project's folder instead. Each one goes through the same steps in a pool: choose a free path,
 * check that it really lies in the project, make its folder, download, and only then change the
 * resource. The set of taken paths is shared by all the transfers, which keeps parallel downloads
 * from choosing the same name. A failure is collected for its resource and doesn't stop the
 * others.
 */
import type { Resource } from '@core/library';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { isBlobURL, isFetchableUrl, isURL } from '@editor/project/resourceUrls';
import { getAllResources } from '@editor/resources/getAllResources';
import { getCompanionUrl, readCompanionNames } from '@editor/resources/modelCompanionFiles';
import { getNameForFile, parseLocalFilePathFromResourceMetadata } from '@editor/resources/resourceMetadata';
import { choosePathUntilSave } from '@editor/resources/unsavedFiles';
import {
  type FetchAllProjectResourcesOptions,
  type ResourceTransferResult,
  reportFailure,
} from '@editor/storage/ResourceTransfers';
import { runInPool } from '@foundation/async/runInPool';
import { untilAborted } from '@foundation/async/untilAborted';
import { downloadToLocalFile } from '@foundation/files/downloadUrlsToLocalFiles';
import { sanitizeFilePath } from '@foundation/files/fileNames';
import { getUniqueFilePathInFolder } from '@foundation/files/getUniqueFilePathInFolder';
import { isPathInsideFolder } from '@foundation/files/isPathInsideFolder';
import { extractFilenameFromProjectResourceUrl } from '@foundation/files/projectResourcesUrls';
import { optionalRequire } from '@foundation/optionalRequire';

const mostAtOnce = 50;

/** Downloads the remote and blob resources of a project into its folder. */
export async function downloadResourcesIntoProjectFolder({
  project,
  fileMetadata: { fileIdentifier },
  onProgress,
  signal,
}: Pick<
  FetchAllProjectResourcesOptions,
  'project' | 'fileMetadata' | 'onProgress' | 'signal'
>): Promise<ResourceTransferResult> {
  const path = optionalRequire('path');
  const fs = optionalRequire('fs')?.promises;
  if (!path || !fs) throw new Error('Unsupported');
  // Data URLs need no download.
  const remote = getAllResources(project.getResourcesManager()).filter(
    ({ file }) => isURL(file) && !file.startsWith('data:'),
  );
  if (remote.length === 0) return { erroredResources: [] };

  const projectFolder = path.dirname(fileIdentifier);
  const assetsFolder = path.join(projectFolder, 'assets');
  const existing = await fs.survey({ folders: [assetsFolder], texts: [] });
  /** By what is on disk, and by resources of the same project, whose files aren't there yet. */
  const takenPaths = new Set(
    [...existing.files.map((file) => file.path), ...existing.folders].map((taken) =>
      path.normalize(taken).toLowerCase(),
    ),
  );
  // Choosing a path also reserves it in takenPaths. With hero.png on disk, two downloads of that
  // name get hero2.png and hero3.png, though neither file exists yet.
  const chooseFile = (relativePath: string): string =>
    getUniqueFilePathInFolder(assetsFolder, takenPaths, relativePath);

  // Downloads start when a project opens, and its "assets" may be a link to any folder of the computer.
  const assertInProject = async (file: string): Promise<void> => {
    if (!(await fs.isReallyInside(projectFolder, file)))
      throw new Error(`${file} leads outside of the project's folder.`);
  };
  /** While it is saved somewhere else for the first time, another project can have files there. */
  const isAtHome = project.getProjectFile() === fileIdentifier;
  const chooseFileOfBlob = async (resource: Resource): Promise<string> => {
    const { localFilePath } = parseLocalFilePathFromResourceMetadata(resource);
    // A path in the metadata counts only while the project is at home and only inside its folder.
    // Otherwise the name is made from the resource, without a leading "assets/", since chooseFile
    // adds that folder itself.
    const wantedFile = isAtHome && localFilePath && path.resolve(projectFolder, localFilePath);
    if (!wantedFile || !isPathInsideFolder(projectFolder, wantedFile))
      return chooseFile(sanitizeFilePath(getNameForFile(resource)).replace(/^assets\//, ''));
    await assertInProject(wantedFile);
    // The former file may still be needed by the project as it was last saved, so it isn't
    // overwritten before the next save.
    return choosePathUntilSave(project, wantedFile, () => chooseFile(path.basename(wantedFile)));
  };
  /** Moves a model with textures beside it on the web into a folder of its own, where they replace nothing. */
  const bringCompanions = async (address: string, file: string): Promise<string> => {
    // A model that can't be read is treated as one without textures and stays where it was
    // downloaded.
    const companions = await readCompanionNames(file).catch(() => []);
    if (companions.length === 0) return file;
    // For assets/hero.glb this is assets/hero, or the next free name. The model has to move along,
    // because it finds its textures by paths relative to itself.
    const folder = chooseFile(path.parse(file).name);
    const moved = path.join(folder, path.basename(file));
    await fs.makeFolder(folder);
    await fs.rename(file, moved);
    for (const companion of companions) {
      const companionFile = path.join(folder, companion);
      await fs.makeFolder(path.dirname(companionFile));
      // A missing texture only warns: the model itself has arrived and is worth keeping.
      await downloadToLocalFile(getCompanionUrl(address, companion), companionFile).catch((error) =>
        console.warn(`${address} lacks the texture ${companion}:`, error),
      );
    }
    return moved;
  };
  const save = async (resource: Resource): Promise<string> => {
    const address = resource.getFile();
    const file = isBlobURL(address)
      ? await chooseFileOfBlob(resource)
      : chooseFile(extractFilenameFromProjectResourceUrl(new URL(address).href) || 'file');
    // Must come before makeFolder, which would otherwise already create folders behind a link.
    await assertInProject(file);
    await fs.makeFolder(path.dirname(file));
    await downloadToLocalFile(address, file);
    return resource.getKind() === 'model3D' && isFetchableUrl(address)
      ? bringCompanions(address, file)
      : file;
  };

  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  let done = 0;
  await runInPool(remote, mostAtOnce, async (resource) => {
    try {
      signal?.throwIfAborted();
      const address = resource.getFile();
      // save isn't given the signal. An abort ends the wait here and leaves the resource with its
      // URL, while a download that has begun may still write its file.
      const file = await untilAborted(save(resource), signal);
      // The address was read before the wait, so it is the one that was downloaded. The new path
      // is relative to the project, such as assets/hero2.png.
      replaceResourceFile(resource, address, path.relative(projectFolder, file));
    } catch (error) {
      erroredResources.push(...reportFailure(resource, error as Error));
    }
    // Outside of the try block, so failed and aborted resources move the progress on, too.
    onProgress(done++, remote.length);
  });
  return { erroredResources };
}
