import { afterEach, expect, test, vi } from 'vitest';
import { toRadians } from '../../engine';
import { objects, painting } from '../../testing/extensionObjects';
import { near } from '../../testing/near';
import { type Cube, cube, describeCubes, playCubes } from '../../testing/playCubes';
import { box, playScene } from '../../testing/playScene';
import type { Model3DRuntimeObject } from '../3D/Model3DRuntimeObject';
import '../3D/Model3DRuntimeObject';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import type { SimpleTileMapRuntimeObject } from '../TileMap/simpletilemapruntimeobject';
import '../TileMap/simpletilemapruntimeobject';
import type { NavMeshCharacterRuntimeBehavior as Character } from './NavMeshCharacterRuntimeBehavior';
import './NavMeshCharacterRuntimeBehavior';
import { recastLibrary } from './recast-navigation';

const character = (content = {}) => ({
  name: 'Nav',
  type: 'NavMeshPathfinding::NavMeshCharacterBehavior',
  content,
});
const obstacle = (content = {}) => ({
  name: 'Obstacle',
  type: 'NavMeshPathfinding::NavMeshObstacleBehavior',
  content,
});
const shared = (content: object) => ({ behaviorsSharedData: [character(content)] });
const floor = cube('Floor', [1400, 1000, 50], [-200, -500, -50], obstacle());

async function playWalker(others: Cube[], { fps = 60, content = {}, settings = {} } = {}) {
  const walker = cube('Walker', [40, 40, 100], [-20, -20, 0], character(content));
  const played = await playCubes([floor, walker, ...others], { fps, scene: shared(settings) });
  const getWalker = () => played.behaviorOf<Character>('Walker', 'Nav');
  const getFeet = () => {
    const object = played.get('Walker');
    return [object.getCenterXInScene(), object.getCenterYInScene(), object.getZ()];
  };
  return { ...played, getWalker, getFeet };
}
const wall = cube('Wall', [300, 600, 400], [300, -500, 0], obstacle());

afterEach(() => vi.restoreAllMocks());

test.each([30, 60, 144])('at %d frames per second, it walks around a wall and stops', async (fps) => {
  const { getWalker, getFeet, get, play } = await playWalker([wall], { fps });
  const walker = getWalker();
  walker.moveTo(900, 0, 0);
  expect([walker.pathFound(), walker.getDestinationX(), walker.getNextNodeY()]).toEqual([
    true,
    900,
    near(120, 25),
  ]);
  get('Walker').getRuntimeLayer().setTimeScale(0);
  play(1);
  expect(getFeet(), 'while the time of its layer stands still').toEqual([0, 0, 0]);
  get('Walker').getRuntimeLayer().setTimeScale(1);
  let seconds = 0;
  play(8, () => {
    if (!walker.destinationReached()) seconds += 1 / fps;
    expect(
      get('Walker').collidesWith(get('Wall')) && get('Wall').isPointInside(getFeet()[0]!, getFeet()[1]! - 10),
    ).toBe(false);
  });
  expect([seconds, getFeet(), walker.getSpeed()]).toEqual([
    near(5.4, 0.3),
    [near(900, 0.1), near(0, 0.1), 0],
    0,
  ]);
  expect([walker.isMovementAngleAround(340, 20), walker.getNextNodeIndex()]).toEqual([
    true,
    walker.getNodeCount() - 1,
  ]);
});

const step = (height: number, content = {}) =>
  cube('Step', [400, 1000, height], [400, -500, 0], obstacle(content));
