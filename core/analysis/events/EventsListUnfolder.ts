/*
 * Sets the `folded` flag of events in a sheet, recursively and in place, for the whole tree, its
 * first levels or the path to one event.
 */
import type { BaseEvent } from '../../events/BaseEvent';
import type { EventsList } from '../../events/EventsList';

export class EventsListUnfolder {
  static foldAll(list: EventsList): void {
    for (const event of list.events) {
      event.folded = event.canHaveSubEvents();
      EventsListUnfolder.foldAll(event.subEvents);
    }
  }

  /** Unfolds the events of the first levels, which count from 0; with -1, all. */
  static unfoldToLevel(list: EventsList, maxLevel: number): void {
    for (const event of list.events) {
      event.folded = false;
      // Counting down from -1 never meets 0, so all levels open; from 1, levels 0 and 1 do.
      if (maxLevel !== 0) EventsListUnfolder.unfoldToLevel(event.subEvents, maxLevel - 1);
    }
  }

  /** Unfolds the ancestors of an event. */
  static unfoldWhenContaining(list: EventsList, searched: BaseEvent): boolean {
    return list.events.some((event) => {
      // The searched event keeps its own state.
      if (event === searched) return true;
      if (!EventsListUnfolder.unfoldWhenContaining(event.subEvents, searched)) return false;
      event.folded = false;
      return true;
    });
  }
}
