import { readPropertyValues } from '@core/tables/propertyValues';
import type { SceneData } from '@core/tables/savedFormat';
import { perScene, type RuntimeObject, type RuntimeScene, reportError } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Vector3, type Vector3Like } from 'three';
import { getSharedTime } from '../../internal/getSharedTime';
import { RepeatedJoints } from '../../internal/RepeatedJoints';
import { isFiniteVector } from '../../internal/space';
import { joltLibrary } from '../jolt';
import { worldProperties } from './bodyProperties';
import { Contacts } from './Contacts';
import { isSameJoint, type Joint, joinsTheSame, makeConstraint } from './joints';
import { readVector } from './joltVectors';
import { ModelShapes } from './ModelShapes';
import { Shots } from './Shots';
import type { SimulatedBehavior } from './SimulatedBehavior';
import { Simulation, type Touch } from './Simulation';
import { isInBox, isSeam } from './seams';

/** In pixels. */
export interface RayHit {
  object: RuntimeObject;
  position: Vector3;
  normal: Vector3;
  distance: number;
}

/** Frames are cut into equal steps. This is a bit over a 60th of a second, so that jitter at 60 Hz adds no step. */
const longestStep = 1 / 50;
/** A longer frame slows the simulation down, or catching up would make the next one longer still. */
const longestFrame = 0.2;

/** In meters. What is deeper in a box has hit it. */
const deepestSeam = 0.02;
/** In meters per second. What rests has nothing to trip over. */
const slowestTrip = 0.1;

let simulation: Simulation | null = null;
let simulatedWorld: World | null = null;

/** In meters: what hits another body gets into it by less in a step. */
const deepestBounce = 0.1;
const weightless = { x: 0, y: 0, z: 0 };

/** The bodies of a scene. They are in the simulation only while the scene runs, and are made again when it resumes. */
export class World {
  static readonly notSaved = [
    'scene',
    'data',
    'scale',
    'members',
    'unbuilt',
    'newcomers',
    'hasBegun',
    'shots',
    'byPointer',
    'byId',
    'constraints',
    'repeated',
    'modelShapes',
    'stepLength',
    'frameLength',
    'formerVelocities',
  ];

  /** In meters per second squared. */
  gravity: { x: number; y: number; z: number };
  /** Pixels per meter. */
  readonly scale: number;
  joints: Joint[] = [];
  readonly contacts = new Contacts<SimulatedBehavior>();
  readonly modelShapes = new ModelShapes();
  readonly shots = new Shots();
  /** Those that the last frame left, of bodies whose velocity events have changed since. In meters per second. */
  readonly formerVelocities = new Map<SimulatedBehavior, Vector3Like>();

  /** The length of the last step, and of all steps of the last frame. In seconds. */
  stepLength = 0;
  frameLength = 1 / 60;

  private data: SceneData;
  private readonly members = new Set<SimulatedBehavior>();
  /** Members that joined since the last step. */
  private readonly unbuilt = new Set<SimulatedBehavior>();
  private readonly newcomers = new Set<SimulatedBehavior>();
  private hasBegun = false;
  private readonly byPointer = new Map<number, SimulatedBehavior>();
  private readonly byId = new Map<number, SimulatedBehavior>();
  private readonly constraints = new Map<Joint, Jolt.Constraint>();
  private readonly repeated = new RepeatedJoints<Joint>();

  constructor(private readonly scene: RuntimeScene) {
    const { gravity, worldScale } = readSettings(scene.data);
    this.data = scene.data;
    this.gravity = gravity;
    this.scale = worldScale > 0 ? worldScale : readPropertyValues(worldProperties).worldScale;
  }
  /** Takes over the gravity that was changed in the editor, and keeps what events did to the rest. */
  private followHotReload(): void {
    const [old, current] = [this.data, this.scene.data].map((data) => readSettings(data).gravity);
    this.data = this.scene.data;
    for (const axis of ['x', 'y', 'z'] as const)
      if (current![axis] !== old![axis]) this.setGravity(axis, current![axis]);
  }

