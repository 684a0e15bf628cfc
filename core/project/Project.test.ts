/*
 * Tests a project as a whole: that it survives saving and loading, that damaged or incomplete data
 * is handled, and that limits and repeated names are dealt with on the way in. Most tests load
 * plain records through the same helper, then compare what the project saves or look at its
 * members. The rich project and its saved data are shared, so a test that changes data must copy
 * it first.
 */
import { expect, test } from 'vitest';
import { asCustomObjectConfiguration } from '../model/casts';
import { BinarySerializer } from '../serialization/BinarySerializer';
import { copyJson, type JsonRecord } from '../serialization/json';
import { Serializer } from '../serialization/Serializer';
import { SerializerElement } from '../serialization/SerializerElement';
import { buildRichProject } from '../testing/richProject';
import { stateOf } from '../testing/stateOf';
import { Project } from './Project';
import { ProjectHelper } from './ProjectHelper';

const original = buildRichProject();
const stored = original.save();

/**
 * Takes unknown data, so that tests can pass incomplete records without a cast.
 */
const load = (data: unknown): Project => {
  const project = new Project();
  project.unserializeFrom(new SerializerElement(data as JsonRecord));
  return project;
};

test.each([
  ['JSON', () => JSON.parse(JSON.stringify(stored))],
  ['a snapshot', passThroughSnapshot],
])('a project with everything round-trips through %s', (_, pass) => {
  const copy = load(pass());
  // Compared as text, which also checks the order of the keys; toEqual would ignore it.
  expect(JSON.stringify(copy.save())).toBe(JSON.stringify(stored));
  // Children of custom objects are deserialized lazily.
  const boat = copy.getLayout('Shore').objects.getObject('Boat').configuration;
  // Asking for one child makes the copy load them, as the state compared below includes them.
  asCustomObjectConfiguration(boat).getChildObjectConfiguration('Hull');
  expect(stateOf(copy)).toEqual(stateOf(original));
});

function passThroughSnapshot(): unknown {
  const address = BinarySerializer.createBinarySnapshot(new SerializerElement(stored));
  // The size is that of the latest snapshot, so read it before another one is created.
  const length = BinarySerializer.getLastBinarySnapshotSize();
  const data = BinarySerializer.deserializeBinarySnapshot(address, length).toPlain();
  // Freed only after toPlain has built the plain data from it.
  BinarySerializer.freeBinarySnapshot(address);
  return data;
}

type Damage = (project: JsonRecord) => void;
/**
 * Follows a path into nested data and returns the record or list there, so that a case can
 * overwrite one member of it: `at(data, 'layouts', 1)` is the second scene.
 */
const at = (data: unknown, ...path: (string | number)[]) =>
  path.reduce((value, key) => (value as JsonRecord)[key], data) as JsonRecord;

// Each case damages one member and gives the message expected for it, with the path from the root
// of the project.
test.each<[Damage, string]>([
  [(data) => (data['layouts'] = 'none'), 'layouts: should be a list, but is a string'],
  [
    (data) => (at(data, 'layouts', 1, 'instances', 0)['x'] = { far: 'away' }),
    'layouts[1].instances[0].x: should be a number, but is a record',
  ],
  [
    (data) => (at(data, 'layouts', 1, 'events', 2, 'events')[0] = null),
    'layouts[1].events[2].events[0]: should be a record, but is null',
  ],
  [
    (data) => (at(data, 'objects', 0, 'animations', 0, 'directions', 0)['sprites'] = 4),
    'objects[0].animations[0].directions[0].sprites: should be a list, but is a number',
  ],
  [
    (data) => (at(data, 'properties', 'loadingScreen')['minDuration'] = 'long'),
    'properties.loadingScreen.minDuration: should be a number, but is a string',
  ],
])('damaged data reports its path, and leaves nothing half-loaded (%#)', (damage, message) => {
  // The damage is done to a copy, since the other tests and cases use the same stored data.
  const data = copyJson(stored);
  damage(data);
  const project = new Project();
  expect(() => project.unserializeFrom(new SerializerElement(data))).toThrow(message);
  // After the failure the project must save the same as one loaded from an empty record, although
  // the members before the damaged one were fine.
  expect(project.save()).toEqual(load({}).save());
});

test('a position that is no number does not keep a project from opening', () => {
  const project = load({ layouts: [{ name: 'Menu', instances: [{ name: 'Hero' }] }] });
  project.layouts[0]!.instances.instances[0]!.setX(Number.NaN);
  const copy = new Project();
  // JSON has no NaN and writes it as null, so the copy has to read null where a number belongs,
  // and takes 0.
  copy.unserializeFrom(Serializer.fromJSObject(JSON.parse(JSON.stringify(project.save()))));
  expect(copy.layouts[0]!.instances.instances[0]!.getX()).toBe(0);
});

