import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { mapFor } from '@editor/project/mapFor';
import { getModelCompanionCopies } from '@editor/resources/modelCompanionFiles';
import { findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import type {
  MoveAllProjectResourcesOptions,
  ResourceTransferResult,
} from '@editor/storage/ResourceTransfers';
import { optionalRequire } from '@foundation/optionalRequire';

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
  // In the new folder they would count as the project's own, so they stay where they are.
  const outsideFiles = await findUnconfirmedOutsideFiles(project);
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
  const companions = (await Promise.all(allowed.map(getModelCompanionCopies))).flat();
  const uniqueCompanions = new Map(companions.map((copy) => [copy.destination, copy])).values();
  const paths = await optionalRequire('fs')!.promises.copyBesideOthers([...allowed, ...uniqueCompanions]);
  const renamed = new Map(
    allowed.flatMap(({ destination }, index) => {
      const path = normalize(paths[index]!);
      return path === normalize(destination) ? [] : [[normalize(destination), path]];
    }),
  );
  if (renamed.size > 0) {
    const resources = project.getResourcesManager();
    mapFor(0, resources.count(), (index) => {
      const resource = resources.getResourceAt(index);
      const path = renamed.get(resolve(folder, resource.getFile()));
      if (path !== undefined) resource.setFile(relative(folder, path));
    });
  }
  return { erroredResources: [] };
}
