import { type RuntimeObject, toRadians } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Vector3, type Vector3Like } from 'three';
import { isFiniteVector, up, zero } from '../../internal/space';
import type { BodyDriver } from './BodyDriver';
import { slowestPush } from './Contacts';
import { readVector } from './joltVectors';
import type { SimulatedBehavior } from './SimulatedBehavior';
import type { Simulation } from './Simulation';
import type { Solid } from './shapes';

/** What came of a step. */
export interface CharacterMove {
  /** In pixels per second, without what the floor has added by moving. */
  velocity: Vector3Like;
  isOnFloor: boolean;
  floor: RuntimeObject | null;
  hasHitCeiling: boolean;
}

/** Decides where a character wants to go, gravity included. Called several times in a long frame. In pixels. */
export interface CharacterPilot {
  getStepHeight(): number;
  adjustSolid?(solid: Solid): void;
  /** Returns the mean velocity of the step. */
  plan(seconds: number): Vector3Like;
  onMoved(move: CharacterMove, seconds: number): void;
}

export interface MotorOwner {
  readonly properties: { slopeMaxAngle: number; canBePushed: boolean };
  getPilot(): CharacterPilot;
  onMoved(move: CharacterMove, seconds: number): void;
}

interface Running {
  simulation: Simulation;
  body: Jolt.Body;
  character: Jolt.CharacterVirtual;
  update: Jolt.ExtendedUpdateSettings;
  filters: [Jolt.BroadPhaseLayerFilter, Jolt.ObjectLayerFilter, Jolt.BodyFilter];
  /** Ignores what the character goes through, and its own body. */
  passed: Jolt.IgnoreMultipleBodiesFilter;
}

/** Nearer than this, in meters, is touching: characters keep a small distance. */
const touchDistance = 0.01;
/** How far a floor can have moved on in a frame, in meters. */
const nearFloor = 0.2;
/** In seconds. What it can lift has given way by then. */
const liftingTime = 0.03;
/** In meters. What it pushes slides so far ahead of it. */
const reach = 0.15;
/** In meters. More than rounding errors. */
const sameDistance = 1e-4;
/** The height of the normal of a floor: nobody stumbles over that. */
const flat = 0.9999;
/** In meters per second. */
const slowestPress = 0.1;
/** In meters. By so much it is smaller than its object, to fit into openings of that size in spite of its distance. */
const margin = 0.05;

/** Moves a character along floors, slopes and stairs. Its body follows it, for others to run into. */
export class CharacterMotor implements BodyDriver {
  readonly bodyType = 'Kinematic';
  private running: Running | null = null;
  private wasOnFloor = false;
  /** How long it has tried to rise without getting anywhere. */
  private stuckTime = 0;
  /** How much farther it would have walked in this frame without what has stopped it. In meters. */
  private readonly missed = new Vector3();
  /** By other characters, for the next step. In meters per second. */
  private readonly pushed = new Vector3();

  constructor(
    private readonly physics: SimulatedBehavior,
    private readonly owner: MotorOwner,
  ) {}

