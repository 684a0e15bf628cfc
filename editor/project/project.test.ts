/*
 * Checks the project helpers against the real core library instead of mocks: serialization,
 * lookups of instances, objects and events, variables, effects and the checks of game properties.
 * Each test builds its own small project or container, so no state passes between tests except the
 * global `vn`, which has to be set before the first one runs.
 */
import { createCoreLibrary } from '@core/initialize';
import { i18n } from '@foundation/i18n';
import { beforeAll, describe, expect, it } from 'vitest';
import { addDefaultLightsToAllLayers } from './effects/defaultLights';
import { upgradeLegacySkyboxEffects } from './effects/skyboxEffects';
import { getEventAtPath } from './events/getEventAtPath';
import { getProjectPropertiesErrors, isValidPackageName } from './gamePropertiesChecks';
import { mapFor } from './mapFor';
import { getObjectByName } from './objects/getObjectByName';
import { getInstancesInLayer, getInstancesOfObject } from './objects/instances';
import { remapInstanceAnimations, removeAnimationFromInstances } from './objects/objectRenaming';
import { serializeToJSObject, serializeToJSON, unserializeFromJSObject } from './serialization/serialization';
import { hasNestedVariables, insertChildVariableCopy, insertNewVariable } from './variables';

beforeAll(() => {
  // The helpers reach the library through this global, so it is set before any test calls them.
  globalThis.vn = createCoreLibrary();
});

describe('Objects of the core library', () => {
  it('round-trip through plain objects and JSON', () => {
    const project = new vn.Project();
    project.setName('Game');
    const record = serializeToJSObject(project);
    expect(record).toEqual(JSON.parse(serializeToJSON(project)));
    const copy = new vn.Project();
    unserializeFromJSObject(copy, record);
    expect(copy.getName()).toBe('Game');
  });

  it('leave the canonical mode as it was, also when they fail', () => {
    // The expectation inside proves that the mode was on when the failure came. If it were off,
    // the error thrown would not be "broken", and the test would fail below.
    const failing = {
      serializeTo() {
        expect(vn.Serializer.isCanonicalMode()).toBe(true);
        throw new Error('broken');
      },
    };
    const serialize = () =>
      serializeToJSObject(failing, 'serializeTo', { canonicalEventSerialization: true });
    expect(serialize).toThrow('broken');
    expect(vn.Serializer.isCanonicalMode()).toBe(false);
  });
});

it('finds instances by object and layer', () => {
  const layout = new vn.Project().insertNewLayout('Scene', 0);
  const instances = layout.getInitialInstances();
  expect(getInstancesOfObject(instances, 'Coin')).toEqual([]);
  const [first, second, third] = ['Coin', 'Wall', 'Coin'].map((name) => {
    const instance = instances.insertNewInitialInstance();
    instance.setObjectName(name);
    return instance;
  });
  // The other two stay on the base layer, whose name is empty.
  third!.setLayer('UI');
  expect(getInstancesOfObject(instances, 'Coin')).toEqual([first, third]);
  expect(getInstancesInLayer(instances, '')).toEqual([first, second]);
});

// Each row has the old names, the new names, the expected indexes of instances that start at 0, 1,
// 2 and 7, and the two counts. In the first row, the second "Idle" goes from 2 to 1 and "Run" from
// 1 to 2. In the second, "Idle" is gone, so index 0 is counted as a reset although its number
// stays 0. Indexes beyond the old list are left alone, even when the new list is long enough to
// have them, as in the last row.
it.each([
  [['Idle', 'Run', 'Idle'], ['Idle', 'Idle', 'Run'], [0, 2, 1, 7], 2, 0],
  [['Idle', 'Run'], ['Run'], [0, 0, 2, 7], 1, 1],
  [['', ''], ['', '', ''], [0, 1, 2, 7], 0, 0],
])('instances keep their animation when %j becomes %j', (oldNames, newNames, expected, remapped, reset) => {
  const instances = [0, 1, 2, 7].map((animation) => {
    const instance = new vn.InitialInstance();
    instance.setRawDoubleProperty('animation', animation);
    return instance;
  });
  expect(remapInstanceAnimations(instances, oldNames, newNames)).toEqual({
    remappedInstancesCount: remapped,
    resetInstancesCount: reset,
  });
  expect(instances.map((instance) => instance.getRawDoubleProperty('animation'))).toEqual(expected);
});

