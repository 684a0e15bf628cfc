import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { generateSceneCode, makeSharedSheets } from '@core/generation/generateSceneCode';
import { DiagnosticReport } from '@core/project/DiagnosticReport';
import { ProjectHelper } from '@core/project/ProjectHelper';
import type { JsonRecord } from '@core/serialization/json';
import type { EffectData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import { action, always, awaited, condition, event, once, when } from '@core/testing/writeEvents';
import * as engine from '@runtime/engine';
import { expect, test, vi } from 'vitest';
import type { DraggableBehavior } from '../../../behaviors/DraggableBehavior';
import type { TopDownMovementBehavior } from '../../../behaviors/TopDownMovementBehavior';
import type { TextRuntimeObject } from '../../../objects/TextRuntimeObject';
import { objects, painting } from '../../../testing/extensionObjects';
import { box, playScene } from '../../../testing/playScene';
import type { TextInputRuntimeObject } from '../../TextInput/textinputruntimeobject';
import '../../TextInput/textinputruntimeobject';
import type { SimpleTileMapRuntimeObject } from '../../TileMap/simpletilemapruntimeobject';
import '../../TileMap/simpletilemapruntimeobject';
import '../SaveConfigurationRuntimeBehavior';
import { createSave } from './createSave';
import { configuration } from './profiles';
import { restoreSave } from './restoreSave';
import { parseSave } from './SaveState';

const text = (name: string, content: string, font: string): ObjectData => ({
  name,
  type: 'TextObject::Text',
  content: { text: content, font },
});
const effect = (name: string): EffectData => ({ name, effectType: 'Effects::Sepia' });

test('effects that are newer than a save stay', async () => {
  const play = (...effects: EffectData[]) =>
    playScene([{ ...box('Hero', 10, 10), effects }], [{ name: 'Hero' }], {
      scene: { layers: [{ name: '', effects }] },
    });
  const old = await play(effect('Old'));
  old.scene.getLayer('').effects.setEnabled('Old', false);
  const save = JSON.stringify(createSave(old.game, ['default']));

  const { game, scene } = await play(effect('New'), effect('Old'));
  await restoreSave(game, JSON.parse(save), ['default'], false);
  const look = ({ effects }: { effects: { effects: { name: string; isEnabled: boolean }[] } }) =>
    effects.effects.map(({ name, isEnabled }) => `${name}: ${isEnabled}`);
  expect([scene.getLayer(''), scene.getObjects('Hero')[0]!].map(look)).toEqual([
    ['Old: false', 'New: true'],
    ['New: true', 'Old: true'],
  ]);
});

test('what events have not changed follows an update of the game', async () => {
  const play = async (name: string, { price, word, font, items, speed }: Record<string, string | number>) => {
    const data = [
      { name: 'Price', type: 'number', value: price! },
      { name: 'Coins', type: 'number', value: 0 },
      {
        name: 'Bag',
        type: 'structure',
        children: String(items)
          .split(' ')
          .map((item) => ({ name: item, type: 'number', value: 1 })),
      },
    ];
    const played = await playScene(
      [
        { ...text(name, String(word), String(font)), persistentUuid: 'sign', variables: data },
        {
          ...box('Boat', 10, 10),
          behaviors: [
            {
              name: 'Car',
              type: 'TopDownMovementBehavior::TopDownMovementBehavior',
              content: { maxSpeed: speed! },
            },
          ],
        },
      ],
      [{ name, x: 5, persistentUuid: 'placed' }, { name }, { name: 'Boat' }],
      { data: { variables: data } },
    );
    const signs = () => played.scene.getObjects(name) as TextRuntimeObject[];
    const boat = () => played.scene.getObjects('Boat')[0]!.getBehavior('Car') as TopDownMovementBehavior;
    return { ...played, signs, boat };
  };
  const old = await play('Sign', {
    price: 10,
    word: 'Hello',
    font: 'old.ttf',
    items: 'Rope Map',
    speed: 100,
  });
  const [touched] = old.signs();
  touched!.setText('Ada');
  for (const variables of [old.game.getVariables(), touched!.getVariables()]) {
    variables.get('Coins').setNumber(7);
    variables.get('Bag').getChild('Rope').setNumber(3);
    variables.get('Bag').removeChild('Map');
  }
  const save = JSON.stringify(createSave(old.game, ['default']));

  const now = await play('Board', {
    price: 12,
    word: 'Welcome',
    font: 'new.ttf',
    items: 'Rope Map Lamp',
    speed: 150,
  });
  await restoreSave(now.game, JSON.parse(save), ['default'], false);
  expect(now.signs().map((sign) => [sign.getText(), sign.getFontName(), sign.x])).toEqual([
    ['Ada', 'new.ttf', 5],
    ['Welcome', 'new.ttf', 0],
  ]);
  for (const variables of [now.game.getVariables(), now.signs()[0]!.getVariables()])
    expect(['Price', 'Coins', 'Bag'].map((name) => variables.get(name).toObject())).toEqual([
      12,
      7,
      { Rope: 3, Lamp: 1 },
    ]);
  expect(now.boat().getMaxSpeed()).toBe(150);
});

test('a save follows what an update moves, adds, removes and replaces in its scene', async () => {
  const gold = (value: number) => ({ initialVariables: [{ name: 'Gold', type: 'number', value }] });
  const notSaved = {
    name: 'Save',
    type: 'SaveState::SaveConfiguration',
    content: { defaultProfilePersistence: 'DoNotSave' },
  };
  const play = async (instances: InstanceData[], children: InstanceData[]) => {
    const house = {
      name: 'House',
      defaultVariant: { objects: [box('Door', 10, 10), box('Window', 10, 10)], instances: children },
    };
    const names = ['Hero', 'Wall', 'Gate', 'Coin', 'Chest'];
    const played = await playScene(
      [
        ...names.map((name) => box(name, 10, 10)),
        box('Cloud', 10, 10, notSaved),
        objects.Painted,
        { name: 'Home', type: 'Town::House' },
      ],
      [...instances, { name: 'Home', persistentUuid: 'home' }],
      { data: { eventsFunctionsExtensions: [{ name: 'Town', eventsBasedObjects: [house] }] } },
    );
    const { scene } = played;
    const find = (name: string) => scene.getObjects(name)[0]!;
    const look = () => ({
      ...Object.fromEntries(
        [...names, 'Cloud'].map((name) => [name, scene.getObjects(name).map(({ x }) => x)]),
      ),
      gold: find('Chest').getVariables().get('Gold').getAsNumber(),
      tile: (find('Painted') as SimpleTileMapRuntimeObject).getTileAtGridCoordinates(0, 0),
      children: (find('Home') as engine.CustomRuntimeObject).children
        .getAllInstances()
        .map(({ name, x }) => [name, x]),
    });
    return { ...played, find, look };
  };
  engine.registerObject('Town::House', engine.CustomRuntimeObject);
  const place = (name: string, persistentUuid: string, x: number, more = {}) => ({
    name,
    persistentUuid,
    x,
    ...more,
  });
  const old = await play(
    [
      place('Hero', 'hero', 100),
      place('Wall', 'wall', 200, { customSize: true, width: 50, height: 50 }),
      place('Gate', 'gate', 300),
      place('Coin', 'taken', 1),
      place('Coin', 'left', 2),
      place('Chest', 'chest', 5, gold(10)),
      place('Painted', 'ground', 0, { stringProperties: painting([[0]]) }),
    ],
    [place('Door', 'door', 1)],
  );
  old.find('Hero').setX(150);
  old.find('Coin').deleteFromScene();
  const save = JSON.stringify(createSave(old.game, ['default']));

  const now = await play(
    [
      place('Hero', 'replaced hero', 90),
      place('Wall', 'wall', 250, { customSize: true, width: 50, height: 50 }),
      place('Coin', 'taken', 1),
      place('Coin', 'left', 2),
      place('Coin', 'new', 3),
      place('Chest', 'chest', 5, gold(20)),
      place('Painted', 'ground', 0, { stringProperties: painting([[1]]) }),
      place('Cloud', 'cloud', 7),
    ],
    [place('Door', 'door', 2), place('Window', 'window', 3)],
  );
  await restoreSave(now.game, JSON.parse(save), ['default'], false);
  expect(now.look()).toEqual({
    Hero: [150],
    Wall: [250],
    Gate: [],
    Coin: [2, 3],
    Chest: [5],
    Cloud: [7],
    gold: 20,
    tile: 1,
    children: [
      ['Door', 2],
      ['Window', 3],
    ],
  });
});

test('objects that share an id are not taken for each other', async () => {
  const copies = ['Coin', 'Bomb'].map((name) => ({ ...box(name, 10, 10), persistentUuid: 'copied' }));
  const { game, scene } = await playScene(copies, [{ name: 'Coin' }, { name: 'Coin' }, { name: 'Bomb' }]);
  await restoreSave(game, createSave(game, ['default']), ['default'], false);
  expect(['Coin', 'Bomb'].map((name) => scene.getObjects(name).length)).toEqual([2, 1]);
});

/** Made by an earlier release. Replace it by none that is newer: players keep their saves for years. */
const olderSave = readFileSync(join(import.meta.dirname, 'olderSave.txt'), 'utf8');

test('a save of an earlier release loads, also where a behavior has got a property since', async () => {
  const bag = { name: 'Bag', type: 'structure', children: [{ name: 'Rope', type: 'number', value: 1 }] };
  const car = { name: 'Car', type: 'TopDownMovementBehavior::TopDownMovementBehavior' };
  const { game, scene, run } = await playScene(
    [{ ...box('Boat', 10, 10, car), variables: [bag] }, text('Sign', 'Hello', '')],
    [{ name: 'Boat' }, { name: 'Sign' }],
    { data: { variables: [bag] } },
  );
  const save = parseSave(olderSave);
  const { settings } = save.scenes[0]!.objects[0]!.behaviors[0]!.fields as { settings: { items: unknown[] } };
  settings.items = settings.items.filter((item) => !JSON.stringify(item).includes('acceleration'));
  await restoreSave(game, save, ['default'], false);
  const boat = scene.getObjects('Boat')[0]!;
  run(60);
  const movement = boat.getBehavior('Car') as TopDownMovementBehavior;
  expect([boat.getX(), movement.getAcceleration(), movement.getMaxSpeed()]).toEqual([
    expect.closeTo(101),
    400,
    100,
  ]);
  expect((scene.getObjects('Sign')[0] as TextRuntimeObject).getText()).toBe('Ada');
  expect([game, boat].map((owner) => owner.getVariables().get('Bag').toObject())).toEqual([
    { Rope: 3 },
    { Rope: 1, Map: 1 },
  ]);
});

test('a custom object has the properties and the children that were saved, and still updates them', async () => {
  const toggle = {
    name: 'Toggle',
    propertyDescriptors: [
      { name: 'Caption', type: 'String', value: 'Off' },
      { name: '_PropertyMapping', choices: [{ value: 'Label.Text=Caption' }] },
    ],
    defaultVariant: {
      objects: [{ name: 'Label', type: 'TextObject::Text' }],
      layers: [{ name: '' }],
      instances: [{ name: 'Label' }],
    },
  };
  engine.registerObject('Ui::Toggle', engine.CustomRuntimeObject);
  const { game, scene } = await playScene([{ name: 'Sound', type: 'Ui::Toggle' }], [{ name: 'Sound' }], {
    data: { eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [toggle] }] },
  });
  const getToggle = () => scene.getObjects('Sound')[0] as engine.CustomRuntimeObject;
  const getLabel = () => getToggle().children.getObjects('Label')[0] as TextRuntimeObject;
  getToggle().setProperty('Caption', 'On');
  getLabel().setText('Loud');
  await restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], false);
  expect(getLabel().getText()).toBe('Loud');
  getToggle().setProperty('Caption', 'Off');
  expect(getLabel().getText()).toBe('Off');
});