const lintel = cube('Lintel', [100, 1000, 50], [300, -500, 120], obstacle());
const ramp = { ...cube('Ramp', [500, 1000, 10], [300, -500, 115], obstacle()), instance: { rotationY: -30 } };
const gap = [
  cube('A', [50, 460, 200], [300, -500, 0], obstacle()),
  cube('B', [50, 460, 200], [300, 40, 0], obstacle()),
];
const turned = (rotationX: number, name: string, ...[size, at]: [Cube['size'], Cube['at']]): Cube => ({
  ...cube(name, size, at, obstacle()),
  instance: { rotationX },
});
test.each<[string, Cube[], object, number | null]>([
  ['a low step', [step(20)], {}, 20],
  ['a high step', [step(60)], {}, null],
  ['a high step, with higher stairs', [step(60)], { stairHeightMax: 70 }, 60],
  ['a low obstacle', [step(10, { obstacleOnly: true })], {}, 10],
  ['a high obstacle', [step(60, { obstacleOnly: true })], { stairHeightMax: 40 }, null],
  ['a lintel', [lintel], {}, null],
  ['a lintel, for the small', [lintel], { walkableDepth: 100 }, 0],
  ['a ramp', [ramp], {}, 155],
  ['a ramp that is too steep', [ramp], { slopeMaxAngle: 20 }, null],
  ['a gap', gap, {}, 0],
  ['a gap, for the wide', gap, { walkableRadius: 50 }, null],
  ['a gap, with large cells', gap, { cellSize: 60 }, 0],
  ['a wall upside down', [turned(180, 'Wall', [50, 1000, 200], [300, -500, 0])], {}, null],
  ['a floor upside down', [turned(180, 'Step', [400, 1000, 20], [400, -500, 0])], {}, 20],
  [
    'a gap of its own width between walls on their sides',
    [turned(90, 'A', [50, 200, 480], [300, -360, -140]), turned(90, 'B', [50, 200, 480], [300, 160, -140])],
    {},
    0,
  ],
])('%s', async (_, others, settings, height) => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { getWalker, getFeet, play } = await playWalker(others, { settings });
  getWalker().moveTo(600, 0, height ?? 60);
  play(6);
  const feet = height === null ? [0, 0, 0] : [600, 0, height];
  expect([getFeet(), warn.mock.calls.length]).toEqual([
    feet.map((value) => near(value, 2)),
    height === null ? 1 : 0,
  ]);
});

test('it goes on after the level has changed, and after a load', async () => {
  const { game, getWalker, getFeet, get, play } = await playWalker([wall]);
  getWalker().moveTo(900, 0, 0);
  play(0.2);
  get('Wall').setY(-100);
  play(2);
  expect(getFeet()[1]).toBeLessThan(-60);
  await restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], true);
  play(6);
  expect(getFeet()).toEqual([near(900, 1), near(0, 1), 0]);
});

test('beside a ramp, it goes through a gap of its own width', async () => {
  const { getWalker, getFeet, play } = await playWalker([
    cube('A', [50, 600, 200], [300, -500, 0], obstacle()),
    cube('B', [50, 360, 200], [300, 140, 0], obstacle()),
    { ...ramp, size: [150, 60, 10], at: [450, 430, 30] },
  ]);
  getWalker().moveTo(600, 0, 0);
  play(6);
  expect(getFeet()).toEqual([near(600, 1), near(0, 1), 0]);
});

test('it goes through a door that has opened just before', async () => {
  const { getWalker, getFeet, get, play } = await playWalker([
    cube('Door', [50, 1000, 400], [300, -500, 0], obstacle()),
  ]);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  play(0.1);
  getWalker().moveTo(-100, 0, 0);
  play(3);
  get('Door').setY(-2000);
  getWalker().moveTo(600, 0, 0);
  play(6);
  expect(getFeet()[0]).toEqual(near(600, 1));
});

test('it goes on once an obstacle that was pushed over it is gone', async () => {
  const { getWalker, getFeet, get, play } = await playWalker([
    cube('Cart', [900, 900, 200], [-200, -2000, 0], obstacle()),
  ]);
  getWalker().moveTo(600, 0, 0);
  play(1);
  get('Cart').setY(-450);
  play(1);
  expect(getFeet()[0]).toBeLessThan(300);
  get('Cart').setY(-2000);
  play(5);
  expect(getFeet()[0]).toEqual(near(600, 1));
});

