import { afterEach, expect, test, vi } from 'vitest';
import { forgetReportedErrors } from '../../engine';
import { near } from '../../testing/near';
import { body, cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { FieldReader, FieldWriter } from '../internal/savedFields';
import type { Physics3DRuntimeBehavior } from '../Physics3DBehavior/Physics3DRuntimeBehavior';
import { blockIds, type Triple } from './internal/blocks';
import { buildChunk } from './internal/ChunkBuilder';
import { makeTerrain } from './internal/makeTerrain';
import type { WorldContent } from './internal/properties';
import type { VoxelWorldRuntimeObject } from './voxelworldruntimeobject';
import './voxelworldruntimeobject';

afterEach(() => {
  vi.restoreAllMocks();
  forgetReportedErrors();
});

/** Flat, with blocks of 100 pixels, unless `content` says otherwise. A box stands on the block at the origin. */
async function play(
  content: Partial<WorldContent> = {},
  { at = [0, 0, 0] as Triple, hasPhysics = false, box: boxBody = {} } = {},
) {
  const behaviors = hasPhysics ? [body()] : [];
  const boxBehaviors = hasPhysics ? [body(boxBody)] : [];
  const { objects, instances } = describeCubes([cube('Box', [60, 60, 180], [20, 20, 0], ...boxBehaviors)]);
  const flat = { terrainStyle: 'flat', treeDensity: 0, plants: false, caves: false, blockSize: 100 };
  const played = await playScene(
    [{ name: 'World', type: 'Voxel::VoxelWorld', content: { ...flat, ...content }, behaviors }, ...objects],
    [{ name: 'World', x: at[0], y: at[1], z: at[2], angle: 30 }, ...instances],
  );
  const world = played.scene.getObjects('World')[0] as VoxelWorldRuntimeObject;
  const box = played.scene.getObjects('Box')[0] as RuntimeObject3D;
  return { ...played, world, box, lists: () => new Map([['Box', [box]]]) };
}
function survey(world: VoxelWorldRuntimeObject) {
  const names = new Set<string>();
  const heights: number[] = [];
  let hollows = 0;
  for (let y = -100; y < 100; y += 3)
    for (let x = -100; x < 100; x += 3) {
      heights.push(world.grid.getGround(x, y));
      for (let z = -20; z < 70; z++) names.add(world.getBlockAt(x, y, z));
      if (world.getBlockAt(x, y, -30) === 'air') hollows++;
    }
  return {
    names,
    heights,
    hollows,
    top: Math.max(...heights),
    wet: heights.filter((z) => z < 0).length / heights.length,
  };
}

test('the properties shape the terrain', async () => {
  const look = async (content: Partial<WorldContent>) => survey((await play(content)).world);
  expect(await look({})).toMatchObject({
    names: new Set(['air', 'grass', 'dirt', 'stone']),
    top: 0,
    wet: 0,
    hollows: 0,
  });
  const lush = await look({ treeDensity: 1, plants: true, caves: true });
  expect([...lush.names]).toEqual(expect.arrayContaining(['log', 'leaves', 'tall grass', 'blue flower']));
  expect(lush.hollows).toBeGreaterThan(50);

  const hills = await look({ terrainStyle: 'hills' });
  expect([...hills.names]).toEqual(expect.arrayContaining(['water', 'sand']));
  expect((await look({ terrainStyle: 'plains' })).top).toBeLessThan(hills.top);
  expect((await look({ terrainStyle: 'mountains' })).names).toContain('snow');
  expect((await look({ terrainStyle: 'islands' })).wet).toBeGreaterThan(0.5);
  expect((await look({ terrainStyle: 'hills', seed: 1 })).heights).not.toEqual(hills.heights);
}, 30_000);

test.each(['hills', 'plains', 'mountains', 'islands'])(
  '%s are dry at the origin, and have no seams',
  (terrainStyle) => {
    for (const seed of [0, -7, 42.9]) {
      const terrain = makeTerrain(
        { seed, terrainStyle, treeDensity: 1, caves: true, plants: true, height: 64, waterLevel: 24 },
        blockIds,
      );
      expect(terrain(-4, -4, 8).includes(blockIds.water)).toBe(false);
      const square = terrain(-40, 11, 16);
      const columns = Array.from({ length: 256 }, (_, index) =>
        terrain(-40 + (index % 16), 11 + (index >> 4), 1),
      );
      expect(Buffer.concat(columns).equals(square)).toBe(true);
    }
  },
);

test('blocks are set within the limits of the world', async () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { world } = await play({ worldHeight: 1 }, { at: [1000, -500, 30] });
  expect([world.toBlockX(999), world.toBlockY(-500), world.toBlockZ(29), world.toSceneZ(2)]).toEqual([
    -1, 0, -1, 230,
  ]);
  world.fillBlocks(17, 1, 100, -17, -1, -100, 'air');
  world.setBlock(-16.5, 0, 19, 'lamp');
  world.setBlock(-17, 0, 20, 'lamp');
  world.setBlock(Number.NaN, 0, 0, 'lamp');
  expect([-12, -11, 19, 20].map((z) => world.getBlockAt(-17, 0, z))).toEqual([
    'basalt',
    'air',
    'lamp',
    'air',
  ]);
  expect([world.getGroundZ(1000, -500), world.getGroundZ(1000, -200)]).toEqual([-1070, 30]);
  expect(errors).not.toHaveBeenCalled();

  const saved = world.getEditsAsText();
  world.fillBlocks(0, 0, 0, 32768, 0, 0, 'brick');
  world.setBlock(0, 0, 0, 'cheese');
  for (const text of [
    'null',
    '{"seed":1,"sections":[[0,0,0,4096,99]]}',
    '{"seed":1,"sections":[[0,0,0,5,1]]}',
  ])
    world.loadFromText(text, true);
  expect(world.getEditsAsText()).toBe(saved);
  expect(errors).toHaveBeenCalledTimes(3);
});

