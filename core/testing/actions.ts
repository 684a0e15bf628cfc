import { EventsScope } from '../events/EventsScope';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import { walkEvents } from '../events/walkEvents';
import type { Project } from '../project/Project';
import type { JsonRecord } from '../serialization/json';
import { eventTypes } from '../tables/eventTypes';

type Events = EventsFunction['events'];

/** Adds an event with actions in short: the type, a space, and the parameters with bars between them. */
export function addActions(events: Events, actions: readonly string[]): void {
  const plain = actions.map((action): JsonRecord => {
    const type = action.split(' ', 1).join();
    return { type: { value: type }, parameters: action.slice(type.length + 1).split('|') };
  });
  events.load([...events.save(), { type: eventTypes.standard, conditions: [], actions: plain }]);
}

/** All instructions of a sheet, in the same form. */
export function instructionsIn(project: Project, events: Events): string[] {
  const found: string[] = [];
  walkEvents(events, new EventsScope({ project }), {
    instruction: ({ type, parameters }) => found.push(`${type} ${parameters.join('|')}`),
  });
  return found;
}
