import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { type JsonRecord, readMap, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import type { Project } from './Project';

/** The values that a project gives to the properties of its extensions, as strings. */
export class ExtensionProperties extends SerializableObject {
  /** By extension, then by property. */
  private values = new Map<string, Map<string, string>>();

  /** Empty if unset: the extension's default applies. */
  getValue(extensionName: string, propertyName: string): string {
    return this.values.get(extensionName)?.get(propertyName) ?? '';
  }
  setValue(extensionName: string, propertyName: string, value: string): void {
    const values = this.values.get(extensionName) ?? new Map<string, string>();
    values.set(propertyName, value);
    this.values.set(extensionName, values);
  }
  /** All properties that the extension declares, with the project's values. */
  getAllExtensionProperties(extensionName: string, project: Project): MapStringPropertyDescriptor {
    const { extensions } = project.getCurrentPlatform();
    const declared = extensions.find(({ name }) => name === extensionName)?.properties.items ?? [];
    const properties = new MapStringPropertyDescriptor();
    for (const [name, property] of declared)
      properties.set(name, property.withValue(this.values.get(extensionName)?.get(name) ?? property.value));
    return properties;
  }

  save(): JsonRecord {
    return Object.fromEntries(
      Array.from(this.values, ([extension, values]) => [extension, Object.fromEntries(values)]),
    );
  }
  load(data: JsonRecord): void {
    this.values = new Map(
      Object.keys(data).map((extension) => [extension, readMap(data, extension, readString)]),
    );
  }
}
