import type { BaseEvent } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { t } from '@foundation/i18n';
import type { ComponentType } from 'react';
import { ForEachEventRenderer } from './ForEachEventRenderer';
import { JsCodeEventRenderer } from './JsCodeEventRenderer';
import { LinkEventRenderer } from './LinkEventRenderer';
import { ForEachChildVariableEventRenderer, RepeatEventRenderer, WhileEventRenderer } from './loopEvents';
import { ElseEventRenderer, StandardEventRenderer } from './standardEvents';
import { CommentEventRenderer, GroupEventRenderer } from './textEvents';

/** The row around a renderer selects, drags and measures it. */
export interface EventRendererProps {
  event: BaseEvent;
  /** Starts the id of every element inside: "event-0-2" for the third sub-event of the first event. */
  idPrefix: string;
  /** The event or one of its ancestors is. It can still be edited. */
  disabled: boolean;
  isValidElseEvent: boolean;
}

type EventRenderer = ComponentType<EventRendererProps>;

const UnknownEventRenderer: EventRenderer = ({ event }) => (
  <p className="unknown-event">{t('Unknown event of type {type}', { type: event.getType() })}</p>
);

const renderers = new Map<string, EventRenderer>([
  [eventTypes.standard, StandardEventRenderer],
  [eventTypes.else, ElseEventRenderer],
  [eventTypes.group, GroupEventRenderer],
  [eventTypes.comment, CommentEventRenderer],
  [eventTypes.forEach, ForEachEventRenderer],
  [eventTypes.forEachChildVariable, ForEachChildVariableEventRenderer],
  [eventTypes.repeat, RepeatEventRenderer],
  [eventTypes.while, WhileEventRenderer],
  [eventTypes.link, LinkEventRenderer],
  [eventTypes.jsCode, JsCodeEventRenderer],
]);

export const getEventComponent = ({ type }: BaseEvent): EventRenderer =>
  renderers.get(type) ?? UnknownEventRenderer;
