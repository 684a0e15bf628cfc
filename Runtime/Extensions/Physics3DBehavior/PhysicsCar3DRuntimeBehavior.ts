import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent } from '@core/tables/savedFormat';
import { ConfiguredBehavior, clamp, lerp, moveToward, registerBehavior } from '@runtime/engine';
import { carProperties } from './internal/carProperties';
import { handlingProperties } from './internal/handlingProperties';
import { type Handling, makeCarState, Vehicle } from './internal/Vehicle';
import type { Physics3DRuntimeBehavior } from './Physics3DRuntimeBehavior';

const makeControls = () => ({
  forward: false,
  backward: false,
  left: false,
  right: false,
  handBrake: false,
  accelerator: 0,
  steering: 0,
});

/** How cars drive without the car handling behavior. */
const defaultHandling: Handling = {
  properties: readPropertyValues(handlingProperties),
  getGripScale: () => 1,
};

/** Drives as simulated keys and sticks tell it. */
export class PhysicsCar3DRuntimeBehavior extends ConfiguredBehavior(
  carProperties,
  'engineTorqueMax',
  'engineSpeedMax',
  'engineInertia',
) {
  static readonly notSaved = ['vehicle', 'handling'];

  vehicle: Vehicle | null = null;
  handling = defaultHandling;
  state = makeCarState();
  /** What events simulate in a frame is obeyed in the next one. */
  private nextControls = makeControls();

  getPhysics(): Physics3DRuntimeBehavior | null {
    return this.owner.findBehavior('Physics3D::Physics3DBehavior', this.properties.physics3D);
  }
  override onCreated(): void {
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    const physics = this.getPhysics();
    this.vehicle = physics && new Vehicle(physics, this);
    physics?.setDriver(this.vehicle);
  }
  override onDeActivate(): void {
    this.getPhysics()?.setDriver(null);
    this.vehicle = null;
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    if (Object.keys(changed).length > 0) this.getPhysics()?.invalidate();
  }
  setHandling(handling: Handling | null): void {
    this.handling = handling ?? defaultHandling;
    this.getPhysics()?.invalidate();
  }

  override doStepPreEvents(): void {
    const { forward, backward, left, right, handBrake, accelerator, steering } = this.nextControls;
    const { state } = this;
    this.nextControls = makeControls();
    state.accelerator = clamp(Number(forward) - Number(backward) + accelerator, -1, 1);
    state.steering = clamp(Number(right) - Number(left) + steering, -1, 1);
    state.isHandBrakeHeld = handBrake;
  }
  /** The wheels turn more slowly toward the end of their range, and come back fast. Returns degrees. */
  turnWheels(angle: number, range: number, seconds: number): number {
    const { beginningSteerSpeed, endSteerSpeed, steerAngleMax } = this.properties;
    const target = this.state.steering * range;
    const isTurningOut = (target - angle) * angle > 0;
    const speed = isTurningOut
      ? lerp(beginningSteerSpeed, endSteerSpeed, Math.min(1, Math.abs(angle / steerAngleMax)))
      : 2 * beginningSteerSpeed;
    return moveToward(angle, target, (angle === 0 ? beginningSteerSpeed : speed) * seconds);
  }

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
  simulateHandBrakeKey(): void {
    this.nextControls.handBrake = true;
  }
  simulateAcceleratorStick(force: number): void {
    this.nextControls.accelerator = force || 0;
  }
  simulateSteeringStick(force: number): void {
    this.nextControls.steering = force || 0;
  }

  getSteerAngle(): number {
    return this.state.steerAngle;
  }
  getEngineSpeed(): number {
    return this.state.engineSpeed;
  }
  getCurrentGear(): number {
    return this.state.gear;
  }
  isOnFloor(): boolean {
    return this.state.wheelsOnGround > 0;
  }

  getEngineTorqueMax(): number {
    return this.properties.engineTorqueMax;
  }
  setEngineTorqueMax(value: number): void {
    this.properties.engineTorqueMax = value;
  }
  getEngineSpeedMax(): number {
    return this.properties.engineSpeedMax;
  }
  setEngineSpeedMax(value: number): void {
    this.properties.engineSpeedMax = value;
  }
  getEngineInertia(): number {
    return this.properties.engineInertia;
  }
  setEngineInertia(value: number): void {
    this.properties.engineInertia = value;
  }
}

registerBehavior('Physics3D::PhysicsCar3D', PhysicsCar3DRuntimeBehavior);
