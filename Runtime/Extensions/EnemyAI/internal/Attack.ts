import { getAngleDifference, randomFloatInRange, smoothNoise, toDegrees } from '@runtime/engine';
import type { Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import {
  forward,
  getCenter,
  getPitch,
  getPlayer,
  getWay,
  getYaw,
  makeTurn,
  pushObject,
  rotate,
  toPlain,
} from '../../internal/space';
import { combat } from '../../Weapons/A_weaponstools';
import type { WeaponBehavior } from '../../Weapons/weaponbehavior';
import type { Mind } from './Mind';

const meleeRange = 110;
const weaponRange = 1400;
/** In seconds. */
export const strikeTime = 0.25;
/** In seconds, for each degree of aim error: how long an enemy would miss a player who lost all health. */
const mercy = 2;

/** Strikes and bursts, each a few timed phases. */
export class Attack {
  phase: 'none' | 'windup' | 'recover' | 'aim' | 'burst' | 'pause' = 'none';
  phaseTime = 0;
  /** It trails a moving target, which can therefore dodge. */
  aimPoint: Vector3Like | null = null;
  /** Outlasts the state: a strike often pushes the target out of reach. */
  private strikesFrom = 0;
  private side = 1;
  private untilSideStep = 0;
  private targetHealth = 0;
  private missesUntil = 0;

  private getWeapon(mind: Mind): WeaponBehavior | null {
    return mind.properties.attackType === 'Melee' ? null : mind.getWeapon();
  }
  getRange(mind: Mind): number {
    const { attackRange } = mind.properties;
    return attackRange > 0 ? attackRange : this.getWeapon(mind) ? weaponRange : meleeRange;
  }
  /** From the enemy's center to the side of the target, so that large ones can be reached too. */
  getGap(mind: Mind, target: RuntimeObject3D): number {
    const below = target.getDrawableZ() - (mind.getFeet().z + mind.body.height);
    const above = mind.walker.position.z - (target.getDrawableZ() + target.getDepth());
    const flat = mind.owner.getDistanceToObject(target) - Math.min(target.getWidth(), target.getHeight()) / 2;
    return Math.hypot(Math.max(0, flat - Math.max(0, mind.walker.radius - 40)), Math.max(0, below, above));
  }
  /** A strike that has begun is carried out. */
  isCommitted(): boolean {
    return this.phase === 'windup' || (this.phase === 'recover' && this.phaseTime < strikeTime);
  }
  cancel(): void {
    this.phase = 'none';
    this.phaseTime = 0;
    this.aimPoint = null;
    this.targetHealth = 0;
  }

  step(mind: Mind, target: RuntimeObject3D, seconds: number): void {
    const weapon = this.getWeapon(mind);
    const isClose = mind.properties.attackType === 'Mixed' && this.getGap(mind, target) <= meleeRange;
    this.phaseTime += seconds;
    if (weapon && !isClose && !this.isCommitted()) this.shoot(mind, target, weapon, seconds);
    else this.fight(mind, target, weapon ? meleeRange : this.getRange(mind));
  }
  private begin(phase: Attack['phase']): void {
    this.phase = phase;
    this.phaseTime = 0;
  }
  private isFacing(mind: Mind, target: RuntimeObject3D, tolerance: number): boolean {
    return Math.abs(getAngleDifference(mind.yaw, mind.owner.getAngleToObject(target))) <= tolerance;
  }

  private fight(mind: Mind, target: RuntimeObject3D, range: number): void {
    const { properties } = mind;
    mind.walker.stop();
    this.aimPoint = null;
    if (this.phase === 'windup') {
      if (this.phaseTime < properties.meleeWindup) return;
      this.begin('recover');
      this.strikesFrom = mind.time + properties.attackCooldown;
      if (
        this.getGap(mind, target) <= 1.2 * range &&
        this.isFacing(mind, target, 70) &&
        mind.senses.seesTarget
      )
        this.strike(mind, target);
    } else if (mind.time >= this.strikesFrom && this.isFacing(mind, target, 40)) {
      this.begin('windup');
      mind.play(properties.attackSound);
    }
  }
  private strike(mind: Mind, object: RuntimeObject3D): void {
    const { owner, properties } = mind;
    const position = getCenter(object);
    const direction = rotate(forward, makeTurn(owner.getAngleToObject(object)));
    const normal = direction.clone().negate();
    combat.dealBlow({
      object,
      part: null,
      attacker: owner,
      weapon: 'Melee',
      damage: properties.meleeDamage,
      position,
      normal,
      direction,
      distance: mind.getDistanceToTarget(),
    });
    pushObject(object, direction.clone().setZ(0.4).multiplyScalar(properties.meleePush));
    mind.play(properties.meleeHitSound);
  }

  private shoot(mind: Mind, target: RuntimeObject3D, weapon: WeaponBehavior, seconds: number): void {
    const { properties, senses, time } = mind;
    this.keepDistance(mind, target, seconds);
    const chest = getCenter(target).setZ(target.getDrawableZ() + senses.visibleHeight);
    const aimPoint = chest.lerp(this.aimPoint ?? chest, Math.exp(-12 * seconds));
    this.aimPoint = toPlain(aimPoint);

    const { from } = weapon.getLineOfFire();
    const way = getWay(from, aimPoint);
    const getError = (salt: number) =>
      this.phase === 'burst' ? properties.aimError * smoothNoise(8 * time, mind.seed + salt) : 0;
    const clearance = toDegrees(Math.atan2(Math.max(target.getWidth(), target.getHeight()), way.length()));
    const miss = this.sparesPlayer(mind, target) ? this.side * (clearance + weapon.getSpread()) : 0;
    const { x, y, z } = rotate(
      forward,
      makeTurn(getYaw(way) + miss + getError(0), getPitch(way) + getError(1)),
    )
      .multiplyScalar(way.length())
      .add(from);
    weapon.aimAtPosition(x, y, z);

    const isFacing = this.isFacing(mind, target, 20);
    if (this.phase === 'burst') {
      if (this.phaseTime > properties.burstTime) this.begin('pause');
      else if (isFacing && senses.seesTarget) weapon.fire();
    } else if (this.phase === 'aim') {
      if (this.phaseTime >= properties.aimTime && isFacing) this.begin('burst');
    } else if (this.phase !== 'pause' || this.phaseTime >= properties.burstPause) this.begin('aim');
  }
  /** After a hard hit, shots whistle past for a moment: a rifle would otherwise kill before anyone can react. */
  private sparesPlayer({ properties, time }: Mind, target: RuntimeObject3D): boolean {
    const shootable = getPlayer(target) && combat.getShootable(target);
    if (!shootable) return false;
    const lost = (this.targetHealth - shootable.getHealth()) / Math.max(1, shootable.getMaxHealth());
    this.targetHealth = shootable.getHealth();
    if (lost > 0) this.missesUntil = Math.max(time, this.missesUntil) + lost * mercy * properties.aimError;
    return this.phase === 'burst' && time < this.missesUntil;
  }
  private keepDistance(mind: Mind, target: RuntimeObject3D, seconds: number): void {
    const { properties, walker } = mind;
    this.untilSideStep -= seconds;
    if (this.untilSideStep > 0) return;
    this.untilSideStep = randomFloatInRange(0.9, 1.6);
    if (Math.random() < 0.6) this.side *= -1;
    const wanted = Math.min(properties.keepDistance, 0.9 * this.getRange(mind));
    const excess = mind.owner.getDistanceToObject(target) - wanted;
    const step = {
      x: Math.abs(excess) > 0.15 * wanted ? excess : 0,
      y: properties.strafe ? 250 * this.side : 0,
      z: 0,
    };
    if (step.x === 0 && step.y === 0) walker.stop();
    else
      mind.goTo(
        rotate(step, makeTurn(mind.owner.getAngleToObject(target)))
          .clampLength(0, 400)
          .add(walker.position),
      );
  }
}
