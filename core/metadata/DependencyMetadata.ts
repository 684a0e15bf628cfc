/*
 * Holds what identifies one package for an export, plus a map of free-form text settings, and
 * converts both to and from a JSON record. Setters return the object so that a declaration can
 * chain them. `save` and `load` must agree on the keys: `dependencyType` is stored as `type`.
 */
import type { PropertyDescriptor } from '../properties/PropertyDescriptor';
import { type JsonRecord, readMap, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';

/** A package that exported games need when they use an extension. */
export class DependencyMetadata extends SerializableObject {
  name = '';
  /** `npm` for desktop builds, `cordova` for mobile ones. */
  dependencyType = '';
  /** What the package is called where it comes from. */
  exportName = '';
  version = '';
  private extraSettings = new Map<string, string>();

  getName(): string {
    return this.name;
  }
  setName(name: string): this {
    this.name = name;
    return this;
  }
  getDependencyType(): string {
    return this.dependencyType;
  }
  setDependencyType(type: string): this {
    this.dependencyType = type;
    return this;
  }
  getExportName(): string {
    return this.exportName;
  }
  setExportName(name: string): this {
    this.exportName = name;
    return this;
  }
  getVersion(): string {
    return this.version;
  }
  setVersion(version: string): this {
    this.version = version;
    return this;
  }
  getExtraSetting(name: string): string {
    // A missing setting reads like an empty one; `getExtraSettingNames` tells them apart.
    return this.extraSettings.get(name) ?? '';
  }
  getExtraSettingNames(): string[] {
    return [...this.extraSettings.keys()];
  }
  setExtraSetting(name: string, setting: PropertyDescriptor): this {
    // Only the text is kept, so replacing the descriptor's value later has no effect here.
    this.extraSettings.set(name, setting.value);
    return this;
  }

  save(): JsonRecord {
    // Without extra settings the key is left out altogether, as spreading `false` adds nothing.
    return {
      name: this.name,
      type: this.dependencyType,
      exportName: this.exportName,
      version: this.version,
      ...(this.extraSettings.size > 0 && { extraSettings: Object.fromEntries(this.extraSettings) }),
    };
  }
  load(data: JsonRecord): void {
    // Replaces the whole map: settings made before loading don't survive.
    this.extraSettings = readMap(data, 'extraSettings', readString);
    this.name = readString(data, 'name');
    this.dependencyType = readString(data, 'type');
    this.exportName = readString(data, 'exportName');
    this.version = readString(data, 'version');
  }
}
