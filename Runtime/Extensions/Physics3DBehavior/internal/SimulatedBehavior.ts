import type { BehaviorContent } from '@core/tables/savedFormat';
import { ConfiguredBehavior, type RuntimeObject, reportError, type Saved } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { type Quaternion, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { getPushShare, getPushWay, type HeldBody, holdBody, reportPush } from '../../internal/heldBodies';
import type { Triangles } from '../../internal/modelTriangles';
import { isModel } from '../../internal/objectKinds';
import { getCenter, getRotation, isFiniteVector, zero } from '../../internal/space';
import type { BodyDriver } from './BodyDriver';
import { bodyProperties } from './bodyProperties';
import { slowestPush } from './Contacts';
import { readRotation, readVector } from './joltVectors';
import { Placement } from './Placement';
import { movingLayers, type Simulation, staticLayers } from './Simulation';
import { describeSolid, isLarger, leaveClearance, makeMeshShape, makeSolidShape } from './shapes';
import { getWorld } from './World';

/** An object that gives its own surface, like a terrain. It is always static. */
export interface SurfaceOwner {
  /** In pixels from the object's center. Called in each frame: a piece is built again when it is another array. */
  getPhysicsSurfaces(): readonly Triangles[];
}

/** In meters and radians per second. */
export interface Motion {
  linear: Vector3Like;
  angular: Vector3Like;
}

const still: Motion = { linear: zero, angular: zero };
const getLength = ({ x, y, z }: Vector3Like) => Math.hypot(x, y, z);
const lightest = 1e-4;
/** Half of it, in meters. A thinner body falls through the ground of a model, which has no thickness at all. */
const thickEnough = 0.5;
/** In meters: how near to each other the simulation finds two bodies. */
const touchReach = 0.02;
/** In meters: characters keep a small distance from what they touch. */
const characterReach = 0.035;
/** The share of its radius by which a body moves in a step before the simulation looks for hits on its way, too. */
const sweptShare = 0.75;
/** In pixels. What events move by less may still touch. */
const nearby = 4;

export const changeableProperties = [
  'bodyType',
  'bullet',
  'fixedRotation',
  'density',
  'massOverride',
  'friction',
  'restitution',
  'linearDamping',
  'angularDamping',
  'gravityScale',
  'layers',
  'masks',
] as const;

/** Keeps an object and its bodies alike: makes them when they are needed, and moves each to the other. */
export class SimulatedBehavior
  extends ConfiguredBehavior(bodyProperties, ...changeableProperties)<RuntimeObject3D>
  implements Saved
{
  static readonly notSaved = [
    'body',
    'surfaces',
    'shapeNumber',
    'driver',
    'isOutdated',
    'pushMotion',
    'lastWay',
    'motion',
    'held',
    'halfBox',
    'isLarger',
  ];

  readonly world = getWorld(this.getScene());
  /** Null for a mesh, and while the scene isn't simulated. */
  body: Jolt.Body | null = null;
  /** Half the size of a body that is a box and that no other one moves. In meters. */
  halfBox: Vector3 | null = null;
  /** Whether the body reaches far beyond the object: players don't see the object touch what the body touches. */
  private isLarger = false;
  driver: BodyDriver | null = null;
  isAwake = true;

  private readonly placement = new Placement(this.owner);
  private readonly surfaces = new Map<Triangles, Jolt.Body | null>();
  /** The `getShapeNumber` of the model that the bodies were made for. */
  private shapeNumber = 0;
  private isOutdated = true;
  /** How fast events have moved a kinematic body before the last step. */
  private pushMotion: Motion = still;
  /** While there is no body. */
  private motion: Motion = still;
  private lastWay: Vector3Like = zero;
  private held: HeldBody | null = null;

  override onCreated(): void {
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    if ('getCenterZInScene' in this.owner) this.world.add(this);
  }
  override onDeActivate(): void {
    this.world.remove(this);
  }
  override onDestroy(): void {
    this.world.removeJoints(this);
    this.world.remove(this);
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    if (Object.keys(changed).length > 0) this.invalidate();
  }
  /** Two bodies collide from the first push on, as long as they touch and events lead none away from the other. */
  override findTouched(): readonly RuntimeObject[] {
    const { contacts } = this.world;
    const seen = contacts
      .findHit(this)
      .filter((other) => this.canPush || other.canPush)
      .filter((other) => !(this.isLarger || other.isLarger || this.isSeenToLeave(other)));
    for (const other of seen) contacts.get(this, other)!.wasSeen = true;
    return seen.map(({ owner }) => owner);
  }
  /** A ball gets into a brick, and bounces off in the next step: events that delete the brick have to wait for that. */
  override overlapsWithoutHit(object: RuntimeObject): boolean {
    const { owner, world, body } = this;
    const other = object.behaviors.find((behavior) => behavior instanceof SimulatedBehavior);
    if (!body || !other?.body) return false;
    const contact = world.contacts.get(this, other);
    // Objects overlap at any height: who jumps is still over the floor.
    if (contact)
      return Math.abs(contact.side?.normal.z ?? 0) < 0.7 && (contact.hasLeft || this.isSeenToLeave(other));
    // What is pressed against another one may bounce off for a frame.
    if (world.contacts.hasStopped(this, other)) return false;
    if (this.placement.wasTurned() || other.placement.wasTurned()) return false;
    if (!body.IsDynamic() && !other.body.IsDynamic()) return false;
    const isBelow = (one: RuntimeObject3D, another: RuntimeObject3D) =>
      one.getDrawableZ() + one.getDepth() <= another.getDrawableZ();
    if (isBelow(owner, other.owner) || isBelow(other.owner, owner)) return false;
    if (!world.getSimulation()!.canCollide(body, other.body)) return false;
    const { x, y } = owner;
    const way = new Vector3().subVectors(this.getMotion().linear, other.getMotion().linear);
    if (!this.isAboutToHit(other, way.length())) return false;
    way.multiplyScalar(world.stepLength * world.scale);
    owner.setPosition(x - way.x, y - way.y);
    const wasInside = owner.collidesWith(object);
    owner.setPosition(x, y);
    return !wasInside;
  }
  /** Two that can't push collide only where they overlap: a trap, and a hero that events move by whole tiles. */
  private get canPush(): boolean {
    return !!(this.driver || this.body?.IsDynamic());
  }
  /** Whether the next frame can let the bodies hit, at a speed in meters per second: they may be much smaller than the objects. */
  private isAboutToHit(other: SimulatedBehavior, speed: number): boolean {
    const { stepLength, frameLength } = this.world;
    const simulation = this.world.getSimulation()!;
    const radii = [this.body!, other.body!].map((body) => body.GetShape().GetInnerRadius());
    // Each step finds what is near when it begins, and for fast bodies also what is on their way.
    const isFast = speed * stepLength > Math.min(...radii) * sweptShare;
    const touching = [this, other].some(({ driver }) => driver?.bodyType === 'Kinematic')
      ? characterReach
      : touchReach;
    const reach = touching + speed * (isFast ? frameLength : frameLength - stepLength);
    const { mMin, mMax } = this.body!.GetWorldSpaceBounds();
    return simulation.use(new simulation.api.AABox(mMin, mMax), (box) => {
      box.ExpandBy(simulation.toVector({ x: reach, y: reach, z: reach }));
      return box.OverlapsAABox(other.body!.GetWorldSpaceBounds());
    });
  }
  /** Events that answer a hit with a velocity still see it until the next frame, unless they put one of the two elsewhere. */
  private isSeenToLeave(other: SimulatedBehavior): boolean {
    if (!this.hasLeft(other)) return false;
    const { contacts, frameLength, scale } = this.world;
    const { wasSeen, side } = contacts.get(this, other)!;
    // Events may have seen before the hit that they had moved one into the other, and lead it away because of that.
    const isKnown = !wasSeen && (this.wasPlaced || other.wasPlaced);
    if (isKnown || !contacts.isNew(this, other)) return true;
    // A foe that walks on as before, away from the hero who runs into it, hasn't answered the hit by that.
    const led = this.getLead().sub(other.getLead());
    if (this.isBeside(other, led.clone().multiplyScalar(frameLength * scale))) return true;
    const { first, normal } = side!;
    const getSpeed = (way: Vector3) => way.dot(normal) * (first === this ? -1 : 1);
    return Math.min(getSpeed(led), getSpeed(this.getWay().sub(other.getWay()))) > slowestPush;
  }
  /** Whether events have led one of the two away from the other since the last frame. */
  private hasLeft(other: SimulatedBehavior): boolean {
    const { contacts, gravity, frameLength, scale } = this.world;
    const side = contacts.get(this, other)?.side;
    if (!side || !(this.isLed() || other.isLed())) return false;
    const turn = this.getTurn().sub(other.getTurn());
    if (turn.length() <= slowestPush) return false;
    if (this.isBeside(other, turn.clone().multiplyScalar(frameLength * scale))) return true;
    // What gravity brings back within the frame stays.
    const slowest = slowestPush + Math.abs(side.normal.dot(new Vector3().copy(gravity))) * frameLength;
    const away = side.normal.clone().multiplyScalar(side.first === this ? -1 : 1);
    return turn.dot(away) > slowestPush && this.getSpeedFrom(other) > slowest;
  }
  /** Whether events have put it beside another one at once: by `way`, in pixels. */
  private isBeside(other: SimulatedBehavior, way: Vector3): boolean {
    if (way.length() <= nearby) return false;
    const [one, another] = [this.owner, other.owner];
    const gaps = {
      x: way.x > 0 ? one.getLeft() - another.getRight() : another.getLeft() - one.getRight(),
      y: way.y > 0 ? one.getTop() - another.getBottom() : another.getTop() - one.getBottom(),
      z: way.z > 0 ? one.getDrawableZ() - another.getTopZ() : another.getDrawableZ() - one.getTopZ(),
    };
    return (['x', 'y', 'z'] as const).some((axis) => gaps[axis] > nearby && gaps[axis] < Math.abs(way[axis]));
  }
  /** How fast it goes away from what it touches, in meters per second. */
  private getSpeedFrom(other: SimulatedBehavior): number {
    const { first, normal } = this.world.contacts.get(this, other)!.side!;
    return this.getSpeed().sub(other.getSpeed()).dot(normal) * (first === this ? -1 : 1);
  }
  /** Whether events had moved it before the last step. */
  private get wasPlaced(): boolean {
    return this.lastWay !== zero;
  }
  private isLed(): boolean {
    return this.placement.wasMoved() || this.world.formerVelocities.has(this);
  }
  /** For events that are about to change it. */
  protected noteVelocity(): void {
    const { formerVelocities } = this.world;
    if (!formerVelocities.has(this)) formerVelocities.set(this, this.getMotion().linear);
  }
  /** How fast events have moved it since the last step, in meters per second. */
  private getWay(): Vector3 {
    return this.placement.getWay().divideScalar(this.world.scale * this.world.frameLength);
  }
  /** How fast events have put it elsewhere before this step, without a velocity. In meters per second. */
  getShift(): Vector3 {
    return new Vector3().copy(this.pushMotion === still ? this.lastWay : zero);
  }
  /** Its velocity, and that with which events have moved it. */
  private getSpeed(): Vector3 {
    // What events have moved before the last step goes on, if they haven't moved it yet in this frame.
    const way = this.placement.wasMoved() ? this.getWay() : this.getShift();
    return way.add(this.getMotion().linear);
  }
  /** How events have changed the speed at which they move it. */
  private getLead(): Vector3 {
    return this.placement.wasMoved() ? this.getWay().sub(this.lastWay) : new Vector3();
  }
  /** How events have changed its velocity since then. A lift that goes on as before doesn't leave its load. */
  private getTurn(): Vector3 {
    const former = this.world.formerVelocities.get(this);
    const turn = this.getLead();
    return former ? turn.add(this.getMotion().linear).sub(former) : turn;
  }
  /**
   * Before the steps of a frame: what events have led away doesn't hit the other one before it comes back. The simulation
   * doesn't notice that when events change its position, not its velocity.
   */
  leaveTouched(): void {
    if (!this.isLed()) return;
    const { contacts } = this.world;
    for (const other of contacts.find(this, 'touching')) {
      const contact = contacts.get(this, other)!;
      if (this.hasLeft(other)) contact.hasLeft = true;
      else if (contact.hasLeft) contact.hasLeft = this.getSpeedFrom(other) >= -slowestPush;
    }
  }
  getSaveState(): Motion {
    const { linear, angular } = this.getMotion();
    return { linear: { ...linear }, angular: { ...angular } };
  }
  onRestored(motion: Motion): void {
    this.releaseBodies();
    this.motion = motion;
  }

  // --- Making bodies

  getBodyType(): string {
    if ('getPhysicsSurfaces' in this.owner || this.properties.shape === 'Mesh') return 'Static';
    return this.driver?.bodyType ?? this.properties.bodyType;
  }
  setDriver(driver: BodyDriver | null): void {
    if (driver === this.driver) return;
    this.releaseBodies();
    this.driver = driver;
  }
  /** Has the bodies made again before their next use. */
  invalidate(): void {
    this.isOutdated = true;
  }
  /** The convex body, made first if need be. */
  getBody(): Jolt.Body | null {
    if (!this.world.has(this)) return null;
    if (this.isOutdated || this.placement.wasResized() || this.shapeNumber !== this.getShapeNumber())
      this.makeBodies();
    return this.body;
  }
  private getShapeNumber(): number {
    const { owner, properties, driver } = this;
    if (!isModel(owner)) return 0;
    const followsFlips = properties.shape === 'Mesh' || driver?.followsFlips;
    return followsFlips ? owner.getShapeNumber(properties.meshShapeResourceName) : owner.getModelNumber();
  }
  getAnyBody(): Jolt.Body | null {
    return this.body ?? this.surfaces.values().next().value ?? null;
  }
  releaseBodies(): void {
    this.motion = this.getMotion();
    if (this.body) this.driver?.detach();
    for (const body of [this.body, ...this.surfaces.values()]) if (body) this.world.removeBody(body);
    this.body = null;
    this.halfBox = null;
    this.isLarger = false;
    this.surfaces.clear();
    this.isOutdated = true;
  }

  private makeBodies(): void {
    const simulation = this.world.getSimulation();
    if (!simulation) return;
    const { owner, properties, placement, driver } = this;
    this.releaseBodies();
    this.isOutdated = false;
    placement.rememberSize();
    this.shapeNumber = this.getShapeNumber();
    placement.rememberPose();

    if (properties.shape === 'Mesh' && isModel(owner)) {
      const triangles = owner.getUnitTriangles(properties.meshShapeResourceName);
      const shape = this.world.modelShapes.make(simulation, owner, triangles, 1 / this.world.scale);
      this.surfaces.set(triangles, this.makeBody(simulation, shape));
      return;
    }
    if ('getPhysicsSurfaces' in owner) {
      this.updateSurfaces();
      return;
    }
    const solid = describeSolid(owner, properties);
    this.isLarger = isLarger(solid, owner);
    driver?.adjustSolid(solid);
    const isStill = this.getBodyType() !== 'Dynamic' && !driver;
    const makeShape = () => makeSolidShape(simulation, solid, 1 / this.world.scale, isStill);
    this.body = this.makeBody(simulation, makeShape());
    if (this.body && ['Box', 'Sphere'].includes(solid.kind) && !isStill && !driver) {
      // It has its mass by now: that is the one of the whole solid.
      leaveClearance(solid, this.world.scale);
      const shape = makeShape()!;
      simulation.bodies.SetShape(this.body.GetID(), shape, false, simulation.api.EActivation_Activate);
      shape.Release();
    }
    if (isStill && this.body && solid.kind === 'Box' && solid.offset.lengthSq() === 0)
      this.halfBox = solid.size.clone().divideScalar(2 * this.world.scale);
    if (this.body) driver?.attach(this.body, simulation);
  }
  private updateSurfaces(): void {
    const wanted = new Set((this.owner as unknown as SurfaceOwner).getPhysicsSurfaces());
    const simulation = this.world.getSimulation()!;
    for (const [triangles, body] of this.surfaces) {
      if (wanted.has(triangles)) continue;
      if (body) this.world.removeBody(body);
      this.surfaces.delete(triangles);
    }
    const toMeters = new Vector3().setScalar(1 / this.world.scale);
    for (const triangles of wanted)
      if (!this.surfaces.has(triangles))
        this.surfaces.set(
          triangles,
          this.makeBody(simulation, makeMeshShape(simulation, triangles, toMeters)),
        );
  }
  private makeBody(simulation: Simulation, shape: Jolt.Shape | null): Jolt.Body | null {
    if (!shape) return null;
    const { api } = simulation;
    const { properties, driver, owner } = this;
    const type = this.getBodyType();
    const { sGetObjectLayer } = api.ObjectLayerPairFilterMask.prototype;
    const center = getCenter(owner);
    const settings = new api.BodyCreationSettings(
      shape,
      simulation.toPoint(isFiniteVector(center) ? center : zero, 1 / this.world.scale),
      simulation.toRotation(getRotation(owner)),
      type === 'Static'
        ? api.EMotionType_Static
        : type === 'Kinematic'
          ? api.EMotionType_Kinematic
          : api.EMotionType_Dynamic,
      type === 'Static'
        ? sGetObjectLayer(properties.layers & staticLayers, 0xff)
        : sGetObjectLayer(properties.layers & movingLayers, properties.masks & 0xff),
    );
    shape.Release();
    return simulation.use(settings, () => {
      settings.mFriction = Math.max(0, properties.friction);
      settings.mRestitution = Math.max(0, properties.restitution);
      if (type === 'Static') return this.world.addBody(this, settings);

      settings.mLinearDamping = Math.max(0, properties.linearDamping);
      settings.mAngularDamping = Math.max(0, properties.angularDamping);
      settings.mGravityFactor = properties.gravityScale;
      settings.mCollideKinematicVsNonDynamic = type === 'Kinematic' && !driver;
      if (properties.bullet || (!driver && shape.GetInnerRadius() < thickEnough))
        settings.mMotionQuality = api.EMotionQuality_LinearCast;
      if (properties.fixedRotation && type === 'Dynamic')
        settings.mAllowedDOFs =
          api.EAllowedDOFs_TranslationX | api.EAllowedDOFs_TranslationY | api.EAllowedDOFs_TranslationZ;
      settings.mOverrideMassProperties = api.EOverrideMassProperties_CalculateInertia;
      settings.mMassPropertiesOverride.mMass = this.computeMass(shape);
      const body = this.world.addBody(this, settings);
      if (body) this.applyMotion(body, this.motion);
      return body;
    });
  }
  computeMass(shape: Jolt.Shape): number {
    const { massOverride, density } = this.properties;
    const mass =
      massOverride > 0 ? massOverride : density * (this.driver?.massPerDensity ?? shape.GetVolume());
    return Number.isFinite(mass) ? Math.max(lightest, mass) : 1;
  }

  // --- Motion

  wake(): void {
    if (this.body && !this.body.IsStatic())
      this.world.getSimulation()!.bodies.ActivateBody(this.body.GetID());
  }
  getMotion(): Motion {
    const { body } = this;
    if (!body) return this.motion;
    return { linear: readVector(body.GetLinearVelocity()), angular: readVector(body.GetAngularVelocity()) };
  }
  setMotion(changed: Partial<Motion>): void {
    const motion = { ...this.getMotion(), ...changed };
    if (!isFiniteVector(motion.linear) || !isFiniteVector(motion.angular)) return;
    this.motion = motion;
    if (this.body) this.applyMotion(this.body, motion);
  }
  stop(): void {
    this.setMotion(still);
  }
  private applyMotion(body: Jolt.Body, { linear, angular }: Motion): void {
    const simulation = this.world.getSimulation()!;
    simulation.bodies.SetLinearAndAngularVelocity(
      body.GetID(),
      simulation.toVector(linear),
      simulation.toVector(angular, 1, 1),
    );
  }

  // --- Frames

  /** Before the steps of a frame, which last `seconds` in all. With 0, a moved body is teleported. */
  followObject(seconds: number): void {
    const { owner, placement, world } = this;
    const body = this.getBody();
    if (!body && 'getPhysicsSurfaces' in owner) this.updateSurfaces();
    const { held, pushMotion } = this;
    this.lastWay = placement.wasMoved() ? this.getWay() : zero;
    this.held = null;
    this.pushMotion = still;
    if (!placement.wasMoved() && !placement.isForgotten) return;
    placement.rememberPose();

    const center = getCenter(owner).divideScalar(world.scale);
    const rotation = getRotation(owner);
    if (!isFiniteVector(center) || !isFiniteVector(rotation)) {
      reportError(
        `The position or the angle of "${owner.name}" is not a number: its body stays where it was.`,
      );
      return;
    }
    if (body?.IsKinematic() && !this.driver && this.startPush(body, center, rotation, seconds, pushMotion))
      return;
    const stepped = body?.IsDynamic() ? readVector(body.GetPosition()) : null;
    for (const moved of body ? [body] : this.surfaces.values()) {
      if (!moved) continue;
      if (!this.driver) world.wakeAround(moved);
      this.placeBody(moved, center, rotation);
      if (moved.IsStatic()) world.wakeAround(moved);
    }
    if (body?.IsStatic()) world.wakeJoined(this);
    if (stepped) {
      const last = world.contacts.isSteered(this) || owner.isForced ? null : held;
      const { linear } = this.getMotion();
      this.held = holdBody(owner, last, stepped, readVector(body!.GetPosition()), linear, world.scale);
      this.setMotion({ linear: this.held.before });
    }
    if (body) this.driver?.onPlaced?.();
  }
  private placeBody(body: Jolt.Body, place: Vector3, rotation: Quaternion): void {
    const simulation = this.world.getSimulation()!;
    simulation.bodies.SetPositionAndRotation(
      body.GetID(),
      simulation.toPoint(place),
      simulation.toRotation(rotation),
      simulation.api.EActivation_Activate,
    );
  }
  /**
   * A kinematic body that events move in each frame doesn't jump: on its way, it pushes and carries others. Returns false for
   * one with a velocity, which pushes with that: a conveyor belt that events put back, for example.
   */
  private startPush(
    body: Jolt.Body,
    place: Vector3,
    rotation: Quaternion,
    seconds: number,
    last: Motion,
  ): boolean {
    const { linear, angular } = this.getMotion();
    if (seconds <= 0 || getLength(linear) > 0 || getLength(angular) > 0) return false;
    const simulation = this.world.getSimulation()!;
    const { bodies } = simulation;
    // The library works out how fast the body has to be.
    bodies.MoveKinematic(body.GetID(), simulation.toPoint(place), simulation.toRotation(rotation), seconds);
    const pushMotion = this.getMotion();
    this.pushMotion = pushMotion;
    const getShare = (part: 'linear' | 'angular') =>
      getPushShare(getLength(pushMotion[part]), getLength(last[part]));
    const [share, turnShare] = [getShare('linear'), getShare('angular')];
    if (share < 1 || turnShare < 1) {
      // It may be gone at once from under those that sleep on it.
      this.world.wakeAround(body);
      const start = readVector(body.GetPosition());
      const way = getPushWay(share, start.distanceTo(place) * this.world.scale);
      const startRotation = readRotation(body.GetRotation()).slerp(rotation, 1 - turnShare);
      this.placeBody(body, start.lerp(place, 1 - way), startRotation);
      bodies.SetLinearAndAngularVelocity(
        body.GetID(),
        simulation.toVector(pushMotion.linear, share),
        simulation.toVector(pushMotion.angular, turnShare, 1),
      );
    }
    return true;
  }
  wasMoved(): boolean {
    return this.placement.wasMoved();
  }
  /** After the steps of a frame. */
  followBody(hasStepped: boolean): void {
    const { body, driver } = this;
    const isSteered = driver?.bodyType === 'Kinematic';
    const wasAwake = this.isAwake;
    // Two static ones lose each other only when events move one.
    const wasPlaced = this.getBodyType() === 'Static' && this.wasPlaced;
    this.isAwake = hasStepped && !!body && (isSteered || wasPlaced || body.IsActive());
    // One that has just fallen asleep has still moved in this frame.
    if (!body || !hasStepped || !(this.isAwake || wasAwake) || this.getBodyType() === 'Static') return;

    const { owner, held } = this;
    const { scale } = this.world;
    if (held) {
      held.after = readVector(body.GetLinearVelocity());
      reportPush(owner, held, readVector(body.GetPosition()), scale);
    }
    if (this.pushMotion !== still) {
      // The object keeps the exact values that events gave it.
      this.placeBody(body, getCenter(owner).divideScalar(scale), getRotation(owner));
      this.applyMotion(body, still);
      return;
    }
    if (owner.isHeld('X') && owner.isHeld('Y') && owner.isHeld('Z')) {
      // Its body goes back there before the next step.
      this.placement.forgetPose();
      return;
    }
    this.placement.moveTo(body, scale, !isSteered && !(this.properties.fixedRotation && body.IsDynamic()));
  }
}
