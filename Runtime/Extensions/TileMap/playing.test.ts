import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { afterEach, expect, test, vi } from 'vitest';
import type { PlatformerObjectBehavior } from '../../behaviors/platformer/PlatformerObjectBehavior';
import { hotReload } from '../../debugger/hotReload/hotReload';
import { moveChangedInstance } from '../../debugger/hotReload/moveChangedInstance';
import { objects, painting, tiledMap } from '../../testing/extensionObjects';
import { near } from '../../testing/near';
import { box, playScene } from '../../testing/playScene';
import type { Physics2RuntimeBehavior } from '../Physics2Behavior/physics2runtimebehavior';
import '../Physics2Behavior/physics2runtimebehavior';
import type { AbstractTileMapRuntimeObject } from './AbstractTileMapRuntimeObject';
import './simpletilemapruntimeobject';
import './tilemapcollisionmaskruntimeobject';
import './tilemapruntimeobject';

const files = vi.hoisted(() => ({ map: {} }));
vi.mock('../../resources/loadFile', () => ({ loadFile: async () => JSON.stringify(files.map) }));
afterEach(() => vi.restoreAllMocks());

/** Painted, and as a Tiled map. Tile 1 collides. */
async function play(rows: number[][], shown: ObjectData[], instances: InstanceData[], more = {}) {
  files.map = tiledMap(
    rows[0]!.length,
    rows.flat().map((id) => id + 1),
    more,
  );
  const data = { resources: { resources: [{ kind: 'tilemap', name: 'map', file: 'map.json' }] } };
  const played = await playScene(
    shown,
    instances.map((instance) => ({ ...instance, stringProperties: painting(rows) })),
    { data },
  );
  const [first, second] = played.scene.getAllInstances();
  return { ...played, map: first as AbstractTileMapRuntimeObject, other: second! };
}

const hero = box('Hero', 20, 30, { name: 'Legs', type: 'PlatformBehavior::PlatformerObjectBehavior' });
const asPlatform = (object: ObjectData, content = {}): ObjectData => ({
  ...object,
  behaviors: [{ name: 'Platform', type: 'PlatformBehavior::PlatformBehavior', content }],
});
test.each([objects.Painted, objects.Tiled, objects.Mask])(
  'a platformer runs over the tiles of $type until a wall',
  async (object) => {
    const rows = [
      [-1, 0, -1, -1, -1, -1, -1, 1],
      [-1, 0, -1, -1, -1, -1, -1, 1],
      [1, 1, 1, 1, 1, 1, 1, 1],
    ];
    const { other, run } = await play(
      rows,
      [asPlatform(object), hero],
      [
        { name: object.name, x: 100, y: 100, customSize: true, width: 256, height: 96 },
        { name: 'Hero', x: 100, y: 50 },
      ],
    );
    const legs = other.getBehavior('Legs') as PlatformerObjectBehavior;
    for (let frame = 0; frame < 120; frame++) {
      legs.simulateRightKey();
      run(1);
    }
    expect([Math.round(other.x), Math.round(other.y), legs.isOnFloor()]).toEqual([
      100 + 7 * 32 - 20,
      100 + 64 - 30,
      true,
    ]);
  },
);

const whole = Array<number>(9).fill(1);
const from = (column: number) => whole.map((tile, index) => (index < column ? -1 : tile));
test.each<[string, number[][], [x: number, y: number], number]>([
  ['keeps its floor in front of stairs', [from(5), from(2), whole], [5, 30], 34],
  ['lands on a ledge just below one that it touches', [from(6).reverse(), whole], [70, -10], 2],
  ['falls out of a thick platform', [whole, whole], [5, -10], 215],
])('on a map to jump through, a platformer %s', async (_, rows, [x, y], endY) => {
  const { other, run } = await play(
    rows,
    [asPlatform(objects.Painted, { platformType: 'JumpThru' }), hero],
    [
      { name: 'Painted', customSize: true, width: 288, height: 32 * rows.length },
      { name: 'Hero', x, y },
    ],
  );
  for (let frame = 0; frame < 40; frame++) {
    (other.getBehavior('Legs') as PlatformerObjectBehavior).simulateRightKey();
    run(1);
  }
  expect(other.y).toBeCloseTo(endY, 1);
});

