import { insertAt, itemAt, removeAt, replaceAll } from '../binding/namedList';
import type { Project } from '../project/Project';
import { type Json, type JsonRecord, readItems } from '../serialization/json';
import { SerializableList } from '../serialization/SerializableObject';
import type { BaseEvent } from './BaseEvent';
import { createEvent, readEvent } from './createEvent';

/** The events of a sheet or inside an event, in order. What callers insert is copied. */
export class EventsList extends SerializableList {
  events: BaseEvent[] = [];

  /** Creates an event that is in no list yet. */
  static readEvent(data: JsonRecord): BaseEvent {
    return readEvent(data);
  }

  getEventsCount(): number {
    return this.events.length;
  }
  isEmpty(): boolean {
    return this.events.length === 0;
  }
  getEventAt(index: number): BaseEvent {
    return itemAt(this.events, index, 'event');
  }
  /** By identity; looks into sub-events when asked to. */
  contains(event: BaseEvent, recursive: boolean): boolean {
    return this.events.some(
      (candidate) => candidate === event || (recursive && candidate.subEvents.contains(event, true)),
    );
  }

  insertNewEvent(_project: Project, type: string, position: number): BaseEvent {
    return insertAt(this.events, createEvent(type), position);
  }
  insertEvent(event: BaseEvent, position: number): BaseEvent {
    return insertAt(this.events, event.clone(), position);
  }
  /** Copies a range of another list, which may be this one. */
  insertEvents(source: EventsList, start: number, count: number, position: number): void {
    source.events.slice(start, start + count).forEach((event, index) => {
      this.insertEvent(event, position + index);
    });
  }
  removeEventAt(index: number): void {
    removeAt(this.events, index);
  }
  /**
   * Moves an event without copying it. In the same list, the position counts after the event is taken out;
   * -1 stands for the end.
   */
  moveEventToAnotherEventsList(event: BaseEvent, target: EventsList, position: number): boolean {
    const index = this.events.indexOf(event);
    // An event can't end up inside itself.
    if (index < 0 || target === event.subEvents || event.subEvents.holds(target)) return false;
    this.events.splice(index, 1);
    insertAt(target.events, event, position < 0 ? target.events.length : position);
    return true;
  }
  private holds(list: EventsList): boolean {
    return this.events.some(({ subEvents }) => subEvents === list || subEvents.holds(list));
  }
  clear(): void {
    replaceAll(this.events, []);
  }

  makeEmpty(): EventsList {
    return new EventsList();
  }

  save(): Json[] {
    return this.events.map((event) => event.save());
  }
  load(data: Json): void {
    const { events } = this;
    this.events = readItems(data, readEvent);
    for (const event of events) event.destroy();
  }

  protected override destroyChildren(): void {
    this.clear();
  }
}
