// @vitest-environment happy-dom
import type { ObjectData } from '@core/tables/savedFormat';
import { expect, test, vi } from 'vitest';
import type { DraggableBehavior } from '../../../behaviors/DraggableBehavior';
import { EffectList } from '../../../effects/EffectList';
import type { RuntimeObject } from '../../../objects/RuntimeObject';
import type { SpriteRuntimeObject } from '../../../objects/sprite/SpriteRuntimeObject';
import type { TextRuntimeObject } from '../../../objects/TextRuntimeObject';
import { Timers } from '../../../scene/Timer';
import { objects, painting, tiledMap } from '../../../testing/extensionObjects';
import { body, cube, playCubes } from '../../../testing/playCubes';
import { box, playScene } from '../../../testing/playScene';
import type { Model3DRuntimeObject } from '../../3D/Model3DRuntimeObject';
import '../../3D/Model3DRuntimeObject';
import { FieldReader, FieldWriter } from '../../internal/savedFields';
import '../../NavMeshPathfinding/NavMeshCharacterRuntimeBehavior';
import type { AbstractTileMapRuntimeObject } from '../../TileMap/AbstractTileMapRuntimeObject';
import '../../TileMap/simpletilemapruntimeobject';
import '../../TileMap/tilemapruntimeobject';
import '../../TweenBehavior/tweenruntimebehavior';
import type { VoxelWorldRuntimeObject } from '../../Voxel/voxelworldruntimeobject';
import '../../Voxel/voxelworldruntimeobject';
import { InstanceChanges, readInstance } from './instanceState';

const size = 100;
const files = vi.hoisted(() => ({ map: {} }));
vi.mock('../../../resources/loadFile', () => ({ loadFile: async () => JSON.stringify(files.map) }));

const writer = new FieldWriter(() => undefined);
const reader = new FieldReader(new Map(), () => undefined);

/** The instance of its owner, and the same one of another player. */
async function share<Shared extends RuntimeObject>(object: ObjectData) {
  const cells = Array.from({ length: size }, () => Array.from({ length: size }, () => 0));
  files.map = tiledMap(
    size,
    cells.flat().map((id) => id + 1),
  );
  const data = { resources: { resources: [{ kind: 'tilemap', name: 'map', file: 'map.json' }] } };
  const instances = [1, 2].map(() => ({ name: object.name, stringProperties: painting(cells) }));
  const { scene, run } = await playScene([object], instances, { data });
  const [own, other] = scene.getAllInstances() as [Shared, Shared];
  const changes = new InstanceChanges();
  const send = (isWhole = false) => {
    const values = changes.pick(own, writer, { isWhole, hasBehaviors: true }, () => true);
    const received = JSON.parse(JSON.stringify(values ?? {}));
    readInstance(other, received, writer, reader);
    reader.finish();
    return received;
  };
  /** Returns how many characters the pieces of each message had. */
  const tell = (messages: number, isWhole = false) =>
    Array.from({ length: messages }, () => JSON.stringify(send(isWhole).pieces ?? '').length);
  return { own, other, changes, run, send, tell };
}

test.each([objects.Painted, objects.Tiled])('others see the changed tiles of a $type', async (object) => {
  const { own, other, changes, tell } = await share<AbstractTileMapRuntimeObject>(object);
  const look = (map: AbstractTileMapRuntimeObject) => [map.map?.toJSObject(), map.x, map.getWidth()];
  expect(Math.max(...tell(2, true))).toBe(2);
  own.removeTileAtGridCoordinates(70, 20);
  own.setTileAtGridCoordinates(1, 3, 4);
  own.flipTileOnYAtGridCoordinates(3, 4, true);
  tell(1);
  expect(look(other)).toEqual(look(own));
  expect(tell(3).at(-1)).toBe(2);

  // All tiles move, which is too much for one message.
  own.setTileAtGridCoordinates(1, -2, 5);
  expect(Math.max(...tell(60))).toBeLessThan(6000);
  expect(look(other)).toEqual(look(own));
  expect(tell(1)).toEqual([2]);

  // What the events of the other player did is corrected, and somebody new gets everything.
  other.removeTileAtGridCoordinates(50, 50);
  tell(20, true);
  expect(look(other)).toEqual(look(own));
  other.removeTileAtGridCoordinates(50, 50);
  changes.repeat();
  tell(60);
  expect(look(other)).toEqual(look(own));

  const before = look(other);
  const name = `${other.map?.getTileLayers()[0]?.id} 0 0`;
  const piece = other.readPiece(name)!;
  for (const nonsense of [null, [1, 2], piece.with(0, 1e9), piece.with(0, 0), piece.with(5, 0.5)])
    other.writePiece(name, nonsense);
  for (const place of ['nothing', name.replace(' 0', ' 3'), name.replace(' 0', ' -16')])
    other.writePiece(place, piece.with(5, -1));
  expect(look(other)).toEqual(before);
});