  adjustSolid(solid: Solid): void {
    this.owner.getPilot().adjustSolid?.(solid);
    const { size, offset } = solid;
    // The corners of a box would catch on walls, and get into them when it turns: an octagon slides and still pushes.
    if (solid.kind === 'Box') solid.bevel = Math.min(size.x, size.y) * (1 - Math.SQRT1_2);
    const { z } = size;
    for (const axis of ['x', 'y', 'z'] as const)
      size[axis] -= Math.min(margin * this.physics.world.scale, size[axis] / 4);
    // Its feet stay where they are.
    offset.z -= (z - size.z) / 2;
    solid.massCenter.copy(offset);
  }
  attach(body: Jolt.Body, simulation: Simulation): void {
    const { api, jolt, system } = simulation;
    const shape = body.GetShape();
    const character = simulation.use(new api.CharacterVirtualSettings(), (settings) => {
      settings.mShape = shape;
      settings.mMass = this.physics.computeMass(shape);
      settings.mMaxStrength = Math.max(100, 15 * settings.mMass);
      settings.mMaxSlopeAngle = toRadians(this.owner.properties.slopeMaxAngle);
      settings.mEnhancedInternalEdgeRemoval = true;
      settings.mPredictiveContactDistance = reach;
      settings.mUp = simulation.toVector(up);
      // Only the lower half can stand on something.
      simulation.use(new api.Plane(simulation.toVector(up), -shape.GetCenterOfMass().GetZ()), (plane) => {
        settings.mSupportingVolume = plane;
      });
      return new api.CharacterVirtual(settings, body.GetPosition(), body.GetRotation(), system);
    });
    const layer = body.GetObjectLayer();
    this.running = {
      simulation,
      body,
      character,
      update: new api.ExtendedUpdateSettings(),
      filters: [
        new api.DefaultBroadPhaseLayerFilter(jolt.GetObjectVsBroadPhaseLayerFilter(), layer),
        new api.DefaultObjectLayerFilter(jolt.GetObjectLayerPairFilter(), layer),
        new api.IgnoreSingleBodyFilter(body.GetID()),
      ],
      passed: new api.IgnoreMultipleBodiesFilter(),
    };
    this.findContacts();
    // One that is made again, as to crouch, stays on its floor, which may have moved on since the last step.
    if (this.wasOnFloor && character.GetGroundState() === api.EGroundState_InAir)
      character.StickToFloor(simulation.toVector(up, -nearFloor), ...this.getSurroundings());
  }
  detach(): void {
    const { simulation, character, update, filters, passed } = this.running!;
    for (const made of [character, update, ...filters, passed]) simulation.api.destroy(made);
    this.running = null;
  }
  onPlaced(): void {
    const { body, character } = this.running!;
    const distance = readVector(body.GetPosition()).distanceTo(readVector(character.GetPosition()));
    character.SetRotation(body.GetRotation());
    // One that only turns stays on its floor, which may have moved on since the last step.
    if (distance < sameDistance) return;
    character.SetPosition(body.GetPosition());
    this.findContacts();
  }
  private getContacts(): Jolt.CharacterVirtualContact[] {
    const contacts = this.running!.character.GetActiveContacts();
    return Array.from({ length: contacts.size() }, (_, index) => contacts.at(index));
  }
  private findContacts(): void {
    this.running!.character.RefreshContacts(...this.getSurroundings());
  }
  private getSurroundings(isPassing = false) {
    const { simulation, filters, passed } = this.running!;
    const [broadPhase, layer, others] = filters;
    const bodies = isPassing ? passed : others;
    return [broadPhase, layer, bodies, simulation.any.shape, simulation.jolt.GetTempAllocator()] as const;
  }

  /** Coins that it collects and doors that it opens are gone before they can be seen to stop it. */
  onFreed(): void {
    const { simulation, body, character } = this.running!;
    const { physics, missed } = this;
    if (missed.length() < sameDistance || physics.wasMoved()) return;
    const start = readVector(character.GetPosition());
    character.SetLinearVelocity(simulation.toVector(missed));
    const surroundings = this.getSurroundings(this.choosePassed(this.getContacts(), missed));
    character.Update(1, simulation.toVector(physics.world.gravity, 1, 1), ...surroundings);
    this.findContacts();
    const end = readVector(character.GetPosition());
    missed.sub(end.clone().sub(start)).setZ(0);
    simulation.bodies.SetPosition(body.GetID(), simulation.toPoint(end), simulation.api.EActivation_Activate);
    physics.followBody(true);
  }

