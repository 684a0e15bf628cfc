import { eventTypes } from '../../tables/eventTypes';
import { ActingEvent } from './ActingEvent';

/** Runs its actions and sub-events when its conditions are true. */
export class StandardEvent extends ActingEvent {
  readonly type = eventTypes.standard;
}
