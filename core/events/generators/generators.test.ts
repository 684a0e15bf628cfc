/*
 * Runs the function generators on a sample project and compares what they write. Generated events
 * are saved to JSON and shortened to one line of text each, so that an expectation shows
 * conditions, actions and nesting at once. Parameters are checked separately, as the events see
 * them. Each test builds its own project, because the generators change it in place.
 */
import { expect, test } from 'vitest';
import type { JsonRecord } from '../../serialization/json';
import { buildRichProject } from '../../testing/richProject';
import type { EventsBasedEntity } from '../extensions/EventsBasedEntity';
import { EventsFunction } from '../extensions/EventsFunction';
import { ChildObjectForwardFunctionGenerator } from './ChildObjectForwardFunctionGenerator';
import { PropertyFunctionGenerator } from './PropertyFunctionGenerator';

/** The events of a function in short: instructions with their parameters, those inside others behind an arrow. */
function summaryOf(entity: EventsBasedEntity, name: string): string[] {
  // Parameters are joined by blanks, so an empty one still shows: the parameters '' and 'Draught'
  // give '( Draught)'.
  const instructions = (list: unknown) =>
    ((list ?? []) as JsonRecord[]).map(
      ({ type, parameters }) => `${(type as JsonRecord)['value']}(${(parameters as string[]).join(' ')})`,
    );
  // An event with saved sub-events adds no line of its own. Its conditions become a prefix of the
  // lines below it, and its own actions don't appear.
  const lines = (events: unknown, prefix = ''): string[] =>
    ((events ?? []) as JsonRecord[]).flatMap((event) => {
      // Without conditions, the part of the type after '::' stands in, such as 'Standard' or
      // 'Else'. An else event that has conditions would look like a standard one here.
      const conditions =
        instructions(event['conditions']).join(' ') || (event['type'] as string).split('::')[1];
      const line = `${prefix}${conditions}: ${instructions(event['actions']).join(' ')}`;
      return event['events'] ? lines(event['events'], `${prefix}${conditions} > `) : [line];
    });
  return lines(entity.eventsFunctions.getEventsFunction(name).events.save());
}
/**
 * Takes the whole list of functions as well, because the parameters of a setter can depend on its
 * getter.
 */
const parametersOf = (entity: EventsBasedEntity, name: string) =>
  entity.eventsFunctions
    .getEventsFunction(name)
    .getParametersForEvents(entity.eventsFunctions)
    .parameters.map((parameter) => parameter.name);

test('properties get functions that read and change them', () => {
  const project = buildRichProject();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const floating = harbor.getEventsBasedBehaviors().get('Floating');
  const generate = (name: string) => {
    const property = floating.getPropertyDescriptors().get(name);
    // Asking before and after the generation proves both that the names were free and that the new
    // functions now block a second run.
    expect(PropertyFunctionGenerator.canGenerateGetterAndSetter(floating, property)).toBe(true);
    PropertyFunctionGenerator.generateBehaviorGetterAndSetter(project, harbor, floating, property, false);
    expect(PropertyFunctionGenerator.canGenerateGetterAndSetter(floating, property)).toBe(false);
  };
  generate('Draught');
  expect(summaryOf(floating, 'Draught')).toEqual(['Standard: SetReturnNumber( Draught)']);
  expect(summaryOf(floating, 'SetDraught')).toEqual(['Standard: SetNumberVariable(Draught = Value)']);
  expect(parametersOf(floating, 'Draught')).toEqual(['Object', 'Behavior']);
  // Value is present although the generator adds it explicitly for booleans alone.
  expect(parametersOf(floating, 'SetDraught')).toEqual(['Object', 'Behavior', 'Value']);

  generate('Flag');
  expect(summaryOf(floating, 'Flag')).toEqual(['BooleanVariable(Flag True): SetReturnBoolean( yes)']);
  // Both branches are needed: without the else event, the setter could never turn the flag off.
  expect(summaryOf(floating, 'SetFlag')).toEqual([
    'BooleanVariable(Value True): SetBooleanVariable(Flag True)',
    'Else: SetBooleanVariable(Flag False)',
  ]);
  const setter = floating.eventsFunctions.getEventsFunction('SetFlag');
  // Value is at index 2, which is the number the sentence has to mention.
  expect([parametersOf(floating, 'SetFlag')[2], setter.getSentence(), setter.getGroup()]).toEqual([
    'Value',
    'Change the flag of _PARAM0_: _PARAM2_',
    'Look',
  ]);
});

