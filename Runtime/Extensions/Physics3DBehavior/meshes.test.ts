import { BoxGeometry, type BufferGeometry, Group, Mesh } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { makeMissingModel } from '../../drawing/models/readModel';
import { near } from '../../testing/near';
import { body, type Cube, cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import { ModelLoader } from '../../three/models/ModelLoader';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import '../3D/Model3DRuntimeObject';

afterEach(() => vi.restoreAllMocks());

/** Plays a scene with cubes and one instance of a model, which its triangles make solid. */
async function playLand(geometries: BufferGeometry[], size: [number, number, number], cubes: Cube[]) {
  const scene = new Group().add(...geometries.map((geometry) => new Mesh(geometry)));
  vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue({ ...makeMissingModel(), scene });
  const [width, height, depth] = size;
  const land = {
    name: 'Land',
    type: 'Scene3D::Model3DObject',
    content: { width, height, depth, keepAspectRatio: false, centerLocation: 'ObjectCenter' },
    behaviors: [body({ bodyType: 'Static', shape: 'Mesh' })],
  };
  const { objects, instances } = describeCubes(cubes);
  const played = await playScene([land, ...objects], [{ name: 'Land' }, ...instances]);
  const get = (name: string) => played.scene.getObjects(name)[0] as RuntimeObject3D;
  return { ...played, get };
}

test('small things that fall from any height land on a model', async () => {
  const coins = Array.from({ length: 40 }, (_, index) =>
    cube(`Coin${index}`, [20, 20, 20], [97 * index, 71 * index, 100 + 30 * index], body({ shape: 'Sphere' })),
  );
  const { get, run } = await playLand([new BoxGeometry(100, 1, 100, 50, 1, 50)], [20000, 20000, 100], coins);
  run(200);
  expect(coins.filter(({ name }) => get(name).getZ() < 0)).toEqual([]);
});

test('a crate lands on the steps of a stair where they are, also once it is flipped', async () => {
  // 1 high on the left, 2 on the right.
  const steps = [
    new BoxGeometry(1, 1, 1).translate(-0.5, 0.5, 0),
    new BoxGeometry(1, 2, 1).translate(0.5, 1, 0),
  ];
  const crate = cube('Crate', [100, 100, 100], [-300, 0, 1100], body());
  const { get, run } = await playLand(steps, [1000, 500, 1000], [crate]);
  run(120);
  const before = get('Crate').getZ();
  get('Land').flipX(true);
  get('Crate').setZ(1100);
  run(120);
  expect([before, get('Crate').getZ()]).toEqual([near(500, 2), near(1000, 2)]);
});