test('a custom behavior has the defaults of properties that are newer than a save', async () => {
  engine.registerBehavior('Tides::Float', engine.EventsBasedBehavior);
  const play = async (...names: string[]) => {
    const propertyDescriptors = names.map((name) => ({ name, value: `${name} at first` }));
    const float = { name: 'Float', propertyDescriptors, sharedPropertyDescriptors: propertyDescriptors };
    const { game, scene } = await playScene(
      [box('Boat', 10, 10, { name: 'Float', type: 'Tides::Float' })],
      [{ name: 'Boat' }],
      { data: { eventsFunctionsExtensions: [{ name: 'Tides', eventsBasedBehaviors: [float] }] } },
    );
    const getFloat = () => scene.getObjects('Boat')[0]!.getBehavior('Float') as engine.EventsBasedBehavior;
    return { game, getFloat };
  };
  const old = await play('Draft');
  old.getFloat().setProperty('Draft', 'deep');
  old.getFloat().setSharedProperty('Draft', 'low');
  const save = JSON.stringify(createSave(old.game, ['default']));

  const { game, getFloat } = await play('Draft', 'Mast');
  await restoreSave(game, JSON.parse(save), ['default'], false);
  const read = (name: string) => [getFloat().getProperty(name), getFloat().getSharedProperty(name)];
  expect(['Draft', 'Mast'].map(read)).toEqual([
    ['deep', 'low'],
    ['Mast at first', 'Mast at first'],
  ]);
});

