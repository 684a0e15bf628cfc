import type { RuntimeObject, RuntimeScene } from '@runtime/engine';
import type { Vector3Like } from 'three';
import {
  getCenter,
  getDynamicBody,
  getPlayer,
  getRotation,
  getWay,
  isFiniteVector,
  pushObject,
  toVector,
  up,
} from '../../internal/space';
import { playSoundAt, showFireball } from './effects';
import { dealBlow, getSceneHits, getShootable, type Hit } from './hits';
import { bodyOwners, castSceneRay, isSolidObject } from './rays';

const isTarget = (object: RuntimeObject): boolean =>
  !!(getShootable(object) ?? getPlayer(object) ?? getDynamicBody(object));

export interface Explosion {
  layer: string;
  position: Vector3Like;
  radius: number;
  damage: number;
  push: number;
  sound: string;
  volume: number;
  attacker: RuntimeObject | null;
  weapon: string;
}

/**
 * Whether nothing covers a point from an explosion. The ray starts slightly higher, as the position of a mine is on its
 * bottom, and slightly farther away: an explosion where a shot has hit a wall is in front of that wall.
 */
function isInSight(scene: RuntimeScene, { layer, position }: Explosion, point: Vector3Like): boolean {
  const from = toVector(position).addScaledVector(up, 1);
  const way = getWay(from, point);
  from.addScaledVector(way.clone().normalize(), -0.1);
  return !castSceneRay(scene, layer, from, way, way.length(), (object) => !isTarget(object), {
    leavesModels: true,
  });
}

/** Returns the hits that have cost health. Its attacker is pushed, for rocket jumps, but not hurt. */
export function explodeInScene(scene: RuntimeScene, explosion: Explosion): Hit[] {
  const { layer, position, radius, attacker, weapon } = explosion;
  if (!(radius > 0) || !isFiniteVector(position)) return [];
  showFireball(scene, layer, position, radius);
  playSoundAt(scene, layer, explosion.sound, explosion.volume, position);
  if (attacker) getSceneHits(scene).pendingShots.push({ shooter: attacker, position });

  const hits: Hit[] = [];
  for (const object of [...scene.getAllInstances()]) {
    if (object.layer !== layer || !isSolidObject(object) || bodyOwners.has(object) || !isTarget(object))
      continue;
    const center = getCenter(object);
    const distance = object
      .getLocalBox()
      .distanceToPoint(getWay(center, position).applyQuaternion(getRotation(object).invert()));
    getPlayer(object)?.shake(0.8 * Math.max(0, 1 - distance / (8 * radius)));
    if (distance >= radius || !isInSight(scene, explosion, center)) continue;

    const share = 1 - distance / radius;
    const way = getWay(position, center);
    const direction = way.lengthSq() > 0 ? way.normalize() : way.copy(up);
    pushObject(
      object,
      direction
        .clone()
        .setZ(direction.z + 0.3)
        .setLength(explosion.push * share),
    );
    if (object === attacker) continue;
    const normal = direction.clone().negate();
    const hit = dealBlow({
      object,
      part: null,
      attacker,
      weapon,
      damage: explosion.damage * share,
      position: center,
      normal,
      direction,
      distance,
    });
    if (hit) hits.push(hit);
  }
  return hits;
}