test('who stands on a map moves with it, and not when it grows', async () => {
  const { map, other, run } = await play(
    [[1, 1, 1]],
    [asPlatform(objects.Painted), hero],
    [{ name: 'Painted' }, { name: 'Hero', x: 10, y: -31 }],
  );
  run(10);
  const { x, y } = other;
  map.setTileAtGridCoordinates(1, -2, -4);
  run(2);
  expect([map.x, map.y, other.x, other.y]).toEqual([-32, -64, x, y]);
  map.setX(map.x + 5);
  run(2);
  expect([other.x, other.y]).toEqual([x + 5, y]);
});

test.each([objects.Painted, objects.Tiled, objects.Mask])(
  'a physics ball rolls through the rooms of $type, and falls where events dig',
  async (object) => {
    const physics = (content = {}) => ({ name: 'Physics2', type: 'Physics2::Physics2Behavior', content });
    const whole = Array<number>(10).fill(1);
    const wall = [1, ...Array<number>(8).fill(-1), 1];
    const { map, other, run } = await play(
      [whole, wall, wall, [1, 1, 1, 1, -1, -1, 1, 1, 1, 1], whole],
      [
        { ...object, behaviors: [physics({ bodyType: 'Static' })] },
        box('Ball', 32, 32, physics({ shape: 'Circle' })),
      ],
      [
        { name: object.name, x: 50, y: 70, customSize: true, width: 320, height: 160 },
        { name: 'Ball', x: 90, y: 134 },
      ],
    );
    const ball = other.getBehavior('Physics2') as Physics2RuntimeBehavior;
    const { touches } = map.getBehavior('Physics2') as Physics2RuntimeBehavior;
    const roll = (frames: number) => {
      let changes = 0;
      for (let frame = 0; frame < frames; frame++) {
        ball.setLinearVelocityX(100);
        run(1);
        changes += touches.find('started').length + touches.find('stopped').length;
      }
      return changes;
    };
    // Over the seam between two of its rectangles.
    expect(roll(40)).toBe(1);
    roll(120);
    expect([other.x, other.y]).toEqual([near(50 + 5 * 32, 1), near(70 + 3 * 32, 1)]);
    if (!('removeTileAtPosition' in map)) return;
    map.removeTileAtPosition(other.x + 16, other.y + 48);
    run(30);
    expect(other.y).toBeGreaterThan(70 + 5 * 32);
  },
);

test('what slides along a wall does not catch on the seams of its tiles', async () => {
  const { map, other } = await play(
    [[1], [1], [1]],
    [objects.Painted, box('Hero', 10, 10)],
    [{ name: 'Painted' }, { name: 'Hero', x: -7, y: 15 }],
  );
  other.separateFrom([map]);
  expect([other.x, other.y]).toEqual([-10, 15]);
});

test('the shapes of a level are only placed again when it moves, and only looked at near one of them', async () => {
  const shape = (y: number, width: number, height: number) => ({ x: 0, y, width, height, class: 'wall' });
  // The way out of the first one leads into the second.
  const layers = [{ type: 'objectgroup', objects: [shape(0, 100, 40), shape(45, 53, 40)] }];
  const { map, other } = await play(
    Array(10).fill(Array(10).fill(0)),
    [objects.Tiled, box('Hero', 10, 10)],
    [{ name: 'Tiled' }, { name: 'Hero', x: 50, y: 25 }],
    { layers },
  );
  other.separateFrom([map]);
  expect([other.x, other.y]).toEqual([53, 40]);

  const find = (x: number) => map.getHitBoxesAround(x, 10, x + 10, 20);
  expect([find(0).length, find(120).length, find(0)[0] === find(50)[0]]).toEqual([2, 0, true]);
  map.setX(100);
  expect([find(0).length, find(120).length, map.isPointInside(190, 20)]).toEqual([0, 2, true]);
});

