import type { Project } from '@core/library';
import type { ResourceManagementProps } from '../ResourceManagementProps';
import type { ResourceSource } from '../ResourceSource';
import { addResourcesToProject } from '../resourceEdits';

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
    ({ kind, onlyForStorageProvider }) =>
      kind === resourceKind && (!onlyForStorageProvider || onlyForStorageProvider === internalName),
  );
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
  const { selectedResources, selectedSourceName } = await resourceManagement.onChooseResource({
    initialSourceName: initialSource.name,
    resourceKind: initialSource.kind,
    multiSelection,
  });
  const source = getOfferedResourceSources(resourceManagement, initialSource.kind).find(
    ({ name }) => name === selectedSourceName,
  );
  if (!source || selectedResources.length === 0) return null;
  if (!source.shouldCreateResource)
    return { source, resourceNames: selectedResources.map((resource) => resource.getName()) };

  const resourceNames = addResourcesToProject(project, selectedResources);
  await resourceManagement.onFetchNewlyAddedResources();
  return { source, resourceNames };
}