test('others see the changed blocks of a voxel world', async () => {
  const world = { name: 'World', type: 'Voxel::VoxelWorld', content: { terrainStyle: 'hills', seed: 1 } };
  const { own, other, tell } = await share<VoxelWorldRuntimeObject>(world);
  const look = ({ grid }: VoxelWorldRuntimeObject) => [grid.edits.pack(), grid.getGround(40, 40)];
  own.fillBlocks(-20, 0, 0, 20, 3, 3, 'brick');
  expect(tell(4).at(-1)).toBe(2);
  expect(look(other)).toEqual(look(own));
  other.writePiece('0 0 0', [[0, 0, 0, 7, 7]]);
  other.writePiece('nothing', null);
  expect(look(other)).toEqual(look(own));

  own.regenerate(7, false);
  tell(4);
  expect(look(other)).toEqual(look(own));
  expect(own.grid.edits.pack()).toEqual([]);

  // Nobody can fill the memory of others, who still see what is changed where something was.
  own.setBlock(0, 0, 3, 'brick');
  tell(4);
  for (let x = 100; x < 30_000; x++) other.writePiece(`${x} 0 0`, [x, 0, 0, 4096, 1]);
  expect(other.grid.edits.getKeys().length).toBeLessThan(20_000);
  own.setBlock(0, 0, 4, 'brick');
  tell(4);
  expect(other.getBlockAt(0, 0, 4)).toBe('brick');
});

test('others hear what events do to animations and timers, but not that time goes by', async () => {
  const directions = [
    { looping: true, timeBetweenFrames: 0.1, sprites: ['a', 'b', 'c'].map((image) => ({ image })) },
  ];
  const coin = { name: 'Coin', type: 'Sprite', animations: [{ name: 'Spin', directions }, { directions }] };
  const { own, other, run, send } = await share<SpriteRuntimeObject>(coin);
  /** The fields that are told in each of some frames. */
  const listTold = (frames: number, act = () => {}) =>
    Array.from({ length: frames }, () => {
      run(1);
      act();
      return Object.keys(send().fields ?? {}).join();
    });
  const look = (object: SpriteRuntimeObject) => [
    object.getAnimationIndex(),
    object.isAnimationPaused(),
    object.getAnimationElapsedTime().toFixed(3),
    object.getTimerElapsedTime('Age').toFixed(3),
  ];
  own.resetTimer('Age');
  listTold(10);
  expect(new Set(listTold(40))).toEqual(new Set(['']));

  for (const [field, act] of [
    ['animator', () => own.setAnimationFrame((own.getAnimationFrame() + 1) % 3)],
    ['animator', () => own.setAnimationElapsedTime(0.15)],
    ['animator', () => own.setAnimationIndex(1)],
    ['animator', () => own.pauseAnimation()],
    ['animator', () => own.resumeAnimation()],
    ['_timers', () => own.resetTimer('Age')],
    ['_timers', () => own.pauseTimer('Age')],
    ['_timers', () => own.resumeTimer('Age')],
  ] as const) {
    expect([String(act), listTold(1, act)]).toEqual([String(act), [field]]);
    expect(look(other)).toEqual(look(own));
    expect(listTold(20).at(-1)).toBe('');
    expect(look(other)).toEqual(look(own));
  }

  // Events that hold the time are told of once, and so is that they have let it go.
  const hold = () => {
    own.resetTimer('Age');
    own.setAnimationElapsedTime(0.15);
  };
  expect(listTold(20, hold).at(-1)).toBe('');
  expect(listTold(1)).toEqual(['_timers,animator']);
  expect(look(other)).toEqual(look(own));
});