test('missing members get their default, and unknown ones are ignored', () => {
  const project = load({
    layouts: [{ name: 'Menu', unheardOf: 1 }],
    objectsFolderStructure: { children: [] },
  });
  // The scene was given no layers and isn't in the folder structure, yet it has its base layer,
  // whose name is empty, and shows up in the root folder.
  const [menu] = project.layouts;
  expect(menu?.layers.hasLayerNamed('')).toBe(true);
  expect(project.getLayoutsRootFolder().hasItemNamed('Menu')).toBe(true);
  expect(project.getGameResolutionWidth()).toBe(800);
});

test('a new project shows its whole scene in windows of any shape, and a file without a mode crops it as before', () => {
  // The two defaults differ on purpose: creating a project and loading data without a mode must
  // not be made to agree.
  expect(ProjectHelper.createNewVNRTProject().getSizeOnStartupMode()).toBe('scaleOuter');
  expect(load({}).getSizeOnStartupMode()).toBe('adaptWidth');
});

test('an extension nests no deeper than a project can be opened with, and what a project has can be copied', () => {
  const event = { type: 'BuiltinCommonInstructions::Group' };
  const makeExtension = (levels: number): JsonRecord => {
    let events: JsonRecord[] = [];
    // Wraps from the inside out: 2 levels give a group that holds a group with no events.
    for (let level = 0; level < levels; level++) events = [{ ...event, events }];
    return { name: 'Deep', eventsFunctions: [{ name: 'Do', events }] };
  };
  const project = new Project();
  const add = (levels: number) =>
    project.unserializeAndInsertExtensionsFrom(new SerializerElement([makeExtension(levels)]));
  expect(() => add(400)).toThrow('has more than 300 levels');
  // The extension that was refused must not be left in the project.
  expect(project.hasEventsFunctionsExtensionNamed('Deep')).toBe(false);
  add(200);
  // Opening a project accepts 400 levels, though inserting the hand-made extension of that depth
  // failed above. What the opened project saves can then be inserted into another one, where it
  // replaces the extension of 200 levels.
  const saved = load({ eventsFunctionsExtensions: [makeExtension(400)] }).save();
  project.unserializeAndInsertExtensionsFrom(new SerializerElement(saved['eventsFunctionsExtensions']));
  expect(project.save()['eventsFunctionsExtensions']).toEqual(saved['eventsFunctionsExtensions']);
  // Having 400 levels in the project doesn't lift the limit for deeper ones.
  expect(() => add(500)).toThrow('levels');
});

test('numbers the repeated names that a merge of two versions left, so that removing one spares the other', () => {
  // `Hero2` comes first to check that a new number avoids names already taken.
  const twice = [{ name: 'Hero2' }, { name: 'Hero' }, { name: 'Hero' }, { name: 'Hero' }];
  const project = load({
    layouts: [{ name: 'Shore' }, { name: 'Shore', layers: twice, objects: twice, variables: twice }],
    layoutsFolderStructure: { children: [{ layoutName: 'Shore' }, { layoutName: 'Shore' }] },
    eventsFunctionsExtensions: [{ name: 'Sea', eventsFunctions: twice, eventsBasedBehaviors: twice }],
  });
  // The first `Hero` keeps its name. The second can't become `Hero2`, which exists, so it is
  // `Hero3`, and the third is `Hero4`.
  const numbered = ['Hero2', 'Hero', 'Hero3', 'Hero4'];
  const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name);
  // The second `Shore` was renamed in the same way, and is the one with the content.
  const scene = project.getLayout('Shore2');
  const extension = project.extensions[0]!;
  // The empty name is the base layer, which the data lacks and loading puts first.
  expect(namesOf(scene.layers.layers)).toEqual(['', ...numbered]);
  for (const items of [
    scene.objects.objects,
    scene.variables.variables,
    extension.eventsFunctions.functions,
    extension.behaviors.entities,
  ])
    expect(namesOf(items)).toEqual(numbered);
  project.removeLayout('Shore2');
  expect(namesOf(project.layouts)).toEqual(['Shore']);
  // The folder listed `Shore` twice. One entry must be left, so each had come to stand for its own
  // scene.
  expect(project.getLayoutsRootFolder().getChildrenCount()).toBe(1);
});
