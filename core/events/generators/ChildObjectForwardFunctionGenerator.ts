/*
 * Copies the public functions of a child custom object to its parent and replaces the events of
 * each copy with a call to the child. The copy supplies the declaration, callOf writes the events
 * as JSON records, and withWrittenBooleans multiplies them where boolean parameters need it. Once
 * the copies are in, ensureOwnParameters makes their first parameter refer to the parent.
 */
import type { ParameterMetadata } from '../../metadata/ParameterMetadata';
import type { Project } from '../../project/Project';
import type { JsonRecord } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { isLifecycleFunction } from '../../tables/lifecycleFunctions';
import type { EventsBasedObject } from '../extensions/EventsBasedObject';
import { EventsFunction } from '../extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../extensions/EventsFunctionsExtension';
import { ensureOwnParameters } from '../extensions/ensureOwnParameters';
import { instruction, returnBoolean, returnValue, standardEvent } from './records';

/** Generates functions on a custom object that forward to those of a child custom object. */
export class ChildObjectForwardFunctionGenerator {
  static hasAnyChildCustomObject(project: Project, object: EventsBasedObject): boolean {
    return object.defaultVariant.objects.objects.some(({ type }) => project.hasEventsBasedObject(type));
  }

  /** Functions that the object has already stay as they are. */
  static generateChildObjectForwardFunctions(
    project: Project,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    childName: string,
  ): void {
    const { type } = object.defaultVariant.objects.getObject(childName);
    const { eventsFunctions } = object;
    const { functions } = project.getEventsBasedObject(type).eventsFunctions;
    for (const called of functions) {
      if (called.private || isLifecycleFunction('object', called.name)) continue;
      if (eventsFunctions.hasEventsFunctionNamed(called.name)) continue;
      // The count grows with each copy, so they are added at the end in the order of the child's
      // functions.
      const position = eventsFunctions.getEventsFunctionsCount();
      const forwarding = eventsFunctions.insertEventsFunction(called, position);
      // An inserted copy starts in the root folder, so the group has to be set again.
      forwarding.setGroup(called.group);
      const getter = functions.find(({ name }) => name === called.getterName);
      forwarding.events.load(callOf(called, getter, `${type}::${called.name}`, childName));
    }
    // Until here the copied object parameters still have the child's type. This must follow the
    // loop to reach each new function.
    ensureOwnParameters(extension, object);
  }
}

/** Events that do what a function of the child does. */
function callOf(
  called: EventsFunction,
  getter: EventsFunction | undefined,
  type: string,
  childName: string,
): JsonRecord[] {
  const { functionType, name, expressionType, async } = called;
  // A setter takes its parameters from its getter, so the names to pass on are found there.
  const declaring = functionType === EventsFunction.ActionWithOperator && getter ? getter : called;
  // The first parameter is the owner. It is left out because the child's name takes its place in
  // the call.
  return withWrittenBooleans(declaring.parameters.parameters.slice(1), (passed) => {
    if (called.isExpression()) {
      const value = `${childName}.${name}(${passed.join(', ')})`;
      return standardEvent([], [returnValue(expressionType.isNumber(), value)]);
    }
    // The new value isn't among the getter's parameters, so a setter passes it on separately, with
    // `=` as the operator.
    const operator = functionType === EventsFunction.ActionWithOperator ? ['=', 'Value'] : [];
    const call = instruction(type, childName, ...passed, ...operator, '');
    if (functionType === EventsFunction.Condition) return standardEvent([call], [returnBoolean('yes')]);
    if (!async) return standardEvent([], [call]);
    // The call is awaited, and only then is the forwarding function ended, so its own callers wait
    // for the child too.
    const awaited = { ...call, type: { value: type, awaited: true } };
    return standardEvent([], [awaited, instruction('BuiltinAsync::EndAsynchronousFunction', '')]);
  });
}

/**
 * Parameters are passed on by their names. Only booleans have to be written out: there is an event for the case that
 * they are true, and one for the other.
 */
function withWrittenBooleans(
  parameters: readonly ParameterMetadata[],
  write: (passed: string[]) => JsonRecord,
  passed: string[] = [],
): JsonRecord[] {
  // Handles one parameter and leaves the others to the recursion. Each boolean doubles the events:
  // for `Unit` and a yes-or-no `Loud`, one event passes `Unit, yes` and its else event passes
  // `Unit, no`; two booleans give four calls.
  const [next, ...others] = parameters;
  if (!next) return [write(passed)];
  const writeWith = (text: string) => withWrittenBooleans(others, write, [...passed, text]);
  if (!next.valueType.isBoolean()) return writeWith(next.name);
  const [yes, no] = next.getType() === 'trueorfalse' ? ['True', 'False'] : ['yes', 'no'];
  const isTrue = instruction('BooleanVariable', next.name, 'True');
  // The else event has to come directly after the one with the condition, as it belongs to that
  // one.
  return [
    { ...standardEvent([isTrue], []), events: writeWith(yes) },
    { ...standardEvent([], []), type: eventTypes.else, events: writeWith(no) },
  ];
}
