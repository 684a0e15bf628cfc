import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { EventsScript } from './EventsScript';
import type { FunctionCode } from './FunctionCode';
import type { ObjectSource } from './objects';

/** A variable, or a primitive value that the code reads and writes like one. */
export type NamedValue =
  | { readonly kind: 'variable'; readonly code: string }
  | {
      readonly kind: 'number' | 'string' | 'boolean';
      readonly read: string;
      readonly write?: (value: string) => string;
    };

/** What events can reach where they run, as code: in a scene, or in a function of an extension. */
export interface Surroundings {
  /** The functions of the events are nested in the one that declares the shared names. */
  readonly isClosure: boolean;
  /** The `vnrt.RuntimeScene`. */
  scene(code: FunctionCode): string;
  /** The container whose layers and coordinates the events use: the scene, or the inside of a custom object. */
  container(code: FunctionCode): string;
  /** Where instances are created: of objects that the function is given, or of others. */
  objectsContext(code: FunctionCode, areGiven: boolean): string;
  /** The context of the function being run. */
  functionContext(code: FunctionCode): string;
  /** The owner of the "trigger once" state. */
  triggerOwner(code: FunctionCode): string;
  /** Calls a function once a task has ended. */
  continueAfter(task: string, after: FunctionCode, code: FunctionCode): string;
  makeObject(name: string, script: EventsScript): ObjectSource;
  findValue(container: VariablesContainer, name: string, code: FunctionCode): NamedValue;
  behaviorName(name: string, objectName: string, code: FunctionCode): string;
  resourceName(name: string, code: FunctionCode): string;
}
