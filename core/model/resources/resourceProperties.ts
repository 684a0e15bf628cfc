import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { PropertyDescriptor } from '../../properties/PropertyDescriptor';

/** Maps a resource name to its new name. */
export type ResourceRenaming = (kind: string, name: string) => string;

interface PropertiesOwner {
  getProperties(): MapStringPropertyDescriptor;
  updateProperty(name: string, value: string): boolean;
}

/** The kind of resource that a property names; none when it holds something else. */
export const resourceKindIn = ({ type, extraInfo }: PropertyDescriptor): string | undefined =>
  type.toLowerCase() === 'resource' ? (extraInfo.items[0] ?? '') : undefined;

/** Passes the resources in the properties of an object or a behavior through a function. */
export function renameResourcesInProperties(
  owner: PropertiesOwner,
  rename: ResourceRenaming,
  isSet: (property: string) => boolean = () => true,
): void {
  for (const property of owner.getProperties().items.values()) {
    const kind = resourceKindIn(property);
    if (kind === undefined || property.value === '' || !isSet(property.name)) continue;
    const name = rename(kind, property.value);
    if (name !== property.value) owner.updateProperty(property.name, name);
  }
}
