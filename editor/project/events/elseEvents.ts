import type { EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';

/** Returns the index of the nearest enabled, executable event before `index`, or -1. */
export function getPreviousExecutableEventIndex(eventsList: EventsList, index: number): number {
  for (let at = Math.min(index, eventsList.getEventsCount()) - 1; at >= 0; at--) {
    const event = eventsList.getEventAt(at);
    if (!event.isDisabled() && event.isExecutable()) return at;
  }
  return -1;
}

/** Whether an Else event at `index` has a Standard or Else event to be the alternative of. */
export function isValidElseEvent(eventsList: EventsList, index: number): boolean {
  const previous = getPreviousExecutableEventIndex(eventsList, index);
  if (previous < 0) return false;
  const type = eventsList.getEventAt(previous).getType();
  return type === eventTypes.standard || type === eventTypes.else;
}
