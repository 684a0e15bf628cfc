/*
 * Checks how bodies made from the triangles of a model behave in played scenes: what lands on
 * them, what rays hit and how much memory they take. The tests build their scene with playLand,
 * which makes the model loader return the given geometries, then run frames and compare positions.
 * Others spy on methods of three.js and Jolt to count how often triangles are read or built.
 */
import type { InstanceData } from '@core/tables/savedFormat';
import { BoxGeometry, type BufferGeometry, Group, Mesh, PlaneGeometry } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { makeMissingModel } from '../../drawing/models/readModel';
import { near } from '../../testing/near';
import { body, type Cube, cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import { ModelLoader } from '../../three/models/ModelLoader';
import { collide } from '../../tools/objects';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import type { Model3DRuntimeObject } from '../3D/Model3DRuntimeObject';
import '../3D/Model3DRuntimeObject';
import { joltLibrary } from './jolt';
import type { Physics3DRuntimeBehavior as Body } from './Physics3DRuntimeBehavior';

// The spies sit on shared prototypes, so without this a faked model or memory size would reach the
// next test.
afterEach(() => vi.restoreAllMocks());

/** Plays a scene with cubes and instances of a model, which its triangles make solid. */
async function playLand(
  geometries: BufferGeometry[],
  size: [number, number, number],
  cubes: Cube[],
  lands: Partial<InstanceData>[] = [{}],
  content = {},
) {
  const scene = new Group().add(...geometries.map((geometry) => new Mesh(geometry)));
  // Replaced on the prototype, so that it holds for whichever loader the game creates.
  vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue({ ...makeMissingModel(), scene });
  const [width, height, depth] = size;
  // The model is stretched to exactly this size. Entries in content come last in the behavior and
  // can replace the body type or shape.
  const land = {
    name: 'Land',
    type: 'Scene3D::Model3DObject',
    content: { width, height, depth, keepAspectRatio: false, centerLocation: 'ObjectCenter' },
    behaviors: [body({ bodyType: 'Static', shape: 'Mesh', ...content })],
  };
  const { objects, instances } = describeCubes(cubes);
  const played = await playScene(
    [land, ...objects],
    [...lands.map((instance) => ({ name: 'Land', ...instance })), ...instances],
  );
  // Looks the scene up at each call, so it also finds the objects of a scene that has replaced the
  // first.
  const get = (name: string) =>
    played.game.getSceneStack().getCurrentScene()!.getObjects(name)[0] as RuntimeObject3D;
  return { ...played, get };
}

test('small things that fall from any height land on a model', async () => {
  // Start heights go from 100 to 1270, so the coins arrive at many speeds, and their places spread
  // them over different triangles. One that slips through is below 0 at the end.
  const coins = Array.from({ length: 40 }, (_, index) =>
    cube(`Coin${index}`, [20, 20, 20], [97 * index, 71 * index, 100 + 30 * index], body({ shape: 'Sphere' })),
  );
  const { get, run } = await playLand([new BoxGeometry(100, 1, 100, 50, 1, 50)], [20000, 20000, 100], coins);
  run(200);
  expect(coins.filter(({ name }) => get(name).getZ() < 0)).toEqual([]);
});

test('a crate and a ray meet the steps of a stair where they are, also once it is flipped', async () => {
  // 1 high on the left, 2 on the right.
  const steps = [
    new BoxGeometry(1, 1, 1).translate(-0.5, 0.5, 0),
    new BoxGeometry(1, 2, 1).translate(0.5, 1, 0),
  ];
  // Stands over the left step. The whole stair is 2 high and stretched to 1000, so this step ends
  // at 500, and at 1000 once the flip has brought the other one here.
  const crate = cube('Crate', [100, 100, 100], [-300, 0, 1100], body());
  const { get, run } = await playLand(steps, [1000, 500, 1000], [crate]);
  const { world } = get('Land').getBehavior('Physics3D') as Body;
  const look = () => {
    // Lifts the crate above both steps: where it lay on the low step, it would be inside the high
    // one after the flip.
    get('Crate').setZ(1100);
    run(120);
    // Passes beside the crate, so that it hits the stair itself. Mirroring reverses the winding of
    // triangles, yet the normal must still point up.
    const hit = world.castRay({ x: -250, y: -100, z: 2000 }, { x: -250, y: -100, z: -2000 });
    return [get('Crate').getZ(), hit?.position.z, hit?.normal.z];
  };
  const before = look();
  get('Land').flipX(true);
  expect([before, look()]).toEqual([
    [near(500, 2), near(500, 1), near(1, 0.01)],
    [near(1000, 2), near(1000, 1), near(1, 0.01)],
  ]);
});

test('a kinematic hero that events move by whole tiles collides with a model only where he is on it', async () => {
  const hero = cube('Hero', [100, 100, 100], [-150, -50, 0], body({ bodyType: 'Kinematic' }));
  const { get, run } = await playLand([new BoxGeometry()], [100, 100, 100], [hero]);
  // The hero is 100 wide and the model reaches from -50 to 50: at -150 and 50 they only share an
  // edge, which must not count, and at -50 they overlap fully.
  const seen = [-150, -50, 50].map((x) => {
    get('Hero').setX(x);
    run(30);
    return collide(new Map([['Hero', [get('Hero')]]]), new Map([['Land', [get('Land')]]]), false);
  });
  expect(seen).toEqual([false, true, false]);
});

test('a model that turns around keeps its convex body', async () => {
  const { get, run } = await playLand([new BoxGeometry()], [100, 100, 100], [], [{}], { shape: 'Capsule' });
  // The number includes a sequence that changes when a slot is used again, so a body that was
  // removed and made anew would not pass for the old one.
  const getId = () => {
    run(1);
    return (get('Land').getBehavior('Physics3D') as Body).body!.GetID().GetIndexAndSequenceNumber();
  };
  const id = getId();
  get('Land').flipX(true);
  expect(getId()).toBe(id);
});

test('objects of all sizes share the triangles of their model, until their scene ends', async () => {
  // Each model is as deep as its number here and centered on 0, so its crate comes to rest at half
  // of it.
  const heights = [50, 100, 200, 400];
  const crates = heights.map((height, index) =>
    cube(`Crate${index}`, [50, 50, 50], [1000 * index, 0, height + 50], body()),
  );
  const lands = heights.map((depth, index) => ({
    ...{ x: 1000 * index, customSize: true, width: 300 + depth, height: 300, customDepth: true, depth },
  }));
  const read = vi.spyOn(Mesh.prototype, 'getVertexPosition');
  const { game, get, run } = await playLand([new BoxGeometry()], [100, 100, 100], crates, lands);
  const readBefore = read.mock.calls.length;
  // Memory is read after the scene was replaced, so both visits measure the same state and any
  // difference would be something left behind.
  const visit = () => {
    run(60);
    const seen = crates.map(({ name }) => get(name).getZ());
    game.getSceneStack().replace('Scene', true);
    return [seen, joltLibrary.api!.JoltInterface.prototype.sGetFreeMemory()] as const;
  };
  const [seen, free] = visit();
  expect(seen).toEqual(heights.map((height) => near(height / 2, 1)));
  // A box has 4 vertices on each of 6 sides. Reading them separately for the four objects would
  // give 96.
  expect(read.mock.calls.length - readBefore).toBe(24);
  expect(visit()[1]).toBe(free);
});

test('a model that events change in each frame takes no more and more memory, and changes back at once', async () => {
  const { get, run } = await playLand([new PlaneGeometry(1, 1, 50, 50)], [100, 100, 100], []);
  const land = get('Land') as Model3DRuntimeObject;
  // Equal values, but each in an object of its own.
  const contents = Array.from({ length: 100 }, () => ({ ...land.content }));
  const change = (start: number, end: number) => {
    for (const content of contents.slice(start, end)) {
      land.updateFrom({ ...land.data, content });
      run(1);
    }
    return joltLibrary.api!.JoltInterface.prototype.sGetFreeMemory();
  };
  // The second 50 changes may not leave noticeably less free memory than the first 50.
  expect(change(0, 50)).toEqual(near(change(50, 100), 1e5));
  // Watches from here on only: resize is called when a list of triangles is built, and the last
  // ten contents must not need that.
  const make = vi.spyOn(joltLibrary.api!.TriangleList.prototype, 'resize');
  change(90, 100);
  expect(make).not.toHaveBeenCalled();
  // Once memory is short, only what is in use stays.
  vi.spyOn(joltLibrary.api!.JoltInterface.prototype, 'sGetFreeMemory').mockReturnValueOnce(0);
  change(0, 1);
  // Content 95 was still kept a moment ago. That it has to be built again, after content 0, shows
  // that the shortage dropped it.
  change(95, 96);
  expect(make).toHaveBeenCalledTimes(2);
});

test('a model of very many triangles is solid while there is memory', async () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  const land = async (parts = 200) => {
    // Each part is two triangles: 80000 with 200 parts, 200 with 10. The turn lays the plane flat,
    // as y is up in a model.
    const plane = new PlaneGeometry(100, 100, parts, parts).rotateX(-Math.PI / 2);
    const crate = cube('Crate', [100, 100, 100], [3000, 3000, 200], body());
    const { get, run } = await playLand([plane], [10000, 10000, 100], [crate]);
    run(60);
    return get('Crate').getZ();
  };
  expect([await land(), report.mock.calls]).toEqual([near(50, 1), []]);
  // From now on, Jolt seems to have 40 MB left: too little for the large model, whose crate falls
  // through, but enough for the small one.
  vi.spyOn(joltLibrary.api!.JoltInterface.prototype, 'sGetFreeMemory').mockReturnValue(4e7);
  expect(await land()).toBeLessThan(-200);
  expect(report.mock.calls.join()).toContain('"Land" isn\'t solid');
  expect(await land(10)).toEqual(near(50, 1));
});
