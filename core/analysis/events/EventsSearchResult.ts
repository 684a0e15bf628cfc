import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import type { BaseEvent } from '../../events/BaseEvent';

/** An event that a search found. It may have been deleted by the time it is read. */
export class EventsSearchResult extends BoundObject {
  constructor(
    readonly event: BaseEvent,
    readonly positionInList: number,
  ) {
    super();
  }

  isEventValid(): boolean {
    return this.event.isAlive;
  }
  getEvent(): BaseEvent {
    return this.event;
  }
  getPositionInList(): number {
    return this.positionInList;
  }
}

export class VectorEventsSearchResult extends Vector<EventsSearchResult> {
  /** A copy that belongs to the caller. */
  clone(): VectorEventsSearchResult {
    return new VectorEventsSearchResult([...this.items]);
  }
}