test('a scene that had just resumed goes on in a larger window', async () => {
  const layers = [{ name: '', defaultCameraBehavior: 'top-left-anchored-if-never-moved' }];
  const { game, scene, run } = await playScene([], [], { scene: { layers } });
  scene.onResumed();
  const save = JSON.stringify(createSave(game, ['default']));
  run(1);
  game.setResolution(1600, 1200);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  expect([scene.hasJustResumed(), scene.getLayer('').toLayer(0, 0)]).toEqual([false, { x: 0, y: 0 }]);
});

test('the cursor is hidden again in a game that is loaded from its menu', async () => {
  const { game } = await playScene([], [], { data: { layouts: [{ name: 'Menu' }] } });
  game.showCursor(false);
  const save = JSON.stringify(createSave(game, ['default']));
  game.getSceneStack().replace('Menu');
  game.showCursor(true);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  expect(game.isCursorShown()).toBe(false);
});

test('no scene is left for what happens to its objects while a save replaces them', async () => {
  engine.registerBehavior(
    'Test::Mortal',
    class extends engine.RuntimeBehavior {
      override onDestroy(): void {
        engine.evtTools.scene.replaceScene(this.getScene(), 'Game over', true);
      }
    },
  );
  const hero = box('Hero', 10, 10, { name: 'Life', type: 'Test::Mortal' });
  const { game, run } = await playScene([hero], [{ name: 'Hero' }], {
    data: { layouts: [{ name: 'Game over' }] },
  });
  await restoreSave(game, createSave(game, ['default']), ['default'], false);
  run(1);
  expect(game.getSceneStack().getCurrentScene()?.getName()).toBe('Scene');
});

