import type { ExtensionData, GameData, SceneData, VariableData } from '@core/tables/savedFormat';
import { expect, test, vi } from 'vitest';
import type { DestroyOutsideBehavior } from '../../behaviors/DestroyOutsideBehavior';
import { EventsBasedBehavior } from '../../behaviors/EventsBasedBehavior';
import { Cube3DRuntimeObject } from '../../Extensions/3D/Cube3DRuntimeObject';
import { TextInputRuntimeObject } from '../../Extensions/TextInput/textinputruntimeobject';
import { makeEffectData } from '../../effects/EffectList';
import { RuntimeGame } from '../../game/RuntimeGame';
import { CustomRuntimeObject } from '../../objects/custom/CustomRuntimeObject';
import { SpriteRuntimeObject } from '../../objects/sprite/SpriteRuntimeObject';
import { TextRuntimeObject } from '../../objects/TextRuntimeObject';
import {
  joinGameData,
  registerBehavior,
  registerExtensionCallbacks,
  registerGameData,
  registerObject,
} from '../../registry';
import { WaitTask } from '../../scene/AsyncTask';
import type { RuntimeScene } from '../../scene/RuntimeScene';
import { box, playScene } from '../../testing/playScene';
import { hotReload } from './hotReload';
import { moveChangedInstance } from './moveChangedInstance';

const number = (name: string, value: number) => ({ name, type: 'number' as const, value });
const outside = { name: 'Outside', type: 'DestroyOutsideBehavior::DestroyOutside' };

registerBehavior('Tides::Float', EventsBasedBehavior);
for (const name of ['Boat', 'Raft']) registerObject(`Tides::${name}`, CustomRuntimeObject);

/** Two heroes, the first of which has a health and a border of its own, and a boat. */
async function playHeroes() {
  const hero = {
    ...box('Hero', 10, 10, { ...outside, content: { extraBorder: 200 } }),
    variables: [number('Health', 3)],
    persistentUuid: 'hero',
  };
  const own = {
    initialVariables: [number('Health', 5)],
    behaviorOverridings: [{ ...outside, content: { extraBorder: 50 } }],
  };
  const instances = [
    { name: 'Hero', persistentUuid: 'first', x: 10, ...own },
    { name: 'Hero', persistentUuid: 'second', x: 50 },
    { name: 'Boat', persistentUuid: 'boat', x: 90 },
  ];
  const float = { name: 'Float', type: 'Tides::Float' };
  const boat = {
    name: 'Boat',
    type: 'Tides::Boat',
    behaviors: [{ ...float, content: { Mast: 'tall' } }],
  };
  const tides: ExtensionData = {
    name: 'Tides',
    sceneVariables: [number('Level', 1)],
    eventsBasedObjects: [{ name: 'Boat' }],
    eventsBasedBehaviors: [
      {
        name: 'Float',
        propertyDescriptors: [
          { name: 'Draft', value: '2' },
          { name: 'Mast', value: 'short' },
        ],
      },
    ],
  };
  const { game, scene } = await playScene([hero, boat], instances, {
    data: { eventsFunctionsExtensions: [tides] },
    scene: {
      layers: [{ name: '', effects: [makeEffectData('Night', 'Effects::Night', {})] }],
      behaviorsSharedData: [{ ...float, content: { Wind: 'south' } }],
    },
  });
  const reload = async (change: (scene: SceneData, data: GameData) => void) => {
    const projectData = structuredClone(game.data);
    change(projectData.layouts![0]!, projectData);
    expect(
      await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} }),
    ).toEqual([]);
  };
  return { scene, reload };
}

const getHealth = (scene: RuntimeScene) =>
  scene.getObjects('Hero').map((hero) => hero.getVariables().get('Health').getAsNumber());
const getBorders = (scene: RuntimeScene) =>
  scene.getObjects('Hero').map(({ behaviors: [own] }) => (own as DestroyOutsideBehavior).getExtraBorder());
const getFloat = (scene: RuntimeScene) =>
  scene.getObjects('Boat')[0]!.getBehavior('Float') as EventsBasedBehavior;

test.each<
  [
    what: string,
    change: (scene: SceneData, data: GameData) => void,
    (scene: RuntimeScene) => unknown,
    unknown,
  ]
