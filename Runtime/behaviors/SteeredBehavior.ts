import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import { moveToward } from '../numbers';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { RuntimeBehavior } from './RuntimeBehavior';

/** Speeds are in pixels per second. */
interface SteeringSettings {
  maxSpeed: number;
  acceleration: number;
  deceleration: number;
  useDefaultControls: boolean;
}

/** The base of behaviors that move an object as the player steers it. */
export abstract class SteeredBehavior<Settings extends SteeringSettings> extends RuntimeBehavior {
  protected readonly settings: Settings;

  constructor(owner: RuntimeObject, data: BehaviorData, defaults: Settings) {
    super(owner, data);
    this.settings = { ...defaults, ...data.content };
  }
  override onHotReloading(changed: BehaviorContent): void {
    Object.assign(this.settings, changed);
  }

  /** Turning around brakes and speeds up at once. In what is left of the time, it only speeds up. */
  protected getNextSpeed(speed: number, target: number, acceleration: number, seconds: number): number {
    if (speed === 0 || speed * target > 0) return moveToward(speed, target, acceleration * seconds);
    const braking = this.settings.acceleration + this.settings.deceleration;
    const left = seconds - Math.abs(speed) / braking;
    return left > 0 ? moveToward(0, target, acceleration * left) : moveToward(speed, 0, braking * seconds);
  }

  useDefaultControls(isUsed: boolean): void {
    this.settings.useDefaultControls = isUsed;
  }
  getMaxSpeed(): number {
    return this.settings.maxSpeed;
  }
  setMaxSpeed(speed: number): void {
    this.settings.maxSpeed = speed;
  }
  getAcceleration(): number {
    return this.settings.acceleration;
  }
  setAcceleration(acceleration: number): void {
    this.settings.acceleration = acceleration;
  }
  getDeceleration(): number {
    return this.settings.deceleration;
  }
  setDeceleration(deceleration: number): void {
    this.settings.deceleration = deceleration;
  }
}