test('what the player has just done happens once, also where a load sets the frame back', async () => {
  const notSaved = {
    name: 'Save',
    type: 'SaveState::SaveConfiguration',
    content: { defaultProfilePersistence: 'DoNotSave' },
  };
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const getInput = (scene: engine.RuntimeScene) => scene.getObjects('Input')[0] as TextInputRuntimeObject;
  const seen: string[] = [];
  const { game, scene, run } = await playScene(
    [box('Card', 50, 50, notSaved, drag), { ...objects.Input, behaviors: [notSaved] }],
    [{ name: 'Card' }, { name: 'Input' }],
    {
      code: (scene) => () => {
        const card = scene.getObjects('Card')[0]!.getBehavior('Drag') as DraggableBehavior;
        if (card.wasJustDropped()) seen.push('dropped');
        if (getInput(scene).isSubmitted()) seen.push('submitted');
      },
    },
  );
  run(5);
  const save = JSON.stringify(createSave(game, ['default']));
  game.input.onMouseMove(20, 20);
  game.input.onMouseButtonPressed(0);
  run(5);
  game.input.onMouseButtonReleased(0);
  getInput(scene).submit();
  run(1);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  run(10);
  expect(seen).toEqual(['dropped', 'submitted']);
});

test('a save of an earlier release keeps what is anchored in place where its camera was moved', async () => {
  const layers = [{ name: '', defaultCameraBehavior: 'top-left-anchored-if-never-moved' }];
  const { game, scene } = await playScene([], [], { scene: { layers } });
  scene.getLayer('').setCameraX(500);
  const save = JSON.stringify(createSave(game, ['default']), (key, value) =>
    key === 'unmovedCenter' ? undefined : value,
  );
  const now = await playScene([], [], { scene: { layers } });
  now.game.setResolution(1000, 600);
  await restoreSave(now.game, JSON.parse(save), ['default'], false);
  expect(now.scene.getLayer('').getUnmovedView(false)).toEqual({
    left: -100,
    top: 0,
    right: 900,
    bottom: 600,
  });
});

