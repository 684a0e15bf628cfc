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
  const create = (original?: Resource): Resource | null => {
    const resource = createNewResource(resourceKind);
    if (!resource) return null;
    resource.setName(
      generateUniqueName(baseNameForNewResources || 'Untitled', (name) => resources.hasResource(name)),
    );
    const [name = ''] = addResourcesToProject(project, [resource]);
    const created = resources.getResource(name);
    // Keeps its settings, such as the smoothing.
    if (original) created.load({ ...original.save(), name });
    return created;
  };

  /** For each updated resource, the resources that hold its versions, by content. */
  const versions = new Map<Resource, Map<string, Resource>>();
  const findOrCreate = (name: string | undefined, dataUrl: string): Resource | null => {
    if (!name || !resources.hasResource(name)) return create();
    const original = resources.getResource(name);
    const known = versions.get(original);
    if (!known) {
      versions.set(original, new Map([[dataUrl, original]]));
      return original;
    }
    // An animation uses the image several times, and it was changed in one place only.
    const version = known.get(dataUrl) ?? create(original);
    if (version) known.set(dataUrl, version);
    return version;
  };

  return outputs.flatMap(({ name, dataUrl, localFilePath, extension, originalIndex }) => {
    const blob = dataUrlToBlob(dataUrl);
    if (!blob) {
      // A resource that exists keeps its file.
      console.error(`The external editor returned no content for "${name ?? baseNameForNewResources}".`);
      return [];
    }
    const resource = findOrCreate(name, dataUrl);
    if (!resource) {
      console.error(`Could not create a resource for kind: ${resourceKind}`);
      return [];
    }
    const blobUrl = URL.createObjectURL(blob);
    resource.setFile(blobUrl);
    // Whoever adds the original again must not get this one.
    resource.setOrigin('', '');
    updateResourceJsonMetadata(resource, {
      localFilePath: resource.getName() === name ? localFilePath : undefined,
      extension,
    });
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
    // Layers of an earlier drawing would hide this one, unless the hash of their image is stored with them.
    const earlier = resource.parseMetadata()[metadataKey] as { imageHashes?: unknown } | null | undefined;
    if (metadata || !earlier?.imageHashes)
      updateResourceJsonMetadata(resource, { [metadataKey]: metadata || undefined });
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
