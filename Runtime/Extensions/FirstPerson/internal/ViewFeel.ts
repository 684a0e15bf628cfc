import { clamp, lerp, moveToward, smoothNoise } from '@runtime/engine';
import type { ControllerProperties } from './properties';
import type { Walk } from './Walk';

/** Follows a target at a rate per second, alike at any frame rate. */
const ease = (value: number, target: number, rate: number, seconds: number) =>
  lerp(target, value, Math.exp(-rate * seconds));

/** What makes the view feel like a head. Pixels and degrees. */
export class ViewFeel {
  /** From 0, standing, to 1. */
  crouch = 0;
  /** Counts footsteps, with the fraction of the one under way. */
  strides = 0;

  private time = 0;
  private bob = 0;
  private sprint = 0;
  private strafe = 0;
  private trauma = 0;
  private dipDepth = 0;
  private dipTime = 0;
  private stairsLag = 0;

  update(properties: ControllerProperties, walk: Walk, seconds: number): void {
    const pace = walk.isOnFloor ? clamp(walk.speed / Math.max(1, properties.walkSpeed), 0, 1.5) : 0;
    this.time += seconds;
    this.crouch = moveToward(
      this.crouch,
      Number(walk.isCrouching),
      seconds / Math.max(0.001, properties.crouchTime),
    );
    this.bob = ease(this.bob, pace, 10, seconds);
    this.sprint = ease(this.sprint, Number(walk.isSprinting && walk.speed > 1), 8, seconds);
    this.strafe = ease(this.strafe, walk.getWish().y, 8, seconds);
    this.stairsLag = ease(this.stairsLag, 0, 14, seconds);
    this.trauma = moveToward(this.trauma, 0, 1.4 * seconds);
    this.dipTime += seconds;
    if (walk.landingSpeed > 0) {
      this.dipDepth = Math.min(28, walk.landingSpeed / 70);
      this.dipTime = 0;
    }
  }
  shake(strength: number): void {
    this.trauma = clamp(this.trauma + (strength || 0), 0, 1);
  }
  /** The feet have risen at once: the eyes take their time. */
  smoothRise(rise: number, most: number): void {
    this.stairsLag = clamp(this.stairsLag - rise, -most, most);
  }

  getOffsets({ headBob, landingDip, strafeTilt, cameraShake, sprintFovKick }: ControllerProperties) {
    const bob = this.bob * headBob;
    // Deepest after a twelfth of a second, then back without a bounce.
    const dip = this.dipDepth * landingDip * 12 * this.dipTime * Math.exp(1 - 12 * this.dipTime);
    const shake = (salt: number) => this.trauma ** 2 * cameraShake * 4 * smoothNoise(this.time * 25, salt);
    return {
      right: bob * 1.6 * Math.sin(this.strides * Math.PI),
      up: -bob * 2.2 * Math.cos(this.strides * 2 * Math.PI) - dip + this.stairsLag,
      yaw: shake(0),
      pitch: shake(1),
      roll: shake(2) + this.strafe * strafeTilt,
      fieldOfView: this.sprint * sprintFovKick,
    };
  }
}
