import { readPropertyValues } from '@core/tables/propertyValues';
import type { SceneData } from '@core/tables/savedFormat';
import { perScene, type RuntimeScene, registerExtensionCallbacks } from '@runtime/engine';
import { getSharedTime } from '../../internal/getSharedTime';
import { box2dLibrary } from '../box2d';
import { worldProperties } from './bodyProperties';
import { Joints } from './Joints';
import type { SimulatedBehavior } from './SimulatedBehavior';
import { smoothSeam } from './seams';
import type { Direction } from './Touches';

export type Box2DModule = NonNullable<typeof box2dLibrary.api>;

/** Frames are cut into equal steps. This is a bit over a 60th of a second, so that jitter at 60 Hz adds no step. */
const longestStep = 1 / 50;
/** A longer frame slows the simulation down, or catching up would make the next one longer still. */
const longestFrame = 0.2;
/** In meters per second. */
export const slowestPush = 0.1;
/** In meters per second: less than gravity adds in a step. */
const slowestFall = 0.01;
/** The part of its weight that a body puts on what it stands on, also on the steepest slope. */
const leastLoad = 0.01;
const still: Direction = { x: 0, y: 0 };

/** What a scene has on the library's heap, which has no garbage collector. In meters. */
export class Simulation {
  readonly world: Box2D.b2World;
  /** What joints to a fixed point hold on to. */
  readonly ground: Box2D.b2Body;
  private readonly vector: Box2D.b2Vec2[];
  private readonly manifold: Box2D.b2WorldManifold;
  private readonly moved: Box2D.b2Transform;
  private readonly listener: Box2D.JSContactListener;
  private readonly finder: Box2D.JSQueryCallback;
  private readonly found: Box2D.b2Fixture[] = [];
  /** Contacts that may be with the seam between two blocks. */
  private readonly seams = new Set<Box2D.b2Contact | number>();
  /** Contacts of shots with who fires them. */
  private readonly exits = new Set<Box2D.b2Contact | number>();
  /** Contacts that wait for a push. */
  private readonly unpushed = new Set<Box2D.b2Contact | number>();

  constructor(
    readonly api: Box2DModule,
    /** The normal points from the first body to the second. It is null when they part. */
    onContact: (contact: Box2D.b2Contact, normal: Direction | null) => void,
    /** Whether two bodies that begin to touch don't push each other until they part. */
    isExit: (contact: Box2D.b2Contact) => boolean,
    /** Called when a contact that waits for it keeps two bodies apart. */
    onPush: (contact: Box2D.b2Contact) => void,
  ) {
    this.vector = [new api.b2Vec2(), new api.b2Vec2()];
    this.manifold = new api.b2WorldManifold();
    this.moved = this.use(new api.b2Rot(0), (rotation) => new api.b2Transform(this.toVector(0, 0), rotation));
    this.world = new api.b2World(this.toVector(0, 0));
    // A force that events apply lasts for all steps of the frame.
    this.world.SetAutoClearForces(false);
    this.ground = this.use(new api.b2BodyDef(), (definition) => this.world.CreateBody(definition));
    this.listener = Object.assign(new api.JSContactListener(), {
      BeginContact: (pointer: Box2D.b2Contact | number) => {
        const contact = api.wrapPointer(pointer as number, api.b2Contact);
        const normal = this.readNormal(contact);
        if (this.isMoving(contact.GetFixtureA()) !== this.isMoving(contact.GetFixtureB()))
          this.seams.add(pointer);
        if (isExit(contact)) this.exits.add(pointer);
        this.unpushed.add(pointer);
        onContact(contact, normal);
      },
      EndContact: (pointer: Box2D.b2Contact | number) => {
        this.seams.delete(pointer);
        this.exits.delete(pointer);
        this.unpushed.delete(pointer);
        onContact(api.wrapPointer(pointer as number, api.b2Contact), null);
      },
      PreSolve: (pointer: Box2D.b2Contact | number) => {
        const isExit = this.exits.has(pointer);
        if (!isExit && !this.seams.has(pointer)) return;
        const contact = api.wrapPointer(pointer as number, api.b2Contact);
        if (!isExit) {
          if (!smoothSeam(this, contact)) this.seams.delete(pointer);
        } else if (this.isParting(contact)) contact.SetEnabled(false);
        else this.exits.delete(pointer);
      },
      PostSolve: (pointer: Box2D.b2Contact | number, impulse: Box2D.b2ContactImpulse | number) => {
        if (!this.unpushed.has(pointer)) return;
        const push = api.wrapPointer(impulse as number, api.b2ContactImpulse);
        if (![0, 1].some((index) => index < push.count && push.get_normalImpulses(index) > 0)) return;
        this.unpushed.delete(pointer);
        onPush(api.wrapPointer(pointer as number, api.b2Contact));
      },
    });
    this.world.SetContactListener(this.listener);
    this.finder = Object.assign(new api.JSQueryCallback(), {
      ReportFixture: (pointer: Box2D.b2Fixture | number) => {
        this.found.push(api.wrapPointer(pointer as number, api.b2Fixture));
        return true;
      },
    });
  }

