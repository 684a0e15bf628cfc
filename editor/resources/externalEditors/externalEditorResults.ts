/** Turns what an external editor saved into resources of the project. */
import type { ExternalEditorOutput } from '@app/channels';
import type { Project, Resource } from '@core/library';
import { dataUrlToBlob } from '@foundation/files/blobs';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { addResourcesToProject } from '../resourceEdits';
import { createNewResource } from '../resourceKinds';
import { updateResourceJsonMetadata } from '../resourceMetadata';

export type ExternalEditorOutputResource = ExternalEditorOutput['resources'][number];

export interface ModifiedResource {
  resource: Resource;
  originalIndex?: number;
  /** The file of the resource, until the storage of the project has taken it over. */
  blobUrl: string;
}

export function createOrUpdateResources({
  project,
  baseNameForNewResources,
  resources: outputs,
  resourceKind,
}: {
  project: Project;
  baseNameForNewResources: string;
  resources: ExternalEditorOutputResource[];
  resourceKind: string;
}): ModifiedResource[] {
  const resources = project.getResourcesManager();
  const create = (): Resource | null => {
    const resource = createNewResource(resourceKind);
    if (!resource) return null;
    resource.setName(
      generateUniqueName(baseNameForNewResources || 'Untitled', (name) => resources.hasResource(name)),
    );
    const [name = ''] = addResourcesToProject(project, [resource]);
    return resources.getResource(name);
  };

  return outputs.flatMap(({ name, dataUrl, localFilePath, extension, originalIndex }) => {
    const blob = dataUrlToBlob(dataUrl);
    if (!blob) {
      // A resource that exists keeps its file.
      console.error(`The external editor returned no content for "${name ?? baseNameForNewResources}".`);
      return [];
    }
    const resource = name && resources.hasResource(name) ? resources.getResource(name) : create();
    if (!resource) {
      console.error(`Could not create a resource for kind: ${resourceKind}`);
      return [];
    }
    const blobUrl = URL.createObjectURL(blob);
    resource.setFile(blobUrl);
    // Whoever adds the original again must not get this one.
    resource.setOrigin('', '');
    updateResourceJsonMetadata(resource, { localFilePath, extension });
    return [{ resource, originalIndex, blobUrl }];
  });
}

export function saveExternalEditorMetadataInResources({
  modifiedResources,
  metadataKey,
  metadata,
}: {
  modifiedResources: ModifiedResource[];
  metadataKey: string;
  metadata: unknown;
}): void {
  for (const { resource, blobUrl } of modifiedResources) {
    // When the file could not be stored, the blob is all there is of the user's work.
    if (resource.getFile() !== blobUrl) URL.revokeObjectURL(blobUrl);
    if (metadata) updateResourceJsonMetadata(resource, { [metadataKey]: metadata });
  }
}

/** The editor didn't know the names that its new resources would get. */
export function setResourceNamesInExternalEditorMetadata(
  resourceNames: string[],
  externalEditorData: unknown,
): void {
  const data = externalEditorData as { resourceNames?: unknown } | null | undefined;
  if (Array.isArray(data?.resourceNames)) data.resourceNames = resourceNames;
}