  beforeFrame(): void {
    this.missed.copy(zero);
  }
  beforeStep(seconds: number): void {
    const { simulation, body, character, update } = this.running!;
    const { api } = simulation;
    const { world } = this.physics;
    const pilot = this.owner.getPilot();
    const planned = pilot.plan(seconds);
    const wanted = new Vector3().copy(isFiniteVector(planned) ? planned : zero).divideScalar(world.scale);
    const isOnGround = () =>
      character.GetGroundState() === api.EGroundState_OnGround || (this.wasOnFloor && this.isOnEdge());

    // Since the last step, it may have fallen past a seam, or its lift may have followed it.
    if (character.GetGroundState() !== api.EGroundState_OnGround) this.findContacts();
    character.UpdateGroundVelocity();
    const isWalking = isOnGround() && wanted.z <= 0;
    const carried = isWalking ? readVector(character.GetGroundVelocity()) : new Vector3();
    // Gravity would make it slide down the slopes that it can walk on.
    if (isWalking) wanted.z = 0;
    const velocity = wanted.clone().add(carried).add(this.pushed);
    this.pushed.copy(zero);

    const stepHeight = isWalking ? Math.max(0, pilot.getStepHeight()) / world.scale : 0;
    const descent = isWalking
      ? Math.max(stepHeight + touchDistance, 0.05 + 1.5 * wanted.length() * seconds)
      : 0;
    update.mWalkStairsStepUp = simulation.toVector(up, stepHeight);
    update.mStickToFloorStepDown = simulation.toVector(up, -descent);
    const start = readVector(character.GetPosition());
    character.SetLinearVelocity(simulation.toVector(velocity));
    const contacts = this.getContacts();
    const centerPushes = this.watchPushes(contacts);
    const isPassing = this.choosePassed(contacts, velocity);
    const surroundings = this.getSurroundings(isPassing);
    character.ExtendedUpdate(seconds, simulation.toVector(world.gravity), update, ...surroundings);
    centerPushes();
    // The update only sticks to floors that don't rise. A crate below a character gives way a little, and comes back.
    if (isWalking && character.GetGroundState() === api.EGroundState_InAir)
      character.StickToFloor(update.mStickToFloorStepDown, ...surroundings);
    const end = readVector(character.GetPosition());
    const z = end.z - carried.z * seconds;
    // A step isn't speed, which would kick away what it steps from.
    if (isWalking && Math.abs(z - start.z) > sameDistance)
      simulation.bodies.SetPosition(
        body.GetID(),
        simulation.toPoint({ ...start, z }),
        api.EActivation_Activate,
      );
    simulation.bodies.MoveKinematic(body.GetID(), simulation.toPoint(end), character.GetRotation(), seconds);
    this.missed.addScaledVector(velocity, seconds).sub(end).add(start).setZ(0);

    const isStuck = wanted.z > 0 && end.z - start.z < (wanted.z * seconds) / 10;
    this.stuckTime = isStuck ? this.stuckTime + seconds : 0;
    const findFloor = () =>
      isOnGround() && wanted.z <= 0 ? (world.findMember(character.GetGroundBodyID())?.owner ?? null) : null;
    let floor = findFloor();
    if (isPassing) {
      // It can also stand on what it goes through.
      this.findContacts();
      floor ??= findFloor();
    }
    this.wasOnFloor = !!floor;
    const move: CharacterMove = {
      velocity: end.sub(start).divideScalar(seconds).sub(carried).multiplyScalar(world.scale),
      isOnFloor: !!floor,
      floor,
      hasHitCeiling: this.handleContacts(wanted) && wanted.z > 0,
    };
    this.owner.onMoved(move, seconds);
  }

  /**
   * Jolt pushes a body at any one of the points at which two flat sides touch, which turns crates over. Returns what moves
   * the pushes of the next update to where the character is in front of the body's middle.
   */
  private watchPushes(contacts: Jolt.CharacterVirtualContact[]): () => void {
    const { simulation, body } = this.running!;
    const ahead = new Map<Jolt.Body, [velocity: Vector3, turn: Vector3]>();
    for (const { mBodyB, mContactNormal } of contacts) {
      const other = this.physics.world.findMember(mBodyB)?.body;
      // What is below it or on it is loaded where it touches.
      if (other?.IsDynamic() && Math.abs(mContactNormal.GetZ()) < 0.5)
        ahead.set(other, [readVector(other.GetLinearVelocity()), readVector(other.GetAngularVelocity())]);
    }
    return () => {
      for (const [other, [velocity, turn]] of ahead) {
        const push = readVector(other.GetLinearVelocity()).sub(velocity);
        if (push.lengthSq() === 0) continue;
        const { mMin, mMax } = body.GetWorldSpaceBounds();
        const point = readVector(other.GetCenterOfMassPosition()).clamp(readVector(mMin), readVector(mMax));
        const mass = 1 / other.GetMotionProperties().GetInverseMass();
        other.SetLinearVelocity(simulation.toVector(velocity));
        other.SetAngularVelocity(simulation.toVector(turn));
        other.AddImpulse(simulation.toVector(push, mass), simulation.toPoint(point));
      }
    };
  }