test.each([5, 500])('"trigger once" goes on in a scene that is at frame %i', async (frame) => {
  const profile = { defaultProfilePersistence: 'DoNotSave', persistedInProfiles: 'player' };
  const play = async (frames: number) => {
    const hero = box(
      'Hero',
      10,
      10,
      { name: 'Save', type: 'SaveState::SaveConfiguration', content: profile },
      { name: 'Walk', type: 'TopDownMovementBehavior::TopDownMovementBehavior' },
    );
    const { game, scene, run } = await playScene([hero], [{ name: 'Hero' }]);
    run(frames);
    const getWalk = () => scene.getObjects('Hero')[0]!.getBehavior('Walk') as TopDownMovementBehavior;
    const trigger = (id: number) => getWalk().triggerOnce(id);
    return { game, run, trigger };
  };
  const triggerInTurn = ({ run, trigger }: Awaited<ReturnType<typeof play>>) => {
    trigger(1);
    run(50);
    trigger(2);
  };
  const old = await play(50);
  triggerInTurn(old);
  for (const profile of ['player', 'default']) {
    const save = JSON.stringify(createSave(old.game, [profile]));
    const now = await play(frame);
    // The save of the rest sets the frame of the scene, in which the hero stays.
    if (profile === 'default') triggerInTurn(now);
    await restoreSave(now.game, JSON.parse(save), [profile], false);
    now.run(1);
    expect([now.trigger(1), now.trigger(2)], `only what was false before: ${profile}`).toEqual([true, false]);
  }
});

ProjectHelper.initializePlatforms();
const names = ['Bonus', 'Coins', 'Gems', 'Lives', 'Waited'];
async function playEvents(events: JsonRecord[], objects: ObjectData[] = []) {
  const variables = names.map((name) => ({ name, type: 'number', value: 0 }));
  const instances = objects.map(({ name, persistentUuid = '' }) => ({ name, persistentUuid }));
  const played = await playScene(objects, instances, { scene: { variables } });
  const reload = (changed: JsonRecord[], changedObjects = objects) => {
    const project = ProjectHelper.createNewVNRTProject();
    project.load({
      layouts: [
        { name: 'Scene', variables, objects: changedObjects as object[] as JsonRecord[], events: changed },
      ],
      externalEvents: [{ name: 'Shared', events: [long, short, coins(1), gems(1)] }],
    });
    const shared = makeSharedSheets(project);
    const scene = generateSceneCode(project, project.getLayout('Scene'), new DiagnosticReport(), shared);
    for (const { code } of [...scene.sheets.map(({ sheet }) => sheet), scene])
      new Function('vnrt', code)(engine);
    played.scene.startEvents();
  };
  reload(events);
  const readValue = (name: string) => played.scene.getVariables().get(name).getAsNumber();
  const read = () => Object.fromEntries(names.map((name) => [name, readValue(name)]));
  return { ...played, reload, read };
}
const add = (name: string, value: number | string) => action('SetNumberVariable', name, '+', String(value));
const wait = (seconds: number, ...then: JsonRecord[]) =>
  when([condition('DepartScene')], [awaited(action('Wait', String(seconds))), ...then]);
