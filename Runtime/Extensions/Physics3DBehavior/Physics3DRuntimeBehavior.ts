import { findChoice } from '@core/tables/propertyTable';
import {
  type RuntimeObject,
  registerBehavior,
  registerExtensionCallbacks,
  toDegrees,
  toRadians,
} from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Vector3, type Vector3Like } from 'three';
import { getCenter, isFiniteVector, up } from '../internal/space';
import { bodyTypes } from './internal/bodyProperties';
import type { ContactPhase } from './internal/Contacts';
import { describeJoint, type Joint } from './internal/joints';
import { type changeableProperties, SimulatedBehavior } from './internal/SimulatedBehavior';
import type { Simulation } from './internal/Simulation';
import type { BodyProperties } from './internal/shapes';
import { getWorld } from './internal/World';

export type { SurfaceOwner } from './internal/SimulatedBehavior';
export type { RayHit, World } from './internal/World';

const behaviorType = 'Physics3D::Physics3DBehavior';
const getBit = (layer: number) => (layer >= 1 && layer < 9 ? 1 << (Math.floor(layer) - 1) : 0);
const withBit = (bits: number, layer: number, isSet: boolean) =>
  isSet ? bits | getBit(layer) : bits & ~getBit(layer);

/** What events can do with a rigid body. Distances are in pixels, forces in newtons. */
export class Physics3DRuntimeBehavior extends SimulatedBehavior {
  /** With `apply`, the body is changed in place; otherwise it is made again. */
  private change<Name extends (typeof changeableProperties)[number]>(
    name: Name,
    value: BodyProperties[Name],
    apply?: (body: Jolt.Body) => void,
  ): void {
    if (value === this.properties[name] || (typeof value === 'number' && !Number.isFinite(value))) return;
    this.properties[name] = value;
    if (!apply || !this.body || this.body.IsStatic()) this.invalidate();
    else {
      apply(this.body);
      this.wake();
    }
  }

  // --- The world

  getGravityX(): number {
    return this.world.gravity.x;
  }
  setGravityX(value: number): void {
    this.world.setGravity('x', value);
  }
  getGravityY(): number {
    return this.world.gravity.y;
  }
  setGravityY(value: number): void {
    this.world.setGravity('y', value);
  }
  getGravityZ(): number {
    return this.world.gravity.z;
  }
  setGravityZ(value: number): void {
    this.world.setGravity('z', value);
  }
  getWorldScale(): number {
    return this.world.scale;
  }

  // --- Settings

  setBodyType(type: string): void {
    this.change('bodyType', findChoice(bodyTypes, type) ?? this.properties.bodyType);
    if (this.isStatic()) this.stop();
  }
  isStatic(): boolean {
    return this.getBodyType() === 'Static';
  }
  isDynamic(): boolean {
    return this.getBodyType() === 'Dynamic';
  }
  isKinematic(): boolean {
    return this.getBodyType() === 'Kinematic';
  }
  isBullet(): boolean {
    return this.properties.bullet;
  }
  setBullet(isBullet: boolean): void {
    this.change('bullet', isBullet);
  }
  hasFixedRotation(): boolean {
    return this.properties.fixedRotation;
  }
  setFixedRotation(isFixed: boolean): void {
    this.change('fixedRotation', isFixed);
  }
  getMass(): number {
    const body = this.getBody();
    return body?.IsDynamic() ? 1 / body.GetMotionProperties().GetInverseMass() : 0;
  }
  getDensity(): number {
    return this.properties.density;
  }
  setDensity(value: number): void {
    this.change('density', value);
  }
  getMassOverride(): number {
    return this.properties.massOverride;
  }
  setMassOverride(value: number): void {
    this.change('massOverride', value);
  }
  getFriction(): number {
    return this.properties.friction;
  }
  setFriction(value: number): void {
    this.change('friction', value, (body) => body.SetFriction(Math.max(0, value)));
  }
  getRestitution(): number {
    return this.properties.restitution;
  }
  setRestitution(value: number): void {
    this.change('restitution', value, (body) => body.SetRestitution(Math.max(0, value)));
  }
  getLinearDamping(): number {
    return this.properties.linearDamping;
  }
  setLinearDamping(value: number): void {
    this.change('linearDamping', value, (body) =>
      body.GetMotionProperties().SetLinearDamping(Math.max(0, value)),
    );
  }
  getAngularDamping(): number {
    return this.properties.angularDamping;
  }
  setAngularDamping(value: number): void {
    this.change('angularDamping', value, (body) =>
      body.GetMotionProperties().SetAngularDamping(Math.max(0, value)),
    );
  }
  getGravityScale(): number {
    return this.properties.gravityScale;
  }
  setGravityScale(value: number): void {
    this.change('gravityScale', value, (body) => body.GetMotionProperties().SetGravityFactor(value));
  }

  // --- Collisions

  isLayerEnabled(layer: number): boolean {
    return (this.properties.layers & getBit(layer)) !== 0;
  }
  enableLayer(layer: number, isEnabled: boolean): void {
    this.change('layers', withBit(this.properties.layers, layer, isEnabled));
  }
  isMaskEnabled(layer: number): boolean {
    return (this.properties.masks & getBit(layer)) !== 0;
  }
  enableMask(layer: number, isEnabled: boolean): void {
    this.change('masks', withBit(this.properties.masks, layer, isEnabled));
  }
  getTouched(phase: ContactPhase): RuntimeObject[] {
    return this.world.contacts.find(this, phase).map(({ owner }) => owner);
  }

  // --- Velocity