test('it waits while its way is shut, and then goes on', async () => {
  const door = cube('Door', [50, 1000, 400], [300, -2000, 0], obstacle());
  const { getWalker, getFeet, get, play } = await playWalker([door]);
  getWalker().moveTo(600, 0, 0);
  play(0.2);
  get('Door').setY(-500);
  play(3);
  expect(getFeet()[0]).toBeLessThan(300);
  get('Door').setY(-2000);
  play(6);
  expect([getFeet(), getWalker().destinationReached()]).toEqual([[near(600, 1), near(0, 1), 0], true]);
});

test.each([2000, 9600])(
  'in a level of %d pixels, it forgets a goal that it never had a way to',
  async (size) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { getWalker, getFeet, get, play } = await playWalker([
      cube('Land', [size, size, 50], [-200, -500, -50], obstacle()),
      cube('Door', [50, size, 400], [300, -500, 0], obstacle()),
    ]);
    getWalker().moveTo(600, 0, 0);
    play(3);
    get('Door').deleteFromScene();
    play(3);
    expect(getFeet()).toEqual([0, 0, 0]);
  },
);

test('it fits through a narrow gap while no larger one is there, and no frame has all built again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { behaviorOf, play } = await playWalker([
    ...gap,
    cube('Giant', [200, 200, 200], [0, 200, 0], character()),
    cube('Land', [7000, 7000, 50], [2000, -500, -50], obstacle()),
  ]);
  const giant = behaviorOf<Character>('Giant', 'Nav');
  play(0.02);
  const build = vi.spyOn(recastLibrary.api!.NavMesh.prototype, 'addTile');
  let most = 0;
  const findsWay = (name: string) => {
    const walker = behaviorOf<Character>(name, 'Nav');
    walker.moveTo(600, 0, 0);
    most = Math.max(most, build.mock.calls.length);
    build.mockClear();
    return walker.pathFound();
  };
  const found = [findsWay('Walker')];
  giant.activate(false);
  play(4, () => findsWay('Walker'));
  found.push(findsWay('Walker'));
  giant.activate(true);
  play(0.02);
  found.push(findsWay('Giant'));
  expect([found, most]).toEqual([[false, true, false], near(8, 8)]);
});

test('in a large level, it finds a long way around, and what disappears has little built again', async () => {
  const { getWalker, getFeet, get, play } = await playWalker(
    [
      cube('Land', [30000, 30000, 50], [-15000, -15000, -50], obstacle()),
      cube('Wall', [100, 29000, 400], [1000, -14000, 0], obstacle()),
      cube('Coin', [50, 50, 50], [2300, 300, 0], obstacle()),
    ],
    { content: { maxSpeed: 9000, acceleration: 20000 } },
  );
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  getWalker().moveTo(2000, 0, 0);
  const build = vi.spyOn(recastLibrary.api!.NavMesh.prototype, 'addTile');
  play(20);
  expect(getFeet()).toEqual([near(2000, 1), near(0, 1), 0]);
  build.mockClear();
  // In another frame of its animation.
  const walker = get('Walker');
  const [width, originalWidth] = [walker.getWidth(), walker.getOriginalWidth()];
  vi.spyOn(walker, 'getWidth').mockReturnValue(width * 0.75);
  vi.spyOn(walker, 'getOriginalWidth').mockReturnValue(originalWidth * 0.75);
  get('Coin').deleteFromScene();
  play(2);
  expect(build.mock.calls.length).toEqual(near(3, 2));
});

test('it finds its way once that of another walker has completed the level', async () => {
  const { getWalker, behaviorOf, play } = await playWalker([
    cube('Land', [8900, 8400, 50], [-200, -500, -50], obstacle()),
    cube('Wall', [40, 7600, 400], [500, -500, 0], obstacle()),
    cube('Other', [40, 40, 100], [100, 400, 0], character()),
  ]);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  getWalker().moveTo(1000, 0, 0);
  expect(getWalker().pathFound()).toBe(false);
  behaviorOf<Character>('Other', 'Nav').moveTo(200, 400, 0);
  play(0.1);
  expect(getWalker().pathFound()).toBe(true);
});