test.each([objects.Painted, objects.Tiled])(
  'events read and change the tiles of one turned and scaled $type',
  async (object) => {
    const instance = {
      name: object.name,
      x: 100,
      y: 100,
      angle: 90,
      customSize: true,
      width: 64,
      height: 32,
    };
    const { map, other } = await play([[0, 1]], [object], [instance, instance]);
    const getCenter = (column: number) =>
      [map.getSceneXCoordinateOfTileCenter(column, 0), map.getSceneYCoordinateOfTileCenter(column, 0)].map(
        Math.round,
      ) as [number, number];
    expect(getCenter(1)).toEqual([132, 132]);
    expect([
      map.getTileAtPosition(132, 132),
      map.isPointInside(132, 132),
      map.isPointInside(132, 100),
    ]).toEqual([1, true, false]);
    expect(map.castRay(132, 16, 132, 216)).toBeCloseTo(0.5);

    map.flipTileOnYAtPosition(132, 132, true);
    expect([
      map.isTileFlippedOnYAtGridCoordinates(1, 0),
      map.isTileFlippedOnXAtPosition(132, 132),
      map.getTileAtGridCoordinates(1, 0),
    ]).toEqual([true, false, 1]);

    // The grid grows to the left, and the tiles stay where they were.
    map.setTileAtGridCoordinates(1, -2, 0);
    expect([map.getGridColumnCount(), getCenter(3), map.isPointInside(...getCenter(0))]).toEqual([
      4,
      [132, 132],
      true,
    ]);
    map.removeTileAtPosition(132, 132);
    expect([map.isPointInside(132, 132), other.isPointInside(132, 132)]).toEqual([false, true]);

    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    map.setTileAtGridCoordinates(1, 1e9, 0);
    map.setGridRowCount(3);
    expect([map.getGridColumnCount(), map.getGridRowCount(), getCenter(3)]).toEqual([4, 3, [132, 132]]);
    expect(error).toHaveBeenCalledOnce();
  },
);

test('a running game takes over what is painted in the editor', async () => {
  const { map } = await play([[0]], [objects.Painted], [{ name: 'Painted' }]);
  const [before, after] = [[[0]], [[0, 1]]].map((rows) => ({
    name: 'Painted',
    stringProperties: painting(rows),
  }));
  map.updateFromInstance(before!, after!);
  expect([map.getWidth(), map.isPointInside(20, 4)]).toEqual([32, true]);
  map.updateFrom({ ...objects.Painted, content: { ...objects.Painted.content, tilesWithHitBox: '0' } });
  expect([map.isPointInside(4, 4), map.isPointInside(20, 4)]).toEqual([true, false]);

  // A size of its own stays when the tiles get another one.
  const updateTileSize = (tileSize: number) =>
    map.updateFrom({ ...objects.Painted, content: { ...objects.Painted.content, tileSize } });
  updateTileSize(8);
  expect([map.getWidth(), map.getHeight()]).toEqual([16, 8]);
  map.setWidth(100);
  updateTileSize(16);
  expect([map.getWidth(), map.getHeight()]).toEqual([100, 16]);
});

test.each([objects.Tiled, objects.Mask])(
  '$type has the size that events gave it before it loaded, also once the editor has changed it',
  async (object) => {
    const { game, scene } = await play([[0, 0]], [{ ...object, usedResources: [{ name: 'map' }] }], []);
    const map = scene.createObject(object.name)!;
    map.setWidth(64);
    map.setScaleY(3);
    await expect.poll(() => [map.getWidth(), map.getHeight()]).toEqual([64, 48]);

    const projectData = structuredClone(game.data);
    projectData.layouts![0]!.objects![0]!.variables = [{ name: 'Life', type: 'number', value: 1 }];
    await hotReload(game, { shouldReloadResources: false, projectData, runtimeGameOptions: {} });
    expect([map.getWidth(), map.getHeight()]).toEqual([64, 48]);
  },
);

test('a map whose size is undone in the editor before it has a file takes the size of that file', async () => {
  const instance = { name: 'Tiled', customSize: true, width: 100, height: 100 };
  const { map } = await play([[0, 0]], [{ ...objects.Tiled, content: {} }], [instance]);
  moveChangedInstance(map, instance, { name: 'Tiled' });
  map.updateFrom(objects.Tiled);
  expect([map.getWidth(), map.getHeight()]).toEqual([32, 16]);
});

test('tiles that events have changed wait in a loaded game for the file of their map', async () => {
  const { game, scene, map } = await play([[0, 0]], [objects.Tiled], [{ name: 'Tiled' }]);
  map.setTileAtGridCoordinates(1, 0, 0);
  const tiles = map.getSaveState();
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const find = vi.spyOn(game.resources.json, 'get').mockReturnValue(undefined);
  const late = scene.createObject('Tiled') as AbstractTileMapRuntimeObject;
  late.onRestored(tiles);
  expect(late.getSaveState()).toBe(tiles);
  expect(error).toHaveBeenCalled();

  find.mockRestore();
  late.showAgain();
  expect([late, map].map((each) => each.getTileAtGridCoordinates(0, 0))).toEqual([1, 1]);
});
