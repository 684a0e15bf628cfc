import type { Project, Resource } from '@core/library';
import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { getAllResources } from '@editor/resources/getAllResources';
import { findModelCompanionFiles } from '@editor/resources/modelCompanionFiles';
import { findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import type {
  MoveAllProjectResourcesOptions,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import { optionalRequire } from '@foundation/optionalRequire';

/** What the resources of a project named before their files were copied, and what they name now: a retry starts over. */
const copiedFiles = new WeakMap<Project, Map<Resource, { original: string; copy: string }>>();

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
  const files = copiedFiles.get(project) ?? new Map<Resource, { original: string; copy: string }>();
  copiedFiles.set(project, files);
  for (const [resource, { original, copy }] of files) replaceResourceFile(resource, copy, original);

  // In the new folder they would count as the project's own, so they stay where they are.
  const outsideFiles = await findUnconfirmedOutsideFiles(project);
  const resources = getAllResources(project.getResourcesManager());
  const originals = resources.map((resource) => resource.getFile());
  const copies: { source: string; destination: string }[] = [];
  const fileSystem = Object.assign(new LocalFileSystem().makeAbstractFileSystem(), {
    mkDir: () => true,
    copyFile: (source: string, destination: string) => copies.push({ source, destination }) > 0,
  });
  vn.ProjectResourcesCopier.copyAllResourcesTo(project, fileSystem, folder, true, false, true);
  fileSystem.delete();

  for (const { resourceName, path } of outsideFiles)
    project.getResourcesManager().getResource(resourceName).setFile(path);
  for (const [index, resource] of resources.entries())
    files.set(resource, { original: originals[index]!, copy: resource.getFile() });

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
    const isCopied = !(result instanceof Error);
    if (!isCopied) erroredResources.push({ resourceName: resource.getName(), error: result });
    const copy = isCopied ? relative(folder, result) : allowed[index]!.source;
    replaceResourceFile(resource, resource.getFile(), copy);
    files.get(resource)!.copy = copy;
  }
  return { erroredResources };
}
