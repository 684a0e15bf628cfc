/*
 * Plays scenes where a voxel world meets first-person players, enemies, weapons and pathfinding,
 * and checks that they all treat its blocks as solid. `play` sets up a flat world with a player; a
 * test then edits blocks, runs frames and compares positions or states. Blocks are 64 pixels wide
 * and the ground is at Z 0, so layer 0 is the first one above it. The last test watches the memory
 * of the navigation library instead.
 */
import type { BehaviorData } from '@core/tables/savedFormat';
import { afterEach, expect, test, vi } from 'vitest';
import { near } from '../../testing/near';
import { type Cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import { enemy, person, shootable, weapon } from '../../testing/playShooter';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import type { EnemyBehavior } from '../EnemyAI/enemybehavior';
import type { FirstPersonController } from '../FirstPerson/firstpersonbehavior';
import '../NavMeshPathfinding/NavMeshCharacterRuntimeBehavior';
import type { NavMeshCharacterRuntimeBehavior } from '../NavMeshPathfinding/NavMeshCharacterRuntimeBehavior';
import { recastLibrary } from '../NavMeshPathfinding/recast-navigation';
import type { ShootableBehavior } from '../Weapons/shootablebehavior';
import type { VoxelWorldRuntimeObject } from './voxelworldruntimeobject';
import './voxelworldruntimeobject';

afterEach(() => vi.restoreAllMocks());

const controller = { name: 'Controller', type: 'FirstPerson::FirstPersonController' };

/** A player at the origin of a flat world with blocks of 64 pixels. Nothing has physics. */
async function play(others: Cube[] = [], ofWorld: BehaviorData[] = []) {
  const { objects, instances } = describeCubes([person('Player', 0, 0, controller, weapon()), ...others]);
  // Without hills, trees and caves, nothing but the edits of a test stands in the way, and
  // positions can be exact.
  const content = { terrainStyle: 'flat', treeDensity: 0, caves: false };
  const played = await playScene(
    [{ name: 'World', type: 'Voxel::VoxelWorld', content, behaviors: ofWorld }, ...objects],
    [{ name: 'World' }, ...instances],
  );
  const get = (name: string) => played.scene.getObjects(name)[0] as RuntimeObject3D;
  return { ...played, get, world: get('World') as VoxelWorldRuntimeObject };
}

test('a first-person player is dug out, falls, stops at a wall, jumps onto it and hits a ceiling', async () => {
  const { world, get, run } = await play();
  const player = get('Player');
  const controls = player.getBehavior('Controller') as FirstPersonController;
  const walk = (frames: number, jumps = false) => {
    let highest = player.getZ();
    for (let frame = 0; frame < frames; frame++) {
      controls.simulateForward();
      // Asked for in each frame, so the player jumps again as soon as it has landed.
      if (jumps) controls.simulateJump();
      run(1);
      highest = Math.max(highest, player.getZ());
    }
    return highest;
  };
  // Buries the player in two layers, so it has to come out on top, at 2 * 64 = 128.
  world.fillBlocks(-1, -1, 0, 0, 0, 1, 'stone');
  // A pit that is one layer deep, with its floor at -64 and its far wall at 8 * 64 = 512.
  world.fillBlocks(1, -2, -1, 7, 2, 0, 'air');
  run(1);
  expect(player.getZ()).toBe(128);
  walk(120);
  expect([player.x, player.getZ(), controls.isOnFloor(), controls.getSpeed()]).toEqual([452, -64, true, 0]);
  walk(60, true);
  expect([player.x > 512, player.getZ()]).toEqual([true, near(0, 0.01)]);
  // The underside is at 3 * 64 = 192. The feet get no higher than 12, which leaves 180 for the
  // body.
  world.fillBlocks(8, -2, 3, 40, 2, 3, 'stone');
  walk(5);
  expect(walk(30, true)).toEqual(near(12, 0.01));
});

test('blocks stop shots and sight, until they are dug away', async () => {
  // The guard faces the player and neither wanders, looks around nor hears. Otherwise the first
  // shot could alert it, and the second check wouldn't prove that it sees.
  const guard = person(
    'Enemy',
    1500,
    0,
    shootable(),
    enemy({ wanderRadius: 0, lookAround: false, hearing: 0 }),
  );
  const { world, get, run, game } = await play([{ ...guard, instance: { angle: 180 } }]);
  const watchAndShoot = () => {
    run(30);
    const state = (get('Enemy').getBehavior('Enemy') as EnemyBehavior).getState();
    game.input.onMouseButtonPressed(0);
    run(1);
    game.input.onMouseButtonReleased(0);
    return [state, (get('Enemy').getBehavior('Shootable') as ShootableBehavior).getHealth() < 100];
  };
  // Glass can be seen through in the picture, but has to block sight as well. It stands at 12 * 64
  // = 768, between the player at 0 and the enemy at 1500.
  world.fillBlocks(12, -2, 0, 12, 2, 4, 'glass');
  expect(watchAndShoot()).toEqual(['Idle', false]);
  world.clearEdits();
  expect(watchAndShoot()).toEqual(['Alert', true]);
});

test('an enemy leaves its prison when a door is dug, and chases over steps', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { world, get, run } = await play([
    person('Enemy', 3000, 0, shootable(), enemy({ huntAtOnce: true, meleePush: 0 })),
  ]);
  world.fillBlocks(42, -4, 0, 50, 4, 3, 'brick');
  // Hollows out the bricks, which leaves walls of one block and no roof. The enemy at 3000 is in
  // block 46, inside.
  world.fillBlocks(43, -3, 0, 49, 3, 3, 'air');
  world.fillBlocks(-6, -6, 0, 6, 6, 0, 'stone');
  // Together with the line before, two steps around the player, who ends up at 128.
  world.fillBlocks(-3, -3, 1, 3, 3, 1, 'stone');
  run(200);
  // The near wall ends at 43 * 64, so the enemy is still inside.
  expect(get('Enemy').x).toBeGreaterThan(43 * 64);
  // The door is in the far wall, so the enemy first has to walk away from the player.
  world.fillBlocks(50, -1, 0, 50, 1, 3, 'air');
  run(1000);
  const state = (get('Enemy').getBehavior('Enemy') as EnemyBehavior).getState();
  expect([state, get('Enemy').getZ()]).toEqual(['Attack', near(128, 5)]);
});

