/*
 * Builds new EventsBasedObject entities for the shared list, which stores, saves and loads them.
 */
import { EventsBasedEntitiesList } from './EventsBasedEntitiesList';
import { EventsBasedObject } from './EventsBasedObject';

export class EventsBasedObjectsList extends EventsBasedEntitiesList<EventsBasedObject> {
  protected makeEntity(): EventsBasedObject {
    return new EventsBasedObject();
  }
}
