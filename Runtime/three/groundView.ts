import { Vector3 } from 'three';
import type { FlatView } from '../pixi';
import type { LayerRenderer3D } from './LayerRenderer3D';

/** The sides of the screen, where the seen part of the ground is widest, in the camera's own coordinates. */
const borderPoints: [x: number, y: number][] = [
  [-1, -1],
  [1, -1],
  [-1, 0],
  [1, 0],
  [-1, 1],
  [0, 1],
  [1, 1],
];

/**
 * The smallest part of the ground that holds all that a tilted camera sees of it, up to the largest distance at which
 * the layer draws 2D objects. Null when it sees no ground.
 */
export function getGroundView({ camera, layer }: LayerRenderer3D): FlatView | null {
  const game = layer.container.getGame();
  const { camera2DPlaneMaxDrawingDistance: furthest = 5000 } = layer.data;
  const turned = camera.rotation.z;
  const eye = camera.position;
  const xs: number[] = [];
  const ys: number[] = [];
  for (const [x, y] of borderPoints) {
    const start = new Vector3(x, y, -1).unproject(camera);
    const direction = new Vector3(x, y, 1).unproject(camera).sub(start).normalize();
    const isTowardGround = direction.z * start.z < 0;
    const distance = isTowardGround ? -start.z / direction.z : Number.POSITIVE_INFINITY;
    const onGround = start.addScaledVector(direction, Math.min(distance, furthest)).sub(eye).setZ(0);
    onGround.applyAxisAngle(new Vector3(0, 0, 1), -turned);
    xs.push(onGround.x);
    ys.push(onGround.y);
  }
  const left = Math.min(...xs);
  const top = Math.min(...ys);
  const width = Math.max(...xs) - left;
  const height = Math.max(...ys) - top;
  if (width === 0 || height === 0) return null;
  const middle = new Vector3(left + width / 2, top + height / 2, 0)
    .applyAxisAngle(new Vector3(0, 0, 1), turned)
    .add(eye);
  return {
    x: middle.x,
    y: -middle.y,
    zoom: Math.min(game.getResolutionWidth() / width, game.getResolutionHeight() / height),
  };
}
