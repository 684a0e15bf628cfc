import type { Resource } from '@core/library';
import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { getAllResources } from '@editor/resources/getAllResources';
import { findModelCompanionFiles } from '@editor/resources/modelCompanionFiles';
import { findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import type {
  MoveAllProjectResourcesOptions,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { optionalRequire } from '@foundation/optionalRequire';

/** What the resources named before they were copied to a new project: a retry starts from there. */
const originalFiles = new WeakMap<FileMetadata, Map<Resource, string>>();

/**
 * Copies the files of resources beside those of the new project, which names them by the same paths. Another project
 * may live there: where it has a different file of that name, the copy gets a name of its own.
 */
export async function copyResourcesToLocalProject({
  project,
  newFileMetadata,
}: Pick<MoveAllProjectResourcesOptions, 'project' | 'newFileMetadata'>): Promise<ResourceTransferResult> {
  const { dirname, normalize, relative, resolve } = optionalRequire('path')!;
  const folder = dirname(newFileMetadata.fileIdentifier);
  const originals = originalFiles.get(newFileMetadata) ?? new Map<Resource, string>();
  originalFiles.set(newFileMetadata, originals);
  for (const [resource, file] of originals) if (resource.isAlive) resource.setFile(file);

  // In the new folder they would count as the project's own, so they stay where they are.
  const outsideFiles = await findUnconfirmedOutsideFiles(project);
  const resources = getAllResources(project.getResourcesManager());
  for (const resource of resources) originals.set(resource, resource.getFile());
  const copies: { source: string; destination: string }[] = [];
  const fileSystem = Object.assign(new LocalFileSystem().makeAbstractFileSystem(), {
    mkDir: () => true,
    copyFile: (source: string, destination: string) => copies.push({ source, destination }) > 0,
  });
  vn.ProjectResourcesCopier.copyAllResourcesTo(project, fileSystem, folder, true, false, true);
  fileSystem.delete();

  for (const { resourceName, path } of outsideFiles)
    project.getResourcesManager().getResource(resourceName).setFile(path);

  const outsidePaths = new Set(outsideFiles.map(({ path }) => path));
  const allowed = copies.filter(({ source }) => !outsidePaths.has(normalize(source)));
  const results = await optionalRequire('fs')!.promises.copyBesideOthers(
    await Promise.all(
      allowed.map(async (copy) => ({ ...copy, companions: await findModelCompanionFiles(copy.source) })),
    ),
  );
  const indexes = new Map(allowed.map(({ destination }, index) => [normalize(destination), index]));
  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  const outsideNames = new Set(outsideFiles.map(({ resourceName }) => resourceName));
  for (const resource of resources) {
    // Its file may lie in the new folder, where a copy was to go.
    if (!resource.isAlive || outsideNames.has(resource.getName())) continue;
    const index = indexes.get(resolve(folder, resource.getFile()));
    if (index === undefined) continue;
    const result = results[index]!;
    if (result instanceof Error) {
      resource.setFile(allowed[index]!.source);
      erroredResources.push({ resourceName: resource.getName(), error: result });
    } else resource.setFile(relative(folder, result));
  }
  return { erroredResources };
}
