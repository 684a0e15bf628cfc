import { getAngleDifference, registerBehavior, toDegrees, toRadians } from '@runtime/engine';
import { bodyTypes } from './internal/bodyProperties';
import { JointedBehavior } from './internal/JointedBehavior';
import type { changeableProperties } from './internal/SimulatedBehavior';

type Properties = JointedBehavior['properties'];

/** Layers count from 1 to 16. */
const getBit = (layer: number) => (layer >= 1 && layer < 17 ? 1 << (layer - 1) : 0);
const withBit = (bits: number, layer: number, isSet: boolean) =>
  isSet ? bits | getBit(layer) : bits & ~getBit(layer);
const fromPolar = (angle: number, length: number) =>
  [Math.cos(toRadians(angle)) * length, Math.sin(toRadians(angle)) * length] as const;

/** What events can do with a 2D body. Positions and speeds are in pixels and degrees, forces in newtons. */
export class Physics2RuntimeBehavior extends JointedBehavior {
  // --- The world

  getGravityX(): number {
    return this.world.gravityX;
  }
  setGravityX(value: number): void {
    this.world.setGravity(value, this.world.gravityY);
  }
  getGravityY(): number {
    return this.world.gravityY;
  }
  setGravityY(value: number): void {
    this.world.setGravity(this.world.gravityX, value);
  }
  getTimeScale(): number {
    return this.world.timeScale;
  }
  setTimeScale(value: number): void {
    if (value >= 0) this.world.timeScale = value;
  }
  getWorldScale(): number {
    return this.world.scale;
  }

  // --- Settings

  private change<Name extends (typeof changeableProperties)[number]>(
    name: Name,
    value: Properties[Name],
  ): void {
    if (value === this.properties[name] || (typeof value === 'number' && !Number.isFinite(value))) return;
    this.properties[name] = value;
    this.isOutdated = true;
  }
  setBodyType(type: string): void {
    if (bodyTypes.some((known) => known === type)) this.change('bodyType', type);
  }
  isStatic(): boolean {
    return this.properties.bodyType === 'Static';
  }
  isDynamic(): boolean {
    return this.properties.bodyType === 'Dynamic';
  }
  isKinematic(): boolean {
    return this.properties.bodyType === 'Kinematic';
  }
  isBullet(): boolean {
    return this.properties.bullet;
  }
  setBullet(value: boolean): void {
    this.change('bullet', value);
  }
  isRotationFixed(): boolean {
    return this.properties.fixedRotation;
  }
  setRotationFixed(value: boolean): void {
    this.change('fixedRotation', value);
  }
  isSleepingAllowed(): boolean {
    return this.properties.canSleep;
  }
  setSleepingAllowed(value: boolean): void {
    this.change('canSleep', value);
  }
  isSleeping(): boolean {
    return this.getBody()?.IsAwake() === false;
  }
  getShapeScale(): number {
    return this.shapeScale;
  }
  setShapeScale(value: number): void {
    if (value === this.shapeScale || !(value > 0 && Number.isFinite(value))) return;
    this.shapeScale = value;
    this.isOutdated = true;
  }
  getDensity(): number {
    return this.properties.density;
  }
  setDensity(value: number): void {
    this.change('density', value);
  }
  getFriction(): number {
    return this.properties.friction;
  }
  setFriction(value: number): void {
    this.change('friction', value);
  }
  getRestitution(): number {
    return this.properties.restitution;
  }
  setRestitution(value: number): void {
    this.change('restitution', value);
  }
  getLinearDamping(): number {
    return this.properties.linearDamping;
  }
  setLinearDamping(value: number): void {
    this.change('linearDamping', value);
  }
  getAngularDamping(): number {
    return this.properties.angularDamping;
  }
  setAngularDamping(value: number): void {
    this.change('angularDamping', value);
  }
  getGravityScale(): number {
    return this.properties.gravityScale;
  }
  setGravityScale(value: number): void {
    this.change('gravityScale', value);
  }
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

  // --- Velocities

