import type { BehaviorContent } from '@core/tables/savedFormat';
import { ConfiguredBehavior, clamp, registerBehavior, toDegrees, toRadians } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { isModel } from '../internal/objectKinds';
import { forward, getCenter, getRotation, right, rotate, up, zero } from '../internal/space';
import { handlingProperties } from './internal/handlingProperties';
import { readRotation } from './internal/joltVectors';
import { ModelWheels } from './internal/ModelWheels';
import { type Handling, makeCarState } from './internal/Vehicle';
import type { WheelPlace } from './internal/vehicleSettings';
import type { Physics3DRuntimeBehavior } from './Physics3DRuntimeBehavior';
import type { PhysicsCar3DRuntimeBehavior } from './PhysicsCar3DRuntimeBehavior';

/** Tyres and springs never accelerate a car more than this, in meters per second squared. */
const hitAcceleration = 60;
/** In seconds. Anything shorter is a bump. */
const shortestJump = 0.12;
/** In pixels per second. */
const downforceSpeed = 3000;

/** Tunes a car, adds what it does in the air, and tells events how it goes. */
export class CarHandling3DRuntimeBehavior
  extends ConfiguredBehavior(handlingProperties)<RuntimeObject3D>
  implements Handling
{
  static readonly notSaved = ['modelWheels', 'velocityBeforeStep'];

  private modelWheels: ModelWheels | null = null;
  private velocityBeforeStep: Vector3Like = zero;
  private gripScale = 1;
  private airTime = 0;
  private lastAirTime = 0;
  private frameTime = 0;
  private hasLanded = false;
  private impact = 0;

  private getCar(): PhysicsCar3DRuntimeBehavior | null {
    return this.owner.findBehavior('Physics3D::PhysicsCar3D', this.properties.physicsCar3D);
  }
  /** Null while the object isn't simulated. */
  private getPhysics(): Physics3DRuntimeBehavior | null {
    const physics = this.getCar()?.getPhysics();
    return physics?.world.has(physics) ? physics : null;
  }
  private getCarState() {
    return this.getCar()?.state ?? makeCarState();
  }
  override onCreated(): void {
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    this.getCar()?.setHandling(this);
  }
  override onDeActivate(): void {
    this.getCar()?.setHandling(null);
    this.forgetFrame();
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    if (Object.keys(changed).length > 0) this.getPhysics()?.invalidate();
  }

  // --- Steps of the car

  /** Not in `beforeFrame`, which isn't called while the car or its physics are deactivated. */
  override doStepPreEvents(): void {
    this.forgetFrame();
  }
  private forgetFrame(): void {
    this.impact = 0;
    this.hasLanded = false;
  }

  findWheels(): WheelPlace[] | null {
    const { owner, properties } = this;
    this.modelWheels =
      properties.useModelWheels && isModel(owner) ? ModelWheels.find(owner, properties.wheelNodeName) : null;
    return this.modelWheels?.wheels ?? null;
  }
  beforeFrame(): void {
    this.frameTime = 0;
  }
  beforeStep(seconds: number): void {
    const physics = this.getPhysics()!;
    const { downforce, airStabilization, airControl } = this.properties;
    const { wheelsOnGround, steering, accelerator } = this.getCarState();
    const { linear, angular } = physics.getMotion();
    const rotation = readRotation(physics.body!.GetRotation());
    const top = rotate(up, rotation);

    if (wheelsOnGround > 0 && downforce !== 0 && physics.isAwake) {
      const weights = downforce * (this.getForwardSpeed() / downforceSpeed) ** 2;
      const pull = new Vector3().copy(physics.world.gravity).length() * weights * seconds;
      physics.setMotion({ linear: top.multiplyScalar(-pull).add(linear) });
    } else if (wheelsOnGround === 0 && this.isInTheAir()) {
      const strength = clamp(airStabilization, 0, 1) * seconds;
      const control = toRadians(airControl) * seconds;
      const spin = new Vector3(angular.x, angular.y, 0)
        .multiplyScalar(-8 * strength)
        .addScaledVector(top.clone().cross(up), 25 * strength)
        .addScaledVector(top, steering * control)
        .addScaledVector(rotate(right, rotation), accelerator * control);
      physics.setMotion({ angular: spin.add(angular) });
    }
    this.velocityBeforeStep = physics.getMotion().linear;
  }
  afterStep(seconds: number): void {
    const physics = this.getPhysics()!;
    const change = new Vector3().copy(physics.getMotion().linear).distanceTo(this.velocityBeforeStep);
    if (change > hitAcceleration * seconds) this.impact += change * physics.world.scale;
    this.frameTime += seconds;
  }
  afterFrame(): void {
    const isFlying = this.getWheelsOnGround() === 0 && this.getPhysics()!.getTouched('touching').length === 0;
    this.hasLanded = !isFlying && this.airTime > shortestJump;
    if (this.hasLanded) this.lastAirTime = this.airTime;
    this.airTime = isFlying ? this.airTime + this.frameTime : 0;
    this.modelWheels?.show(this.getCar()!.vehicle!.getWheelPoses());
  }

  // --- State

  private getLocalVelocity(): Vector3Like {
    const scale = this.getPhysics()?.world.scale ?? 0;
    return this.getCar()?.vehicle?.getLocalVelocity().multiplyScalar(scale) ?? zero;
  }
  getSpeed(): number {
    return this.getPhysics()?.getLinearVelocityLength() ?? 0;
  }
  getForwardSpeed(): number {
    return this.getLocalVelocity().x;
  }
  getSidewaysSpeed(): number {
    return this.getLocalVelocity().y;
  }
  getDriftAngle(): number {
    return this.getCar()?.vehicle?.getDriftAngle() ?? 0;
  }
  getAirTime(): number {
    return this.airTime;
  }
  getLastAirTime(): number {
    return this.lastAirTime;
  }
  getWheelsOnGround(): number {
    return this.getCarState().wheelsOnGround;
  }
  getImpactStrength(): number {
    return this.impact;
  }
  getSkidIntensity(): number {
    return this.getCarState().skid;
  }
  getThrottle(): number {
    return this.getCarState().accelerator;
  }
  getGripScale(): number {
    return this.gripScale;
  }
  setGripScale(scale: number): void {
    if (Number.isFinite(scale)) this.gripScale = Math.max(0, scale);
  }
  isDrifting(minimumAngle: number, minimumSpeed: number): boolean {
    return (
      this.getWheelsOnGround() > 0 &&
      this.getForwardSpeed() > 0 &&
      this.getDriftAngle() >= minimumAngle &&
      this.getSpeed() >= minimumSpeed
    );
  }
  isInTheAir(): boolean {
    return this.airTime > 0;
  }
  hasJustLanded(): boolean {
    return this.hasLanded;
  }
  hasJustHit(minimumStrength: number): boolean {
    return this.impact > 0 && this.impact >= minimumStrength;
  }
  isBraking(): boolean {
    return this.getCarState().isBraking;
  }
  isReversing(): boolean {
    const { gear, accelerator } = this.getCarState();
    return gear < 0 && accelerator < 0;
  }
  isFlipped(): boolean {
    return !!this.getPhysics() && !this.isInTheAir() && rotate(up, getRotation(this.owner)).z < 0.3;
  }

  // --- Placing

  putBackOnWheels(lift: number): void {
    if (!this.getPhysics()) return;
    const { x, y } = getCenter(this.owner);
    const heading = rotate(forward, getRotation(this.owner));
    this.teleport(x, y, this.owner.getDrawableZ() + lift, toDegrees(Math.atan2(heading.y, heading.x)));
  }
  teleport(x: number, y: number, bottom: number, angle: number): void {
    const { owner } = this;
    const physics = this.getPhysics();
    if (!physics || !Number.isFinite(x + y + bottom + angle)) return;
    owner.setCenterPositionInScene(x, y);
    owner.setZ(bottom + owner.getOriginZ());
    owner.setRotationX(0);
    owner.setRotationY(0);
    owner.setAngle(angle);
    // A new body also stops the wheels and the engine.
    physics.releaseBodies();
    physics.stop();
    this.getCar()!.state = makeCarState();
    this.airTime = 0;
  }
}

registerBehavior('Physics3D::CarHandling', CarHandling3DRuntimeBehavior);