it('instances keep their animation when another one is removed', () => {
  const instances = [0, 1, 2, 3].map((animation) => {
    const instance = new vn.InitialInstance();
    // The first instance never gets the property, so that the last expectation can tell an
    // untouched instance from one where 0 was written.
    if (animation) instance.setRawDoubleProperty('animation', animation);
    return instance;
  });
  const original = instances[0]!.save();
  const read = () => instances.map((instance) => instance.getRawDoubleProperty('animation'));
  removeAnimationFromInstances(instances, 2);
  // Index 2 was the removed one and goes to 0, while 3 moves down to 2.
  expect(read()).toEqual([0, 1, 0, 2]);
  removeAnimationFromInstances(instances, 0);
  // The indexes are now 0, 1, 0 and 2. Zeros stay as they are, and the others move down by one.
  expect(read()).toEqual([0, 0, 0, 1]);
  expect(instances[0]!.save()).toEqual(original);
});

it("finds a scene's object before the global one", () => {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Scene', 0);
  const [globalObjects, sceneObjects] = [project.getObjects(), layout.getObjects()];
  const insert = (container: typeof globalObjects, name: string) =>
    container.insertNewObject(project, 'Sprite', name, 0);
  const [globalPlayer, scenePlayer] = [globalObjects, sceneObjects].map((each) => insert(each, 'Player'));
  const score = insert(globalObjects, 'Score');
  const find = (name: string) => getObjectByName(globalObjects, sceneObjects, name);
  // "Player" exists in both containers and the scene's wins, "Score" is found among the global
  // objects, and "Enemy" is in neither.
  expect([find('Player'), find('Score'), find('Enemy')]).toEqual([scenePlayer, score, null]);
  // Without a scene, the lookup goes straight to the global objects.
  expect(getObjectByName(globalObjects, null, 'Player')).toBe(globalPlayer);
});

it('follows a path to an event', () => {
  const project = new vn.Project();
  const events = project.insertNewLayout('Scene', 0).getEvents();
  const insert = (list: typeof events, type: string) =>
    list.insertNewEvent(project, `BuiltinCommonInstructions::${type}`, list.getEventsCount());
  const group = insert(events, 'Standard');
  const inside = insert(group.getSubEvents(), 'Standard');
  insert(events, 'Comment');
  // Each number of a path is an index in the list of events one level deeper. The comment at 1 has
  // nothing inside, 2 is past the end, and an empty path names no event.
  expect([[0], [0, 0], [1, 0], [2], []].map((path) => getEventAtPath(events, path))).toEqual([
    group,
    inside,
    null,
    null,
    null,
  ]);
});

describe('Variables', () => {
  it('get a name that is free, also where they inherit from', () => {
    const container = new vn.VariablesContainer();
    const inherited = new vn.VariablesContainer();
    // The inherited container takes "Score2", so the second variable below has to skip it and
    // becomes "Score3".
    inherited.insertNew('Score2', 0);
    const insert = (record: unknown, type?: 'string' | 'number') =>
      insertNewVariable(container, 'Score', record, 0, inherited, type);
    const first = insert(null, 'number');
    expect([first.name, insert(null, 'string').name]).toEqual(['Score', 'Score3']);
    // With a record, the new variable is a copy: it takes the type from the record and a name that
    // begins with "CopyOf", but needs an identity of its own.
    const copy = insert(serializeToJSObject(first.variable));
    expect([copy.name, copy.variable.getType()]).toEqual(['CopyOfScore', vn.Variable.Number]);
    expect(copy.variable.getPersistentUuid()).not.toBe(first.variable.getPersistentUuid());
  });

  it('can hold others', () => {
    const container = new vn.VariablesContainer();
    const structure = container.insertNew('Player', 0);
    structure.castTo('structure');
    // Being a structure is not enough: without children, nothing is nested yet.
    expect(hasNestedVariables(container)).toBe(false);
    const child = serializeToJSObject(structure.getChild('Health'));
    // The name returned is not the one asked for, so callers have to go on with the result.
    expect(insertChildVariableCopy(structure, 'Health', child)).toBe('CopyOfHealth');
    expect(hasNestedVariables(container)).toBe(true);
  });
});