test('the aim follows the camera or the cursor, within reach', async () => {
  const { world, scene, game, lists } = await play();
  const layer = scene.getLayer('');
  layer.setCameraX(50);
  layer.setCameraY(50);
  layer.setCameraZ(450);
  expect(world.findAim()).toMatchObject({ block: [0, 0, -1], place: [0, 0, 0], distance: near(4.5, 1e-6) });
  world.placeAimedBlock('glass', lists());
  expect(world.getAimedBlockType()).toBe('grass');
  world.placeAimedBlock('glass', new Map());
  expect(world.getAimedBlockType()).toBe('glass');
  world.breakAimedBlock();
  world.breakAimedBlock();
  world.setAimDistance(5);
  expect([world.isAimingAtBlock(), world.getAimedBlockType()]).toEqual([false, '']);

  Object.assign(world.content, { aimMode: 'cursor' });
  game.input.onMouseMove(game.getResolutionWidth() / 2 + 200, game.getResolutionHeight() / 2 - 200);
  expect(world.findAim()?.block).toEqual([1, -1, -1]);
});

test.each<[string, Triple[], [...Triple, step?: number], Triple]>([
  ['stands', [], [0, 0, -5000], [20, 20, 0]],
  ['stops at a far wall', [[-9, 0, 1]], [-5000, 0, 0], [-800, 20, 0]],
  ['slides along a wall', [[1, 0, 0]], [50, 10, 0], [40, 30, 0]],
  ['climbs a step', [[1, 0, 0]], [50, 0, -1, 1.2], [70, 20, 100]],
  [
    "doesn't climb under a roof",
    [
      [1, 0, 0],
      [0, 0, 2],
    ],
    [50, 0, 0, 1],
    [40, 20, 0],
  ],
  ['hits a roof', [[0, 0, 2]], [0, 0, 500], [20, 20, 20]],
  ['ignores what is not a number', [], [Number.NaN, 10, 0], [20, 30, 0]],
])('a box %s', async (_, blocks, move, end) => {
  const { world, box, lists } = await play();
  for (const block of blocks) world.setBlock(...block, 'stone');
  world.moveObjectsWithCollisions(lists(), ...move);
  expect([box.x, box.y, box.getZ()]).toEqual(end.map((value) => near(value, 0.01)));
  const isAtRoof = end[2] === 20;
  expect([world.isObjectOnGround(lists(), false), world.isObjectTouchingCeiling(lists(), false)]).toEqual([
    !isAtRoof,
    isAtRoof,
  ]);
});

test('a sleeping body falls into a hole that is dug under it', async () => {
  const { world, box, run } = await play({}, { at: [-300, 0, -50], hasPhysics: true });
  run(180);
  expect(box.getZ()).toEqual(near(-50, 2));
  world.fillBlocks(2, -1, -1, 4, 1, -2, 'air');
  run(120);
  expect(box.getZ()).toEqual(near(-250, 2));
});

