import { LocalFileSystem } from '@editor/export/LocalFileSystem';
import { mapFor } from '@editor/project/mapFor';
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
  const copies: { source: string; destination: string }[] = [];
  const fileSystem = Object.assign(new LocalFileSystem().makeAbstractFileSystem(), {
    mkDir: () => true,
    copyFile: (source: string, destination: string) => copies.push({ source, destination }) > 0,
  });
  vn.ProjectResourcesCopier.copyAllResourcesTo(project, fileSystem, folder, true, false, true);
  fileSystem.delete();

  const paths = await optionalRequire('fs')!.promises.copyBesideOthers(copies);
  const renamed = new Map(
    copies.flatMap(({ destination }, index) => {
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
