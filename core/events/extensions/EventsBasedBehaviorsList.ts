/*
 * Supplies new EventsBasedBehavior entities to the shared list, which handles naming, order,
 * saving and loading.
 */
import { EventsBasedBehavior } from './EventsBasedBehavior';
import { EventsBasedEntitiesList } from './EventsBasedEntitiesList';

export class EventsBasedBehaviorsList extends EventsBasedEntitiesList<EventsBasedBehavior> {
  protected makeEntity(): EventsBasedBehavior {
    return new EventsBasedBehavior();
  }
}