>([
  [
    'the new name of an object',
    ({ objects, instances }) => {
      for (const named of [...objects!, ...instances!]) if (named.name === 'Hero') named.name = 'Champion';
    },
    (scene) => scene.getObjects('Champion').map((champion) => champion.getX()),
    [10, 50],
  ],
  [
    'the Z order above which new objects appear',
    ({ instances }) => {
      instances![1]!.zOrder = 7;
    },
    (scene) => scene.getLayer('').getZOrderOfNewObjects(),
    8,
  ],
  [
    'the variable of an object',
    ({ objects }) => {
      objects![0]!.variables = [number('Health', 4)];
    },
    getHealth,
    [5, 4],
  ],
  [
    'the variables of instances',
    ({ instances }) => {
      instances![0]!.initialVariables = [];
      instances![1]!.initialVariables = [number('Health', 9)];
    },
    getHealth,
    [3, 9],
  ],
  [
    'the behavior of an object',
    ({ objects }) => {
      objects![0]!.behaviors![0]!.content = { extraBorder: 300 };
    },
    getBorders,
    [50, 300],
  ],
  [
    'the behavior of an instance',
    ({ instances }) => {
      instances![0]!.behaviorOverridings![0]!.content = { extraBorder: 70 };
    },
    getBorders,
    [70, 200],
  ],
  [
    'the variables of an extension',
    (_, { eventsFunctionsExtensions }) => {
      eventsFunctionsExtensions![0]!.sceneVariables!.push(number('Ebb', 7));
    },
    (scene) => scene.getExtensionVariables('Tides').get('Ebb').getAsNumber(),
    7,
  ],
  [
    'the default of a property of a custom behavior',
    (_, { eventsFunctionsExtensions }) => {
      eventsFunctionsExtensions![0]!.eventsBasedBehaviors![0]!.propertyDescriptors![0]!.value = '3';
    },
    (scene) => getFloat(scene).getProperty('Draft'),
    '3',
  ],
  [
    'a property that a custom behavior no longer has for its own',
    ({ objects }) => {
      objects![1]!.behaviors![0]!.content = {};
    },
    (scene) => getFloat(scene).getProperty('Mast'),
    'short',
  ],
  [
    'what custom behaviors share on a scene',
    (data) => {
      data.behaviorsSharedData![0]!.content = { Wind: 'north' };
    },
    (scene) => getFloat(scene).getSharedProperty('Wind'),
    'north',
  ],
  [
    'the new name of a type of custom objects',
    ({ objects }, { eventsFunctionsExtensions }) => {
      eventsFunctionsExtensions![0]!.eventsBasedObjects![0]!.name = 'Raft';
      objects![1]!.type = 'Tides::Raft';
    },
    (scene) => scene.getObjects('Boat').map((boat) => [boat.type, boat.getX()]),
    [['Tides::Raft', 90]],
  ],
])('a running game takes over %s', async (_, change, read, expected) => {
  const { scene, reload } = await playHeroes();
  scene.getExtensionVariables('Tides');
  getFloat(scene).getSharedProperty('Wind');
  await reload(change);
  expect(read(scene)).toEqual(expected);
});

test('an instance keeps the size that it was given when its object gets another', async () => {
  const wide = { name: 'Wall', persistentUuid: 'wide', customSize: true, width: 90, height: 10 };
  const { game, scene } = await playScene(
    [box('Wall', 10, 10)],
    [wide, { name: 'Wall', persistentUuid: 'plain' }],
  );
  const projectData = structuredClone(game.data);
  projectData.layouts![0]!.objects = [box('Wall', 20, 20)];
  await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
  expect(scene.getObjects('Wall').map((wall) => [wall.getWidth(), wall.getHeight()])).toEqual([
    [90, 10],
    [20, 20],
  ]);
});

test('only a restart shows another size of the game', async () => {
  const { game } = await playScene([], []);
  const projectData = { ...game.data, properties: { windowWidth: 1920, windowHeight: 1080 } };
  const request = { shouldReloadResources: false, projectData, runtimeGameOptions: {} };
  const reload = async () => (await hotReload(game, request)).map(({ kind }) => kind);
  expect([await reload(), await reload()]).toEqual([['error'], []]);
});

test.each([false, true])('the editor is told last whether the game is paused: %s', async (isPaused) => {
  const { game } = await playScene([], []);
  game.pause(isPaused);
  const told: boolean[] = [];
  game.onSceneChanged = () => told.push(game.isPaused());
  await hotReload(game, { shouldReloadResources: false, projectData: game.data, runtimeGameOptions: {} });
  expect(told.at(-1)).toBe(isPaused);
});

