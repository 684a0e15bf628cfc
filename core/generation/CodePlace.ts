import type { EventsScope } from '../events/EventsScope';
import type { FunctionCode } from './FunctionCode';
import type { ObjectSource } from './objects';

/** Where a piece of an event is written. */
export interface CodePlace {
  readonly code: FunctionCode;
  readonly scope: EventsScope;
  /** While something is done for each instance: which one, and whose instance it can be. */
  readonly current?: { readonly sources: readonly ObjectSource[]; readonly instance: string };
}

/** What an object or a group stands for; nothing when there is no such object. */
export const sourcesOf = (name: string, { code, scope }: CodePlace): ObjectSource[] => {
  const objects = scope.containers.objects.findObjects(name);
  return [...new Set(objects.map((object) => code.script.findObject(object.name)))];
};
