import { BoundObject } from '../../binding/BoundObject';
import { VectorInt } from '../../binding/collections';
import type { BaseEvent } from '../../events/BaseEvent';
import type { EventsList } from '../../events/EventsList';

/** Finds the positions of events in the flattened sheet. */
export class EventsPositionFinder extends BoundObject {
  private readonly searched: BaseEvent[] = [];
  private positions = new Map<BaseEvent, number>();

  addEventToSearch(event: BaseEvent): void {
    this.searched.push(event);
  }

  launch(list: EventsList): void {
    this.positions = new Map();
    const visit = (event: BaseEvent) => {
      this.positions.set(event, this.positions.size);
      event.subEvents.events.forEach(visit);
    };
    list.events.forEach(visit);
  }

  /** In the order in which the events were added; -1 for one that isn't there. */
  getPositions(): VectorInt {
    return new VectorInt(this.searched.map((event) => this.positions.get(event) ?? -1));
  }
}
