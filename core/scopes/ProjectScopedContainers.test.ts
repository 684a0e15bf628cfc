/*
 * Checks which names a scope can find and what they resolve to, in a scene, in an event with a
 * local variable and in a behavior's function. The tests share one sample project and change it:
 * the second declares a variable on an event of the scene, and the third adds properties and a
 * function to the behavior. The third builds its scope several times over the same containers,
 * because what survives a refill is what it checks.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { ResourcesContainer } from '../model/resources/ResourcesContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import { buildRichProject } from '../testing/richProject';
import { ProjectScopedContainers } from './ProjectScopedContainers';

const project = buildRichProject();
const shore = project.getLayout('Shore');
const harbor = project.getEventsFunctionsExtension('Harbor');

test('a scene names global objects and its own, and groups have what their objects share', () => {
  const { objects } = ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(
    project,
    shore,
  );
  expect(objects.hasObjectNamed('Keeper')).toBe(true);
  // A group answers only to the lookups that accept groups, so the same name fails here and
  // succeeds on the next line.
  expect(objects.hasObjectNamed('Animals')).toBe(false);
  expect(objects.hasObjectOrGroupNamed('Animals')).toBe(true);
  expect(objects.getTypeOfObject('Animals')).toBe('Sprite');
  expect(objects.getObjectsContainerSourceType('Gull')).toBe(ObjectsContainer.Scene);
  expect(objects.getBehaviorsOfObject('Gull', true).items).toContain('Glow');
  // A behavior counts for a group only when its objects share it; that Gull has Glow is not
  // enough.
  expect(objects.getBehaviorsOfObject('Animals', true).items).not.toContain('Glow');
  // With the group search off, the name of a group gives an empty list and no error.
  expect(objects.getBehaviorsOfObject('Animals', false).items).toEqual([]);
  expect(objects.getTypeOfBehaviorInObjectOrGroup('Gull', 'Glow', true)).toBe('Workshop::Glow');
  expect(objects.hasObjectOrGroupWithVariableNamed('Animals', 'Hunger')).toBe(true);
  expect(objects.getAnimationNamesOfObject('Keeper').items).toEqual(['Idle', 'Walk', 'Walk back']);
  expect(objects.getAnimationNamesOfObject('Animals').items).toEqual([]);
});

test('the innermost variable of a name wins', () => {
  const event = shore.events.getEventAt(2).getSubEvents().getEventAt(0);
  // Local variable with the name that the first lookup uses, so that the innermost container has
  // to win.
  event.getVariables().insertNew('Score', 0);
  const { variables } = new EventsScope({ project, layout: shore }).within(event).containers;
  const sourceOf = (path: string) =>
    variables.getVariablesContainerFromVariableNameOnly(path).getSourceType();
  // Only the root name decides: the path is cut at its first dot or bracket, which leaves Score
  // here and Settings below.
  expect(sourceOf('Score.best["Anna"]')).toBe(VariablesContainer.Local);
  expect(sourceOf('Wind')).toBe(VariablesContainer.Scene);
  expect(sourceOf('Settings[0]')).toBe(VariablesContainer.Global);
  expect(sourceOf('Nothing')).toBe(VariablesContainer.Unknown);
});

test('a function names its parameters and properties, which stay the same objects', () => {
  const behavior = harbor.getEventsBasedBehaviors().get('Floating');
  // For a property of type Behavior, the first extra info is the type of a behavior that the
  // object must have. It reaches the scope as a behavior of the first object parameter.
  behavior
    .getPropertyDescriptors()
    .insertNew('Engine', 0)
    .setType('Behavior')
    .getExtraInfo()
    .push_back('Workshop::Glow');
  behavior
    .getPropertyDescriptors()
    .insertNew('Paint', 0)
    .setType('Resource')
    .getExtraInfo()
    .push_back('image');
  const eventsFunction = behavior.getEventsFunctions().insertNewEventsFunction('Sink', 0);
  const parameters = eventsFunction.getParameters();
  // The order matters: a behavior parameter belongs to the object parameter before it, so Floating
  // ends up on Boat.
  parameters.addNewParameter('Boat').setType('object').setExtraInfo('Sprite');
  parameters.addNewParameter('Floating').setType('behavior').setExtraInfo('Harbor::Floating');
  parameters.addNewParameter('Depth').setType('expression');
  parameters.addNewParameter('Sound').setType('soundfile');

  // Made once, outside makeScope, so that each call refills the same containers.
  const objects = new ObjectsContainer(ObjectsContainer.Function);
  const parameterVariables = new VariablesContainer(VariablesContainer.Parameters);
  const propertyVariables = new VariablesContainer(VariablesContainer.Properties);
  const parameterResources = new ResourcesContainer(ResourcesContainer.Parameters);
  const propertyResources = new ResourcesContainer(ResourcesContainer.Properties);
  const makeScope = () =>
    ProjectScopedContainers.makeNewProjectScopedContainersForBehaviorEventsFunction(
      project,
      harbor,
      behavior,
      eventsFunction,
      objects,
      parameterVariables,
      propertyVariables,
      parameterResources,
      propertyResources,
    );

  const scope = makeScope();
  const boat = objects.getObject('Boat');
  // No parameter is called Engine: this behavior comes from the property alone.
  expect(scope.objects.getTypeOfBehaviorInObjectOrGroup('Boat', 'Engine', true)).toBe('Workshop::Glow');
  expect(scope.objects.getTypeOfBehaviorInObjectOrGroup('Boat', 'Floating', true)).toBe('Harbor::Floating');
  // Boat and Floating become an object and its behavior, and Sound a resource, which leaves one
  // variable.
  expect(parameterVariables.variables.map(({ name }) => name)).toEqual(['Depth']);
  expect(propertyVariables.has('Draught')).toBe(true);
  expect(propertyVariables.has('SeaLevel')).toBe(true);
  expect(parameterResources.getResource('Sound').getKind()).toBe('audio');
  expect(propertyResources.getResource('Paint').getKind()).toBe('image');

  // A rename elsewhere must leave Boat untouched: variables are made anew on each call, while
  // objects are matched by name and type.
  parameters.getParameter('Depth').setName('Fathoms');
  makeScope();
  expect(objects.getObject('Boat')).toBe(boat);
  expect(parameterVariables.variables.map(({ name }) => name)).toEqual(['Fathoms']);
  // The name still matches but the type doesn't, so the old object is destroyed and another takes
  // its place.
  parameters.getParameter('Boat').setExtraInfo('TextObject::Text');
  makeScope();
  expect(boat.isAlive).toBe(false);
  expect(objects.getObject('Boat').getType()).toBe('TextObject::Text');
});
