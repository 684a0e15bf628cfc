import { moveToward, toRadians } from '@runtime/engine';
import { Vector2, type Vector3Like } from 'three';
import type { CharacterMove } from '../../Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';
import { type Controls, makeControls } from './controls';
import type { ControllerProperties } from './properties';

/** In seconds: a jump still works this long after leaving a ledge, or when it is pressed this early. */
const jumpGrace = 0.1;

/** The velocity of a player, in pixels per second. What it runs into is up to a character, or to `moveFreely`. */
export class Walk {
  isSprinting = false;
  isCrouching = false;
  isOnFloor = false;
  /** How fast it really moves, walls considered. */
  speed = 0;
  verticalSpeed = 0;

  // What happened in this frame.
  hasJumped = false;
  landingSpeed = 0;

  private controls = makeControls();
  private isCrouchWanted = false;
  private velocity = { x: 0, y: 0 };
  /** Apart from the velocity, so that steering in the air doesn't cancel it. */
  private pushed = { x: 0, y: 0 };
  private jumpWantedFor = 0;
  private airTime = Number.POSITIVE_INFINITY;

  beginFrame(controls: Controls, { toggleCrouch }: ControllerProperties, canStandUp: () => boolean): void {
    const previous = this.controls;
    this.controls = controls;
    this.forgetFrame();
    if (controls.jump && !previous.jump) this.jumpWantedFor = jumpGrace;
    if (!toggleCrouch) this.isCrouchWanted = controls.crouch;
    else if (controls.crouch && !previous.crouch) this.isCrouchWanted = !this.isCrouchWanted;
    this.isCrouching = this.isCrouchWanted || (this.isCrouching && !canStandUp());
    this.isSprinting = controls.sprint && !this.isCrouching && this.getWish().x > 0.1;
  }
  stop(): void {
    this.forgetFrame();
    this.isSprinting = false;
    this.speed = 0;
    this.verticalSpeed = 0;
    this.velocity = { x: 0, y: 0 };
    this.pushed = { x: 0, y: 0 };
  }
  private forgetFrame(): void {
    this.hasJumped = false;
    this.landingSpeed = 0;
  }
  /** Forward and to the right, no longer than 1. */
  getWish(): Vector2 {
    const { forward, back, left, right, stickForward, stickRight } = this.controls;
    return new Vector2(
      Number(forward) - Number(back) + stickForward,
      Number(right) - Number(left) + stickRight,
    ).clampLength(0, 1);
  }
  push(x: number, y: number, z: number): void {
    this.pushed = { x: this.pushed.x + x, y: this.pushed.y + y };
    this.verticalSpeed += z;
    if (z > 0) this.airTime = Math.max(this.airTime, jumpGrace);
  }

  /** Returns the mean velocity of a step. */
  plan(properties: ControllerProperties, yaw: number, seconds: number): Vector3Like {
    const { walkSpeed, sprintSpeed, crouchSpeed, acceleration, deceleration, airControl } = properties;
    const before = new Vector2().addVectors(this.velocity, this.pushed);
    const wish = this.getWish();
    const isSteered = wish.lengthSq() > 0;
    const target = wish
      .rotateAround({ x: 0, y: 0 }, toRadians(yaw))
      .multiplyScalar(this.isCrouching ? crouchSpeed : this.isSprinting ? sprintSpeed : walkSpeed);
    const onFloor = isSteered ? acceleration : deceleration;
    const inAir = isSteered ? acceleration * airControl : 0;
    this.velocity = approach(this.velocity, target, (this.isOnFloor ? onFloor : inAir) * seconds);
    if (this.isOnFloor && this.verticalSpeed <= 0)
      this.pushed = approach(this.pushed, { x: 0, y: 0 }, deceleration * seconds);
    const { x, y } = before.add(this.velocity).add(this.pushed).divideScalar(2);
    return { x, y, z: this.planFall(properties, seconds) };
  }
  private planFall({ jumpHeight, gravity, maxFallSpeed }: ControllerProperties, seconds: number): number {
    if (this.jumpWantedFor > 0 && this.airTime < jumpGrace && jumpHeight > 0 && gravity > 0) {
      this.verticalSpeed = Math.sqrt(2 * gravity * jumpHeight);
      this.hasJumped = true;
      this.jumpWantedFor = 0;
      this.airTime = jumpGrace;
    }
    this.jumpWantedFor = moveToward(this.jumpWantedFor, 0, seconds);
    const before = this.verticalSpeed;
    this.verticalSpeed = Math.max(before - gravity * seconds, -Math.abs(maxFallSpeed));
    return (before + this.verticalSpeed) / 2;
  }

  onMoved({ velocity, isOnFloor, hasHitCeiling }: CharacterMove, seconds: number): void {
    // A player who starts on the floor hasn't landed on it.
    const hasFallen = this.airTime > 0 && this.verticalSpeed < -100;
    if (isOnFloor && !this.isOnFloor && hasFallen) this.landingSpeed = -this.verticalSpeed;
    if (isOnFloor || hasHitCeiling) this.verticalSpeed = 0;
    this.isOnFloor = isOnFloor;
    this.airTime = isOnFloor ? 0 : this.airTime + seconds;
    this.speed = Math.hypot(velocity.x, velocity.y);
  }
}

function approach(from: { x: number; y: number }, to: { x: number; y: number }, most: number) {
  const { x, y } = new Vector2().subVectors(to, from).clampLength(0, Math.max(0, most)).add(from);
  return { x, y };
}
