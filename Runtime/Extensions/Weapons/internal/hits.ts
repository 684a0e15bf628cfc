import { perScene, type RuntimeObject, type RuntimeScene } from '@runtime/engine';
import type { Vector3Like } from 'three';
import { is3D } from '../../internal/objectKinds';
import { getCenter, zero } from '../../internal/space';
import type { ShootableBehavior } from '../shootablebehavior';

/** Damage on its way to an object. */
export interface Blow {
  object: RuntimeObject;
  /** The part of it that was hit. Null for blows without an exact place, which never hit a weak spot. */
  part: RuntimeObject | null;
  attacker: RuntimeObject | null;
  weapon: string;
  damage: number;
  position: Vector3Like;
  normal: Vector3Like;
  direction: Vector3Like;
  distance: number;
}
export interface Hit extends Blow {
  isWeakSpot: boolean;
  isKill: boolean;
}

export interface Shot {
  shooter: RuntimeObject;
  position: Vector3Like;
}

/** Events see each hit in exactly one frame: those that events deal themselves wait for the next one. */
export const getSceneHits = perScene(() => ({
  pending: [] as Hit[],
  current: [] as Hit[],
  /** Without a hit: events have set the health to 0. */
  pendingDeaths: [] as Hit[],
  deaths: [] as Hit[],
  /** What the expressions are about. */
  picked: null as Hit | null,
  /** For those who listen. */
  pendingShots: [] as Shot[],
  shots: [] as Shot[],
}));

export function publishHits(scene: RuntimeScene): void {
  const hits = getSceneHits(scene);
  hits.current = hits.pending.splice(0);
  hits.deaths = hits.pendingDeaths.splice(0);
  hits.shots = hits.pendingShots.splice(0);
  hits.picked = null;
}

export function getHitPlace(object: RuntimeObject): Vector3Like {
  if (is3D(object)) return getCenter(object);
  return { x: object.getCenterXInScene(), y: object.getCenterYInScene(), z: 0 };
}

export function getShootable(object: RuntimeObject): ShootableBehavior | null {
  const shootable = object.findBehavior<ShootableBehavior>('Weapons::Shootable');
  return shootable?.activated() ? shootable : null;
}

/** Returns the hit if it has cost health. */
export function dealBlow(blow: Blow): Hit | null {
  const hit: Hit = { ...blow, damage: blow.damage || 0, isWeakSpot: false, isKill: false };
  const shootable = getShootable(blow.object);
  if (shootable && !shootable.takeHit(hit)) return null;
  getSceneHits(blow.object.getScene()).pending.push(hit);
  return shootable ? hit : null;
}

export function reportDeath(object: RuntimeObject): void {
  getSceneHits(object.getScene()).pendingDeaths.push({
    object,
    part: null,
    attacker: null,
    weapon: '',
    damage: 0,
    position: getHitPlace(object),
    normal: zero,
    direction: zero,
    distance: 0,
    isWeakSpot: false,
    isKill: true,
  });
}