test('a scene that is not running gets its changed events, also when its data is the same', async () => {
  const dataScripts = ['game', 'Title', 'Level'].map((name) => ({ name, path: name, hash: 1 }));
  for (const name of ['Title', 'Level']) registerGameData(name, { layouts: [{ name }] });
  const game = new RuntimeGame(joinGameData(dataScripts), { dataScripts });
  await game.start();
  const isLoaded = () => game.resources.isSceneLoaded(game.findScene('Level')!);
  await expect.poll(isLoaded).toBe(true);
  game.resources.loadEvents = vi.fn(async () => {});
  await hotReload(game, { shouldReloadResources: false, runtimeGameOptions: { dataScripts } });
  await expect.poll(isLoaded).toBe(true);
  expect(game.resources.loadEvents).toHaveBeenCalledWith('Level');
});

test('variables that were renamed keep what events have done to them', async () => {
  const named = (name: string, persistentUuid: string, value = 0) => ({
    ...number(name, value),
    persistentUuid,
  });
  const { game, scene } = await playScene([], [], {
    data: { variables: [named('Gold', 'gold'), named('Lives', 'lives', 3)] },
    scene: { variables: [named('Score', 'score')] },
  });
  game.getVariables().get('Gold').setNumber(70);
  scene.getVariables().get('Score').setNumber(5);
  const projectData = structuredClone(game.data);
  // The second has another initial value, too.
  projectData.variables = [named('Coins', 'gold'), named('Hearts', 'lives', 4)];
  projectData.layouts![0]!.variables = [named('Points', 'score')];
  await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
  const read = ({ _variables }: typeof game | typeof scene) =>
    _variables._variables.names().map((name) => [name, _variables.get(name).getAsNumber()]);
  expect([read(game), read(scene)]).toEqual([
    [
      ['Coins', 70],
      ['Hearts', 4],
    ],
    [['Points', 5]],
  ]);
});

test('a renamed variable of an object keeps its value, also where an instance has its own', async () => {
  const { scene, reload } = await playHeroes();
  const identify =
    (name: string) =>
    ({ objects, instances }: SceneData, data: GameData) => {
      const initialVariables = [{ ...number(name, 5), persistentUuid: 'own' }];
      objects![0]!.variables = [{ ...number(name, 3), persistentUuid: 'shared' }];
      instances![0]!.initialVariables = initialVariables;
      const instance = { name: 'Hero', persistentUuid: 'third', initialVariables };
      data.externalLayouts = [{ name: 'Helpers', instances: [instance] }];
    };
  await reload(identify('Health'));
  scene.createObjectsFromExternalLayout('Helpers', 0, 0, 0);
  for (const hero of scene.getObjects('Hero')) hero.getVariables().get('Health').setNumber(1);
  await reload(identify('Life'));
  const lives = scene.getObjects('Hero').map((hero) => hero.getVariables().get('Life').getAsNumber());
  expect(lives).toEqual([1, 1, 1]);
});

test('the children of a structure follow the editor, except for what the game has done to them', async () => {
  const child = (name: string, value: number, persistentUuid = name) => ({
    ...number(name, value),
    persistentUuid,
  });
  const hero = (...children: VariableData[]) => [{ name: 'Hero', type: 'structure' as const, children }];
  const { game } = await playScene([], [], {
    data: { variables: hero(child('Gold', 0), child('Lives', 3), child('Speed', 1), child('Key', 1)) },
  });
  const running = game.getVariables().get('Hero');
  running.getChild('Gold').setNumber(70);
  running.getChild('Lives').setNumber(2);
  running.removeChild('Key');
  const variables = hero(child('Coins', 0, 'Gold'), child('Lives', 5), child('Speed', 4), child('Key', 2));
  variables[0]!.children.push(child('Armor', 9));
  const projectData = { ...game.data, variables };
  await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
  expect(running.toObject()).toEqual({ Coins: 70, Lives: 2, Speed: 4, Armor: 9 });
});

test('the instances of an object that was renamed keep what the game has done with them', async () => {
  const { scene, reload } = await playHeroes();
  const [hero] = scene.getObjects('Hero');
  hero!.setX(70);
  const created = scene.createObject('Hero', { x: 80 });
  let afterWait: unknown;
  const wait = scene.registerContinuation('after', (picked) => {
    afterWait = picked;
  });
  wait(new WaitTask(0), { Hero2: [hero!] });
  await reload(({ objects, instances }) => {
    for (const named of [...objects!, ...instances!]) if (named.name === 'Hero') named.name = 'Champion';
    objects![0]!.variables = [number('Health', 4)];
  });
  expect(scene.getObjects('Champion').map((champion) => champion.getX())).toEqual([70, 50, 80]);
  expect(scene.getObjects('Champion')).toContain(created);
  expect(created?.getVariables().get('Health').getAsNumber()).toBe(4);
  scene.step(16);
  expect(afterWait).toEqual({ Champion: [hero] });
  expect([scene.getObjects('Hero'), scene.createObject('Champion')?.getName()]).toEqual([[], 'Champion']);
});

