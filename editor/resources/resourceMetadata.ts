/** What the editor keeps in the metadata of a resource: nothing, or a JSON object. Malformed metadata reads as empty. */
import type { Resource } from '@core/library';
import { isRecord } from '@core/tables/isRecord';

type Metadata = Record<string, unknown>;

const asRecord = (value: unknown): Metadata | null => (isRecord(value) ? value : null);

export function parseMetadata(text: string, warning?: string): Metadata {
  try {
    return asRecord(JSON.parse(text || '{}')) ?? {};
  } catch {
    if (warning) console.warn(warning);
    return {};
  }
}

/** Sets some keys and keeps the others. A key whose value is undefined is removed. */
export function updateResourceJsonMetadata(resource: Resource, fields: Metadata): void {
  resource.setMetadata(JSON.stringify({ ...resource.parseMetadata(), ...fields }));
}

/** Where the file of a resource belongs that an external editor made: until then, only this page has it. */
export function parseLocalFilePathFromResourceMetadata(resource: Resource): {
  localFilePath: string | null;
  extension: string | null;
} {
  const { localFilePath, extension } = parseMetadata(
    resource.getMetadata(),
    `Malformed metadata for resource with name ${resource.getName()} - ignoring it.`,
  );
  const getText = (value: unknown): string | null => (typeof value === 'string' ? value : null);
  return { localFilePath: getText(localFilePath), extension: getText(extension) };
}

/** For a file that only this page has, so that its URL has no name. */
export function getNameForFile(resource: Resource): string {
  const name = resource.getName();
  const { extension } = parseLocalFilePathFromResourceMetadata(resource);
  return !extension || name.endsWith(extension) ? name : name + extension;
}

/** For a file that refers to others: the names of their resources, by the paths that are written in the file. */
export const getEmbeddedResourcesMapping = (resource: Resource): Metadata | null =>
  asRecord(resource.parseMetadata()['embeddedResourcesMapping']);

/** What an external editor stored under its key, in the metadata of a resource or of an animation. */
export const readExternalEditorMetadata = (metadataKey: string, metadata: string): unknown =>
  parseMetadata(metadata, 'Malformed metadata for a resource - ignoring it.')[metadataKey] || null;

const getCustomProperties = (resource: Resource): Metadata =>
  asRecord(resource.parseMetadata()['resourceCustomProperties']) ?? {};

export function getResourceCustomPropertyValue(
  resource: Resource,
  propertyName: string,
  defaultValue?: unknown,
): unknown {
  const values = getCustomProperties(resource);
  return Object.hasOwn(values, propertyName) ? values[propertyName] : (defaultValue ?? null);
}

export function setResourceCustomPropertyValue(
  resource: Resource,
  propertyName: string,
  value: unknown,
): void {
  updateResourceJsonMetadata(resource, {
    resourceCustomProperties: { ...getCustomProperties(resource), [propertyName]: value },
  });
}