  /** Takes the simulation over from the scene that had it. Null if the library is missing. */
  getSimulation(): Simulation | null {
    if (simulatedWorld === this || !joltLibrary.api) return simulation;
    simulatedWorld?.leaveSimulation();
    simulatedWorld = this;
    simulation ??= new Simulation(joltLibrary.api);
    simulation.onContact = (first, second, touch) =>
      this.onContact(this.byPointer.get(first)!, this.byPointer.get(second)!, touch);
    return simulation;
  }
  leaveSimulation(): void {
    if (simulatedWorld !== this) return;
    for (const member of this.members) {
      member.releaseBodies();
      this.unbuilt.add(member);
    }
    this.modelShapes.release();
    simulation!.onContact = () => 'bounce';
    simulatedWorld = null;
  }

  private onContact(first: SimulatedBehavior, second: SimulatedBehavior, touch: Touch) {
    const getApproach = () => {
      const point = touch.getPoint(true);
      const way = getPointVelocity(first, point).sub(getPointVelocity(second, point));
      const shift = first.getShift().sub(second.getShift());
      return way.dot(touch.getNormal()) + Math.max(0, shift.dot(touch.getNormal()));
    };
    const isShot = this.shots.isLeaving(first, second) || this.shots.isLeaving(second, first);
    // Who runs away from the middle of an explosion that has just appeared is in it.
    const isInside = !isShot && !this.contacts.get(first, second) && touch.getDepth() > deepestBounce;
    const isPushed = this.contacts.report(
      first,
      second,
      touch.getNormal,
      isInside ? () => 1 : getApproach,
      touch.getDepth,
    );
    if (isShot) return 'pass';
    if (isStanding(first, touch, 1) || isStanding(second, touch, -1)) return 'pass';
    if (first.halfBox ? this.isAtSeam(second, first, touch) : this.isAtSeam(first, second, touch, -1))
      return 'pass';
    return isPushed ? 'rest' : 'bounce';
  }
  private isAtSeam(moving: SimulatedBehavior, box: SimulatedBehavior, touch: Touch, side = 1): boolean {
    const { body } = moving;
    if (!box.halfBox || !body?.IsDynamic() || touch.getDepth() > deepestSeam) return false;
    if (body.GetLinearVelocity().LengthSq() < slowestTrip ** 2) return false;
    const center = readVector(body.GetCenterOfMassPosition());
    const normal = touch.getNormal().multiplyScalar(side);
    return isSeam(box, center, touch.getPoint(side < 0), normal, this.findCover(body, box));
  }
  /** Whether a character touches a box only where another one covers it. */
  isBehindSeam(character: Jolt.Body, contact: Jolt.CharacterVirtualContact, feet: Vector3): boolean {
    const box = this.findMember(contact.mBodyB);
    if (!box?.halfBox) return false;
    const [point, normal] = [readVector(contact.mPosition), readVector(contact.mContactNormal)];
    return isSeam(box, feet, point, normal, this.findCover(character, box));
  }
  /** Tells whether a point is in another box that the mover collides with. */
  private findCover(mover: Jolt.Body, box: SimulatedBehavior) {
    return (point: Vector3) =>
      simulation!.findBodiesAt(point).some((id) => {
        const other = this.byId.get(id)!;
        const isBlock = other !== box && other.halfBox && simulation!.canCollide(mover, other.body!);
        return isBlock && isInBox(other, point);
      });
  }

  has(member: SimulatedBehavior): boolean {
    return this.members.has(member);
  }
  add(member: SimulatedBehavior): void {
    this.members.add(member);
    this.unbuilt.add(member);
    this.newcomers.add(member);
  }
  remove(member: SimulatedBehavior): void {
    const touched = member.body ? this.contacts.find(member, 'touching') : [];
    member.releaseBodies();
    this.members.delete(member);
    this.unbuilt.delete(member);
    this.newcomers.delete(member);
    this.contacts.forget(member);
    for (const { body, driver } of touched) if (body) driver?.onFreed?.();
  }

  // --- Bodies