test.each<[what: string, names: Record<string, string>, expected: Record<string, number[]>]>([
  ['of one that was deleted', { Hero: 'Enemy' }, { Enemy: [10, 11] }],
  ['that another gave up', { Hero: 'Enemy', Enemy: 'Boss' }, { Enemy: [10, 11], Boss: [20, 21] }],
  ['of each other', { Hero: 'Enemy', Enemy: 'Hero' }, { Hero: [20, 21], Enemy: [10, 11] }],
  ['that a new one has now', { Hero: 'Champion', New: 'Hero' }, { Hero: [], Champion: [10, 11] }],
])('objects keep their instances with the name %s', async (_, names, expected) => {
  const declare = (name: string) => ({ ...box(name, 1, 1), persistentUuid: name });
  const { game, scene } = await playScene(
    ['Hero', 'Enemy'].map(declare),
    ['Hero', 'Enemy'].map((name) => ({ name, persistentUuid: `placed ${name}` })),
  );
  for (const [name, x] of Object.entries({ Hero: 10, Enemy: 20 })) {
    scene.getObjects(name)[0]!.setX(x);
    scene.createObject(name, { x: x + 1 });
  }
  const projectData = structuredClone(game.data);
  const data = projectData.layouts![0]!;
  const rename = <Named extends { name: string }>(each: Named) =>
    each.name in names ? [{ ...each, name: names[each.name]! }] : [];
  data.objects = ['Hero', 'Enemy', 'New'].map(declare).flatMap(rename);
  data.instances = data.instances!.flatMap(rename);
  await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
  const found = Object.keys(expected).map((name) => [
    name,
    scene.getObjects(name).map((each) => each.getX()),
  ]);
  expect(Object.fromEntries(found)).toEqual(expected);
  expect(scene.getInstancesCount()).toBe(Object.values(expected).flat().length);
});

test('the instances of an object stay when there is a global one of its name', async () => {
  const { scene, reload } = await playHeroes();
  const heroes = scene.getObjects('Hero');
  await reload((_, data) => {
    data.objects = [{ name: 'Hero', type: 'Sprite' }];
  });
  await reload(() => {});
  expect(scene.getObjects('Hero')).toEqual(heroes);
  expect(heroes).toHaveLength(2);
});

test('lifecycle functions that the project has no longer stop, also those of a renamed extension', async () => {
  const calls: string[] = [];
  const register = (extension: string, ...names: ('onScenePreEvents' | 'onScenePostEvents')[]) => {
    for (const name of names)
      registerExtensionCallbacks(extension, { [name]: () => calls.push(`${extension} ${name}`) });
  };
  register('Tides', 'onScenePreEvents', 'onScenePostEvents');
  register('Winds', 'onScenePreEvents');
  const { game, run } = await playScene([], []);
  const reload = async (lifecycleFunctions?: Record<string, string[]>) => {
    const runtimeGameOptions = lifecycleFunctions ? { lifecycleFunctions } : {};
    await hotReload(game, { shouldReloadResources: false, projectData: game.data, runtimeGameOptions });
    calls.length = 0;
    run(1);
    return calls.slice();
  };
  const all = ['Tides onScenePreEvents', 'Winds onScenePreEvents', 'Tides onScenePostEvents'];
  expect(
    await reload({ Tides: ['onScenePreEvents', 'onScenePostEvents'], Winds: ['onScenePreEvents'] }),
  ).toEqual(all);
  // Only the data is new.
  expect(await reload()).toEqual(all);
  register('Gusts', 'onScenePreEvents');
  expect(await reload({ Tides: ['onScenePostEvents'], Gusts: ['onScenePreEvents'] })).toEqual([
    'Gusts onScenePreEvents',
    'Tides onScenePostEvents',
  ]);
});

