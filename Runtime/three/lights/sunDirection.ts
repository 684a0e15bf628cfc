import { Vector3 } from 'three';
import { type Effect, toRadians } from '../../engine';

/** The direction of a light in the sky, from any point of the scene. */
export function getSunDirection({ texts, numbers }: Effect): Vector3 {
  const elevation = toRadians(numbers['elevation'] ?? 90);
  const rotation = toRadians(numbers['rotation'] ?? 0);
  const up = Math.sin(elevation);
  const onGroundX = Math.cos(elevation) * Math.cos(rotation);
  const onGroundY = Math.cos(elevation) * Math.sin(rotation);
  return texts['top'] === 'Y-'
    ? new Vector3(onGroundX, -up, onGroundY)
    : new Vector3(onGroundX, onGroundY, up);
}

/** In effects, an intensity of 1 lights a white surface fully; the renderer spreads light over all directions. */
export const getLightIntensity = ({ numbers }: Effect): number => (numbers['intensity'] ?? 1) * Math.PI;