it('keeps the orientation of old skyboxes, and only theirs', () => {
  const project = new vn.Project();
  const effects = project.insertNewLayout('Scene', 0).getLayers().getLayerAt(0).getEffects();
  const insert = (name: string, type: string) => {
    const effect = effects.insertNewEffect(name, 0);
    effect.setEffectType(type);
    return effect;
  };
  const [old, recent, other] = [
    insert('Old', 'Scene3D::Skybox'),
    insert('Recent', 'Scene3D::Skybox'),
    insert('Other', 'Scene3D::Bloom'),
  ];
  // A skybox that already has a value here is not an old one. The upgrade must fill in only those
  // without, and leave effects of other types empty.
  recent.setStringParameter('top', 'Y-');
  upgradeLegacySkyboxEffects(project);
  expect([old, recent, other].map((effect) => effect.getStringParameter('top'))).toEqual([
    'Legacy',
    'Y-',
    '',
  ]);
});

// By these examples, a package name has two or more parts with dots between them. No part is empty
// or starts with a digit, and underscores are fine, but hyphens and letters such as "ä" are not.
describe('The properties of a game', () => {
  it.each([
    ['com.example.mygame', true],
    ['a.b', true],
    ['com.game_2.beta1', true],
    ['mygame', false],
    ['com..game', false],
    ['com.1game', false],
    ['com.my-game', false],
    ['.com.game', false],
    ['com.game.', false],
    ['com.gäme', false],
  ])('the package name "%s" is valid: %s', (name, isValid) => {
    expect(isValidPackageName(name)).toBe(isValid);
  });

  // The two long names mark the limit: 255 characters are too many and 254 are accepted. A version
  // needs three numbers, and may have a fourth.
  it.each([
    [
      '',
      '',
      '1.0',
      [
        'The package name is empty.',
        "The version that you've set for the game is invalid.",
        'The name of your game is empty',
      ],
    ],
    [`a.${'b'.repeat(253)}`, 'Game', '1.0.0', ['The package name is too long.']],
    [`a.${'b'.repeat(252)}`, 'Game', '1.0.0.4', []],
  ])(
    'package "%s", name "%s" and version "%s" have the errors %j',
    (packageName, name, version, messages) => {
      const project = new vn.Project();
      project.setPackageName(packageName);
      project.setName(name);
      project.setVersion(version);
      // The errors come grouped by property. Flattening keeps the order of the groups, which the
      // expected messages depend on.
      const errors = Object.values(getProjectPropertiesErrors(i18n, project)).flat();
      expect(errors.map(({ message }) => message)).toEqual(messages);
    },
  );
});

it('lights every layer of a new scene, below the effects that it has', () => {
  const scene = new vn.Project().insertNewLayout('Night', 0);
  scene.getLayers().insertNewLayer('Sky', 1);
  const getEffects = (layer: string) => scene.getLayers().getLayer(layer).getEffects();
  // "Fog" is there before the lights are added, to show that they go in front of existing effects
  // instead of after them.
  getEffects('Sky').insertNewEffect('Fog', 0);
  addDefaultLightsToAllLayers(scene);
  const lights = ['3D Ambient Hemisphere Light', '3D Sun Light'];
  for (const [layer, names] of [
    ['', lights],
    ['Sky', [...lights, 'Fog']],
  ] as const) {
    const effects = getEffects(layer);
    expect(mapFor(0, effects.getEffectsCount(), (index) => effects.getEffectAt(index).getName())).toEqual(
      names,
    );
  }
  expect(getEffects('').getEffect('3D Sun Light').getDoubleParameter('intensity')).toBe(0.75);
});