const step = { variables: ['Step', 'Pace'].map((name) => ({ name, type: 'number', value: 1 })) };
const more = { variables: [{ name: 'More', type: 'number', value: 0 }, ...step.variables] };
const bonus = { variables: [{ name: 'Bonus', type: 'number', value: 0 }, ...step.variables] };
const short = { ...wait(0.2, add('Waited', 'Step * Pace + Bonus')), ...step };
const long = wait(1, add('Waited', 10));
const coins = (value: number) => when([once()], [add('Coins', value)]);
const gems = (value: number) => when([once()], [], when([], [add('Gems', value)]));
const lives = { ...when([once()], [add('Lives', 'Step')]), ...step };

test.each<[string, JsonRecord[], { Lives?: number; Waited?: number }, isOld?: boolean]>([
  ['unchanged, by a game without hashes', [short, long, gems(1), coins(1)], {}, true],
  ['added and moved', [lives, long, short, coins(1), gems(1)], { Lives: 1 }],
  ['changed', [wait(0.2, add('Waited', 2)), long, lives, gems(5), coins(5)], { Lives: 1, Waited: 2 }],
  ['given variables', [{ ...wait(0.2, add('Waited', 'More + Step')), ...more }, long, gems(1), coins(1)], {}],
  ['given a variable of a name that they use', [{ ...short, ...bonus }, long, gems(1), coins(1)], {}],
  ['moved into a linked sheet', [lives, event('link', [], [], { target: 'Shared' })], { Lives: 1 }],
  ['removed', [long, coins(1), gems(1)], { Waited: 0 }],
])('a save and a running game go on where events were %s', async (_, events, changes, isOld) => {
  const old = await playEvents([short, long, gems(1), coins(1)]);
  old.run(5);
  const save = JSON.stringify(createSave(old.game, ['default']), (key, value) =>
    isOld && key === 'eventHashes' ? undefined : value,
  );
  const updated = await playEvents(events);
  await restoreSave(updated.game, JSON.parse(save), ['default'], false);
  updated.run(10);
  const expected = { Bonus: 0, Coins: 1, Gems: 1, Lives: 0, Waited: 1, ...changes };
  expect(updated.read()).toEqual(expected);
  old.reload(events);
  old.run(10);
  expect(old.read()).toEqual(expected);
});

test.each([
  ['a battle or a menu', 'PushScene', '"Menu"'],
  ['the end of the game', 'Quit', ''],
])('a save leads back to its scene, not on to %s', async (_, type, parameter) => {
  const leave = when([once()], [add('Waited', 1), action(type, parameter)]);
  const { game, scene, run } = await playEvents([leave]);
  let save = '';
  scene.runAtEndOfStep(() => {
    save = JSON.stringify(createSave(game, ['default']));
  });
  run(1);
  const later = await playEvents([leave]);
  await restoreSave(later.game, JSON.parse(save), ['default'], false);
  expect(later.scene.request).toBeNull();
  later.run(3);
  expect(later.read()['Waited']).toBe(1);
});

