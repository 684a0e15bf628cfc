import { eventTypes } from '../../tables/eventTypes';
import { ActingEvent } from './ActingEvent';

/** Like a standard event, but only when the event before it didn't run. */
export class ElseEvent extends ActingEvent {
  readonly type = eventTypes.else;
}