test('others see where a text wraps and how long a model blends, once events have set it', async () => {
  const text = await share<TextRuntimeObject>({ name: 'Text', type: 'TextObject::Text' });
  text.own.setWrappingWidth(60);
  text.send();
  expect(text.other.getWrappingWidth()).toBe(60);
  text.own.setWrapping(false);
  text.send();
  expect(text.other.isWrapping()).toBe(false);

  const animations = [{ name: 'Walk' }, { name: 'Run' }];
  const model = await share<Model3DRuntimeObject>({
    name: 'Figure',
    type: 'Scene3D::Model3DObject',
    content: { animations },
  });
  const play = vi.fn();
  model.other.setPlayer({ play, advance() {}, hasEnded: () => false });
  model.own.setCrossfadeDuration(0.5);
  model.own.setAnimationIndex(1);
  model.send();
  expect(play).toHaveBeenLastCalledWith(animations[1], 0.5);
});

test('others take no number that a game can not show', async () => {
  const platformer = { name: 'Run', type: 'PlatformBehavior::PlatformerObjectBehavior' };
  const { own, other, run, send } = await share(box('Hero', 20, 40, platformer));
  const look = ({ x, behaviors: [behavior] }: RuntimeObject) => [x, Reflect.get(behavior!, 'settings')];
  const before = JSON.stringify(look(other));
  own.setX(1e300);
  Object.assign(Reflect.get(own.behaviors[0]!, 'settings'), { deceleration: -1e308 });
  send(true);
  expect(JSON.stringify(look(other))).toBe(before);
  own.setX(500);
  // Custom behaviors keep times like this one, in milliseconds.
  const settings = { deceleration: -1e9, jumpSpeed: 1e9, usedAt: Date.UTC(2050, 0), ratio: 1 };
  Object.assign(Reflect.get(own.behaviors[0]!, 'settings'), settings);
  send(true);
  run(10);
  expect(look(other)).toMatchObject([500, { deceleration: -1e9, usedAt: settings.usedAt }]);
  for (const ratio of [Number.POSITIVE_INFINITY, 2]) {
    Object.assign(Reflect.get(own.behaviors[0]!, 'settings'), { ratio });
    send(true);
    expect(look(other)).toMatchObject([500, { ratio }]);
  }
});

test('others take no list that breaks their game', async () => {
  const { own, other, run, send } = await share(box('Hero', 20, 40));
  own.resetTimer('Reload');
  own.addForce(60, 0, 1);
  send();
  run(1);
  const look = () => [other.getTimerElapsedTime('Reload') > 0, other.getX() > 0, other.effects.effects];
  expect(look()).toEqual([true, true, []]);

  const reference = { $: 'object', id: '' };
  const record = (...items: unknown[]) => ({ $: 'record', items });
  const instance = (className: string, fields: object) => ({ $: 'instance', className, fields });
  const timers = (items: unknown, more = {}) => ({
    _timers: instance('Timers', { items: { $: 'dictionary', items, ...more } }),
  });
  const manyTimers = new Timers();
  for (let i = 0; i < 4000; i++) manyTimers.start(String(i));
  const forces = (list: unknown) => ({ forces: instance('Forces', { forces: list, x: 1, y: 1 }) });
  for (const fields of [
    timers([['Reload', 5]]),
    timers([['Reload', reference]]),
    timers([['Reload', 5]], { fields: {} }),
    timers([5]),
    timers(null),
    forces([5]),
    forces([record()]),
    forces([record(['x', 1], ['y', 1], ['multiplier', 1], [['x'], 'far'])]),
    forces(null),
    { forces: instance('Forces', { forces: [], x: 0, y: 0, getSaveState: 1 }) },
    { effects: instance('EffectList', { effects: [record(['name', 'Glow'])] }) },
    { forces: reference, _timers: reference },
    { _timers: writer.encode(manyTimers) },
  ]) {
    readInstance(other, { fields }, writer, reader);
    run(1);
    const sent = JSON.stringify(fields).slice(0, 200);
    expect([sent, ...look()]).toEqual([sent, true, true, []]);
  }

  const note = other.getVariables().get('Note');
  for (const value of ['short', 'x'.repeat(900_000)])
    readInstance(other, { variables: { Note: value } }, writer, reader);
  expect(note.getAsString()).toBe('short');

  // The same for an instance that has none yet.
  const { other: idle, run: wait } = await share(box('Hero', 20, 40));
  readInstance(idle, { fields: { forces: reference, _timers: reference } }, writer, reader);
  wait(1);
  expect([Reflect.get(idle, 'forces'), idle._timers]).toEqual([null, null]);
});