test('after a load, events start their music anew, and once', async () => {
  vi.stubGlobal(
    'Audio',
    class {
      play = async () => {};
      pause() {}
      removeAttribute() {}
      load() {}
    },
  );
  const song = { kind: 'audio', name: 'song', file: 'data:audio/wav,' };
  const { game, scene, run } = await playScene([], [], {
    data: { resources: { resources: [song] } },
    code: () => () => play(1),
  });
  const play = (channel: number) =>
    engine.evtTools.sound.playMusicOnChannel(scene, 'song', channel, true, 100, 1);
  play(2);
  run(5);
  const save = JSON.stringify(createSave(game, ['default']));
  run(5);
  play(2);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  const getSongs = () => [1, 2].map((channel) => game.sounds.getOnChannel('music', channel));
  const isSame = (songs: ReturnType<typeof getSongs>) =>
    getSongs().map((each, index) => each === songs[index]);
  const restored = getSongs();
  run(1);
  play(2);
  expect(isSame(restored)).toEqual([false, false]);
  const started = getSongs();
  run(1);
  expect(isSame(started)).toEqual([true, true]);
  vi.unstubAllGlobals();
});

const dive = (...divers: string[]) => {
  const move = (by: string) => divers.map((name) => action('SetX', name, '+', by));
  return when(
    [condition('DepartScene')],
    [...move('1'), awaited(action('Wait', '0.2')), ...move('10'), add('Waited', 1)],
  );
};
test.each<[string, string, JsonRecord[]]>([
  ['was renamed', 'Tern', [dive('Tern')]],
  ['shares its name with a variable now', 'Bonus', [always(add('Gems', 'Bonus')), dive('Bonus')]],
  ['was joined by another', 'Bonus', [dive('Gull', 'Bonus')]],
])('events that wait go on with an object that %s', async (_, name, events) => {
  const declare = (diver: string): ObjectData[] => [
    { ...box(diver, 1, 1), persistentUuid: 'diver' },
    { ...box('Gull', 1, 1), persistentUuid: 'gull' },
  ];
  const old = await playEvents([dive('Bonus')], declare('Bonus'));
  old.run(5);
  const save = JSON.stringify(createSave(old.game, ['default']));
  const updated = await playEvents(events, declare(name));
  await restoreSave(updated.game, JSON.parse(save), ['default'], false);
  if (name !== 'Bonus') old.scene.renameObjects(new Map([['Bonus', declare(name)[0]!]]));
  old.reload(events, declare(name));
  for (const { run, read, scene } of [updated, old]) {
    run(10);
    expect(read()).toMatchObject({ Waited: 1 });
    expect([name, 'Gull'].map((each) => scene.getObjects(each)[0]!.getX())).toEqual([11, 0]);
  }
});

test.each([
  ['now', ['function', 'instances', 'loading']],
  ['by an earlier release', ['function', 'loading']],
])('events that wait for functions go on in a game saved %s', async (when, resumed) => {
  const { ManualTask, PromiseTask, TaskGroup, WaitTask } = engine;
  const seen: string[] = [];
  const names = ['function', 'instances', 'saving', 'refused', 'endless', 'loading', 'others'];
  const play = async () => {
    const waits: Record<string, (task: engine.AsyncTask) => void> = {};
    const played = await playScene([], [], {
      code(scene) {
        for (const name of names) {
          const wait = scene.registerContinuation(name, () => seen.push(name));
          waits[name] = (task) => wait(task, {});
        }
        return () => {};
      },
    });
    const callFunction = (inside: engine.AsyncTask) => {
      const end = new ManualTask();
      played.scene.runAfter(inside, () => end.resolve(), end);
      return end;
    };
    return { ...played, waits, callFunction };
  };
  const never = () => new PromiseTask(new Promise(() => {}));
  const old = await play();
  const instances = new TaskGroup();
  instances.add(old.callFunction(new WaitTask(9)));
  const refused = new ManualTask();
  refused.resolve(null);
  old.waits['function']!(old.callFunction(new WaitTask(9)));
  old.waits['instances']!(instances);
  old.waits['saving']!(old.callFunction(old.callFunction(never())));
  old.waits['refused']!(refused);
  old.waits['endless']!(new ManualTask());
  const save = JSON.stringify(createSave(old.game, ['default']), (key, value) =>
    when !== 'now' && key === 'tasks' ? undefined : value,
  );

  const now = await play();
  const load = new ManualTask();
  now.waits['loading']!(now.callFunction(load));
  now.waits['others']!(now.callFunction(new WaitTask(0)));
  await restoreSave(now.game, JSON.parse(save), ['default'], false, load);
  load.resolve();
  now.run(3);
  expect(seen.sort()).toEqual(resumed);
});