  addBody(member: SimulatedBehavior, settings: Jolt.BodyCreationSettings): Jolt.Body | null {
    const { api, bodies } = this.getSimulation()!;
    const body = bodies.CreateBody(settings);
    if (!api.getPointer(body)) {
      reportError(`There are too many 3D physics bodies: "${member.owner.name}" gets none.`);
      return null;
    }
    bodies.AddBody(body.GetID(), api.EActivation_Activate);
    this.byPointer.set(api.getPointer(body), member);
    this.byId.set(body.GetID().GetIndexAndSequenceNumber(), member);
    if (body.IsStatic()) this.wakeAround(body);
    return body;
  }
  removeBody(body: Jolt.Body): void {
    const { api, bodies } = simulation!;
    this.removeConstraints(this.byPointer.get(api.getPointer(body))!);
    this.byPointer.delete(api.getPointer(body));
    this.byId.delete(body.GetID().GetIndexAndSequenceNumber());
    this.wakeAround(body);
    bodies.RemoveBody(body.GetID());
    bodies.DestroyBody(body.GetID());
  }
  findMember(id: Jolt.BodyID): SimulatedBehavior | undefined {
    return this.byId.get(id.GetIndexAndSequenceNumber());
  }
  /** Sleeping bodies don't notice that what they rest on is gone. */
  wakeAround(body: Jolt.Body): void {
    const { api, bodies, any } = simulation!;
    const bounds = body.GetWorldSpaceBounds();
    simulation!.use(new api.AABox(bounds.mMin, bounds.mMax), (box) => {
      box.ExpandBy(simulation!.toVector({ x: 1, y: 1, z: 1 }, 0.05));
      bodies.ActivateBodiesInAABox(box, any.broadPhase, any.layer);
    });
  }
  setGravity(axis: 'x' | 'y' | 'z', value: number): void {
    if (value === this.gravity[axis] || !Number.isFinite(value)) return;
    this.gravity[axis] = value;
    for (const member of this.members) member.wake();
  }

  // --- Joints

  /** Events that run in each frame add the same joint again and again. */
  addJoint(added: Joint): void {
    const { joints, repeated } = this;
    const joint =
      repeated.find((known) => joints.includes(known) && joinsTheSame(known, added)) ??
      joints.find((known) => isSameJoint(known, added)) ??
      added;
    repeated.note(joint);
    if (joint === added) joints.push(added);
  }
  removeJoints(member: SimulatedBehavior): void {
    this.removeConstraints(member);
    this.joints = this.joints.filter((joint) => !holds(joint, member));
  }
  private removeConstraints(member: SimulatedBehavior): void {
    for (const [joint, constraint] of this.constraints) {
      if (!holds(joint, member)) continue;
      simulation!.system.RemoveConstraint(constraint);
      this.constraints.delete(joint);
      for (const { physics } of joint.ends) physics?.wake();
    }
  }
  /** A joint to a static body doesn't notice that this one is moved. */
  wakeJoined(member: SimulatedBehavior): void {
    for (const joint of this.joints)
      if (holds(joint, member)) for (const { physics } of joint.ends) physics?.wake();
  }
  private makeConstraints(running: Simulation): void {
    for (const joint of this.joints) {
      if (this.constraints.has(joint)) continue;
      const [first, second] = joint.ends.map(({ physics }) => physics?.getAnyBody());
      if (!first || !second) continue;
      const constraint = makeConstraint(running, joint, [first, second], 1 / this.scale);
      running.system.AddConstraint(constraint);
      this.constraints.set(joint, constraint);
      for (const { physics } of joint.ends) physics?.wake();
    }
  }
  /** The joints of a saved game can name objects that it lacks. */
  keepUnsaved(): () => void {
    const before = [...this.joints];
    return () => {
      for (const joint of [...this.constraints.keys()]) this.removeConstraints(joint.ends[0].physics!);
      this.joints = [...before, ...this.joints].filter(({ ends }) =>
        ends.every(({ physics }) => physics && !physics.owner.wasDeleted()),
      );
    };
  }

  // --- Frames

  step(): void {
    this.repeated.beginFrame();
    const movers = [...this.members].filter((member) => member.getBodyType() !== 'Static');
    const seconds = Math.min(getSharedTime(this.scene, movers), longestFrame);
    const running = this.members.size > 0 && this.getSimulation();
    if (!running) return;
    if (this.data !== this.scene.data) this.followHotReload();
    for (const member of this.members) member.leaveTouched();
    this.formerVelocities.clear();
    this.contacts.beginFrame();
    const drivers = [];
    for (const member of this.members) {
      member.followObject(seconds);
      if (member.driver && member.body) drivers.push(member.driver);
    }
    if (this.unbuilt.size > 100) running.system.OptimizeBroadPhase();
    this.unbuilt.clear();
    this.noteShots();
    this.makeConstraints(running);
    // Events that run at the beginning of the scene may still turn it off: nothing falls before them.
    running.system.SetGravity(running.toVector(this.scene.hasJustBegun() ? weightless : this.gravity));

    const count = Math.ceil(seconds / longestStep);
    if (count > 0) [this.stepLength, this.frameLength] = [seconds / count, seconds];
    for (const driver of drivers) driver.beforeFrame?.();
    for (let step = 0; step < count; step++) {
      for (const driver of drivers) driver.beforeStep(seconds / count);
      running.jolt.Step(seconds / count, 1);
      for (const driver of drivers) driver.afterStep?.(seconds / count);
    }
    for (const member of this.members) member.followBody(count > 0);
    this.contacts.endFrame();
    for (const driver of drivers) driver.afterFrame?.();
  }

