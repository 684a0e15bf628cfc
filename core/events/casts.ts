/*
 * Narrows a BaseEvent to one of ten concrete event classes, so that callers can reach the members
 * of that class in a typed way. The functions share one path: the event goes with the wanted class
 * to castObject, whose result is returned as it is. The caller picks the function that fits the
 * event; nothing here reads the event's type first. UnknownEvent, which createEvent falls back to
 * for types without a class, has no function in this group.
 */
import { castObject } from '../binding/BoundObject';
import type { BaseEvent } from './BaseEvent';
import { CommentEvent } from './kinds/CommentEvent';
import { ElseEvent } from './kinds/ElseEvent';
import { ForEachChildVariableEvent } from './kinds/ForEachChildVariableEvent';
import { ForEachEvent } from './kinds/ForEachEvent';
import { GroupEvent } from './kinds/GroupEvent';
import { JsCodeEvent } from './kinds/JsCodeEvent';
import { LinkEvent } from './kinds/LinkEvent';
import { RepeatEvent } from './kinds/RepeatEvent';
import { StandardEvent } from './kinds/StandardEvent';
import { WhileEvent } from './kinds/WhileEvent';

/* Casts an event to the class of its type. */

export const asStandardEvent = (event: BaseEvent): StandardEvent => castObject(event, StandardEvent);
export const asElseEvent = (event: BaseEvent): ElseEvent => castObject(event, ElseEvent);
export const asWhileEvent = (event: BaseEvent): WhileEvent => castObject(event, WhileEvent);
export const asRepeatEvent = (event: BaseEvent): RepeatEvent => castObject(event, RepeatEvent);
export const asForEachEvent = (event: BaseEvent): ForEachEvent => castObject(event, ForEachEvent);
export const asForEachChildVariableEvent = (event: BaseEvent): ForEachChildVariableEvent =>
  castObject(event, ForEachChildVariableEvent);
export const asGroupEvent = (event: BaseEvent): GroupEvent => castObject(event, GroupEvent);
export const asCommentEvent = (event: BaseEvent): CommentEvent => castObject(event, CommentEvent);
export const asLinkEvent = (event: BaseEvent): LinkEvent => castObject(event, LinkEvent);
export const asJsCodeEvent = (event: BaseEvent): JsCodeEvent => castObject(event, JsCodeEvent);