test('a body that the editor has put into the ground starts on it', async () => {
  const { world, box, run } = await play({ terrainStyle: 'hills', seed: 1234 }, { hasPhysics: true });
  run(120);
  const ground = world.getGroundZ(box.getCenterXInScene(), box.getCenterYInScene());
  expect([ground > 0, box.getZ()]).toEqual([true, near(ground, 1)]);
});

test('a body stays in the world when blocks are built into it, or loaded', async () => {
  const { world, box, run } = await play({}, { hasPhysics: true });
  run(60);
  world.setBlock(0, 0, 0, 'stone');
  run(120);
  expect(box.getZ()).toEqual(near(100, 2));
  world.setBlock(0, 0, 1, 'stone');
  run(120);
  expect(box.getZ()).toEqual(near(200, 2));
  world.fillBlocks(0, 0, 2, 0, 0, 4, 'stone');
  const text = world.getEditsAsText();
  world.clearEdits();
  run(120);
  expect(box.getZ()).toEqual(near(0, 2));
  world.loadFromText(text, true);
  run(120);
  expect(box.getZ()).toEqual(near(500, 2));
  // Lying, its center is 30 above the ground, and that of the unturned box 90 above its lowest point.
  world.clearEdits();
  box.setRotationX(90);
  box.setZ(-60);
  run(120);
  world.setBlock(1, 0, -1, 'stone');
  run(1);
  expect(box.getZ()).toEqual(near(-60, 2));
});

test.each<[string, (physics: Physics3DRuntimeBehavior) => void]>([
  ['on its line', (physics) => physics.setLinearVelocityY(0)],
  ['on the ground', (physics) => physics.setLinearVelocityZ(-100)],
])('a rolling ball that events keep %s bounces off a wall', async (_, steer) => {
  const ball = { shape: 'Sphere', shapeDimensionA: 30, shapeOffsetZ: -60, friction: 0, restitution: 0.9 };
  const { world, box, run } = await play(
    {},
    { hasPhysics: true, box: { ...ball, fixedRotation: true, linearDamping: 0 } },
  );
  world.fillBlocks(4, -3, 0, 4, 3, 2, 'stone');
  run(60);
  const physics = box.getBehavior('Physics3D') as Physics3DRuntimeBehavior;
  physics.setLinearVelocityX(400);
  for (let frame = 0; frame < 90; frame++) {
    steer(physics);
    run(1);
  }
  expect(physics.getLinearVelocityX()).toBeLessThan(-200);
});

test('edits, the seed and the time come back from texts and from saved games', async () => {
  const { world, run } = await play({ dayLength: 1, timeOfDay: 23.9 });
  world.setBlock(-40, 3, 2, 'brick');
  world.regenerate(5, true);
  run(60);
  const text = world.getEditsAsText();
  const save = JSON.stringify(new FieldWriter(() => undefined).write(world));

  const { world: other } = await play();
  const look = () => [other.getBlockAt(-40, 3, 2), other.grid.settings.seed];
  other.loadFromText(text, false);
  expect(look()).toEqual(['brick', 1234]);
  other.loadFromText(text, true);
  other.clearEdits();
  expect(look()).toEqual(['air', 5]);
  other.regenerate(6, false);
  const reader = new FieldReader(new Map(), () => undefined);
  reader.read(other, JSON.parse(save));
  reader.finish();
  expect([...look(), other.getTimeOfDay()]).toEqual(['brick', 5, near(0.3, 0.01)]);
});

test('a mesh has only the faces that can be seen, lit by the lamps of the next chunk', async () => {
  const { world } = await play();
  const build = () => {
    const sections = [0, -1].flatMap((x) => world.grid.edits.getSection(x, 0, 0) ?? []);
    const { indices, lights } = buildChunk({ x: 0, y: 0, settings: world.grid.settings, sections }).ground;
    return {
      faces: indices.length / 6,
      hasLampLight: lights.some((value, index) => index % 4 === 1 && value > 0),
    };
  };
  expect(build()).toEqual({ faces: 256, hasLampLight: false });
  world.setBlock(3, 3, 0, 'stone');
  world.setBlock(-3, 3, 0, 'lamp');
  expect(build()).toEqual({ faces: 260, hasLampLight: true });
});