test('the triangles of a model are only computed again when it changes itself', async () => {
  const { objects, instances } = describeCubes([
    cube('Walker', [40, 40, 100], [0, 0, 0], character()),
    cube('Door', [40, 40, 100], [400, 0, 0], obstacle()),
  ]);
  const land = { name: 'Land', type: 'Scene3D::Model3DObject', behaviors: [obstacle({ shape: 'Mesh' })] };
  const { scene, run } = await playScene([land, ...objects], [{ name: 'Land' }, ...instances]);
  const model = scene.getObjects('Land')[0] as Model3DRuntimeObject;
  const compute = vi.spyOn(model, 'getTriangles');
  const changes = [() => {}, () => scene.getObjects('Door')[0]!.setY(90), () => model.flipX(true)];
  const counts = changes.map((change) => {
    change();
    run(60);
    return compute.mock.calls.length;
  });
  expect(counts).toEqual([1, 1, 2]);
});

test.each([20000, 60000])('on a floor of %d pixels, it knows the way to a far goal at once', async (size) => {
  const land = cube('Land', [size, size, 50], [-size / 2, -size / 2, -50], obstacle());
  const { getWalker } = await playWalker([land]);
  getWalker().moveTo(9000, 0, 0);
  expect(getWalker().pathFound()).toBe(true);
});

test('while much of the level moves, those who are sent somewhere again and again stop no frame', async () => {
  const cars = Array.from({ length: 12 }, (_, index) =>
    cube(
      `Car${index}`,
      [200, 100, 100],
      [1000 + 1000 * (index % 4), 1000 * Math.floor(index / 4), 0],
      obstacle(),
    ),
  );
  const land = cube('Land', [6000, 4000, 50], [-500, -1000, -50], obstacle());
  const { get, getWalker, getFeet, play } = await playWalker([land, ...cars]);
  getWalker().moveTo(5000, 2500, 0);
  play(0.02);
  const build = vi.spyOn(recastLibrary.api!.NavMesh.prototype, 'addTile');
  const inFrames: number[] = [];
  play(4, () => {
    for (const { name } of cars) get(name).setX(get(name).x + 1);
    if (inFrames.length % 30 === 0) getWalker().moveTo(5000, 2500, 0);
    inFrames.push(build.mock.calls.length);
    build.mockClear();
  });
  expect([Math.max(...inFrames) <= 5, getFeet()[0]! > 300]).toEqual([true, true]);
});

test('it knows at once what has been built or torn down in much of the level', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { get, getWalker, play } = await playWalker([
    cube('Land', [6000, 6000, 50], [-500, -3000, -50], obstacle()),
    cube('Wall', [50, 6000, 400], [1000, -3000, 0], obstacle()),
  ]);
  const found = [false, true, false].map((isOpen) => {
    get('Wall').activateBehavior('Obstacle', !isOpen);
    getWalker().moveTo(2000, 0, 0);
    const isFound = getWalker().pathFound();
    play(0.05);
    return isFound;
  });
  expect(found).toEqual([false, true, false]);
});

test('in 2D, it knows the way to a goal beyond all that was known', async () => {
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character())],
    [{ name: 'Walker' }, { name: 'Walker', y: 5000 }],
  );
  run(1);
  const walker = scene.getObjects('Walker')[0]!.getBehavior('Nav') as Character;
  walker.moveTo(3000, 2500, 0);
  expect(walker.pathFound()).toBe(true);
});

test.each([2000, 60000])('in 2D, a world of %d pixels goes on beyond its edge', async (size) => {
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character({ maxSpeed: 1000 })), box('Rock', 100, 100, obstacle())],
    [{ name: 'Walker' }, { name: 'Rock', x: size, y: size }],
  );
  run(120);
  const walker = scene.getObjects('Walker')[0]!.getBehavior('Nav') as Character;
  walker.moveTo(-3000, 0, 0);
  expect(walker.pathFound()).toBe(true);
});

