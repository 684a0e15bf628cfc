import { clamp, getAngleDifference, type Kinds, RuntimeObject, type RuntimeScene } from '@runtime/engine';
import type { Vector3, Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { findNamedObjects } from '../../internal/findNamedObjects';
import { is3D } from '../../internal/objectKinds';
import { getCenter, getPlayer, getWay, getYaw, toPlain } from '../../internal/space';
import { combat } from '../../Weapons/A_weaponstools';
import type { Mind } from './Mind';

/** In seconds. Rays are the costly part of an enemy. */
const lookPause = 0.1;
/** In pixels: it notices this close a target from behind too. */
const personalSpace = 90;

export const getFeet = (object: RuntimeObject3D): Vector3Like =>
  toPlain(getCenter(object).setZ(object.getDrawableZ()));
/** A player's eyes are lower when it crouches. */
const getHead = (object: RuntimeObject3D): Vector3 =>
  getPlayer(object)?.getEye() ?? getCenter(object).setZ(object.getDrawableZ() + 0.85 * object.getDepth());

function findCandidates(scene: RuntimeScene, names: string): RuntimeObject[] {
  if (names.trim()) return findNamedObjects(scene, names).flat();
  const players = scene.getAllInstances().filter(getPlayer);
  return players.length > 0 ? players : findNamedObjects(scene, 'Player').flat();
}

const isTarget = (value: unknown): boolean => value instanceof RuntimeObject && is3D(value);

/** What an enemy knows of its target. */
export class Senses {
  static readonly kinds: Kinds = { target: isTarget, chosenTarget: isTarget };

  target: RuntimeObject3D | null = null;
  /** Set by events. */
  chosenTarget: RuntimeObject3D | null = null;
  seesTarget = false;
  /** The height above the target's feet that it sees, and so aims at. */
  visibleHeight = 0;
  /** At 1 it has spotted the target. */
  suspicion = 0;
  unseenFor = 0;
  lastSeen: Vector3Like = { x: 0, y: 0, z: 0 };
  private untilLook = 0;

  step(mind: Mind, seconds: number): void {
    this.untilLook -= seconds;
    if (this.untilLook <= 1e-6 || this.target?.wasDeleted()) {
      // Enemies that have appeared together don't go on looking in the same frames.
      this.untilLook = Math.max(0, this.untilLook + lookPause * (0.8 + 0.4 * Math.random()));
      this.chooseTarget(mind);
      this.seesTarget = !!this.target && this.look(mind, this.target);
    }
    const { target } = this;
    if (!target || !this.seesTarget) {
      this.unseenFor += seconds;
      this.suspicion = Math.max(0, this.suspicion - 0.5 * seconds);
      return;
    }
    this.locateTarget();
    const { reactionTime, viewDistance } = mind.properties;
    const farness = clamp(mind.getDistanceToTarget() / Math.max(1, viewDistance), 0, 1);
    this.suspicion = Math.min(
      1,
      this.suspicion + seconds / Math.max(1e-3, reactionTime * (0.3 + 1.4 * farness)),
    );
  }
  locateTarget(): void {
    if (!this.target) return;
    this.lastSeen = getFeet(this.target);
    this.unseenFor = 0;
  }

  chooseTarget({ owner, properties }: Mind): void {
    if (this.chosenTarget?.wasDeleted()) this.chosenTarget = null;
    const candidates = this.chosenTarget
      ? [this.chosenTarget]
      : findCandidates(owner.getScene(), properties.target);
    const [closest = null] = candidates
      .filter(is3D)
      .filter((object) => object !== owner && !object.wasDeleted() && !combat.getShootable(object)?.isDead())
      .sort((a, b) => owner.getDistanceToObject3D(a) - owner.getDistanceToObject3D(b));
    this.target = closest;
  }

  private look(mind: Mind, target: RuntimeObject3D): boolean {
    const { owner, properties } = mind;
    const eye = mind.getEye();
    const head = getHead(target);
    const way = getWay(eye, head);
    if (way.length() > properties.viewDistance) return false;
    // In a fight it keeps track of a target that circles it.
    const isAware =
      mind.state === 'Chase' || mind.state === 'Attack' || Math.hypot(way.x, way.y) < personalSpace;
    if (!isAware && Math.abs(getAngleDifference(mind.getViewYaw(), getYaw(way))) > properties.viewAngle / 2)
      return false;

    const blocks = (object: RuntimeObject) => object !== target && !object.findBehavior(mind.type);
    const feet = target.getDrawableZ();
    const visible = [0.7, 1]
      .map((share) => share * (head.z - feet))
      .find((height) => {
        const ray = getWay(eye, { x: head.x, y: head.y, z: feet + height });
        return !combat.castRay(owner.getScene(), owner.layer, eye, ray, ray.length(), blocks);
      });
    this.visibleHeight = visible ?? this.visibleHeight;
    return visible !== undefined;
  }
}
