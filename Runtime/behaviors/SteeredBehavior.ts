import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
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
