import type { Project, Resource } from '@core/library';
import type { EditOptions } from '@editor/project/edits/edit';
import { optionalRequire } from '@foundation/optionalRequire';
import type { EmbeddedResource } from './findEmbeddedResources';
import { getProjectFolder } from './localResourceFiles';
import { addResourcesToProject } from './resourceEdits';
import { createNewResource } from './resourceKinds';
import { updateResourceJsonMetadata } from './resourceMetadata';

export type ImportedFile = Omit<EmbeddedResource, 'relPath'>;

/** The paths of the file, and of those that it refers to. */
export const getAllPaths = (file: ImportedFile): string[] => [
  file.fullPath,
  ...file.embeddedResources.flatMap(getAllPaths),
];

/**
 * Returns a new resource named after its file, which the caller adds to the project. The files that it refers to are
 * added here. `copies` has the paths to use for the files that were copied.
 */
export function makeLocalResource(
  project: Project,
  { resourceKind, fullPath, embeddedResources }: ImportedFile,
  options: { copies?: ReadonlyMap<string, string>; editOptions?: EditOptions },
): Resource {
  const resource = createNewResource(resourceKind)!;
  const file = optionalRequire('path')!.relative(
    getProjectFolder(project),
    options.copies?.get(fullPath) ?? fullPath,
  );
  resource.setName(file);
  resource.setFile(file);
  if (embeddedResources.length > 0) {
    const embedded = embeddedResources.map((each) => makeLocalResource(project, each, options));
    const names = addResourcesToProject(project, embedded, options.editOptions);
    const entries = embeddedResources.map(({ relPath }, index) => [relPath, names[index]]);
    updateResourceJsonMetadata(resource, { embeddedResourcesMapping: Object.fromEntries(entries) });
  }
  return resource;
}