  /** What stays inside of another body wasn't fired from it: coins and gems can be poured out together. */
  private isParting(contact: Box2D.b2Contact): boolean {
    const from = contact.GetFixtureA().GetBody().GetLinearVelocity();
    const to = contact.GetFixtureB().GetBody().GetLinearVelocity();
    return Math.hypot(to.x - from.x, to.y - from.y) > slowestPush;
  }
  /** Whether others move its body. */
  isMoving(fixture: Box2D.b2Fixture): boolean {
    return fixture.GetBody().GetType() === this.api.b2_dynamicBody;
  }
  /** Where two bodies touch. It is overwritten by the next call. */
  readContact(contact: Box2D.b2Contact): Box2D.b2WorldManifold {
    contact.GetWorldManifold(this.manifold);
    return this.manifold;
  }
  /** Points from the first body to the second. */
  readNormal(contact: Box2D.b2Contact): Direction {
    const { x, y } = this.readContact(contact).normal;
    return { x, y };
  }
  /** Those that a body has, or may soon have: each with the fixture of the other body. */
  findContacts(body: Box2D.b2Body): [Box2D.b2Contact, Box2D.b2Fixture][] {
    const found: [Box2D.b2Contact, Box2D.b2Fixture][] = [];
    for (let edge = body.GetContactList(); this.api.getPointer(edge) !== 0; edge = edge.next) {
      const { contact } = edge;
      const [first, second] = [contact.GetFixtureA(), contact.GetFixtureB()];
      found.push([contact, first.GetBody() === body ? second : first]);
    }
    return found;
  }
  /** Those of two bodies with each other. What moves has few: the ground can have thousands. */
  findContactsBetween(body: Box2D.b2Body, other: Box2D.b2Body): Box2D.b2Contact[] {
    const [mover, met] = body.GetType() === this.api.b2_dynamicBody ? [body, other] : [other, body];
    return this.findContacts(mover)
      .filter(([, fixture]) => fixture.GetBody() === met)
      .map(([contact]) => contact);
  }
  /** To another body: a tile map can be below a body and beside it. */
  findDirections(body: Box2D.b2Body, other: Box2D.b2Body): Direction[] {
    return this.findContactsBetween(body, other)
      .filter((contact) => contact.IsTouching())
      .map((contact) => {
        const { x, y } = this.readNormal(contact);
        return contact.GetFixtureA().GetBody() === body ? { x, y } : { x: -x, y: -y };
      });
  }
  /** Whether two fixtures would touch if the body of the first one were moved by `way`. */
  wouldTouch(fixture: Box2D.b2Fixture, other: Box2D.b2Fixture, way: Direction): boolean {
    const body = fixture.GetBody();
    const { x, y } = body.GetPosition();
    this.moved.Set(this.toVector(x + way.x, y + way.y), body.GetAngle());
    const [shape, otherShape, place] = [fixture.GetShape(), other.GetShape(), other.GetBody().GetTransform()];
    return this.api.b2TestOverlap(shape, 0, otherShape, 0, this.moved, place);
  }
  /** Whether a joint lets two bodies pass through each other. */
  isPassing(body: Box2D.b2Body, other: Box2D.b2Body): boolean {
    for (let edge = body.GetJointList(); this.api.getPointer(edge) !== 0; edge = edge.next)
      if (edge.other === other && !edge.joint.GetCollideConnected()) return true;
    return false;
  }
  awaitPush(body: Box2D.b2Body, other: Box2D.b2Body): void {
    for (const contact of this.findContactsBetween(body, other))
      this.unpushed.add(this.api.getPointer(contact));
  }
  /** Frees an object of the library after its use. */
  use<Made extends Box2D.WrapperObject, Result>(made: Made, run: (made: Made) => Result): Result {
    try {
      return run(made);
    } finally {
      this.api.destroy(made);
    }
  }
  /** An argument for the library, which copies it. It is overwritten by the next call; `slot` allows two at once. */
  toVector(x: number, y: number, slot: 0 | 1 = 0): Box2D.b2Vec2 {
    const vector = this.vector[slot]!;
    vector.Set(x, y);
    return vector;
  }
  /** Takes all speed from a body, also from a static one. */
  stop(body: Box2D.b2Body): void {
    const { b2_kinematicBody, b2_staticBody } = this.api;
    const type = body.GetType();
    // Only a change of the type reaches the speed of a static body.
    for (const each of [b2_kinematicBody, b2_staticBody, type]) body.SetType(each);
  }
  /** The fixtures near one, and itself. */
  findAround(fixture: Box2D.b2Fixture): Box2D.b2Fixture[] {
    this.world.QueryAABB(this.finder, fixture.GetAABB(0));
    return this.found.splice(0);
  }
  wakeAround(fixture: Box2D.b2Fixture): void {
    for (const near of this.findAround(fixture)) near.GetBody().SetAwake(true);
  }
  destroy(): void {
    for (const made of [this.world, this.listener, this.finder, this.manifold, this.moved, ...this.vector])
      this.api.destroy(made);
  }
}

