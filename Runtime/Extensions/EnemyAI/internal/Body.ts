import { clamp, randomFloatInRange, toRadians } from '@runtime/engine';
import { Quaternion, type QuaternionTuple, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import {
  getCenter,
  getRotation,
  getSize,
  getWay,
  makeTurn,
  rotate,
  scatter,
  setPose,
  toPlain,
  toVector,
  up,
} from '../../internal/space';

/** An object of a body, at rest: from the feet, with X forward. */
export interface Limb {
  /** Null once a saved game has lost it. */
  object: RuntimeObject3D | null;
  role: string;
  center: Vector3Like;
  rotation: QuaternionTuple;
  /** After the body has broken apart. */
  debris?: { velocity: Vector3Like; axis: Vector3Like };
}

/** What a body does in a frame. Angles are in degrees. */
export interface Stance {
  feet: Vector3Like;
  yaw: number;
  /** Forward. Negative when it reels. */
  lean: number;
  /** The phase of the walk, and how far the legs swing. */
  stride: number;
  swing: number;
  headYaw: number;
  aimPitch: number;
  /** How high the arms are raised, and how far the weapon is kicked back (pixels). */
  armRaise: number;
  recoil: number;
  /** Toward `fallYaw`. At 90 it lies on the floor. */
  fall: number;
  fallYaw: number;
}

export const makeStance = (feet: Vector3Like, yaw: number): Stance => ({
  feet,
  yaw,
  lean: 0,
  stride: 0,
  swing: 0,
  headYaw: 0,
  aimPitch: 0,
  armRaise: 0,
  recoil: 0,
  fall: 0,
  fallYaw: 0,
});

const gravity = 2000;
const isOnHead = ({ role }: Limb) => role === 'Head' || role === 'Eye';

/** The main object of an enemy and its parts, moved as one. */
export class Body {
  limbs: Limb[] = [];
  height = 0;

  getObjects(...roles: string[]): RuntimeObject3D[] {
    return this.limbs.flatMap(({ object, role }) =>
      object && !object.wasDeleted() && (roles.length === 0 || roles.includes(role)) ? object : [],
    );
  }

  /** Returns how far below `feet` the new part reaches: the feet are there from now on. */
  add(object: RuntimeObject3D, role: string, feet: Vector3Like, yaw: number): number {
    const toRest = makeTurn(-yaw);
    const center = getWay(feet, getCenter(object)).applyQuaternion(toRest);
    this.limbs.push({
      object,
      role,
      center: toPlain(center),
      rotation: toRest.multiply(getRotation(object)).toArray(),
    });
    const drop = Math.max(0, feet.z - object.getDrawableZ());
    for (const limb of this.limbs) limb.center = { ...limb.center, z: limb.center.z + drop };
    this.height = Math.max(this.height, object.getDrawableZ() + object.getDepth() - feet.z) + drop;
    return drop;
  }

  getEyeHeight(): number {
    const head = this.limbs.find(({ role }) => role === 'Eye') ?? this.limbs.find(isOnHead);
    return head?.center.z ?? 0.88 * this.height;
  }
  /** The front of its weapon part, if it has one. */
  getMuzzle(): Vector3 | null {
    const [weapon] = this.getObjects('Weapon');
    return weapon
      ? rotate({ x: weapon.getWidth() / 2, y: 0, z: 0 }, getRotation(weapon)).add(getCenter(weapon))
      : null;
  }

  pose(stance: Stance): void {
    const fallAxis = rotate({ x: 0, y: 1, z: 0 }, makeTurn(stance.fallYaw));
    const whole = new Quaternion()
      .setFromAxisAngle(fallAxis, toRadians(stance.fall))
      .multiply(makeTurn(stance.yaw, -stance.lean));
    const [main] = this.getObjects();
    const lying = main
      ? (Math.min(main.getWidth(), main.getHeight()) / 2) * Math.sin(toRadians(stance.fall))
      : 0;
    const bounce = 0.1 * stance.swing * Math.abs(Math.cos(stance.stride));
    const feet = toVector(stance.feet).addScaledVector(toVector(up), lying + bounce);
    for (const limb of this.limbs) {
      if (!limb.object || limb.object.wasDeleted()) continue;
      limb.debris = undefined;
      const { pivot, turn } = this.getJoint(limb, limb.object, stance);
      const center = getWay(pivot, limb.center).applyQuaternion(turn).add(pivot);
      if (limb.role === 'Weapon') center.x -= stance.recoil;
      setPose(
        limb.object,
        center.applyQuaternion(whole).add(feet),
        whole.clone().multiply(turn).multiply(new Quaternion().fromArray(limb.rotation)),
      );
    }
  }
  private getJoint(
    limb: Limb,
    object: RuntimeObject3D,
    stance: Stance,
  ): { pivot: Vector3Like; turn: Quaternion } {
    const { center, role } = limb;
    const swing = (center.y < 0 ? 1 : -1) * stance.swing * Math.sin(stance.stride);
    const top = { ...center, z: center.z + object.getDepth() / 2 };
    if (role === 'Leg') return { pivot: top, turn: makeTurn(0, swing) };
    if (role === 'Arm') return { pivot: top, turn: makeTurn(0, stance.armRaise - 0.7 * swing) };
    if (role === 'Weapon')
      return {
        pivot: { ...center, x: center.x - object.getWidth() / 2 },
        turn: makeTurn(0, stance.aimPitch + 0.5 * stance.armRaise),
      };
    if (!isOnHead(limb)) return { pivot: center, turn: new Quaternion() };
    const head = this.limbs.find((other) => other.role === 'Head');
    return {
      pivot: head?.center ?? { x: 0, y: 0, z: center.z },
      turn: makeTurn(stance.headYaw, clamp(stance.aimPitch, -30, 30)),
    };
  }

  breakApart(direction: Vector3Like): void {
    for (const limb of this.limbs) {
      const velocity = scatter(up, 55)
        .multiplyScalar(randomFloatInRange(350, 650))
        .addScaledVector(toVector(direction), 140);
      limb.debris = { velocity: toPlain(velocity), axis: toPlain(scatter(up, 180)) };
    }
  }
  /** The pieces bounce on a floor at this height. */
  moveDebris(floorZ: number, seconds: number): void {
    for (const { object, debris } of this.limbs) {
      if (!object || !debris || object.wasDeleted()) continue;
      const velocity = toVector(debris.velocity);
      velocity.z -= gravity * seconds;
      const center = getCenter(object).addScaledVector(velocity, seconds);
      const rotation = new Quaternion()
        .setFromAxisAngle(debris.axis, (Math.hypot(velocity.x, velocity.y) / 30) * seconds)
        .multiply(getRotation(object));
      const upward = rotate(up, rotation.clone().invert()).multiply(getSize(object));
      const lowest = floorZ + (Math.abs(upward.x) + Math.abs(upward.y) + Math.abs(upward.z)) / 2;
      if (center.z < lowest) {
        center.z = lowest;
        velocity.multiply(new Vector3(0.5, 0.5, velocity.z < -150 ? -0.3 : 0));
      }
      debris.velocity = toPlain(velocity);
      setPose(object, center, rotation);
    }
  }
}
