/*
 * Adds to the common entity what is particular to a behavior: the object type it is limited to, a
 * network flag and a container of shared properties. Saving, loading and destroying run the
 * inherited step first and then handle these additions.
 */
import type { Project } from '../../project/Project';
import { type JsonRecord, readBoolean, readString } from '../../serialization/json';
import { PropertiesContainer } from '../properties/PropertiesContainer';
import { EventsBasedEntity } from './EventsBasedEntity';
import { EventsFunctionsContainer } from './EventsFunctionsContainer';

/** A behavior made of events. */
export class EventsBasedBehavior extends EventsBasedEntity {
  readonly eventsFunctions = new EventsFunctionsContainer(2);
  /** The only type of objects that can have it; empty for any object. */
  objectType = '';
  /**
   * New behaviors start with true, and load passes the same default for records without this key.
   */
  synchronizedOverNetwork = true;
  /** Shared by all objects of a scene that have the behavior. */
  readonly sharedProperties = new PropertiesContainer();

  getObjectType(): string {
    return this.objectType;
  }
  setObjectType(type: string): void {
    this.objectType = type;
  }
  isSynchronizedOverNetworkByDefault(): boolean {
    return this.synchronizedOverNetwork;
  }
  setSynchronizedOverNetworkByDefault(isSynchronized: boolean): void {
    this.synchronizedOverNetwork = isSynchronized;
  }
  getSharedPropertyDescriptors(): PropertiesContainer {
    return this.sharedProperties;
  }

  override save(): JsonRecord {
    return {
      ...super.save(),
      objectType: this.objectType,
      synchronizedOverNetwork: this.synchronizedOverNetwork,
      ...this.sharedProperties.saveAs('sharedPropertyDescriptors'),
    };
  }
  /**
   * The shared properties are read under the key that save gives to saveAs; the two must stay
   * equal.
   */
  override load(data: JsonRecord, project?: Project): void {
    super.load(data, project);
    this.objectType = readString(data, 'objectType');
    this.synchronizedOverNetwork = readBoolean(data, 'synchronizedOverNetwork', true);
    this.sharedProperties.loadFrom(data, 'sharedPropertyDescriptors');
  }

  /**
   * The inherited step releases the functions and the ordinary properties, but does not know about
   * the shared ones.
   */
  protected override destroyChildren(): void {
    super.destroyChildren();
    this.sharedProperties.destroy();
  }
}