/** In meters per second squared. */
const earthGravity = 9.8;
/** How strongly gravity pulls a body. */
const getWeight = ({ properties }: SimulatedBehavior): number =>
  properties.bodyType === 'Dynamic' ? Math.abs(properties.gravityScale) : 0;

/** The bodies and joints of a scene. */
export class World {
  static readonly notSaved = [
    'scene',
    'data',
    'scale',
    'simulation',
    'members',
    'newcomers',
    'touched',
    'steered',
    'sliding',
    'frameLength',
    'formerVelocities',
  ];

  /** In meters per second squared. */
  gravityX: number;
  gravityY: number;
  timeScale = 1;
  /** Pixels per meter. */
  readonly scale: number;
  /** The length of the last step, and of all steps of the last frame. In seconds. */
  stepLength = 1 / 60;
  frameLength = 1 / 60;
  readonly joints = new Joints();

  /** Null if the library is missing, and once the scene is unloaded. */
  simulation: Simulation | null;
  readonly members = new Map<Box2D.b2Body, SimulatedBehavior>();
  /** The bodies that were made since the last step. */
  readonly newcomers = new Set<Box2D.b2Body>();
  /** The behaviors whose contacts changed in this frame or the last. */
  private readonly touched = new Set<SimulatedBehavior>();
  /** The velocities that events gave to bodies since the last step. */
  readonly steered = new Map<SimulatedBehavior, Direction>();
  /** Those that the last step left, of bodies whose velocity events have changed since. In meters per second. */
  readonly formerVelocities = new Map<SimulatedBehavior, Direction>();
  /** The bodies that have contacts without friction. */
  private readonly sliding = new Set<SimulatedBehavior>();
  private data: SceneData;

  constructor(private readonly scene: RuntimeScene) {
    const { gravityX, gravityY, scale } = readSettings(scene.data);
    this.data = scene.data;
    this.gravityX = gravityX;
    this.gravityY = gravityY;
    this.scale = scale > 0 ? scale : readPropertyValues(worldProperties).worldScale;
    this.simulation =
      box2dLibrary.api &&
      new Simulation(
        box2dLibrary.api,
        (...contact) => this.onContact(...contact),
        (contact) => this.isExit(contact),
        (contact) => this.onPush(contact),
      );
  }

  /**
   * Events create shots inside of who fires them. The two don't push each other before the shot has left, or it would fly
   * elsewhere. Events see them touch, since it may be an enemy who stands at the muzzle. Coins that are poured out at one
   * place push each other apart.
   */
  private isExit(contact: Box2D.b2Contact): boolean {
    const getName = (body: Box2D.b2Body) => this.members.get(body)!.owner.name;
    const isFired = (shot: Box2D.b2Body, shooter: Box2D.b2Fixture) =>
      this.newcomers.has(shot) &&
      shot.GetLinearVelocity().LengthSquared() > 0 &&
      shooter.GetBody().GetType() !== this.simulation!.api.b2_staticBody &&
      getName(shooter.GetBody()) !== getName(shot) &&
      shooter.TestPoint(shot.GetWorldCenter());
    const [first, second] = [contact.GetFixtureA(), contact.GetFixtureB()];
    return isFired(first.GetBody(), second) || isFired(second.GetBody(), first);
  }

