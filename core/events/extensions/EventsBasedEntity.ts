/*
 * Holds the descriptive texts, the privacy flag, the functions and the properties that
 * events-based behaviors and objects share, and turns them into a record and back. A subclass
 * supplies the functions container and extends save, load and destroyChildren, calling these
 * versions first. The two containers write themselves under keys that load has to use again.
 */
import type { Project } from '../../project/Project';
import { type JsonRecord, readBoolean, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { PropertiesContainer } from '../properties/PropertiesContainer';
import type { EventsFunctionsContainer } from './EventsFunctionsContainer';

/** What behaviors and objects made of events have in common. */
export abstract class EventsBasedEntity extends SerializableObject {
  name = '';
  fullName = '';
  description = '';
  helpPath = '';
  /** The image itself, as a data URL. */
  iconUrl = '';
  /** Where the image was downloaded from. */
  previewIconUrl = '';
  private = false;
  readonly properties = new PropertiesContainer();
  /**
   * Abstract because behaviors and objects build it with different arguments. The subclass sets it
   * after the constructor of this class has run, so constructor code here could not use it.
   */
  abstract readonly eventsFunctions: EventsFunctionsContainer;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getFullName(): string {
    return this.fullName;
  }
  setFullName(fullName: string): void {
    this.fullName = fullName;
  }
  getDescription(): string {
    return this.description;
  }
  setDescription(description: string): void {
    this.description = description;
  }
  getHelpPath(): string {
    return this.helpPath;
  }
  setHelpPath(path: string): void {
    this.helpPath = path;
  }
  getIconUrl(): string {
    return this.iconUrl;
  }
  setIconUrl(url: string): void {
    this.iconUrl = url;
  }
  getPreviewIconUrl(): string {
    return this.previewIconUrl;
  }
  setPreviewIconUrl(url: string): void {
    this.previewIconUrl = url;
  }
  isPrivate(): boolean {
    return this.private;
  }
  setPrivate(isPrivate: boolean): void {
    this.private = isPrivate;
  }
  getEventsFunctions(): EventsFunctionsContainer {
    return this.eventsFunctions;
  }
  getPropertyDescriptors(): PropertiesContainer {
    return this.properties;
  }

  save(): JsonRecord {
    return {
      name: this.name,
      fullName: this.fullName,
      description: this.description,
      helpPath: this.helpPath,
      iconUrl: this.iconUrl,
      previewIconUrl: this.previewIconUrl,
      private: this.private,
      ...this.eventsFunctions.saveAs('eventsFunctions'),
      ...this.properties.saveAs('propertyDescriptors'),
    };
  }
  /**
   * The project is unused here; it is in the signature for subclasses such as EventsBasedObject,
   * which hands it to its variants.
   */
  load(data: JsonRecord, _project?: Project): void {
    this.name = readString(data, 'name');
    this.fullName = readString(data, 'fullName');
    this.description = readString(data, 'description');
    this.helpPath = readString(data, 'helpPath');
    this.iconUrl = readString(data, 'iconUrl');
    this.previewIconUrl = readString(data, 'previewIconUrl');
    this.private = readBoolean(data, 'private');
    // Loaded into the existing container, because the field is readonly and callers may hold what
    // getEventsFunctions gave them.
    this.eventsFunctions.loadFrom(data, 'eventsFunctions');
    this.properties.loadFrom(data, 'propertyDescriptors');
  }

  /**
   * Both containers belong to the entity and end with it, so an override has to call this version
   * too.
   */
  protected override destroyChildren(): void {
    this.eventsFunctions.destroy();
    this.properties.destroy();
  }
}
