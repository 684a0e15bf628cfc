/*
 * Checks both ways in which `requireBehaviorOfParameter` can work, with a real core library. A
 * free function gets a new parameter and its calls are rewritten, while a function of a custom
 * behavior leads to a new property. Each test builds a project, makes an accessor for the
 * function's scope, and later asks the same accessor whether the object now has the behavior.
 */
import { createCoreLibrary } from '@core/initialize';
import { declareExtensions } from '@core/testing/declareExtensions';
import { action, always } from '@core/testing/writeEvents';
import { edit, openHistory, undoEdit } from '@editor/project/edits/edit';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { expect, it, onTestFinished } from 'vitest';
import { requireBehaviorOfParameter } from './requiredBehaviors';

// The tested code reaches the library through this global, so it has to be set before a test runs.
globalThis.vn = createCoreLibrary();
const behaviorType = 'PlatformBehavior::PlatformerObjectBehavior';

it('adds a behavior parameter after its object, and chooses it in all calls, also in deleted ones', () => {
  const project = new vn.Project();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsFunction = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Push', 0);
  eventsFunction.setSentence('Push _PARAM1_ by _PARAM2_');
  eventsFunction.getParameters().addNewParameter('Target').setType('objectList');
  eventsFunction.getParameters().addNewParameter('Force').setType('expression');
  declareExtensions(project);
  // Hero has one behavior of the required type, under the name that the rewritten call should
  // contain.
  const layout = project.insertNewLayout('Level', 0);
  layout
    .getObjects()
    .insertNewObject(project, 'Sprite', 'Hero', 0)
    .addNewBehavior(project, behaviorType, 'Jumper');
  const events = layout.getEvents();
  unserializeFromJSObject(events, [always(action('Tools::Push', 'Hero', '5'))]);
  const target = { kind: 'events', place: { project, layout }, events } as const;
  onTestFinished(openHistory(target, 10));
  // From here on only the undo history holds the call, so the insertion has to reach it there.
  edit(target, () => events.removeEventAt(0));
  const accessor = new ExtensionScopeContainers().makeAccessor({
    project,
    eventsFunctionsExtension,
    eventsFunction,
  });

  // Target is at position 0 of the function's parameters, so the new one goes to position 1 and
  // Force moves to 2.
  const name = requireBehaviorOfParameter(accessor, 'Target', behaviorType);
  expect(accessor.get().objects.getTypeOfBehaviorInObjectOrGroup('Target', name!, true)).toBe(behaviorType);
  undoEdit(target);
  // The call went from Hero, 5 to Hero, Jumper, 5. The inserted value is the name of the behavior
  // on Hero, not that of the new parameter.
  expect(vn.asStandardEvent(events.getEventAt(0)).getActions().get(0).parameters).toEqual([
    '',
    'Hero',
    'Jumper',
    '5',
    '',
  ]);
  // Target keeps number 1 and the new parameter takes 2, so the reference to Force becomes 3.
  expect(eventsFunction.getSentence()).toBe('Push _PARAM1_ by _PARAM3_');
});

it("requires a behavior of a custom behavior's object through a property", () => {
  const project = new vn.Project();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsBasedBehavior = eventsFunctionsExtension.getEventsBasedBehaviors().insertNew('Dash', 0);
  const eventsFunction = eventsBasedBehavior.getEventsFunctions().insertNewEventsFunction('Start', 0);
  // The name matters: in a custom behavior, exactly "Object" selects the way through a property.
  eventsFunction.getParameters().addNewParameter('Object').setType('object');
  const scope = { project, eventsFunctionsExtension, eventsBasedBehavior, eventsFunction };
  const accessor = new ExtensionScopeContainers().makeAccessor(scope);

  // Null means that no parameter was added, as the count below confirms.
  expect(requireBehaviorOfParameter(accessor, 'Object', behaviorType)).toBeNull();
  expect(accessor.get().objects.getBehaviorNamesInObjectOrGroup('Object', behaviorType, true).size()).toBe(1);
  expect(eventsFunction.getParameters().getParametersCount()).toBe(1);
});