  /** Chooses what it goes through on its way. Returns whether there is anything. */
  private choosePassed(contacts: Jolt.CharacterVirtualContact[], velocity: Vector3): boolean {
    const { simulation, body, character, passed } = this.running!;
    const { world } = this.physics;
    // It would stumble over each seam of a floor of boxes, and hit its head at those of a wall.
    const isSeam = (contact: Jolt.CharacterVirtualContact) => {
      const normal = readVector(contact.mContactNormal);
      if (Math.abs(normal.z) > flat || normal.dot(velocity) >= 0) return false;
      const feet = readVector(character.GetCenterOfMassPosition());
      feet.z += body.GetShape().GetLocalBounds().mMin.GetZ() + touchDistance;
      return world.isBehindSeam(body, contact, feet);
    };
    // Crates give way.
    const isFirm = ({ mMotionTypeB }: Jolt.CharacterVirtualContact) =>
      mMotionTypeB !== simulation.api.EMotionType_Dynamic;
    const isPressing = (contact: Jolt.CharacterVirtualContact) =>
      contact.mMotionTypeB === simulation.api.EMotionType_Kinematic &&
      isPressed(contact, contacts.filter(isFirm));
    const ids = world.shots.findLeaving(this.physics).map((shot) => shot.GetID());
    if (contacts.length > 1)
      for (const contact of contacts) if (isSeam(contact) || isPressing(contact)) ids.push(contact.mBodyB);
    if (ids.length === 0) return false;
    passed.Clear();
    for (const id of [body.GetID(), ...ids]) passed.IgnoreBody(id);
    return true;
  }

  /** The edge of a step is steep where a round shape touches it. Unlike on a slope, there is floor a step below. */
  private isOnEdge(): boolean {
    const { simulation, character, filters } = this.running!;
    if (character.GetGroundState() !== simulation.api.EGroundState_OnSteepGround) return false;
    const { world } = this.physics;
    const from = readVector(character.GetPosition()).multiplyScalar(world.scale);
    const edge = character.GetGroundPosition().GetZ() * world.scale;
    const to = { ...from, z: edge - this.owner.getPilot().getStepHeight() - 1 };
    const hit = world.castRay(from, to, (object) => object !== this.physics.owner, filters);
    return !!hit && hit.normal.z >= Math.cos(toRadians(this.owner.properties.slopeMaxAngle));
  }

  /** Reports what it touches, and pushes other characters. Returns whether something is right above it. */
  private handleContacts(wanted: Vector3): boolean {
    const { world } = this.physics;
    let touchesCeiling = false;
    for (const contact of this.getContacts()) {
      const other = world.findMember(contact.mBodyB);
      if (!other) continue;
      const wasTouching = () => world.contacts.find(this.physics, 'touching').includes(other);
      const normal = readVector(contact.mContactNormal);
      // What a character pushes slides a bit ahead of it.
      const isAhead = wanted.dot(normal) < -wanted.length() / 5;
      // It leaves a wall that doesn't follow. On a slope, it stays on the floor.
      const following = readVector(contact.mLinearVelocity).add(other.getShift());
      const speed = wanted.dot(normal) - Math.max(0, following.dot(normal));
      const isLeaving = speed > slowestPush && Math.abs(normal.z) < 0.5;
      const isTouching = !isLeaving && (contact.mHadCollision || contact.mDistance < touchDistance);
      if (isTouching || (isAhead && wasTouching()))
        world.contacts.report(this.physics, other, () => normal.clone().negate());
      if (!isTouching || world.shots.isLeaving(other, this.physics)) continue;
      touchesCeiling ||= normal.z < -0.7 && (!other.body?.IsDynamic() || this.stuckTime > liftingTime);
      if (other.driver instanceof CharacterMotor && other.driver.owner.properties.canBePushed) {
        normal.setZ(0);
        other.driver.pushed.copy(normal).multiplyScalar(Math.min(0, wanted.dot(normal)) / 2);
      }
    }
    return touchesCeiling;
  }
}

/**
 * Whether a body that moves presses the character against something else. It would be pushed into that, so the body goes
 * through it.
 */
function isPressed(contact: Jolt.CharacterVirtualContact, all: Jolt.CharacterVirtualContact[]): boolean {
  const direction = readVector(contact.mContactNormal);
  const isNearing = readVector(contact.mLinearVelocity).dot(direction) > slowestPress;
  return (
    (isNearing || contact.mDistance < -touchDistance) &&
    all.some(
      (other) =>
        other !== contact &&
        other.mDistance < touchDistance &&
        readVector(other.mContactNormal).dot(direction) < -0.7,
    )
  );
}