test('others take nothing into a behavior that breaks their events, or what they send', async () => {
  const tween = { name: 'Tween', type: 'Tween::TweenBehavior' };
  const platformer = { name: 'Run', type: 'PlatformBehavior::PlatformerObjectBehavior' };
  const { own, other, run, send } = await share(box('Hero', 20, 40, tween, platformer));
  type Tweens = Record<'exists' | 'isPlaying', (id: string) => boolean> & {
    addPositionXTween(id: string, to: number, easing: string, seconds: number, deletes: boolean): void;
  };
  const [its, copy] = [own, other].map(({ behaviors }) => behaviors[0] as unknown as Tweens);
  its!.addPositionXTween('Go', 500, 'linear', 10, false);
  run(1);
  const { behaviors } = send(true);
  const { tweens } = behaviors.Tween.fields;
  const { settings } = behaviors.Run.fields;
  const look = () => [copy!.exists('Go'), copy!.isPlaying('Go'), writer.write(other.behaviors[1]!)];
  const before = JSON.stringify(look());
  expect(look().slice(0, 2)).toEqual([true, true]);

  const { names: _, ...incomplete } = tweens[0].fields;
  const change = (act: (member: [string, unknown]) => unknown) => ({
    ...settings,
    items: settings.items.map(act),
  });
  const knowing = new FieldReader(new Map([['hero', other]]), () => undefined);
  for (const [name, fields] of [
    ['Tween', { tweens: [5] }],
    ['Tween', { tweens: [{ $: 'record', items: [['identifier', 'Go']] }] }],
    ['Tween', { tweens: [{ ...tweens[0], fields: incomplete }] }],
    ['Tween', { tweens: [{ ...tweens[0], fields: { ...tweens[0].fields, ease: 5 } }] }],
    ['Run', { floor: { $: 'object', id: 'hero' } }],
    ['Run', { floor: { $: 'behavior', id: 'hero', name: 'Tween' } }],
    ['Run', { platformsBelow: [{ $: 'object', id: 'hero' }] }],
    ['Run', { settings: { ...settings, items: [] } }],
    ['Run', { settings: change(([member]) => [member, { $: 'number', text: '-1e308' }]) }],
    ['Run', { settings: change(([member]) => [member, { $: 'object', id: '' }]) }],
  ] as const) {
    readInstance(other, { behaviors: { [name]: { isActive: true, fields } } }, writer, knowing);
    expect([JSON.stringify(fields), JSON.stringify(look())]).toEqual([JSON.stringify(fields), before]);
  }
});

test('others take no motion that leaves an object without a body', async () => {
  const { get, play } = await playCubes([cube('Crate', [50, 50, 50], [0, 0, 500], body())]);
  play(0.1);
  const still = { x: 0, y: 0, z: 0 };
  const state = writer.encode({ linear: still, turn: still });
  const values = { behaviors: { Physics3D: { isActive: true, fields: {}, state } } };
  readInstance(get('Crate'), values, writer, reader);
  reader.finish();
  play(0.5);
  expect(get('Crate').getZ()).toBeLessThan(400);
});

test('others change only the settings that events can change, or take what the game has on an instance', async () => {
  const walk = { name: 'Walk', type: 'NavMeshPathfinding::NavMeshCharacterBehavior' };
  const { scene } = await playScene(
    [box('Hero', 20, 40, walk)],
    [{ name: 'Hero' }, { name: 'Hero', behaviorOverridings: [{ ...walk, content: { radius: 30 } }] }],
  );
  const [hero] = scene.getObjects('Hero');
  const look = () => Reflect.get(hero!.behaviors[0]!, 'properties');
  const send = (settings: object) => {
    const fields = { properties: writer.encode(settings) };
    readInstance(hero!, { behaviors: { Walk: { isActive: true, fields } } }, writer, reader);
  };
  const { radius, avoidanceSightRange } = look();
  send({ radius: 1e9, avoidanceSightRange: 1e9, maxSpeed: 70 });
  expect(look()).toMatchObject({ radius, avoidanceSightRange, maxSpeed: 70 });
  send({ radius: 30 });
  expect(look()).toMatchObject({ radius: 30 });
});

