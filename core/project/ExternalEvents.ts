/*
 * Keeps a named list of events, with the name of a scene to edit them against. The list is created
 * once and load refills it in place, so what getEvents returned before a load is still the current
 * list.
 */
import { EventsList } from '../events/EventsList';
import { type JsonRecord, readString } from '../serialization/json';
import { type SaveList, SerializableObject } from '../serialization/SerializableObject';

/** Events that several scenes can include. */
export class ExternalEvents extends SerializableObject {
  name = '';
  /** The scene whose objects are offered while the events are edited. It may be gone. */
  associatedLayout = '';
  readonly events = new EventsList();

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getAssociatedLayout(): string {
    return this.associatedLayout;
  }
  setAssociatedLayout(sceneName: string): void {
    this.associatedLayout = sceneName;
  }
  getEvents(): EventsList {
    return this.events;
  }

  save(): JsonRecord {
    // Saves through saveWith, so that both ways of saving write the same members.
    return this.saveWith((list) => list.save());
  }
  /**
   * The caller chooses how the events are serialized; the two names are written as they are.
   */
  saveWith(saveList: SaveList): JsonRecord {
    return { name: this.name, associatedLayout: this.associatedLayout, events: saveList(this.events) };
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    this.associatedLayout = readString(data, 'associatedLayout');
    this.events.loadMember(data, 'events');
  }

  protected override destroyChildren(): void {
    this.events.destroy();
  }
}
