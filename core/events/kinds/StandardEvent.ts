import { eventTypes } from '../../tables/eventTypes';
import { ActingEvent } from './ActingEvent';

/** Does its actions, and what stands inside it, when its conditions are true. */
export class StandardEvent extends ActingEvent {
  readonly type = eventTypes.standard;
}