  private onContact(contact: Box2D.b2Contact, normal: Direction | null): void {
    const [firstBody, secondBody] = [contact.GetFixtureA().GetBody(), contact.GetFixtureB().GetBody()];
    const [first, second] = [this.members.get(firstBody)!, this.members.get(secondBody)!];
    const hasParts = first.fixtures.length + second.fixtures.length > 2;
    if (normal) {
      first.touches.begin(second, normal);
      second.touches.begin(first, { x: -normal.x, y: -normal.y });
      this.limitBounces(contact, normal, first, second);
      const hasLeft = first.touches.get(second)!.state === 'left' || first.hasLeft(second);
      if (!hasLeft && Math.abs(first.getApproach(second, normal)) > slowestPush) this.onPush(contact);
    } else if (!(hasParts && this.touchElsewhere(contact))) {
      first.touches.end(second);
      second.touches.end(first);
    }
    this.touched.add(first).add(second);
  }
  private onPush(contact: Box2D.b2Contact): void {
    const [first, second] = [contact.GetFixtureA().GetBody(), contact.GetFixtureB().GetBody()];
    this.markTouch(this.members.get(first)!, this.members.get(second)!, 'hit');
  }
  /** What has left hits the other one again with the next push. */
  markTouch(first: SimulatedBehavior, second: SimulatedBehavior, state: 'hit' | 'left'): void {
    for (const touch of [first.touches.get(second), second.touches.get(first)]) {
      if (!touch) continue;
      const isKnown = touch.state === 'left' || first.isPlaced || second.isPlaced;
      const hitBy = isKnown ? 'hitAgainIn' : 'hitIn';
      if (state === 'hit' && touch.state !== 'hit') touch[hitBy] = this.scene.getFrameNumber();
      touch.state = state;
    }
    const [body, other] = [first.getBody(), second.getBody()];
    // One that was deleted has none.
    if (state === 'left' && body && other) this.simulation!.awaitPush(body, other);
  }
  /** Whether two bodies of several parts still touch, although one contact of theirs has ended. */
  private touchElsewhere(ended: Box2D.b2Contact): boolean {
    const [body, other] = [ended.GetFixtureA().GetBody(), ended.GetFixtureB().GetBody()];
    return this.simulation!.findContactsBetween(body, other).some(
      (contact) => contact !== ended && contact.IsTouching(),
    );
  }
  /**
   * The library has one speed below which nothing bounces, with any gravity: a ball would stick to the walls that it meets
   * at a small angle. What counts there is whether it would come back within a step or two. For what falls on something, the
   * library's speed is right: if crates of a pile bounced on for longer, they would throw each other off.
   */
  private limitBounces(
    contact: Box2D.b2Contact,
    normal: Direction,
    first: SimulatedBehavior,
    second: SimulatedBehavior,
  ): void {
    const { gravityX, gravityY } = this;
    const weight = Math.max(getWeight(first), getWeight(second));
    const back =
      (1.5 * longestStep * weight * Math.hypot(gravityX, gravityY)) / (contact.GetRestitution() || 1);
    const down = (weight * Math.abs(normal.x * gravityX + normal.y * gravityY)) / earthGravity;
    contact.SetRestitutionThreshold(Math.max(back, Math.min(1, down)));
  }

  /**
   * A hero that events steer into a wall in each frame is pressed against it as by no weight, and would hang there by its
   * friction. It slides along, but keeps its hold on what it stands on.
   */
  private slideAlongWalls(simulation: Simulation): void {
    const { steered, sliding, gravityX, gravityY } = this;
    const findContacts = (member: SimulatedBehavior) => {
      const body = member.getBody();
      return body ? simulation.findContacts(body) : [];
    };
    for (const member of sliding) for (const [contact] of findContacts(member)) contact.ResetFriction();
    sliding.clear();
    for (const [member, velocity] of steered) {
      if (member.properties.bodyType !== 'Dynamic') continue;
      for (const [contact, other] of findContacts(member)) {
        if (!contact.IsTouching()) continue;
        const normal = simulation.readNormal(contact);
        const way = contact.GetFixtureB() === other ? 1 : -1;
        const push = way * (velocity.x * normal.x + velocity.y * normal.y);
        const load = way * (gravityX * normal.x + gravityY * normal.y);
        if (push < slowestPush || load > leastLoad * Math.hypot(gravityX, gravityY)) continue;
        contact.SetFriction(0);
        sliding.add(member);
      }
    }
  }

  /** Takes over the gravity that was changed in the editor, and keeps what events did to the rest. */
  private followHotReload(): void {
    const [old, current] = [readSettings(this.data), readSettings(this.scene.data)];
    this.data = this.scene.data;
    this.setGravity(
      current.gravityX === old.gravityX ? this.gravityX : current.gravityX,
      current.gravityY === old.gravityY ? this.gravityY : current.gravityY,
    );
  }
  setGravity(x: number, y: number): void {
    if ((x === this.gravityX && y === this.gravityY) || !Number.isFinite(x + y)) return;
    [this.gravityX, this.gravityY] = [x, y];
    for (const body of this.members.keys()) body.SetAwake(true);
  }