  /** One number that isn't finite would spread to every body that this one touches. */
  private getBodyFor(...numbers: number[]): Box2D.b2Body | null {
    return numbers.every(Number.isFinite) ? this.getBodyToSteer() : null;
  }
  private setLinearVelocity(x: number, y: number): void {
    const { simulation, scale } = this.world;
    const velocity = { x: x / scale, y: y / scale };
    this.getBodyFor(x, y)?.SetLinearVelocity(simulation!.toVector(velocity.x, velocity.y));
    this.world.steered.set(this, velocity);
  }
  getLinearVelocityX(): number {
    return (this.getBody()?.GetLinearVelocity().x ?? 0) * this.world.scale;
  }
  setLinearVelocityX(x: number): void {
    this.setLinearVelocity(x, this.getLinearVelocityY());
  }
  getLinearVelocityY(): number {
    return (this.getBody()?.GetLinearVelocity().y ?? 0) * this.world.scale;
  }
  setLinearVelocityY(y: number): void {
    this.setLinearVelocity(this.getLinearVelocityX(), y);
  }
  getLinearVelocityLength(): number {
    return Math.hypot(this.getLinearVelocityX(), this.getLinearVelocityY());
  }
  getLinearVelocityAngle(): number {
    return toDegrees(Math.atan2(this.getLinearVelocityY(), this.getLinearVelocityX()));
  }
  setLinearVelocityAngle(angle: number, speed: number): void {
    this.setLinearVelocity(...fromPolar(angle, speed));
  }
  isLinearVelocityAngleAround(angle: number, tolerance: number): boolean {
    return Math.abs(getAngleDifference(this.getLinearVelocityAngle(), angle)) <= tolerance;
  }
  getAngularVelocity(): number {
    return toDegrees(this.getBody()?.GetAngularVelocity() ?? 0);
  }
  setAngularVelocity(speed: number): void {
    this.getBodyFor(speed)?.SetAngularVelocity(toRadians(speed));
  }

  // --- Forces and impulses

  private push(
    how: 'ApplyForce' | 'ApplyLinearImpulse',
    x: number,
    y: number,
    atX: number,
    atY: number,
  ): void {
    const { simulation, scale } = this.world;
    this.getBodyFor(x, y, atX, atY)?.[how](
      simulation!.toVector(x, y),
      simulation!.toVector(atX / scale, atY / scale, 1),
      true,
    );
  }
  applyForce(x: number, y: number, atX: number, atY: number): void {
    this.push('ApplyForce', x, y, atX, atY);
  }
  applyPolarForce(angle: number, length: number, atX: number, atY: number): void {
    this.applyForce(...fromPolar(angle, length), atX, atY);
  }
  applyForceTowardPosition(length: number, x: number, y: number, atX: number, atY: number): void {
    this.applyPolarForce(this.owner.getAngleToPosition(x, y), length, atX, atY);
  }
  applyImpulse(x: number, y: number, atX: number, atY: number): void {
    this.push('ApplyLinearImpulse', x, y, atX, atY);
  }
  applyPolarImpulse(angle: number, length: number, atX: number, atY: number): void {
    this.applyImpulse(...fromPolar(angle, length), atX, atY);
  }
  applyImpulseTowardPosition(length: number, x: number, y: number, atX: number, atY: number): void {
    this.applyPolarImpulse(this.owner.getAngleToPosition(x, y), length, atX, atY);
  }
  applyTorque(torque: number): void {
    this.getBodyFor(torque)?.ApplyTorque(torque, true);
  }
  applyAngularImpulse(impulse: number): void {
    this.getBodyFor(impulse)?.ApplyAngularImpulse(impulse, true);
  }

  // --- Mass

  getMass(): number {
    return this.getBody()?.GetMass() ?? 0;
  }
  getInertia(): number {
    return this.getBody()?.GetInertia() ?? 0;
  }
  getMassCenterX(): number {
    return (this.getBody()?.GetWorldCenter().x ?? 0) * this.world.scale;
  }
  getMassCenterY(): number {
    return (this.getBody()?.GetWorldCenter().y ?? 0) * this.world.scale;
  }
}

registerBehavior('Physics2::Physics2Behavior', Physics2RuntimeBehavior);