test('a running game takes over the settings and obstacles that were changed in the editor', async () => {
  const gate = cube('Gate', [50, 1000, 400], [200, -500, 0], obstacle());
  const { game, get, getWalker, getFeet, play } = await playWalker([step(60), gate]);
  const scene = game.getSceneStack().getCurrentScene()!;
  scene.data = { ...scene.data, ...shared({ stairHeightMax: 70 }) };
  get('Gate').updateFrom({ ...get('Gate').data, behaviors: [] });
  play(0.1);
  getWalker().moveTo(600, 0, 60);
  play(6);
  expect(getFeet()[2]).toEqual(near(60, 2));
});

test('in 2D, a crowd gathers behind a wall, slower along Y', async () => {
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character({ angleOffset: 90 })), box('Wall', 400, 20, obstacle())],
    [
      { name: 'Wall', x: -200, y: 200 },
      ...[0, 1, 2, 3].map((index) => ({ name: 'Walker', x: index * 40, y: 0 })),
    ],
    { scene: shared({ speedScaleY: 0.5 }) },
  );
  const objects = scene.getObjects('Walker');
  const walkers = objects.map((object) => object.getBehavior('Nav') as Character);
  for (const walker of walkers) walker.moveTo(200, 1500, 0);
  run(480);
  const { y } = objects[0]!;
  run(60);
  expect([objects[0]!.y - y, objects[0]!.angle]).toEqual([near(100, 8), near(180, 15)]);
  run(900);
  expect(walkers.map((walker) => walker.destinationReached())).toEqual([true, true, true, true]);
  expect(objects[0]!.getDistanceToObject(objects[1]!)).toBeGreaterThan(12);
});

test.each([
  ['goes on from where events put it', 1500, 0],
  ['stays far outside of the level', 9000, 9000],
])('in 2D, a character on its way %s', async (_, y, end) => {
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character()), box('Crate', 30, 30, obstacle())],
    [{ name: 'Walker' }, { name: 'Crate', x: -200 }],
  );
  const [walker] = scene.getObjects('Walker');
  (walker!.getBehavior('Nav') as Character).moveTo(300, 0, 0);
  run(10);
  walker!.setPosition(300, y);
  run(30);
  scene.getObjects('Crate')[0]!.setX(-250);
  run(900);
  expect([walker!.getCenterXInScene(), walker!.getCenterYInScene()]).toEqual([near(300, 15), near(end, 15)]);
});

test('in 2D, a character follows the tiles that events change', async () => {
  const wall = Array.from({ length: 10 }, () => [1]);
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character()), { ...objects.Painted, behaviors: [obstacle()] }],
    [
      { name: 'Walker', x: 0, y: 0 },
      {
        name: 'Painted',
        ...{ x: 200, y: -320, customSize: true, width: 64, height: 640 },
        stringProperties: painting(wall),
      },
    ],
  );
  const [walker] = scene.getObjects('Walker');
  const map = scene.getObjects('Painted')[0] as SimpleTileMapRuntimeObject;
  /** Returns how far to the side it had to go. */
  const walkTo = (x: number) => {
    run(60);
    (walker!.getBehavior('Nav') as Character).moveTo(x, 0, 0);
    let detour = 0;
    for (let frame = 0; frame < 600; frame++) {
      run(1);
      detour = Math.max(detour, Math.abs(walker!.getCenterYInScene()));
    }
    expect(walker!.getCenterXInScene()).toEqual(near(x, 2));
    return detour;
  };
  const around = near(340, 15);
  expect(walkTo(450)).toEqual(around);
  for (const row of [4, 5]) map.removeTileAtGridCoordinates(0, row);
  expect(walkTo(0)).toBeLessThan(20);
  for (const row of [4, 5]) map.setTileAtGridCoordinates(1, 0, row);
  expect(walkTo(450)).toEqual(around);
});

