import { expect, test } from 'vitest';
import { playScene } from '../../../testing/playScene';
import '../NavMeshObstacleRuntimeBehavior';
import { swapAxes } from './findPath';
import { NavGeometry } from './NavGeometry';
import type { NavPoint } from './NavWalker';
import { TiledMesh } from './TiledMesh';

test('a large level that moves about keeps its floor', async () => {
  await playScene([], []);
  const makeLevel = (left: number) => {
    const geometry = new NavGeometry({
      ...{ cellSize: 10, cellDepth: 10, slopeMaxAngle: 50, stairHeightMax: 20 },
      ...{ walkableRadius: 20, walkableDepth: 150 },
    });
    geometry.addGround({ left, top: 0, right: left + 40000, bottom: 40000 }, 0);
    return geometry;
  };
  const mesh = new TiledMesh(makeLevel(0));
  mesh.update(makeLevel(5000));
  mesh.update(makeLevel(0));
  const [corner, middle] = [300, 20000].map((x) => ({ x, y: x, z: 0 })) as [NavPoint, NavPoint];
  for (let frame = 0; frame < 5; frame++) mesh.follow([middle], false);
  mesh.cover(corner, corner, true);
  const halfExtents = { x: 1, y: 1, z: 1 };
  expect(mesh.query.findNearestPoly(swapAxes(corner), { halfExtents }).nearestRef).not.toBe(0);
});
