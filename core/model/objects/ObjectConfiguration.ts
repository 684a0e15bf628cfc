import type { Project } from '../../project/Project';
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { JsonRecord } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import type { InitialInstance } from '../instances/InitialInstance';
import { type ResourceRenaming, renameResourcesInProperties } from '../resources/resourceProperties';

/** The type-specific configuration of an object: its animations, its text, its model... */
export abstract class ObjectConfiguration extends SerializableObject {
  /** The type of the objects that have it. */
  type = '';
  /** Where its type is looked up when it is defined by events. */
  project?: Project;

  getType(): string {
    return this.type;
  }

  /** The properties for a generic editor. A new map on each call. */
  getProperties(): MapStringPropertyDescriptor {
    return new MapStringPropertyDescriptor();
  }
  /** False when the value is refused. */
  updateProperty(_name: string, _value: string): boolean {
    return false;
  }
  /** The same for each instance of the object. */
  getInitialInstanceProperties(_instance: InitialInstance): MapStringPropertyDescriptor {
    return new MapStringPropertyDescriptor();
  }
  updateInitialInstanceProperty(_instance: InitialInstance, _name: string, _value: string): boolean {
    return false;
  }

  getAnimationsCount(): number {
    return 0;
  }
  getAnimationName(_index: number): string {
    return '';
  }

  /** Updates the type after a rename. */
  renameTypes(rename: (type: string) => string): void {
    this.type = rename(this.type);
  }

  /** Maps all its resource references through a function, which renames or only records them. */
  renameResources(rename: ResourceRenaming): void {
    renameResourcesInProperties(this, rename);
  }

  /** Without what only editors need. */
  saveForGame(): JsonRecord {
    return this.save();
  }

  /** A copy that belongs to the caller. */
  clone(): this {
    const copy = this.makeEmpty() as this;
    copy.type = this.type;
    copy.project = this.project;
    copy.load(this.save(), this.project);
    return copy;
  }
  /** Callers ask for the copy itself this way. */
  release(): this {
    return this;
  }
}