  private steer(velocity: Partial<Vector3Like>): void {
    this.noteVelocity();
    this.setMotion({ linear: { ...this.getMotion().linear, ...velocity } });
    this.world.contacts.steer(this, this.getMotion().linear);
  }
  getLinearVelocityX(): number {
    return this.getMotion().linear.x * this.world.scale;
  }
  setLinearVelocityX(speed: number): void {
    this.steer({ x: speed / this.world.scale });
  }
  getLinearVelocityY(): number {
    return this.getMotion().linear.y * this.world.scale;
  }
  setLinearVelocityY(speed: number): void {
    this.steer({ y: speed / this.world.scale });
  }
  getLinearVelocityZ(): number {
    return this.getMotion().linear.z * this.world.scale;
  }
  setLinearVelocityZ(speed: number): void {
    this.steer({ z: speed / this.world.scale });
  }
  getLinearVelocityLength(): number {
    const { x, y, z } = this.getMotion().linear;
    return Math.hypot(x, y, z) * this.world.scale;
  }
  getAngularVelocityX(): number {
    return toDegrees(this.getMotion().angular.x);
  }
  setAngularVelocityX(speed: number): void {
    this.noteVelocity();
    this.setMotion({ angular: { ...this.getMotion().angular, x: toRadians(speed) } });
  }
  getAngularVelocityY(): number {
    return toDegrees(this.getMotion().angular.y);
  }
  setAngularVelocityY(speed: number): void {
    this.noteVelocity();
    this.setMotion({ angular: { ...this.getMotion().angular, y: toRadians(speed) } });
  }
  getAngularVelocityZ(): number {
    return toDegrees(this.getMotion().angular.z);
  }
  setAngularVelocityZ(speed: number): void {
    this.noteVelocity();
    this.setMotion({ angular: { ...this.getMotion().angular, z: toRadians(speed) } });
  }

  // --- Forces. Each is the impulse that it gives in this frame, so that the frame rate doesn't change its effect.

  private push(
    impulse: Vector3Like,
    apply: (simulation: Simulation, id: Jolt.BodyID, impulse: Jolt.Vec3) => void,
  ): void {
    const body = this.getBody();
    if (!body?.IsDynamic() || !isFiniteVector(impulse)) return;
    this.noteVelocity();
    // Events may have placed the object just before.
    this.followObject(0);
    const simulation = this.world.getSimulation()!;
    apply(simulation, body.GetID(), simulation.toVector(impulse));
  }
  private getFrameSeconds(): number {
    return this.owner.getElapsedTime() / 1000;
  }

  applyImpulseAtCenter(x: number, y: number, z: number): void {
    this.push({ x, y, z }, ({ bodies }, id, impulse) => bodies.AddImpulse(id, impulse));
  }
  applyImpulse(x: number, y: number, z: number, atX: number, atY: number, atZ: number): void {
    const point = { x: atX, y: atY, z: atZ };
    if (!isFiniteVector(point)) return;
    this.push({ x, y, z }, (simulation, id, impulse) =>
      simulation.bodies.AddImpulse(id, impulse, simulation.toPoint(point, 1 / this.world.scale)),
    );
  }
  applyImpulseTowardPosition(strength: number, x: number, y: number, z: number): void {
    if (!this.getBody()) return;
    this.applyImpulseAtCenter(
      ...new Vector3(x, y, z).sub(getCenter(this.owner)).setLength(strength).toArray(),
    );
  }
  applyAngularImpulse(x: number, y: number, z: number): void {
    this.push({ x, y, z }, ({ bodies }, id, impulse) => bodies.AddAngularImpulse(id, impulse));
  }
  applyForceAtCenter(x: number, y: number, z: number): void {
    const seconds = this.getFrameSeconds();
    this.applyImpulseAtCenter(x * seconds, y * seconds, z * seconds);
  }
  applyForce(x: number, y: number, z: number, atX: number, atY: number, atZ: number): void {
    const seconds = this.getFrameSeconds();
    this.applyImpulse(x * seconds, y * seconds, z * seconds, atX, atY, atZ);
  }
  applyForceTowardPosition(strength: number, x: number, y: number, z: number): void {
    this.applyImpulseTowardPosition(strength * this.getFrameSeconds(), x, y, z);
  }
  applyTorque(x: number, y: number, z: number): void {
    const seconds = this.getFrameSeconds();
    this.applyAngularImpulse(x * seconds, y * seconds, z * seconds);
  }

  // --- Joints

  private addJoint(kind: Joint['kind'], object: RuntimeObject | null, anchor: Vector3Like, axis = up): void {
    const { world } = this;
    const other = object?.findBehavior<Physics3DRuntimeBehavior>(behaviorType);
    if (!other || other === this || !world.has(this) || !world.has(other)) return;
    if (isFiniteVector(anchor) && isFiniteVector(axis))
      world.addJoint(describeJoint(kind, [this, other], anchor, axis));
  }
  addFixedJoint(other: RuntimeObject | null): void {
    if (this.world.has(this)) this.addJoint('fixed', other, getCenter(this.owner));
  }
  addBallJoint(other: RuntimeObject | null, x: number, y: number, z: number): void {
    this.addJoint('ball', other, { x, y, z });
  }
  addHingeJoint(
    other: RuntimeObject | null,
    x: number,
    y: number,
    z: number,
    axisX: number,
    axisY: number,
    axisZ: number,
  ): void {
    this.addJoint('hinge', other, { x, y, z }, { x: axisX, y: axisY, z: axisZ });
  }
  removeJoints(): void {
    this.world.removeJoints(this);
  }
}

registerBehavior(behaviorType, Physics3DRuntimeBehavior);
registerExtensionCallbacks('Physics3D', {
  // After all behaviors, which may steer bodies, and before the events, which read them.
  onScenePreEvents: (scene) => getWorld(scene).step(),
  onSceneUnloading: (scene) => getWorld(scene).leaveSimulation(),
});