test('a load waits for the objects that an action had preloaded, and events for those it was loading', async () => {
  const apart = (name: string, persistentUuid: string) => ({
    ...box(name, 10, 10),
    persistentUuid,
    usedResources: [{ name: persistentUuid }],
  });
  const data = {
    resources: { resources: ['boss', 'crate'].map((name) => ({ kind: 'image', name, file: name })) },
  };
  const seen: string[] = [];
  const play = async (name: string, instances: InstanceData[]) => {
    let wait = (_: engine.AsyncTask) => {};
    const played = await playScene([apart(name, 'boss'), apart('Crate', 'crate')], instances, {
      data,
      code(scene) {
        const start = scene.registerContinuation('crate', () => seen.push('Crate'));
        wait = (task) => start(task, {});
        return () => {};
      },
    });
    return { ...played, wait };
  };
  const old = await play('Boss', [{ name: 'Boss' }]);
  old.wait(engine.evtTools.objects.preload(old.scene, new Map([['Crate', []]])));
  const save = JSON.stringify(createSave(old.game, ['default']));

  const { game, run } = await play('Chief', []);
  const { resources } = game;
  const [boss, crate] = game.findScene('Scene')!.objects!;
  resources.setLoader('image', { load: () => new Promise((done) => setTimeout(done)), unload: () => {} });
  await restoreSave(game, JSON.parse(save), ['default'], false);
  run(1);
  expect([resources.isObjectLoaded(boss!), resources.isObjectLoaded(crate!), seen]).toEqual([
    true,
    false,
    [],
  ]);
  await expect.poll(() => resources.isObjectLoaded(crate!)).toBe(true);
  run(1);
  expect(seen).toEqual(['Crate']);
});

test('a child of a variable can be left out of saves, or be in those of another profile', async () => {
  const { game, scene } = await playScene([], [], {
    scene: { variables: [{ name: 'Player', type: 'structure', children: [] }] },
  });
  const player = scene.getVariables().get('Player');
  const save = (profile: string) => JSON.parse(JSON.stringify(createSave(game, [profile])));
  const set = (value: number) => {
    for (const name of ['Gold', 'Volume']) player.getChild(name).setNumber(value);
  };
  set(1);
  const old = save('default');
  configuration.variables.set(player.getChild('Volume'), ['options']);
  const [own, options] = [save('default'), save('options')];
  const load = async (state: typeof old, profile: string) => {
    set(2);
    await restoreSave(game, state, [profile], false);
    return player.toObject();
  };
  expect([await load(own, 'default'), await load(old, 'default')]).toEqual(
    Array(2).fill({ Gold: 1, Volume: 2 }),
  );
  player.getChild('Gold').setNumber(3);
  await restoreSave(game, options, ['options'], false);
  expect(player.toObject()).toEqual({ Gold: 3, Volume: 1 });
});

test('a game whose scenes lose their events on the way stays as it is', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const data = { properties: { sceneResourcesPreloading: 'never' }, layouts: [{ name: 'Cave' }] };
  const { game: old } = await playScene([], [], { data });
  await old.loadScene(old.findScene('Cave')!);
  old.getSceneStack().push('Cave');
  const save = createSave(old, ['default']);

  const { game } = await playScene([], [], { data });
  game.resources.loadEvents = () => Promise.reject(new Error('offline'));
  await expect(restoreSave(game, save, ['default'], false)).rejects.toThrow('Cave');
  expect(game.getSceneStack()._stack.map((scene) => scene.getName())).toEqual(['Scene']);
  vi.restoreAllMocks();
});
