/*
 * Collects the event types of the platform's extensions into one flat list, extension by
 * extension, pairing each type with its full name and leaving out the async type.
 */
import { eventTypes } from '@core/tables/eventTypes';
import { mapVector } from '@editor/project/mapFor';

export interface EventTypeDescription {
  type: string;
  fullName: string;
}

/** The types of events that users can add. */
export const listAllEventTypes = (): EventTypeDescription[] =>
  mapVector(vn.JsPlatform.get().getAllPlatformExtensions(), (extension) => {
    const events = extension.getAllEvents();
    return events
      .keys()
      .toJSArray()
      .filter((type) => type !== eventTypes.async)
      .map((type) => ({ type, fullName: events.get(type).getFullName() }));
  }).flat();