test('a layer that was renamed keeps its camera, and what events have put on it', async () => {
  const { game, scene } = await playScene(
    [box('Gull', 10, 10)],
    [
      { name: 'Gull', persistentUuid: 'placed', layer: 'Sky' },
      { name: 'Gull', persistentUuid: 'landed', layer: 'Sky' },
    ],
    { scene: { layers: [{ name: '' }, { name: 'Sky' }] } },
  );
  scene.getObjects('Gull')[1]!.setLayer('');
  scene.createObject('Gull', { layer: 'Sky' });
  scene.getLayer('Sky').setCameraX(70);
  const projectData = structuredClone(game.data);
  const { layers, instances } = projectData.layouts![0]!;
  layers![1]!.name = 'Clouds';
  for (const instance of instances!) instance.layer = 'Clouds';
  await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
  expect(scene.getObjects('Gull').map(({ layer }) => layer)).toEqual(['Clouds', '', 'Clouds']);
  expect([scene.getLayer('Clouds').getCameraX(), scene.hasLayer('Sky')]).toEqual([70, false]);
});

test('what events have done to variables and effects outlasts a change of something else', async () => {
  const { scene, reload } = await playHeroes();
  const { effects } = scene.getLayer('');
  effects.setEnabled('Night', false);
  effects.add(makeEffectData('Rain', 'Effects::Rain', {}));
  const [hero] = scene.getObjects('Hero');
  hero!.getVariables().get('Health').setNumber(1);
  hero!.effects.add(makeEffectData('Glow', 'Effects::Glow', {}));
  await reload(({ objects, layers }) => {
    objects![0]!.variables = [number('Health', 4)];
    layers![0]!.visibility = false;
  });
  expect(getHealth(scene)).toEqual([1, 4]);
  expect(effects.effects.map(({ name, isEnabled }) => [name, isEnabled])).toEqual([
    ['Night', false],
    ['Rain', true],
  ]);
  expect(hero!.effects.has('Glow')).toBe(true);

  await reload(({ layers }) => {
    layers![0]!.effects!.unshift(makeEffectData('Dusk', 'Effects::Night', {}));
  });
  expect(effects.effects.map(({ name, isEnabled }) => [name, isEnabled])).toEqual([
    ['Dusk', true],
    ['Night', false],
    ['Rain', true],
  ]);
});

test('a 3D box loses the colour that is undone in the editor, and keeps what events have changed', async () => {
  const makeBox = (content: object) => ({ name: 'Box', type: 'Scene3D::Cube3DObject', content });
  const { scene } = await playScene([], []);
  const cube = new Cube3DRuntimeObject(scene, makeBox({ tint: '255;0;0' }));
  cube.setFaceVisibility('top', false);
  cube.updateFrom(makeBox({}));
  expect([cube.getColor(), cube.isFaceVisible('top')]).toEqual(['255;255;255', false]);
});

test('a text no longer wraps when the width of its instance is undone in the editor', async () => {
  const { scene } = await playScene([], []);
  const wide = { name: 'Label', customSize: true, width: 50, height: 20 };
  const text = new TextRuntimeObject(scene, { name: 'Label', type: 'TextObject::Text' }, wide);
  expect(text.isWrapping()).toBe(true);
  moveChangedInstance(text, wide, { name: 'Label' });
  expect(text.isWrapping()).toBe(false);
});

test('a running game takes over the animation and the texts of an instance', async () => {
  const { scene } = await playScene([], []);
  const hero = { name: 'Hero', type: 'Sprite', animations: [{ name: 'Idle' }, { name: 'Run' }] };
  const sprite = new SpriteRuntimeObject(scene, hero);
  const running = { name: 'Hero', numberProperties: [{ name: 'animation', value: 1 }] };
  moveChangedInstance(sprite, { name: 'Hero' }, running);
  expect(sprite.getAnimationName()).toBe('Run');
  moveChangedInstance(sprite, running, { name: 'Hero' });
  expect(sprite.getAnimationName()).toBe('Idle');

  const field = { name: 'Field', type: 'TextInput::TextInputObject', content: { placeholder: 'Text' } };
  const makeInstance = (initialValue: string, placeholder: string) => ({
    name: 'Field',
    stringProperties: [
      { name: 'initialValue', value: initialValue },
      { name: 'placeholder', value: placeholder },
    ],
  });
  const input = new TextInputRuntimeObject(scene, field, makeInstance('Ada', 'Name'));
  const look = () => [input.getText(), input.getPlaceholder()];
  moveChangedInstance(input, makeInstance('Ada', 'Name'), makeInstance('Bo', 'Nickname'));
  input.updateInitialValues(field, makeInstance('Bo', 'Nickname'));
  input.updateFrom({ ...field, content: { placeholder: 'Your text' } });
  expect(look()).toEqual(['Bo', 'Nickname']);
  input.setText('typed');
  moveChangedInstance(input, makeInstance('Bo', 'Nickname'), makeInstance('Cy', ''));
  expect(look()).toEqual(['typed', 'Your text']);
});