test('in 2D, it goes on to a far goal after a load in a game that was started anew', async () => {
  const start = () => playScene([box('Walker', 30, 30, character({ maxSpeed: 600 }))], [{ name: 'Walker' }]);
  const { game, scene, run } = await start();
  (scene.getObjects('Walker')[0]!.getBehavior('Nav') as Character).moveTo(2000, 0, 0);
  run(30);
  const save = JSON.parse(JSON.stringify(createSave(game, ['default'])));
  const later = await start();
  await restoreSave(later.game, save, ['default'], true);
  later.run(400);
  const [walker] = later.game.getSceneStack().getCurrentScene()!.getObjects('Walker');
  expect(walker!.getCenterXInScene()).toEqual(near(2000, 1));
});

test('a crowd arrives though an obstacle keeps moving elsewhere', async () => {
  const crowd = [0, 40, 80, 120].map((x) => ({ name: 'Walker', x, y: 0 }));
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character()), box('Fan', 40, 40, obstacle())],
    [{ name: 'Fan', x: -300, y: 0 }, ...crowd],
  );
  const walkers = scene.getObjects('Walker').map((object) => object.getBehavior('Nav') as Character);
  for (const walker of walkers) walker.moveTo(60, 400, 0);
  const [fan] = scene.getObjects('Fan');
  for (let frame = 0; frame < 600; frame++) {
    fan!.setY(100 * Math.sin(frame / 20));
    run(1);
  }
  expect(walkers.map((walker) => walker.destinationReached())).toEqual([true, true, true, true]);
});

test('many who are sent to the same place set off at once, and gather there side by side', async () => {
  const search = vi.spyOn(recastLibrary.api!.NavMeshQuery.prototype, 'computePath');
  const { scene, run } = await playScene(
    [box('Walker', 30, 30, character())],
    Array.from({ length: 50 }, (_, index) => ({
      name: 'Walker',
      x: 40 * (index % 10),
      y: 40 * Math.floor(index / 10),
    })),
  );
  const objects = scene.getObjects('Walker');
  const walkers = objects.map((object) => object.getBehavior('Nav') as Character);
  const searches: number[] = [];
  for (let frame = 0; frame < 900; frame++) {
    // Events say so in every frame.
    if (frame < 120) for (const walker of walkers) walker.moveTo(800, 600, 0);
    run(1);
    searches.push(search.mock.calls.length);
    search.mockClear();
    if (frame === 60)
      expect(objects.filter((object, index) => object.x < 40 * (index % 10) + 20)).toEqual([]);
  }
  expect(Math.max(...searches)).toBeLessThan(25);
  expect(walkers.filter((walker) => !walker.destinationReached())).toEqual([]);
  const distances = objects.flatMap((one, index) =>
    objects.slice(index + 1).map((other) => one.getDistanceToObject(other)),
  );
  expect(Math.min(...distances)).toBeGreaterThan(15);
});

test('who is sent again to where it has arrived stays there', async () => {
  const { getWalker, getFeet, play } = await playWalker([]);
  const states: boolean[] = [];
  play(4, () => {
    getWalker().moveTo(200, 0, 0);
    states.push(getWalker().destinationReached());
  });
  expect([getFeet(), states.lastIndexOf(false) < states.indexOf(true)]).toEqual([[near(200, 1), 0, 0], true]);
});

test('who stands in a narrow way lets others pass, and stays there', async () => {
  const { scene, run } = await playScene(
    [box('Walker', 40, 40, character()), box('Wall', 1000, 40, obstacle())],
    [
      ...[-40, 40].map((y) => ({ name: 'Wall', x: 0, y })),
      ...[500, 20].map((x) => ({ name: 'Walker', x, y: 0 })),
    ],
  );
  const [guard, visitor] = scene.getObjects('Walker');
  run(10);
  (visitor!.getBehavior('Nav') as Character).moveTo(900, 20, 0);
  run(400);
  expect([guard!.x, visitor!.x]).toEqual([near(500, 2), near(880, 2)]);
});