  /** Notes what events have moved, before others move it in the next frame. */
  followEvents(): void {
    if (!this.simulation) return;
    for (const member of this.members.values())
      if (member.properties.bodyType === 'Kinematic') member.followObject();
  }
  step(): void {
    const { simulation, members } = this;
    if (!simulation) return;
    if (this.data !== this.scene.data) this.followHotReload();
    for (const member of members.values()) member.followObject();
    for (const member of members.values()) member.leaveTouched();
    this.joints.update(simulation, this.scale);

    const movers = [...members.values()].filter(({ properties }) => properties.bodyType !== 'Static');
    const seconds = Math.min(longestFrame, getSharedTime(this.scene, movers) * this.timeScale);
    for (const member of members.values()) member.beforeSteps(seconds);
    if (seconds > 0) {
      const steps = Math.ceil(seconds / longestStep);
      [this.stepLength, this.frameLength] = [seconds / steps, seconds];
      this.slideAlongWalls(simulation);
      // Events that run at the beginning of the scene may still turn it off: nothing falls before them.
      if (!this.scene.hasJustBegun())
        simulation.world.SetGravity(simulation.toVector(this.gravityX, this.gravityY));
      for (let step = 0; step < steps; step++) {
        simulation.world.Step(this.stepLength, 8, 3);
        this.newcomers.clear();
      }
    }
    simulation.world.ClearForces();
    const { touched, steered, formerVelocities } = this;
    formerVelocities.clear();
    for (const member of touched) {
      // Bodies that events steer into a wall leave it for one step at a time. What lies on a lift or a button that sinks follows.
      const isComingBack = (other: SimulatedBehavior, direction: Direction) => {
        const [from, to] = [steered.get(member) ?? still, steered.get(other) ?? still];
        const steeredSpeed = (from.x - to.x) * direction.x + (from.y - to.y) * direction.y;
        if (member.touches.get(other)!.state === 'left' || !member.mayMeet(other)) return false;
        const speed = Math.max(steeredSpeed, member.getApproach(other, direction));
        return speed > slowestFall && member.isAlmostAt(other, direction);
      };
      if (!member.touches.publish(seconds > 0, isComingBack)) touched.delete(member);
    }
    if (seconds === 0) return;
    steered.clear();
    for (const member of members.values()) member.followBody();
  }

  /**
   * Joints that contradict each other can tear bodies away until their positions are no numbers any more. That would soon
   * be so for all that they touch, even for the ground.
   */
  recover(): void {
    const { simulation, members, joints } = this;
    if (!simulation) return;
    for (const member of members.values()) member.recoverBody();
    simulation.ground.SetTransform(simulation.toVector(0, 0), 0);
    simulation.stop(simulation.ground);
    joints.restart(simulation);
  }

  keepUnsaved(): () => void {
    return this.joints.keepUnsaved();
  }
  /** What touches what. */
  getSaveState(): SimulatedBehavior[][] {
    return [...this.members.values()].flatMap((member) =>
      member.touches.find('touching').map((other) => [member, other]),
    );
  }
  /** The game may have lost some of them since. */
  onRestored(pairs: (SimulatedBehavior | null)[][]): void {
    for (const [member, other] of pairs) {
      if (!member || !other) continue;
      member.touches.restore(other);
      this.touched.add(member);
    }
  }

  unload(): void {
    this.simulation?.destroy();
    this.simulation = null;
  }
}

function readSettings({ behaviorsSharedData }: SceneData) {
  const shared = behaviorsSharedData?.find(({ type }) => type === 'Physics2::Physics2Behavior');
  const { gravityX, gravityY, scaleX, scaleY } = readPropertyValues(worldProperties, shared?.content);
  return { gravityX, gravityY, scale: Number(shared?.content?.['worldScale'] ?? Math.sqrt(scaleX * scaleY)) };
}

const worlds = new WeakSet<RuntimeScene>();
export const getWorld = perScene((scene) => {
  worlds.add(scene);
  return new World(scene);
}, 'Physics2');

registerExtensionCallbacks('Physics2', {
  // After all behaviors, which may steer bodies, and before the events, which read them.
  onScenePreEvents: (scene) => worlds.has(scene) && getWorld(scene).step(),
  onScenePostEvents: (scene) => worlds.has(scene) && getWorld(scene).followEvents(),
  onSceneUnloading: (scene) => worlds.has(scene) && getWorld(scene).unload(),
});
