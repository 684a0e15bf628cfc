/** Turns what an external editor saved into resources of the project. */
import type { ExternalEditorOutput } from '@app/channels';
import type { Project, Resource } from '@core/library';
import { dataUrlToBlob } from '@foundation/files/blobs';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { addResourcesToProject } from '../resourceEdits';
import { createNewResource, getResourceKindMetadata } from '../resourceKinds';
import { updateResourceJsonMetadata } from '../resourceMetadata';

export type ExternalEditorOutputResource = ExternalEditorOutput['resources'][number];

export interface ModifiedResource {
  resource: Resource;
  originalIndex?: number;
  /** The file of the resource, until the storage of the project has taken it over. */
  blobUrl: string;
}

/** A new sound that is named after "hit.ogg" is called "hit2.wav". Names without an ending get none. */
function generateResourceName(project: Project, baseName: string, kind: string, extension: string): string {
  const resources = project.getResourcesManager();
  const endings = (getResourceKindMetadata(kind)?.fileExtensions ?? []).map((ending) => `.${ending}`);
  const ending = endings.find((ending) => baseName.toLowerCase().endsWith(ending));
  const stem = ending && baseName.slice(0, -ending.length);
  if (!stem) return generateUniqueName(baseName || 'Untitled', (name) => resources.hasResource(name));
  const isTaken = (name: string) => endings.some((ending) => resources.hasResource(name + ending));
  return generateUniqueName(stem, isTaken) + extension;
}

export function createOrUpdateResources({
  project,
  baseNameForNewResources,
  resources: outputs,
  resourceKind,
  openedNames = [],
}: {
  project: Project;
  baseNameForNewResources: string;
  resources: ExternalEditorOutputResource[];
  resourceKind: string;
  /** What the external editor was given: `originalIndex` is a place among them. */
  openedNames?: readonly string[];
}): ModifiedResource[] {
  const resources = project.getResourcesManager();
  const create = (extension: string, original?: Resource): Resource | null => {
    const resource = createNewResource(resourceKind);
    if (!resource) return null;
    resource.setName(generateResourceName(project, baseNameForNewResources, resourceKind, extension));
    const [name = ''] = addResourcesToProject(project, [resource]);
    const created = resources.getResource(name);
    // Keeps its settings, such as the smoothing.
    if (original) created.load({ ...original.save(), name });
    return created;
  };

  /** For each resource that was opened, the resources that hold its versions, by content. */
  const versions = new Map<Resource, Map<string, Resource>>();
  const findOrCreate = (output: ExternalEditorOutputResource): Resource | null => {
    const { name, dataUrl, extension, originalIndex = -1 } = output;
    const originalName = name ?? openedNames[originalIndex];
    if (!originalName || !resources.hasResource(originalName)) return create(extension);
    const original = resources.getResource(originalName);
    // The first one overwrites it. An animation can use an image several times, and change it in one place only.
    const known = versions.get(original) ?? new Map<string, Resource>(name ? [[dataUrl, original]] : []);
    versions.set(original, known);
    const version = known.get(dataUrl) ?? create(extension, original);
    if (version) known.set(dataUrl, version);
    return version;
  };

  return outputs.flatMap((output) => {
    const { name, dataUrl, localFilePath, extension, originalIndex } = output;
    const blob = dataUrlToBlob(dataUrl);
    if (!blob) {
      // A resource that exists keeps its file.
      console.error(`The external editor returned no content for "${name ?? baseNameForNewResources}".`);
      return [];
    }
    const resource = findOrCreate(output);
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
