import type { EventsScope } from '../events/EventsScope';
import type { Instruction } from '../events/Instruction';
import type { FunctionCode } from './FunctionCode';
import type { ObjectSource } from './objects';
import type { NamedValue } from './Surroundings';

/** The context in which a piece of an event is generated. */
export interface CodePlace {
  readonly code: FunctionCode;
  readonly scope: EventsScope;
  /** Inside a loop over instances: the current instance, and the objects it can belong to. */
  readonly current?: { readonly sources: readonly ObjectSource[]; readonly instance: string };
  /** The conditions that have led there, those of the events around included. */
  readonly conditions?: readonly Instruction[];
  /** The variables that the loops around set in each round, as a function of the script reaches them. */
  readonly loopVariables?: readonly ((code: FunctionCode) => NamedValue)[];
}

/** The objects that an object or group name refers to; undefined if there is no such object. */
export const sourcesOf = (name: string, { code, scope }: CodePlace): ObjectSource[] => {
  const objects = scope.containers.objects.findObjects(name);
  return [...new Set(objects.map((object) => code.script.findObject(object.name)))];
};