const maze = [
  '###########',
  '#A..#.....#',
  '###.#.###.#',
  '#...#.#...#',
  '#.###.#.###',
  '#.....#..B#',
  '###########',
].map((row) => [...row]);
test.each(
  [16, 32, 64, 128].flatMap((tile) =>
    [0.5, 0.9, 1].map((share) => [tile, Math.round(tile * share)] as const),
  ),
)('in a maze of %d pixels wide ways, two that are %d wide change places', async (tile, size) => {
  const placesOf = (sought: string) =>
    maze.flatMap((row, y) =>
      row.flatMap((sign, x) => (sign === sought ? [{ x: x * tile, y: y * tile }] : [])),
    );
  const ends = [...placesOf('A'), ...placesOf('B')];
  const middle = (tile - size) / 2;
  const instances = [
    ...placesOf('#').map((place) => ({ name: 'Wall', ...place })),
    ...ends.map(({ x, y }) => ({ name: 'Walker', x: x + middle, y: y + middle, persistentUuid: `${x}` })),
  ];
  const cubes = describeCubes([
    cube('Walker', [size, size, 100], [0, 0, 0], character()),
    cube('Wall', [tile, tile, 200], [0, 0, 0], obstacle()),
    cube('Floor', [11 * tile, 7 * tile, 50], [0, 0, -50], obstacle()),
  ]);
  const boxes = [box('Walker', size, size, character()), box('Wall', tile, tile, obstacle())];
  for (const { scene, run } of [
    await playScene(boxes, instances),
    await playScene(cubes.objects, [cubes.instances[2]!, ...instances]),
  ]) {
    const objects = scene.getObjects('Walker');
    const walkers = objects.map((object) => object.getBehavior('Nav') as Character);
    const goals = [...ends].reverse().map(({ x, y }) => [x + tile / 2, y + tile / 2] as const);
    for (const [index, walker] of walkers.entries()) walker.moveTo(...goals[index]!, 0);
    for (let frame = 0; frame < 60 * (3 + 0.15 * tile); frame++) {
      run(1);
      for (const object of objects) {
        const [x, y] = [object.getCenterXInScene() / tile, object.getCenterYInScene() / tile].map(Math.floor);
        expect(maze[y!]![x!]).not.toBe('#');
      }
    }
    const places = objects.map((object) => [object.getCenterXInScene(), object.getCenterYInScene()]);
    expect(places).toEqual(goals.map((goal) => goal.map((value) => near(value, 1))));
  }
});

test('it goes on where its way is as wide as it is, and bends right at the edge of a tile of the mesh', async () => {
  const angle = 320;
  const [cos, sin] = [Math.cos(toRadians(angle)), Math.sin(toRadians(angle))];
  const place = (column: number, row: number) => ({
    x: 100 * (column * cos - row * sin) - 50,
    y: 640 + 100 * (column * sin + row * cos) - 50,
  });
  const walls = ['####', '#..#', '#.##', '#.##', '####'].flatMap((signs, row) =>
    [...signs].flatMap((sign, column) =>
      sign === '#' ? [{ name: 'Wall', angle, ...place(column - 1, row - 1) }] : [],
    ),
  );
  const { scene, run } = await playScene(
    [
      box('Walker', 100, 100, character({ maxSpeed: 600, acceleration: 1e6 })),
      box('Wall', 100, 100, obstacle()),
    ],
    [...walls, { name: 'Walker', x: 0.8203125 - 50, y: 640 - 50 }],
  );
  const [walker] = scene.getObjects('Walker');
  const goal = place(0, 2);
  (walker!.getBehavior('Nav') as Character).moveTo(goal.x + 50, goal.y + 50, 0);
  run(100);
  expect([walker!.x, walker!.y]).toEqual([near(goal.x, 1), near(goal.y, 1)]);
});

