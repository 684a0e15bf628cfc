import type { Resource } from '@core/library';
import { isFetchableUrl, isURL } from '@editor/project/resourceUrls';
import { parseLocalFilePathFromResourceMetadata } from '@editor/resources/resourceMetadata';
import type {
  FetchAllProjectResourcesOptions,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { runInPool } from '@foundation/async/runInPool';
import { sanitizeFilePath } from '@foundation/files/fileNames';
import { getUniqueFilePathInFolder } from '@foundation/files/getUniqueFilePathInFolder';
import { isPathInsideFolder } from '@foundation/files/isPathInsideFolder';
import {
  addResourceTokenToUrl,
  extractFilenameFromProjectResourceUrl,
} from '@foundation/files/projectResourcesUrls';
import { optionalRequire } from '@foundation/optionalRequire';
import { isOwnServer } from '@foundation/services/serviceUrls';

const mostAtOnce = 50;

/** Downloads the remote and blob resources of a project into its folder. */
export async function downloadResourcesIntoProjectFolder({
  project,
  fileMetadata: { fileIdentifier },
  onProgress,
}: Pick<
  FetchAllProjectResourcesOptions,
  'project' | 'fileMetadata' | 'onProgress'
>): Promise<ResourceTransferResult> {
  const path = optionalRequire('path');
  const fs = optionalRequire('fs')?.promises;
  const channels = optionalRequire('channels');
  if (!path || !fs || !channels) throw new Error('Unsupported');
  const resources = project.getResourcesManager();
  const names = resources.getAllResourceNames();
  const remote = names.toJSArray().filter((name) => {
    const file = resources.getResource(name).getFile();
    // Data URLs need no download.
    return isURL(file) && !file.startsWith('data:');
  });
  names.delete();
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
  const chooseFile = (relativePath: string): string =>
    getUniqueFilePathInFolder(assetsFolder, takenPaths, relativePath);

  const chooseFileOfBlob = (resource: Resource): string => {
    const { localFilePath, extension } = parseLocalFilePathFromResourceMetadata(resource);
    const wantedFile = localFilePath && path.resolve(projectFolder, localFilePath);
    if (wantedFile && isPathInsideFolder(projectFolder, wantedFile)) return wantedFile;
    return chooseFile(sanitizeFilePath(resource.getName() + (extension ?? '')).replace(/^assets\//, ''));
  };
  // Downloads start when a project opens, and its "assets" may be a link to any folder of the computer.
  const assertInProject = async (file: string): Promise<void> => {
    if (!(await fs.isReallyInside(projectFolder, file)))
      throw new Error(`${file} leads outside of the project's folder.`);
  };
  const save = async (resource: Resource): Promise<string> => {
    const address = resource.getFile();
    if (!isFetchableUrl(address)) {
      const file = chooseFileOfBlob(resource);
      await assertInProject(file);
      await fs.makeFolder(path.dirname(file));
      const bytes = await (await fetch(address)).arrayBuffer();
      await channels.invoke('local-file-save-from-arraybuffer', new Uint8Array(bytes), file);
      return file;
    }
    const file = chooseFile(extractFilenameFromProjectResourceUrl(new URL(address).href) || 'file');
    await assertInProject(file);
    await retryIfFailed({ times: 2 }, async () => {
      await fs.makeFolder(assetsFolder);
      await channels.invoke(
        'local-file-download',
        addResourceTokenToUrl(address),
        file,
        isOwnServer(address),
      );
    });
    return file;
  };

  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  let done = 0;
  await runInPool(remote, mostAtOnce, async (resourceName) => {
    const resource = resources.getResource(resourceName);
    try {
      resource.setFile(path.relative(projectFolder, await save(resource)));
    } catch (error) {
      erroredResources.push({ resourceName, error: error as Error });
    }
    onProgress(done++, remote.length);
  });
  return { erroredResources };
}