  private noteShots(): void {
    this.shots.update();
    for (const shot of this.newcomers) {
      if (!shot.body || shot.body.IsStatic() || shot.driver) continue;
      const around = simulation!.findBodiesAt(readVector(shot.body.GetPosition()));
      // A lift that a level places around the feet of a hero is none of his shots.
      const shooters = around.map((id) => this.byId.get(id)!).filter((other) => !this.newcomers.has(other));
      this.shots.add(shot, shooters);
    }
    // The first events can build the level, too.
    if (this.hasBegun) this.newcomers.clear();
    this.hasBegun = true;
  }

  /** The first body on the way, among those whose object is accepted. Bodies are where the last step left them. */
  castRay(
    from: Vector3Like,
    to: Vector3Like,
    accepts: (object: RuntimeObject) => boolean = () => true,
    layers?: readonly [Jolt.BroadPhaseLayerFilter, Jolt.ObjectLayerFilter, ...unknown[]],
  ): RayHit | null {
    const running = this.getSimulation();
    const way = new Vector3().subVectors(to, from);
    if (!running || !isFiniteVector(way) || way.lengthSq() === 0) return null;
    for (const member of this.unbuilt) member.getBody();
    this.unbuilt.clear();

    const { api, system, any } = running;
    const [broadPhase, layer] = layers ?? [any.broadPhase, any.layer];
    const ray = new api.RRayCast(
      running.toPoint(from, 1 / this.scale),
      running.toVector(way, 1 / this.scale),
    );
    const settings = new api.RayCastSettings();
    const collector = new api.CastRayClosestHitCollisionCollector();
    const filter = new api.BodyFilterJS();
    filter.ShouldCollide = () => true;
    filter.ShouldCollideLocked = (pointer) => accepts(this.byPointer.get(pointer)!.owner);
    try {
      system.GetNarrowPhaseQuery().CastRay(ray, settings, collector, broadPhase, layer, filter, any.shape);
      if (!collector.HadHit()) return null;
      const { mBodyID, mSubShapeID2, mFraction } = collector.mHit;
      const body = system.GetBodyLockInterfaceNoLock().TryGetBody(mBodyID);
      const position = way.clone().multiplyScalar(mFraction).add(from);
      return {
        object: this.findMember(mBodyID)!.owner,
        position,
        normal: readVector(
          body.GetWorldSpaceSurfaceNormal(mSubShapeID2, running.toPoint(position, 1 / this.scale)),
        ),
        distance: way.length() * mFraction,
      };
    } finally {
      for (const made of [ray, settings, collector, filter]) api.destroy(made);
    }
  }
}

function readSettings({ behaviorsSharedData }: SceneData) {
  const shared = behaviorsSharedData?.find(({ type }) => type === 'Physics3D::Physics3DBehavior');
  const { gravityX, gravityY, gravityZ, worldScale } = readPropertyValues(worldProperties, shared?.content);
  return { gravity: { x: gravityX, y: gravityY, z: gravityZ }, worldScale };
}

const getPointVelocity = ({ body }: SimulatedBehavior, point: Vector3): Vector3 =>
  body && !body.IsStatic()
    ? readVector(simulation!.bodies.GetPointVelocity(body.GetID(), simulation!.toPoint(point)))
    : new Vector3();

/** A character loads what it stands on by itself. Its body would drag that along. */
const isStanding = ({ driver }: SimulatedBehavior, touch: Touch, side: 1 | -1) =>
  driver?.bodyType === 'Kinematic' && touch.getNormal().z * side < -0.7;

const holds = ({ ends }: Joint, member: SimulatedBehavior) => ends.some(({ physics }) => physics === member);

export const getWorld = perScene((scene) => new World(scene), 'Physics3D');
