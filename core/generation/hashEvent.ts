import type { BaseEvent } from '../events/BaseEvent';
import { hashText } from '../serialization/hashText';

/**
 * Identifies an event by what it does, wherever it is. The lowest 16 bits are those of its sub-events, the 32 above them
 * those of the event itself.
 */
export const hashEvent = (event: BaseEvent): number =>
  hashText(textOf(event)) * 0x10000 + (hashText(textOfSubEvents(event)) & 0xffff);

const textOf = ({ type, parameters, conditions, whileConditions, actions }: BaseEvent): string =>
  JSON.stringify([
    type,
    parameters.map(({ expression }) => expression.text),
    [conditions, whileConditions, actions].map((list) => list?.save()),
  ]);
const textOfSubEvents = ({ subEvents }: BaseEvent): string =>
  subEvents.events
    .filter((event) => !event.disabled && event.isExecutable())
    .map((event) => `${textOf(event)}{${textOfSubEvents(event)}}`)
    .join('');
