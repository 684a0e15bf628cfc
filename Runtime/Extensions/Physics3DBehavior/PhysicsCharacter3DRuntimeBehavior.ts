import type { BehaviorContent } from '@core/tables/savedFormat';
import {
  ConfiguredBehavior,
  clamp,
  getAngleDifference,
  moveToward,
  type RuntimeObject,
  registerBehavior,
  toRadians,
} from '@runtime/engine';
import type { Vector3Like } from 'three';
import { CharacterMotor, type CharacterMove, type CharacterPilot } from './internal/CharacterMotor';
import { characterProperties } from './internal/characterProperties';
import type { Physics3DRuntimeBehavior } from './Physics3DRuntimeBehavior';

export type { Solid } from './internal/shapes';
export type { CharacterMove, CharacterPilot };

const makeControls = () => ({
  forward: false,
  backward: false,
  left: false,
  right: false,
  jump: false,
  stickForward: 0,
  stickRight: 0,
});

/** Walks and jumps as simulated keys tell it. Speeds are in pixels per second. */
export class PhysicsCharacter3DRuntimeBehavior
  extends ConfiguredBehavior(
    characterProperties,
    'shouldBindObjectAndForwardAngle',
    'forwardAcceleration',
    'forwardDeceleration',
    'forwardSpeedMax',
    'sidewaysAcceleration',
    'sidewaysDeceleration',
    'sidewaysSpeedMax',
    'jumpSustainTime',
    'gravity',
    'fallingSpeedMax',
  )
  implements CharacterPilot
{
  static readonly notSaved = ['pilot'];

  /** Another behavior that decides on the movement, such as the first-person controller. */
  private pilot: CharacterPilot | null = null;
  /** What events simulate in a frame is obeyed in the next one. */
  private nextControls = makeControls();
  private controls = makeControls();
  private wasJumpKeyUsed = false;

  private forwardAngle = this.owner.angle;
  private forwardSpeed = 0;
  private sidewaysSpeed = 0;
  private currentJumpSpeed = 0;
  private fallSpeed = 0;
  private sustainTimeLeft = 0;
  private jumpSpeed = this.computeJumpSpeed();
  private isAirJumpAllowed = false;
  private isStanding = false;
  /** In this frame. */
  private hasLanded = false;
  private hasEndedJump = false;
  private isMoving = false;
  private floor: RuntimeObject | null = null;

  getPhysics(): Physics3DRuntimeBehavior | null {
    return this.owner.findBehavior('Physics3D::Physics3DBehavior', this.properties.physics3D);
  }
  override onCreated(): void {
    this.forwardAngle = this.owner.angle;
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    const physics = this.getPhysics();
    physics?.setDriver(new CharacterMotor(physics, this));
  }
  override onDeActivate(): void {
    const physics = this.getPhysics();
    physics?.setDriver(null);
    if (!physics?.isDynamic()) physics?.stop();
    this.forwardSpeed = 0;
    this.sidewaysSpeed = 0;
    this.stopVertically();
    this.isMoving = false;
    this.hasLanded = false;
    this.hasEndedJump = false;
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    if (['jumpHeight', 'jumpSustainTime', 'gravity'].some((name) => name in changed))
      this.jumpSpeed = this.computeJumpSpeed();
    if ('slopeMaxAngle' in changed) this.getPhysics()?.invalidate();
  }
  override doStepPreEvents(): void {
    this.hasLanded = false;
    this.hasEndedJump = false;
    this.controls = this.nextControls;
    this.nextControls = makeControls();
    if (!this.controls.jump) this.wasJumpKeyUsed = false;
  }

  getPilot(): CharacterPilot {
    return this.pilot ?? this;
  }
  setPilot(pilot: CharacterPilot | null): void {
    if (pilot === this.pilot) return;
    this.pilot = pilot;
    this.getPhysics()?.invalidate();
  }

  // --- Moving

  /** The one that reaches the jump height when the key is held. */
  private computeJumpSpeed(): number {
    const { jumpHeight, jumpSustainTime, gravity } = this.properties;
    const [height, time] = [Math.max(0, jumpHeight), Math.max(0, jumpSustainTime)];
    if (gravity <= 0) return time > 0 ? height / time : 0;
    return gravity * (Math.sqrt(time ** 2 + (2 * height) / gravity) - time);
  }
  getStepHeight(): number {
    return this.properties.stairHeightMax;
  }

  plan(seconds: number): Vector3Like {
    const { controls, properties, forwardSpeed, sidewaysSpeed } = this;
    const ahead = Number(controls.forward) - Number(controls.backward) + controls.stickForward;
    const aside = Number(controls.right) - Number(controls.left) + controls.stickRight;
    // No faster on a diagonal.
    const length = Math.max(1, Math.hypot(ahead, aside));
    this.forwardSpeed = accelerate(
      forwardSpeed,
      (ahead / length) * properties.forwardSpeedMax,
      properties.forwardAcceleration * seconds,
      properties.forwardDeceleration * seconds,
    );
    this.sidewaysSpeed = accelerate(
      sidewaysSpeed,
      (aside / length) * properties.sidewaysSpeedMax,
      properties.sidewaysAcceleration * seconds,
      properties.sidewaysDeceleration * seconds,
    );
    const forward = (forwardSpeed + this.forwardSpeed) / 2;
    const right = (sidewaysSpeed + this.sidewaysSpeed) / 2;
    const angle = toRadians(this.getForwardAngle());
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    return { x: forward * cos - right * sin, y: forward * sin + right * cos, z: this.planJump(seconds) };
  }
  private planJump(seconds: number): number {
    if (this.owner.isHeld('Z')) {
      this.stopVertically();
      return 0;
    }
    const { gravity, fallingSpeedMax, jumpSustainTime } = this.properties;
    if (this.controls.jump && !this.wasJumpKeyUsed && this.canJump()) {
      this.wasJumpKeyUsed = true;
      this.isAirJumpAllowed = false;
      this.currentJumpSpeed = this.jumpSpeed;
      this.fallSpeed = 0;
      this.sustainTimeLeft = Math.max(0, jumpSustainTime);
    }
    if (!this.controls.jump) this.sustainTimeLeft = 0;
    const sustained = Math.min(seconds, this.sustainTimeLeft);
    this.sustainTimeLeft -= sustained;

    // Gravity wears the jump off and builds the fall up, half and half: they are equal at the top of a jump.
    const before = this.currentJumpSpeed - this.fallSpeed;
    const pull = gravity * (seconds - sustained);
    const worn = clamp(pull / 2, 0, this.currentJumpSpeed);
    this.currentJumpSpeed -= worn;
    this.fallSpeed = Math.min(
      this.fallSpeed + pull - worn,
      this.currentJumpSpeed + Math.max(0, fallingSpeedMax),
    );
    const after = this.currentJumpSpeed - this.fallSpeed;
    return (before * sustained + ((before + after) / 2) * (seconds - sustained)) / seconds;
  }

  onMoved(move: CharacterMove, seconds: number): void {
    const { x, y, z } = move.velocity;
    if (this.pilot) {
      this.pilot.onMoved(move, seconds);
      const angle = toRadians(this.getForwardAngle());
      this.forwardSpeed = x * Math.cos(angle) + y * Math.sin(angle);
      this.sidewaysSpeed = y * Math.cos(angle) - x * Math.sin(angle);
      this.currentJumpSpeed = Math.max(0, z);
      this.fallSpeed = Math.max(0, -z);
    }
    this.hasLanded ||= move.isOnFloor && this.isFalling();
    this.hasEndedJump ||= move.hasHitCeiling && this.isJumping();
    this.isStanding = move.isOnFloor;
    this.floor = move.floor;
    this.isMoving = Math.hypot(x, y, z) > 1;
    if (move.isOnFloor) this.isAirJumpAllowed = false;
    if (move.isOnFloor || move.hasHitCeiling) this.stopVertically();
  }
  private stopVertically(): void {
    this.currentJumpSpeed = 0;
    this.fallSpeed = 0;
    this.sustainTimeLeft = 0;
  }

  // --- Controls

  simulateForwardKey(): void {
    this.nextControls.forward = true;
  }
  simulateBackwardKey(): void {
    this.nextControls.backward = true;
  }
  simulateLeftKey(): void {
    this.nextControls.left = true;
  }
  simulateRightKey(): void {
    this.nextControls.right = true;
  }
  simulateJumpKey(): void {
    this.nextControls.jump = true;
  }
  simulateStick(angle: number, force: number): void {
    if (!Number.isFinite(angle + force)) return;
    this.nextControls.stickForward = -Math.sin(toRadians(angle)) * clamp(force, 0, 1);
    this.nextControls.stickRight = Math.cos(toRadians(angle)) * clamp(force, 0, 1);
  }

  // --- State

  canJump(): boolean {
    return this.isStanding || this.isAirJumpAllowed;
  }
  setCanJump(): void {
    this.isAirJumpAllowed = true;
  }
  setCanNotAirJump(): void {
    this.isAirJumpAllowed = false;
  }
  abortJump(): void {
    if (this.isJumping()) this.stopVertically();
  }
  isMovingEvenALittle(): boolean {
    return this.isMoving;
  }
  isOnFloor(): boolean {
    return this.isStanding;
  }
  getFloor(): RuntimeObject | null {
    return this.floor;
  }
  /** Still in the frame in which it hits its head: only then, it touches the block that it jumps against. */
  isJumping(): boolean {
    return this.currentJumpSpeed > 0 || this.hasEndedJump;
  }
  /** Still in the frame in which it lands: only then, it touches the enemy that it falls on. */
  isFalling(): boolean {
    return (!this.isStanding && this.fallSpeed > this.currentJumpSpeed) || this.hasLanded;
  }
  getForwardAngle(): number {
    return this.properties.shouldBindObjectAndForwardAngle ? this.owner.angle : this.forwardAngle;
  }
  setForwardAngle(angle: number): void {
    this.forwardAngle = angle;
    if (this.properties.shouldBindObjectAndForwardAngle) this.owner.setAngle(angle);
  }
  isForwardAngleAround(angle: number, tolerance: number): boolean {
    return Math.abs(getAngleDifference(this.getForwardAngle(), angle)) <= tolerance;
  }
  getCurrentForwardSpeed(): number {
    return this.forwardSpeed;
  }
  setCurrentForwardSpeed(speed: number): void {
    this.forwardSpeed = speed || 0;
  }
  getCurrentSidewaysSpeed(): number {
    return this.sidewaysSpeed;
  }
  setCurrentSidewaysSpeed(speed: number): void {
    this.sidewaysSpeed = speed || 0;
  }
  getCurrentFallSpeed(): number {
    return this.fallSpeed;
  }
  setCurrentFallSpeed(speed: number): void {
    this.fallSpeed = Math.max(0, speed || 0);
  }
  getCurrentJumpSpeed(): number {
    return this.currentJumpSpeed;
  }
  setCurrentJumpSpeed(speed: number): void {
    this.currentJumpSpeed = Math.max(0, speed || 0);
  }

  // --- Configuration

  shouldBindObjectAndForwardAngle(): boolean {
    return this.properties.shouldBindObjectAndForwardAngle;
  }
  setShouldBindObjectAndForwardAngle(shouldBind: boolean): void {
    this.forwardAngle = this.getForwardAngle();
    this.properties.shouldBindObjectAndForwardAngle = shouldBind;
  }
  getForwardAcceleration(): number {
    return this.properties.forwardAcceleration;
  }
  setForwardAcceleration(value: number): void {
    this.properties.forwardAcceleration = value;
  }
  getForwardDeceleration(): number {
    return this.properties.forwardDeceleration;
  }
  setForwardDeceleration(value: number): void {
    this.properties.forwardDeceleration = value;
  }
  getForwardSpeedMax(): number {
    return this.properties.forwardSpeedMax;
  }
  setForwardSpeedMax(value: number): void {
    this.properties.forwardSpeedMax = value;
  }
  getSidewaysAcceleration(): number {
    return this.properties.sidewaysAcceleration;
  }
  setSidewaysAcceleration(value: number): void {
    this.properties.sidewaysAcceleration = value;
  }
  getSidewaysDeceleration(): number {
    return this.properties.sidewaysDeceleration;
  }
  setSidewaysDeceleration(value: number): void {
    this.properties.sidewaysDeceleration = value;
  }
  getSidewaysSpeedMax(): number {
    return this.properties.sidewaysSpeedMax;
  }
  setSidewaysSpeedMax(value: number): void {
    this.properties.sidewaysSpeedMax = value;
  }
  getJumpSustainTime(): number {
    return this.properties.jumpSustainTime;
  }
  setJumpSustainTime(value: number): void {
    this.properties.jumpSustainTime = value;
  }
  getGravity(): number {
    return this.properties.gravity;
  }
  setGravity(value: number): void {
    this.properties.gravity = value;
  }
  getJumpSpeed(): number {
    return this.jumpSpeed;
  }
  setJumpSpeed(speed: number): void {
    this.jumpSpeed = Math.max(0, speed || 0);
  }
  getMaxFallingSpeed(): number {
    return this.properties.fallingSpeedMax;
  }
  setMaxFallingSpeed(speed: number, keepsAirSpeed = false): void {
    this.properties.fallingSpeedMax = speed;
    if (!this.isJumping()) return;
    const cut = Math.max(0, this.fallSpeed - Math.max(0, speed));
    this.fallSpeed -= cut;
    if (keepsAirSpeed) this.currentJumpSpeed = Math.max(0, this.currentJumpSpeed - cut);
  }
}

function accelerate(speed: number, target: number, gain: number, loss: number): number {
  if (speed * target < 0) return moveToward(speed, target, Math.max(gain, loss));
  return moveToward(speed, target, Math.abs(target) > Math.abs(speed) ? gain : loss);
}

registerBehavior('Physics3D::PhysicsCharacter3D', PhysicsCharacter3DRuntimeBehavior);
