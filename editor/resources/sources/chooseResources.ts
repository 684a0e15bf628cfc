import type { Project, Resource } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { linkEmbeddedResources } from '../linkEmbeddedResources';
import type { ResourceManagementProps } from '../ResourceManagementProps';
import type { ResourceSource } from '../ResourceSource';
import { addResourcesToProject } from '../resourceEdits';
import {
  getEmbeddedResourcesMapping,
  parseLocalFilePathFromResourceMetadata,
  updateResourceJsonMetadata,
} from '../resourceMetadata';
import { notifyResourceExternallyChanged } from '../resourcesWatcher';

/** The sources of a kind that work with the place where the project is stored. */
export function getOfferedResourceSources(
  {
    resourceSources,
    getStorageProvider,
  }: Pick<ResourceManagementProps, 'resourceSources' | 'getStorageProvider'>,
  resourceKind: string,
): ResourceSource[] {
  const { internalName } = getStorageProvider();
  return resourceSources.filter(
    ({ kind, onlyForStorageProvider, isAvailable }) =>
      kind === resourceKind &&
      (!onlyForStorageProvider || onlyForStorageProvider === internalName) &&
      (isAvailable?.() ?? true),
  );
}

/** Null when nothing was chosen. The source can be another one than the dialog started with. */
async function askForResources(
  resourceManagement: ResourceManagementProps,
  { name: initialSourceName, kind: resourceKind }: ResourceSource,
  multiSelection: boolean,
): Promise<{ resources: Resource[]; source: ResourceSource } | null> {
  const { selectedResources: resources, selectedSourceName } = await resourceManagement.onChooseResource({
    initialSourceName,
    resourceKind,
    multiSelection,
  });
  const source = getOfferedResourceSources(resourceManagement, resourceKind).find(
    ({ name }) => name === selectedSourceName,
  );
  return source && resources.length > 0 ? { resources, source } : null;
}

/**
 * Lets the user choose resources, starting with a source, and adds the new ones to the project. Returns their names and
 * the source that they came from in the end, or null when nothing was chosen.
 */
export async function chooseResources(
  project: Project,
  resourceManagement: ResourceManagementProps,
  initialSource: ResourceSource,
  { multiSelection = false } = {},
): Promise<{ resourceNames: string[]; source: ResourceSource } | null> {
  const chosen = await askForResources(resourceManagement, initialSource, multiSelection);
  if (!chosen || !project.isAlive) return null;
  const { resources, source } = chosen;
  if (!source.shouldCreateResource)
    return { source, resourceNames: resources.map((resource) => resource.getName()) };

  const resourceNames = addResourcesToProject(project, resources);
  // Whoever chose a resource needn't wait for its file, and could close their dialog before it is there. Until it is
  // downloaded, also when that fails, the resource has its URL.
  void linkEmbeddedResources(project);
  void resourceManagement.onFetchNewlyAddedResources();
  return { source, resourceNames };
}

/** Lets the user choose another file for a resource, which keeps its name and everything that uses it. */
export async function chooseNewFile(
  project: Project,
  resourceManagement: ResourceManagementProps,
  initialSource: ResourceSource,
  resource: Resource,
): Promise<void> {
  const chosen = await askForResources(resourceManagement, initialSource, false);
  // An agent may have removed it meanwhile.
  if (!chosen || !resource.isAlive) return;
  const replacement = chosen.resources[0]!;
  edit({ kind: 'resources', place: { project }, resourceNames: [resource.getName()] }, () => {
    resource.setFile(replacement.getFile());
    resource.setOrigin(replacement.getOriginName(), replacement.getOriginIdentifier());
    // A "blob:" URL doesn't tell the type of its file.
    const { extension } = parseLocalFilePathFromResourceMetadata(replacement);
    if (extension) updateResourceJsonMetadata(resource, { extension });
    // A new map or atlas refers to other files than the old one. A skeleton names none, and keeps its atlas.
    const embeddedResourcesMapping = getEmbeddedResourcesMapping(replacement) ?? undefined;
    if (embeddedResourcesMapping || (resource.kind !== 'spine' && getEmbeddedResourcesMapping(resource)))
      updateResourceJsonMetadata(resource, { embeddedResourcesMapping });
  });
  if (chosen.source.shouldCreateResource) replacement.delete();
  notifyResourceExternallyChanged({ identifier: resource.getFile() });
  void linkEmbeddedResources(project);
  await resourceManagement.onFetchNewlyAddedResources();
}