test('others see the properties of a behavior that another build of the game has changed', async () => {
  const platformer = { name: 'Run', type: 'PlatformBehavior::PlatformerObjectBehavior' };
  const { own, other, send } = await share(box('Hero', 20, 40, platformer));
  const [its, copy] = [own, other].map(({ behaviors }) => Reflect.get(behaviors[0]!, 'settings'));
  const { gravity } = copy;
  delete its.jumpSpeed;
  Object.assign(copy, { jumpSpeed: 7, title: 'Hero' });
  Object.assign(its, { maxSpeed: 30, gravity: 'low', rank: 'high' });
  send(true);
  const shown = Reflect.get(other.behaviors[0]!, 'settings');
  expect(shown).toMatchObject({ maxSpeed: 30, gravity, rank: 'high', jumpSpeed: 7, title: 'Hero' });
});

test('a player who was given an instance can tell the others of it, whatever its owner had sent', async () => {
  const { other } = await share({ name: 'Painter', type: 'PrimitiveDrawing::Drawer' });
  const tell = () =>
    new InstanceChanges().pick(other, writer, { isWhole: true, hasBehaviors: true }, () => true);
  const hooks = { getSaveState: 1, onRestored: 1, getTimelessState: 1 };
  const brush = writer.encode({ ...Reflect.get(other, 'brush'), ...hooks });
  const shapes = ['Forces', 'Timer'].map((className) => ({ $: 'instance', className, fields: hooks }));
  for (const fields of [{ brush }, { shapes }]) {
    readInstance(other, { fields }, writer, reader);
    reader.finish();
    expect(tell()?.fields?.['shapes']).toEqual([]);
  }
});

test('others see forces, timers and effects that events have added', async () => {
  const { own, other, send } = await share(box('Hero', 20, 40));
  own.addForce(60, 0, 0.5);
  own.addForce(0, 30, 1);
  own.resetTimer('Reload');
  own.effects.add({ name: 'Glow', effectType: 'Glow', doubleParameters: { size: 3 } });
  send();
  const look = ({ effects, _timers }: RuntimeObject) => [effects.effects, _timers?.names()];
  expect(look(other)).toEqual(look(own));
  expect(Reflect.get(other, 'forces')).toEqual(Reflect.get(own, 'forces'));

  // Each effect takes time: nobody can add more than a game can draw, to one instance or to many.
  const tint = { name: 'Tint', effectType: 'Tint' };
  const { scene } = await playScene(
    [{ ...box('Crab', 20, 40), effects: [tint] }],
    Array.from({ length: 200 }, () => ({ name: 'Crab' })),
  );
  const crabs = scene.getAllInstances();
  const countEffects = () => crabs.reduce((sum, { effects }) => sum + effects.effects.length, 0);
  for (const count of [1000, 2]) {
    const effects = writer.encode(new EffectList(Array(count).fill(tint)));
    for (const crab of crabs) readInstance(crab, { fields: { effects } }, writer, reader);
  }
  expect(countEffects()).toBe(250);
  readInstance(crabs[0]!, { fields: { effects: writer.encode(new EffectList()) } }, writer, reader);
  expect(countEffects()).toBe(248);
});

test('what was dropped just now was not dropped by the other players', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { own, other, run, send } = await share(box('Card', 20, 40, drag));
  const wasDropped = ({ behaviors }: RuntimeObject) => (behaviors[0] as DraggableBehavior).wasJustDropped();
  other.setX(500);
  const { input } = own.getGame();
  input.onMouseMove(10, 10);
  input.onMouseButtonPressed(0);
  run(1);
  input.onMouseButtonReleased(0);
  const seen: boolean[] = [];
  own.getScene().runAtEndOfStep(() => {
    seen.push(wasDropped(own), wasDropped(other));
    send(true);
    seen.push(wasDropped(other));
  });
  run(1);
  expect(seen).toEqual([true, false, false]);
});

test('"trigger once" goes by what the events of this player have done', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { own, other, run, send } = await share(box('Card', 20, 40, drag));
  const [its, copy] = [own, other].map(({ behaviors }) => behaviors[0]!);
  its!.triggerOnce(1);
  const told = its!.onceTriggers;
  run(5);
  expect(copy!.triggerOnce(1)).toBe(true);
  const { behaviors } = send(true);
  // Others can send it all the same.
  const onceTriggers = writer.encode(told)!;
  readInstance(other, { behaviors: { Drag: { isActive: true, fields: { onceTriggers } } } }, writer, reader);
  run(1);
  expect([copy!.triggerOnce(1), behaviors.Drag.fields.onceTriggers]).toEqual([false, undefined]);
});
