/*
 * Turns a type name, or a stored record with a type, into an event object. The name selects a
 * class in a table, the class gets a new empty list for its sub-events, and readEvent then fills
 * the event from the record.
 */
import { type JsonRecord, readString } from '../serialization/json';
import { loaded } from '../serialization/SerializableObject';
import { eventTypes } from '../tables/eventTypes';
import type { BaseEvent } from './BaseEvent';
import { EventsList } from './EventsList';
import { CommentEvent } from './kinds/CommentEvent';
import { ElseEvent } from './kinds/ElseEvent';
import { ForEachChildVariableEvent } from './kinds/ForEachChildVariableEvent';
import { ForEachEvent } from './kinds/ForEachEvent';
import { GroupEvent } from './kinds/GroupEvent';
import { JsCodeEvent } from './kinds/JsCodeEvent';
import { LinkEvent } from './kinds/LinkEvent';
import { RepeatEvent } from './kinds/RepeatEvent';
import { StandardEvent } from './kinds/StandardEvent';
import { UnknownEvent } from './kinds/UnknownEvent';
import { WhileEvent } from './kinds/WhileEvent';

/**
 * A type without an entry here becomes an UnknownEvent, so a new kind of event has to be added to
 * this table.
 */
const eventClasses = {
  [eventTypes.standard]: StandardEvent,
  [eventTypes.else]: ElseEvent,
  [eventTypes.while]: WhileEvent,
  [eventTypes.repeat]: RepeatEvent,
  [eventTypes.forEach]: ForEachEvent,
  [eventTypes.forEachChildVariable]: ForEachChildVariableEvent,
  [eventTypes.group]: GroupEvent,
  [eventTypes.comment]: CommentEvent,
  [eventTypes.link]: LinkEvent,
  [eventTypes.jsCode]: JsCodeEvent,
};
type EventClasses = typeof eventClasses;
/**
 * A type known only as string gives BaseEvent.
 */
type EventOf<Type> = Type extends keyof EventClasses ? InstanceType<EventClasses[Type]> : BaseEvent;

export function createEvent<Type extends string>(type: Type): EventOf<Type> {
  const subEvents = new EventsList();
  // An own-key check keeps inherited names such as "toString" from being taken for classes; they
  // lead to UnknownEvent.
  const event = Object.hasOwn(eventClasses, type)
    ? new eventClasses[type as unknown as keyof EventClasses](subEvents)
    : new UnknownEvent(subEvents, type);
  return event as EventOf<Type>;
}

export const readEvent = (data: JsonRecord): BaseEvent => loaded(createEvent(readString(data, 'type')), data);