const only = obstacle({ obstacleOnly: true });
test.each<[string, { bridge?: typeof only; pillar?: typeof only }, (number | null)[]]>([
  ['the floor that it starts on', {}, [900, null]],
  ['each floor, once obstacles are marked', { pillar: only }, [900, 1500]],
  ['no floor that is an obstacle only', { bridge: only, pillar: only }, [900, null]],
])('in 2D, a character walks on %s', async (_, { bridge = obstacle(), pillar = obstacle() }, reached) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { scene, run } = await playScene(
    [
      box('Walker', 30, 30, character({ maxSpeed: 600, acceleration: 4000 })),
      box('Ground', 500, 400, obstacle()),
      box('Bridge', 800, 100, bridge),
      box('Pillar', 40, 200, pillar),
    ],
    [
      { name: 'Ground', x: 0, y: 0 },
      { name: 'Ground', x: 500, y: 0 },
      { name: 'Bridge', x: 1000, y: 150 },
      { name: 'Pillar', x: 480, y: 100 },
      { name: 'Walker', x: 85, y: 185, persistentUuid: 'walker' },
    ],
  );
  const [walker] = scene.getObjects('Walker');
  const [pillarObject] = scene.getObjects('Pillar');
  run(30);
  expect([walker!.x, walker!.y]).toEqual([near(85, 1), near(185, 1)]);
  const way = [900, 1500].map((x) => {
    (walker!.getBehavior('Nav') as Character).moveTo(x, 200, 0);
    for (let frame = 0; frame < 300; frame++) {
      run(1);
      expect(pillarObject!.isPointInside(walker!.getCenterXInScene(), walker!.getCenterYInScene())).toBe(
        false,
      );
    }
    return Math.abs(walker!.getCenterXInScene() - x) < 2 ? x : null;
  });
  expect(way).toEqual(reached);
});

test('another player closes no narrow ways by making theirs larger', async () => {
  const { getWalker, get, play } = await playWalker([
    ...gap,
    cube('Friend', [40, 40, 100], [0, 200, 0], character()),
  ]);
  get('Friend').isSteeredElsewhere = true;
  get('Friend').setWidth(400);
  get('Friend').setHeight(400);
  play(0.5);
  getWalker().moveTo(600, 0, 0);
  expect(getWalker().pathFound()).toBe(true);
  get('Friend').isSteeredElsewhere = false;
  play(0.5);
  vi.spyOn(console, 'warn').mockReturnValue();
  getWalker().moveTo(600, 0, 0);
  expect(getWalker().pathFound()).toBe(false);
});

test('scene changes leave the heap as it was', async () => {
  const { game, getWalker, play } = await playWalker([wall], { settings: { cellSize: 40 } });
  const { Module } = recastLibrary.api!.Raw;
  /** Large blocks come from the end of what is in use. */
  const measure = (changes: number) => {
    for (let change = 0; change < changes; change++) {
      game.getSceneStack().replace('Scene', true);
      getWalker().moveTo(900, 0, 0);
      play(0.05);
    }
    game.getSceneStack().clear();
    const end = Module._malloc(4_000_000);
    Module._free(end);
    return [Module.HEAPU8.length, end] as const;
  };
  // What earlier scenes have freed is filled first.
  measure(50);
  const [size, end] = measure(1);
  // A mesh with its crowd takes more than that; the library loses a few bytes in each build.
  expect(measure(200)).toEqual([size, near(end, 200_000)]);
});

test('somebody endlessly large or far away holds up nobody, and leaves the ways as they were', async () => {
  const giant = cube('Giant', [40, 40, 100], [0, 400, 0], character());
  const { getWalker, get, play } = await playWalker([wall, giant]);
  const start = performance.now();
  for (const change of [
    () => get('Giant').setWidth(1e6),
    () => get('Giant').setHeight(1e10),
    () => get('Giant').setX(1e10),
  ]) {
    change();
    play(0.5);
    getWalker().moveTo(900, 0, 0);
  }
  expect(performance.now() - start).toBeLessThan(5000);
  get('Giant').deleteFromScene();
  play(3);
  getWalker().moveTo(900, 0, 0);
  expect(getWalker().pathFound()).toBe(true);
});
