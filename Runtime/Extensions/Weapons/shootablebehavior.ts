import {
  ConfiguredBehavior,
  clamp,
  getAngleDifference,
  type RuntimeObject,
  readColor,
  registerBehavior,
  toRadians,
} from '@runtime/engine';
import { Quaternion, type QuaternionTuple, Vector3, type Vector3Like } from 'three';
import { is3D } from '../internal/objectKinds';
import {
  findPhysics,
  forward,
  getCenter,
  getDynamicBody,
  getFallWay,
  getPlayer,
  getRotation,
  getSize,
  getWay,
  makeTurn,
  pushObject,
  setPose,
  toPlain,
  toVector,
  up,
} from '../internal/space';
import { combat } from './A_weaponstools';
import type { Hit } from './internal/hits';
import { shootableProperties } from './internal/shootableProperties';

export type { Hit } from './internal/hits';

/** Another behavior of the object, which then moves it, and plays its death. */
export interface Creature {
  isHurtBy(hit: Hit): boolean;
  /** Null outside of its weak spot. */
  getWeakSpotFactor(hit: Hit): number | null;
  onHit(hit: Hit): void;
  /** They flash with it. */
  getParts(): readonly RuntimeObject[];
}

const fallTime = 0.45;
const rockTime = 0.3;

export class ShootableBehavior extends ConfiguredBehavior(shootableProperties, 'maxHealth') {
  creature: Creature | null = null;
  /** Seconds since its health has reached 0. */
  deadFor = 0;

  private health = this.properties.maxHealth;
  private flashLeft = 0;
  private rockLeft = 0;
  private rockAngle = 0;
  private hitDirection = toPlain(forward);
  private hasHiddenOwner = false;
  /** A hidden object would go on blocking the way. */
  private hasStoppedPhysics = false;
  /** While it is tilted: toward where, and the pose that it has left. */
  private tilt: {
    way: Vector3Like;
    center: Vector3Like;
    rotation: QuaternionTuple;
    lastCenter: Vector3Like;
    /** Only while it lives: events that steer it mustn't roll the fallen one around. */
    lastAngle?: number;
  } | null = null;

  /** Completes the hit with what it has caused. Returns false when it has no effect. */
  takeHit(hit: Hit): boolean {
    const { creature, properties } = this;
    if (this.isDead() || creature?.isHurtBy(hit) === false) return false;
    const factor = creature?.getWeakSpotFactor(hit) ?? null;
    hit.isWeakSpot = factor !== null;
    hit.damage *= factor ?? 1;
    this.changeHealth(this.health - hit.damage);
    hit.isKill = this.isDead();
    this.flashLeft = properties.flashTime;
    if (creature) creature.onHit(hit);
    else this.knockBack(hit);
    return true;
  }
  private knockBack({ direction, damage }: Hit): void {
    const strength = this.properties.knockback * clamp(damage, 0, 100);
    const way = toVector(direction).setZ(0).normalize();
    if (way.lengthSq() > 0) this.hitDirection = toPlain(way);
    getPlayer(this.owner)?.shake(strength / 60);
    if (pushObject(this.owner, way.multiplyScalar(5 * strength))) return;
    this.rockAngle = clamp(0.4 * strength, 0, 20);
    this.rockLeft = rockTime;
  }