test('a pathfinding character finds its way around a wall of blocks', async () => {
  const walker = { name: 'Walker', type: 'NavMeshPathfinding::NavMeshCharacterBehavior' };
  const floor = { name: 'Floor', type: 'NavMeshPathfinding::NavMeshObstacleBehavior' };
  const { world, get, run } = await play([person('Walker', -300, -300, walker)], [floor]);
  const path = get('Walker').getBehavior('Walker') as NavMeshCharacterRuntimeBehavior;
  // Crosses the straight way at y -300: the wall covers y from -576 to 64.
  world.fillBlocks(-10, -9, 0, -10, 0, 3, 'brick');
  path.moveTo(-1000, -300, 0);
  // No frame has run since the wall was built, so the path has to know of it at once. More than
  // two nodes mean that it bends.
  expect([path.pathFound(), path.getNodeCount() > 2]).toEqual([true, true]);
  run(600);
  expect([path.destinationReached(), get('Walker').getCenterXInScene()]).toEqual([true, near(-1000, 2)]);
});

test('digging and scene changes free the tiles of the navigation mesh', async () => {
  const { game, run } = await play([person('Enemy', 900, 0, shootable(), enemy({ wanderRadius: 0 }))]);
  const { Module } = recastLibrary.api!.Raw;
  /** Large blocks come from the end of what is in use. */
  const measure = (changes: number) => {
    for (let change = 0; change < changes; change++) {
      game.getSceneStack().replace('Scene', true);
      const [world] = game.getSceneStack().getCurrentScene()!.getObjects('World');
      for (let turn = 0; turn < 10; turn++) {
        // Ends with air, as the last turn is 9.
        (world as VoxelWorldRuntimeObject).setBlock(14, 2, 0, turn % 2 ? 'air' : 'stone');
        run(1);
      }
    }
    // Without a scene, only what was never freed still takes up room.
    game.getSceneStack().clear();
    const end = Module._malloc(4_000_000);
    Module._free(end);
    return end;
  };
  // The first round lets the memory grow to its normal size, as a measure for the 30 rounds after
  // it.
  const end = measure(1);
  // The library loses about 100 bytes for each tile that it builds.
  expect(measure(30)).toEqual(near(end, 100_000));
});