test('an expression returns its declared type, also after that has changed', () => {
  const project = buildRichProject();
  const boat = project.getEventsBasedObject('Harbor::Boat');
  const load = boat.getEventsFunctions().insertNewEventsFunction('Load', 0);
  load.setFunctionType(EventsFunction.Expression);
  PropertyFunctionGenerator.generateExpressionSkeleton(project, load);
  // The type wasn't set, and the skeleton returns a number. The blank between the parentheses
  // comes from joining two empty parameters.
  expect(summaryOf(boat, 'Load')).toEqual(['Standard: SetReturnNumber( )']);
  load.getExpressionType().setName('string');
  // The new type alone doesn't touch the events already written; this call replaces the action's
  // type.
  PropertyFunctionGenerator.updateReturnActionType(project, load);
  expect(summaryOf(boat, 'Load')).toEqual(['Standard: SetReturnString( )']);
});

test('a custom object gets the functions of a child', () => {
  const project = buildRichProject();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const boat = harbor.getEventsBasedObjects().get('Boat');
  const add = (name: string, type: number, parameters: Record<string, string> = {}) => {
    // The position lies far beyond the end, and the functions keep the order of these calls, as
    // the list of names below shows.
    const added = boat.getEventsFunctions().insertNewEventsFunction(name, 99);
    // Object goes in first, ahead of the parameters that a case adds.
    added.setFunctionType(type);
    for (const [key, value] of Object.entries({ Object: 'object', ...parameters }))
      added.getParameters().addNewParameter(key).setType(value);
    return added;
  };
  add('Turn', EventsFunction.Action, { Angle: 'expression', Fast: 'yesorno' });
  add('Speed', EventsFunction.ExpressionAndCondition, { Unit: 'string' });
  // Declares no Unit itself; the forwarded setter has to get it from Speed.
  add('SetSpeed', EventsFunction.ActionWithOperator).setGetterName('Speed');
  add('Sinks', EventsFunction.Condition);
  add('Dock', EventsFunction.Action).setAsync(true);
  add('Secret', EventsFunction.Action).setPrivate(true);

  const fleet = harbor.getEventsBasedObjects().insertNew('Fleet', 1);
  // An object without children has nothing to forward, so the answer must change once a boat is
  // inserted.
  expect(ChildObjectForwardFunctionGenerator.hasAnyChildCustomObject(project, fleet)).toBe(false);
  fleet.getObjects().insertNewObject(project, 'Harbor::Boat', 'Flagship', 0);
  expect(ChildObjectForwardFunctionGenerator.hasAnyChildCustomObject(project, fleet)).toBe(true);
  // Occupies a name that the child has too, to show that an existing function isn't overwritten.
  fleet.getEventsFunctions().insertNewEventsFunction('Sinks', 0);
  ChildObjectForwardFunctionGenerator.generateChildObjectForwardFunctions(project, harbor, fleet, 'Flagship');

  const names = fleet.getEventsFunctions().functions.map(({ name }) => name);
  // Secret is missing because it is private. Sinks appears once, in its old place, and the others
  // follow in the child's order.
  expect(names).toEqual(['Sinks', 'Turn', 'Speed', 'SetSpeed', 'Dock']);
  expect(summaryOf(fleet, 'Sinks')).toEqual([]);
  // A yes-or-no parameter is passed on as a fixed word, so one such parameter takes two branches,
  // one calling with 'yes' and one with 'no'.
  expect(summaryOf(fleet, 'Turn')).toEqual([
    'BooleanVariable(Fast True) > Standard: Harbor::Boat::Turn(Flagship Angle yes )',
    'Else > Standard: Harbor::Boat::Turn(Flagship Angle no )',
  ]);
  expect(summaryOf(fleet, 'Speed')).toEqual(['Standard: SetReturnNumber( Flagship.Speed(Unit))']);
  expect(summaryOf(fleet, 'SetSpeed')).toEqual(['Standard: Harbor::Boat::SetSpeed(Flagship Unit = Value )']);
  // The end action must follow the call, so that the forwarding function finishes after the
  // child's asynchronous action.
  expect(summaryOf(fleet, 'Dock')).toEqual([
    'Standard: Harbor::Boat::Dock(Flagship ) BuiltinAsync::EndAsynchronousFunction()',
  ]);
  // The declared order differs from the call above: here Value precedes Unit, while the call
  // passes Unit before the operator and Value.
  expect(parametersOf(fleet, 'SetSpeed')).toEqual(['Object', 'Value', 'Unit']);
});
