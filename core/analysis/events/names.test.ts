/*
 * Checks the analyses that look for names in events: variables, objects, behaviors, extensions,
 * and functions that only call themselves. All tests share one rich project, built once. Those
 * that change it load temporary events or insert an extension or function, and undo this at their
 * end, so that the next test starts from the same state.
 */
import { expect, test } from 'vitest';
import type { EventsFunction } from '../../events/extensions/EventsFunction';
import { createCoreLibrary } from '../../initialize';
import type { JsonRecord } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { buildRichProject } from '../../testing/richProject';

const vn = createCoreLibrary();
const project = buildRichProject();
const platform = project.getCurrentPlatform();
const shore = project.getLayout('Shore');

/**
 * Makes the saved form of a standard event with a single action, ready to be loaded into a list.
 */
const act = (type: string, ...parameters: string[]): JsonRecord => ({
  type: eventTypes.standard,
  actions: [{ type: { value: type }, parameters }],
});

test('variables in events are found, declared or not, also in sheets that a scene includes', () => {
  const weather = project.getExternalEvents('Weather').events;
  // Kept to put the shared sheet back after the test.
  const former = weather.save();
  weather.load([
    act('SetNumberVariable', 'Rain', '=', 'Gull.Thirst + Settings.Music + Animals.Age'),
    act('SetNumberObjectVariable', 'Crab', 'Claws', '=', '2'),
  ]);
  // `Settings.Music` counts as `Settings`. Sorting makes the comparison independent of the order
  // in which sheets are walked.
  expect(
    vn.EventsVariablesFinder.findAllGlobalVariables(platform, project).toNewVectorString().toJSArray().sort(),
  ).toEqual(['PlayerName', 'Score', 'Settings']);
  // `Rain` is set only in the included sheet, yet it counts as a variable of the scene.
  expect([...vn.EventsVariablesFinder.findAllLayoutVariables(platform, project, shore).items].sort()).toEqual(
    ['Rain', 'Visitors', 'Wind'],
  );
  const ofObject = (name: string) =>
    vn.EventsVariablesNamesFinder.findAllObjectVariables(platform, project, shore, name).toJSArray().sort();
  // `Animals.Age` names a group, so `Age` is found for both of its objects and for the group
  // itself. `Claws` is set on `Crab`, so the group has it and `Gull` doesn't.
  expect(ofObject('Gull')).toEqual(['Age', 'Hunger', 'Thirst']);
  expect(ofObject('Crab')).toEqual(['Age', 'Claws', 'Hunger']);
  expect(ofObject('Animals')).toEqual(['Age', 'Claws', 'Hunger', 'Thirst']);
  // An unknown name gives an empty result instead of an error.
  expect(ofObject('Nobody')).toEqual([]);
  weather.load(former);
});

test('the objects and behaviors that events use are found, groups with all their objects', () => {
  const analyzer = new vn.EventsContextAnalyzer(vn.JsPlatform.get());
  const events = new vn.EventsList();
  // The analyzer takes a list, so the one event to look at is put into a list of its own.
  events.insertEvent(shore.events.getEventAt(2), 0);
  const scope = vn.ProjectScopedContainers.makeNewProjectScopedContainersForProjectAndLayout(project, shore);
  analyzer.launch(events, scope);
  const context = analyzer.getEventsContext();
  expect([...context.getReferencedObjectOrGroupNames().items]).toEqual(['Gull', 'Keeper', 'Animals', 'Crab']);
  // Here the group is replaced by its objects: `Animals` is gone, and `Gull` isn't repeated.
  expect([...context.getObjectNames().items]).toEqual(['Gull', 'Keeper', 'Crab']);
  expect([...context.getBehaviorNamesOfObjectOrGroup('Gull').items]).toEqual([]);
});

test('the extensions behind everything in a project are found', () => {
  const used = vn.UsedExtensionsFinder.scanProject(project).getUsedExtensions().items;
  for (const name of [
    'Harbor',
    'Workshop',
    'PlatformBehavior',
    'TextObject',
    'PrimitiveDrawing',
    'BuiltinAudio',
  ])
    expect(used).toContain(name);
  expect(used).not.toContain('DestroyOutsideBehavior');

  const harbor = project.getEventsFunctionsExtension('Harbor');
  // A function, because it is asked again after each change. `Harbor` itself is left out of the
  // answer.
  const dependents = () =>
    vn.UsedExtensionsFinder.findExtensionsDependentOn(project, harbor)
      .toJSArray()
      .filter((name) => name !== 'Harbor');
  const sheets = vn.UsedExtensionsFinder.findSheetsDependentOn(project, harbor);
  expect(sheets.map(({ layout, externalEvents }) => (externalEvents ?? layout)?.name)).toEqual(['Shore']);
  const port = project.insertNewEventsFunctionsExtension('Port', 1);
  const horn = port.getEventsFunctions().insertNewEventsFunction('Greet', 0);
  // An extension with an empty function depends on nothing yet; the expression
  // `Harbor::WaterDepth()` loaded next is what makes it dependent.
  expect(dependents()).toEqual([]);
  horn
    .getEvents()
    .unserializeFrom(
      project,
      vn.Serializer.fromJSObject([act('SetNumberVariable', 'Tide', '=', 'Harbor::WaterDepth()')]),
    );
  expect(dependents()).toEqual(['Port']);
  project.removeEventsFunctionsExtension('Port');
});

// Each row has a title, the events of the function, and whether it is expected to be endless.
test.each<[string, JsonRecord[], boolean]>([
  ['only itself', [act('Harbor::Ring', '', '')], true],
  ['itself in its result', [act('SetReturnNumber', '', '1 + Harbor::Ring()')], true],
  [
    'itself under a condition',
    [{ ...act('Harbor::Ring', '', ''), conditions: [{ type: { value: 'Once' } }] }],
    false,
  ],
  ['more than itself', [act('Harbor::Ring', '', ''), act('Wait', '1')], false],
  ['something else', [act('Harbor::SoundHorn', '', '1', '', '')], false],
  ['itself in a disabled event', [{ ...act('Harbor::Ring', '', ''), disabled: true }], false],
  ['nothing', [], false],
])('a function that calls %s', (_, events, isEndless) => {
  const harbor = project.getEventsFunctionsExtension('Harbor');
  const ring: EventsFunction = harbor.getEventsFunctions().insertNewEventsFunction('Ring', 0);
  ring.getEvents().load(events);
  expect(vn.EventsFunctionSelfCallChecker.isFreeFunctionOnlyCallingItself(project, harbor, ring)).toBe(
    isEndless,
  );
  // Each row inserts its own `Ring`, so the former one has to go first.
  harbor.getEventsFunctions().removeEventsFunction('Ring');
});