  override doStepPreEvents(): void {
    const seconds = this.owner.getElapsedTime() / 1000;
    this.flashLeft = Math.max(0, this.flashLeft - seconds);
    this.rockLeft = Math.max(0, this.rockLeft - seconds);
    if (this.isDead()) this.deadFor += seconds;
  }
  override doStepPostEvents(): void {
    const { owner, properties } = this;
    if (this.flashLeft > 0) {
      const flash = {
        color: readColor(properties.flashColor),
        amount: Math.min(1, this.flashLeft / properties.flashTime),
      };
      for (const object of [owner, ...(this.creature?.getParts() ?? [])])
        combat.changeLook(object, { flash });
    }
    if (this.creature) return;
    if (this.isDead() && this.deadFor > 0) this.stepDeath();
    const falls =
      this.isDead() && properties.atZeroHealth === 'FallOver' && !getPlayer(owner) && !getDynamicBody(owner);
    const rock = this.rockLeft > 0 ? this.rockAngle * Math.sin(Math.PI * (this.rockLeft / rockTime) ** 2) : 0;
    this.tiltTo(falls ? Math.max(rock, 90 * Math.min(1, this.deadFor / fallTime) ** 2) : rock);
  }
  private stepDeath(): void {
    const { owner, properties } = this;
    if (properties.respawn && this.deadFor >= properties.respawnDelay) this.revive();
    else if (properties.atZeroHealth !== 'Disappear' || getPlayer(owner)) return;
    else if (!properties.respawn) owner.deleteFromScene();
    else if (!owner.hidden) {
      owner.hide();
      this.hasHiddenOwner = true;
      const physics = findPhysics(owner);
      // Events may have shown it meanwhile.
      this.hasStoppedPhysics ||= !!physics?.activated();
      // Otherwise it would come back with the speed of the hit.
      physics?.stop();
      physics?.activate(false);
    }
  }

  /** Tips the object over its far bottom edge. Events can go on moving and turning it meanwhile. */
  private tiltTo(angle: number): void {
    const { owner } = this;
    if (!is3D(owner) || (angle === 0 && !this.tilt)) return;
    const now = getCenter(owner);
    this.tilt ??= {
      way: toPlain(getFallWay(this.hitDirection, getRotation(owner), getSize(owner))),
      center: toPlain(now),
      rotation: getRotation(owner).toArray(),
      lastCenter: toPlain(now),
    };
    const { tilt } = this;
    tilt.center = toPlain(getWay(tilt.lastCenter, now).add(tilt.center));
    const turned = getAngleDifference(tilt.lastAngle ?? owner.angle, owner.angle);
    const rotation = makeTurn(turned).multiply(new Quaternion().fromArray(tilt.rotation));
    tilt.rotation = rotation.toArray();
    const local = toVector(tilt.way).applyQuaternion(rotation.clone().invert());
    const reach = (Math.abs(local.x) * owner.getWidth() + Math.abs(local.y) * owner.getHeight()) / 2;
    const toEdge = toVector(tilt.way).multiplyScalar(reach).setZ(-owner.getCenterZ());
    const turn = new Quaternion().setFromAxisAngle(
      new Vector3().crossVectors(up, tilt.way),
      toRadians(angle),
    );
    const center = toVector(tilt.center).add(toEdge).sub(toEdge.applyQuaternion(turn));
    setPose(owner, center, turn.multiply(rotation));
    tilt.lastCenter = toPlain(center);
    tilt.lastAngle = this.isDead() ? undefined : owner.angle;
    if (angle === 0) this.tilt = null;
  }

  isDead(): boolean {
    return this.health <= 0;
  }
  revive(): void {
    this.setHealth(this.properties.maxHealth);
  }
  getHealth(): number {
    return this.health;
  }
  setHealth(health: number): void {
    const wasDead = this.isDead();
    this.changeHealth(health);
    if (this.isDead() && !wasDead) combat.reportDeath(this.owner);
  }
  private changeHealth(health: number): void {
    this.health = clamp(health || 0, 0, Math.max(0, this.properties.maxHealth));
    if (this.isDead()) return;
    this.deadFor = 0;
    if (this.hasHiddenOwner) this.owner.show();
    if (this.hasStoppedPhysics) findPhysics(this.owner)?.activate(true);
    this.hasHiddenOwner = this.hasStoppedPhysics = false;
  }
  getMaxHealth(): number {
    return this.properties.maxHealth;
  }
  setMaxHealth(health: number): void {
    this.properties.maxHealth = health || 0;
    this.setHealth(this.health);
  }
}

registerBehavior('Weapons::Shootable', ShootableBehavior);
