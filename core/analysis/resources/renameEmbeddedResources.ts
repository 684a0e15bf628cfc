import type { Resource } from '../../model/resources/Resource';
import { isRecord } from '../../tables/isRecord';

const mappingKey = 'embeddedResourcesMapping';

/**
 * Files that embed others, such as atlases, list these resources in their metadata. Maps those names through a
 * function.
 */
export function renameEmbeddedResources(resource: Resource, rename: (name: string) => string): void {
  if (!resource.metadata.includes(mappingKey)) return;
  const metadata = resource.parseMetadata();
  const mapping = metadata[mappingKey];
  if (!isRecord(mapping)) return;
  let hasChanged = false;
  for (const [path, name] of Object.entries(mapping)) {
    if (typeof name !== 'string') continue;
    mapping[path] = rename(name);
    hasChanged ||= mapping[path] !== name;
  }
  if (hasChanged) resource.metadata = JSON.stringify(metadata);
}
