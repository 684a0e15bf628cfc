import type { BaseEvent, EventsList } from '@core/library';

/** Follows indexes from a list of events down into sub-events. Null when they lead nowhere. */
export function getEventAtPath(eventsList: EventsList, path: readonly number[]): BaseEvent | null {
  const [index, ...rest] = path;
  if (index === undefined || index < 0 || index >= eventsList.getEventsCount()) return null;
  const event = eventsList.getEventAt(index);
  if (rest.length === 0) return event;
  return event.canHaveSubEvents() ? getEventAtPath(event.getSubEvents(), rest) : null;
}
