import { readVertices, type ShapePoint } from '@core/tables/physicsShape2D';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import {
  type Bounds,
  ConfiguredBehavior,
  getAngleDifference,
  getBounds,
  getCorners,
  type Polygon,
  placePolygon,
  type RuntimeObject,
  reportError,
  type Saved,
  toDegrees,
  toRadians,
  toScene,
} from '@runtime/engine';
import { getPushShare, getPushWay, type HeldBody, holdBody, reportPush } from '../../internal/heldBodies';
import { hasSolidParts } from '../../internal/solidParts';
import { bodyProperties } from './bodyProperties';
import { describeBody, isLarger, makeShapes, takeOffSkin } from './shapes';
import { type Direction, Touches } from './Touches';
import { getWorld, type Simulation, slowestPush } from './World';

/** In meters and radians per second. */
type Motion = [x: number, y: number, angular: number];
const still: Motion = [0, 0, 0];
const unmoved: Direction = { x: 0, y: 0 };
const subtract = (from: Direction, subtracted: Direction): Direction => ({
  x: from.x - subtracted.x,
  y: from.y - subtracted.y,
});
const copyVector = ({ x, y }: Box2D.b2Vec2) => ({ x, y, z: 0 });
function getMotion(body: Box2D.b2Body): Motion {
  const { x, y } = body.GetLinearVelocity();
  return [x, y, body.GetAngularVelocity()];
}

/** In pixels. What falls back from this near has never left. */
const nearby = 4;
/** Whether the boxes around them meet: around their way in the last step, or where events have placed them since. */
function areNear(first: Box2D.b2Fixture, second: Box2D.b2Fixture, reach: Direction): boolean {
  const [one, other] = [first.GetAABB(0), second.GetAABB(0)];
  return (['x', 'y'] as const).every(
    (axis) =>
      one.lowerBound[axis] <= other.upperBound[axis] + reach[axis] &&
      other.lowerBound[axis] <= one.upperBound[axis] + reach[axis],
  );
}

/**
 * In pixels. Bodies that are smaller than their objects by more than this may never meet: the trunks of trees, for example. Makers
 * choose round numbers, which a rounding error could put on either side of the limit in each frame.
 */
const widestMargin = 20.3;
const getSceneBounds = (object: RuntimeObject): Bounds => {
  const bounds: Bounds = [object.getLeft(), object.getTop(), object.getRight(), object.getBottom()];
  return object.getParent()
    ? getBounds(placePolygon(getCorners(...bounds), (x, y) => toScene(object, x, y)))
    : bounds;
};
/** How far apart two boxes are, by the side of the first one. */
const getGaps = (one: Bounds, other: Bounds) => [
  one[0] - other[2],
  one[1] - other[3],
  other[0] - one[2],
  other[1] - one[3],
];

export const changeableProperties = [
  'bodyType',
  'bullet',
  'fixedRotation',
  'canSleep',
  'density',
  'friction',
  'restitution',
  'linearDamping',
  'angularDamping',
  'gravityScale',
  'layers',
  'masks',
] as const;

/** Keeps an object and its body alike. The body's origin is the center around which the object rotates. */
export class SimulatedBehavior
  extends ConfiguredBehavior(bodyProperties, ...changeableProperties)
  implements Saved
{
  static readonly notSaved = [
    'world',
    'touches',
    'body',
    'position',
    'fixtures',
    'partsOwner',
    'solidParts',
    'isLarger',
    'isOutdated',
    'seen',
    'isPlaced',
    'placedIn',
    'stepped',
    'lastWay',
    'held',
    'pushMotion',
    'pushedTo',
    'ahead',
  ];

  readonly world = getWorld(this.getScene());
  readonly touches = new Touches<SimulatedBehavior>();
  protected vertices: ShapePoint[];
  protected shapeScale = 1;

  private body: Box2D.b2Body | null = null;
  /** A view of the body's own field. */
  private position: Box2D.b2Vec2 | null = null;
  fixtures: Box2D.b2Fixture[] = [];
  private readonly partsOwner = hasSolidParts(this.owner) ? this.owner : null;
  /** Those that the fixtures were made from. */
  private solidParts: readonly Polygon[] | null = null;
  /** Whether the body reaches far beyond the object: players don't see the object touch what the body touches. */
  private isLarger = false;
  protected isOutdated = true;
  /** The object as it was last seen, to notice when something else moves or resizes it. */
  private readonly seen = { x: Number.NaN, y: 0, angle: 0, width: 0, height: 0, isAwake: true };
  /** Whether events have moved it since the last step. There is none while time stands still. */
  isPlaced = false;
  /** The number of the frame in which that was noticed. */
  private placedIn = 0;
  /** Where the last step left the body, if events have moved it since. The angle is in radians. */
  private stepped: Motion | null = null;
  private lastWay = unmoved;
  private held: HeldBody | null = null;
  /** How fast events have moved a kinematic body before the last step. */
  private pushMotion: Motion = still;
  /** Where events have put that body. */
  private pushedTo: Motion = still;
  /** How far before its place a dynamic body has begun the last step, in meters. */
  private ahead: ShapePoint | null = null;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.vertices = readVertices(data.content?.['vertices']) ?? [];
  }

  override onCreated(): void {
    this.makeBody();
  }
  override onActivate(): void {
    this.getBody()?.SetEnabled(true);
    // It had no step to hit what it overlaps.
    this.isPlaced = true;
    this.wakeReached();
  }
  override onDeActivate(): void {
    this.getBody()?.SetEnabled(false);
  }
  override onDestroy(): void {
    const { world, body } = this;
    if (!world.simulation || !body) return;
    world.joints.removeAllOf(this, world.simulation);
    this.wakeTouched();
    world.simulation.world.DestroyBody(body);
    world.members.delete(body);
    this.body = null;
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    this.vertices = readVertices(changed['vertices']) ?? this.vertices;
    this.isOutdated = true;
  }
  /** Two bodies collide from the first push on, as long as they touch and events lead none away from the other. */
  override findTouched(): readonly RuntimeObject[] {
    const seen = this.touches
      .findHit()
      .filter((other) => !(this.isLarger || other.isLarger || this.hasLeft(other)));
    for (const touch of seen.flatMap((other) => [this.touches.get(other), other.touches.get(this)]))
      if (touch?.hitAgainIn === this.getScene().getFrameNumber()) touch.hitIn = touch.hitAgainIn;
    return seen.map(({ owner }) => owner);
  }
  /** Whether events have led one of the two away from the other since the last step. */
  hasLeft(other: SimulatedBehavior): boolean {
    if (!this.isThere() || !other.isThere()) return true;
    const turn = subtract(this.getTurn(), other.getTurn());
    if (Math.hypot(turn.x, turn.y) <= slowestPush) return false;
    if ((this.isPlaced || other.isPlaced) && !this.isNear(other)) return true;
    const way = subtract(this.getWay(), other.getWay());
    // What events move on as before, like a paddle at the mouse, hasn't answered the hit by that.
    const led = subtract(way, subtract(this.lastWay, other.lastWay));
    const { hitIn, direction: to = unmoved } = this.touches.get(other) ?? {};
    const isLedAway = Math.max(way.x * to.x + way.y * to.y, led.x * to.x + led.y * to.y) < -slowestPush;
    if (hitIn === this.getScene().getFrameNumber() && !isLedAway) return false;
    const { simulation, gravityX, gravityY, frameLength } = this.world;
    const speed = subtract(this.getSpeed(), other.getSpeed());
    const directions = simulation!.findDirections(this.body!, other.body!);
    if (directions.length === 0) directions.push(this.touches.get(other)?.direction ?? unmoved);
    return directions.every(({ x, y }) => {
      const along = (way: Direction) => way.x * x + way.y * y;
      // An enemy who only stops doesn't leave the hero whom he has pushed.
      const isLed = (one: SimulatedBehavior, side: 1 | -1) =>
        Math.max(side * along(one.getTurn()), side * along(one.getSpeed())) < -slowestPush;
      // What gravity brings back within the frame stays.
      const slowest = slowestPush + Math.abs(gravityX * x + gravityY * y) * frameLength;
      return (isLed(this, 1) || isLed(other, -1)) && along(turn) < -slowestPush && along(speed) < -slowest;
    });
  }
  private isThere(): boolean {
    return this.activated() && !!this.getBody();
  }
  /** Who falls beside a cliff isn't near its top. A lift that sinks on as before is, however fast it is. */
  private isNear(other: SimulatedBehavior): boolean {
    const { x, y } = this.touches.get(other)?.direction ?? unmoved;
    const { scale, frameLength } = this.world;
    const last = subtract(other.lastWay, this.lastWay);
    const way = nearby / scale + Math.max(0, last.x * x + last.y * y) * frameLength;
    const reach = { x: Math.abs(x) * way, y: Math.abs(y) * way };
    return this.fixtures.some((fixture) =>
      other.fixtures.some((another) => areNear(fixture, another, reach)),
    );
  }
  /** Whether what it has just touched is still that near. */
  isAlmostAt(other: SimulatedBehavior, { x, y }: Direction): boolean {
    const { scale, simulation } = this.world;
    const way = { x: (x * nearby) / scale, y: (y * nearby) / scale };
    const reach = { x: Math.abs(way.x), y: Math.abs(way.y) };
    return this.fixtures.some((fixture) =>
      other.fixtures.some(
        (another) => areNear(fixture, another, reach) && simulation!.wouldTouch(fixture, another, way),
      ),
    );
  }
  /** How fast events have moved it since the last step, in meters per second. */
  private getWay(): Direction {
    const { stepped, position, world } = this;
    if (!stepped) return unmoved;
    const [x, y] = stepped;
    return { x: (position!.x - x) / world.frameLength, y: (position!.y - y) / world.frameLength };
  }
  /** Its velocity, and that with which events have moved it. */
  private getSpeed(): Direction {
    const [way, { x, y }] = [this.getWay(), this.body!.GetLinearVelocity()];
    return { x: way.x + x, y: way.y + y };
  }
  /** How events have changed its velocity since then. A lift that they move on as before doesn't leave its load. */
  private getTurn(): Direction {
    const { stepped, lastWay, body, world } = this;
    const former = world.formerVelocities.get(this);
    const turn = former ? subtract(body!.GetLinearVelocity(), former) : unmoved;
    return stepped ? subtract(this.getWay(), subtract(lastWay, turn)) : turn;
  }
  /** How fast it moves toward another one, in meters per second. */
  getApproach(other: SimulatedBehavior, { x, y }: Direction): number {
    const way = subtract(this.body!.GetLinearVelocity(), other.body!.GetLinearVelocity());
    return way.x * x + way.y * y;
  }
  /** Before the steps of a frame: what events have led away doesn't hit the other one before its next push. */
  leaveTouched(): void {
    if (!this.stepped && !this.world.formerVelocities.has(this)) return;
    for (const other of this.touches.findHit())
      if (this.hasLeft(other)) this.world.markTouch(this, other, 'left');
  }
  /** Where two bodies meet, their touch counts: events that delete a brick have to wait until the ball bounces off. */
  override overlapsWithoutHit(object: RuntimeObject): boolean {
    const { touches } = this;
    const other = object.behaviors.find((behavior) => behavior instanceof SimulatedBehavior);
    const [body, otherBody] = [this.getBody(), other?.getBody()];
    if (!other || !body || !otherBody || !this.isThere() || !other.isThere()) return false;
    const touch = touches.get(other);
    if (touch) return touch.state === 'left' || this.hasLeft(other);
    if (this.isPlaced || other.isPlaced) return false;
    return this.mayMeet(other) && this.isMeeting(other);
  }
  /** Whether the two collide where they meet. The library itself decides that only once they are a few pixels apart. */
  mayMeet(other: SimulatedBehavior): boolean {
    const [own, its] = [this.properties, other.properties];
    return (
      this.isThere() &&
      other.isThere() &&
      (own.bodyType === 'Dynamic' || its.bodyType === 'Dynamic') &&
      (own.masks & its.layers) !== 0 &&
      (its.masks & own.layers) !== 0 &&
      !this.world.simulation!.isPassing(this.body!, other.body!)
    );
  }
  /** Whether the two bodies are on their way to a hit, or away from one. A hero may also just walk by below a tree. */
  private isMeeting(other: SimulatedBehavior): boolean {
    const gaps = getGaps(this.getBodyBounds(), other.getBodyBounds());
    const widest = Math.max(...gaps);
    const side = gaps.indexOf(widest);
    const margin = widest - getGaps(this.getPictureBounds(), other.getPictureBounds())[side]!;
    const axis = side % 2 === 0 ? 'x' : 'y';
    const speed = Math.abs(this.getLastSpeed()[axis] - other.getLastSpeed()[axis]);
    return margin <= widestMargin && (margin <= 1 || widest <= 0 || speed > slowestPush);
  }
  /** With the way that events have moved it before the last step. */
  private getLastSpeed(): Direction {
    const [{ x, y }, way] = [this.body!.GetLinearVelocity(), this.lastWay];
    return { x: x + way.x, y: y + way.y };
  }
  /** Nobody sees the corners that a ball turns toward a wall. */
  private getPictureBounds(): Bounds {
    const { shape, shapeDimensionA, fixedRotation } = this.properties;
    const isBall = shape === 'Circle' && !(shapeDimensionA > 0) && !fixedRotation;
    return isBall ? this.getBodyBounds() : getSceneBounds(this.owner);
  }
  private getBodyBounds(): Bounds {
    const [fixture, ...others] = this.fixtures;
    // One of several parts is as large as its object.
    if (!fixture || others.length > 0) return getSceneBounds(this.owner);
    const { lowerBound, upperBound } = fixture.GetAABB(0);
    const { scale } = this.world;
    return [lowerBound.x * scale, lowerBound.y * scale, upperBound.x * scale, upperBound.y * scale];
  }
  getSaveState(): Motion {
    const body = this.getBody();
    return body ? getMotion(body) : [0, 0, 0];
  }
  onRestored([x, y, angular]: Motion): void {
    this.isOutdated = true;
    const body = this.getBody();
    body?.SetLinearVelocity(this.world.simulation!.toVector(x, y));
    body?.SetAngularVelocity(angular);
  }

  private makeBody(): void {
    const { simulation, members, newcomers } = this.world;
    if (!simulation || this.body || this.owner.wasDeleted()) return;
    this.body = simulation.use(new simulation.api.b2BodyDef(), (made) => simulation.world.CreateBody(made));
    this.position = this.body.GetPosition();
    members.set(this.body, this);
    newcomers.add(this.body);
  }
  /** The body, with all that events have changed so far. Null once the object or its scene is gone. */
  getBody(): Box2D.b2Body | null {
    this.makeBody();
    if (!this.world.simulation || !this.body) return null;
    this.followObject();
    return this.body;
  }

  /** For events that are about to change its velocity. */
  protected getBodyToSteer(): Box2D.b2Body | null {
    const { formerVelocities } = this.world;
    const body = this.getBody();
    if (body && !formerVelocities.has(this)) formerVelocities.set(this, copyVector(body.GetLinearVelocity()));
    return body;
  }

  // --- From the object to the body

  followObject(): void {
    const { owner, seen, position, body } = this;
    const isResized =
      this.isOutdated ||
      owner.getWidth() !== seen.width ||
      owner.getHeight() !== seen.height ||
      (this.partsOwner && this.partsOwner.getSolidParts() !== this.solidParts);
    const isMoved = owner.x !== seen.x || owner.y !== seen.y || owner.angle !== seen.angle;
    if (!isResized && !isMoved) return;
    const getPose = (): Motion => [position!.x, position!.y, body!.GetAngle()];
    this.stepped ??= getPose();
    this.placeBody();
    if (isResized) {
      this.shapeBody(this.world.simulation!, body!);
      // Its center has moved because it has grown: nothing has pushed it.
      this.stepped = getPose();
    }
    this.wakeReached();
  }
  private placeBody(): void {
    const { owner, world } = this;
    this.isPlaced = true;
    this.placedIn = this.getScene().getFrameNumber();
    Object.assign(this.seen, { x: owner.x, y: owner.y, angle: owner.angle });
    const [x, y] = [owner.getCenterXInScene() / world.scale, owner.getCenterYInScene() / world.scale];
    if (!Number.isFinite(x + y + owner.angle)) {
      reportError(
        `The position or the angle of "${owner.name}" is not a number: its body stays where it was.`,
      );
      return;
    }
    this.body!.SetTransform(world.simulation!.toVector(x, y), toRadians(owner.angle));
    this.body!.SetAwake(true);
    this.wakeTouched();
  }
  /** Before the steps of a frame, which last `seconds` in all. */
  beforeSteps(seconds: number): void {
    const { stepped, held, body, position, pushMotion, owner, world } = this;
    this.lastWay = this.getWay();
    this.stepped = null;
    this.held = null;
    this.pushMotion = still;
    if (!stepped || !this.activated()) return;
    if (this.properties.bodyType === 'Kinematic') this.startPush(body!, stepped, seconds, pushMotion);
    else if (this.properties.bodyType === 'Dynamic') {
      const last = world.steered.has(this) || owner.isForced ? null : held;
      const [from, velocity] = [
        { x: stepped[0], y: stepped[1], z: 0 },
        copyVector(body!.GetLinearVelocity()),
      ];
      this.held = holdBody(owner, last, from, copyVector(position!), velocity, world.scale);
      const { x, y } = this.held.before;
      body!.SetLinearVelocity(world.simulation!.toVector(x, y));
      if (owner.isHeld('Angle')) body!.SetAngularVelocity(0);
      if (!held && seconds > 0) this.stepBack(stepped);
    }
  }
  /**
   * A wall pushes back whose middle is moved into it at once, like a hero who walks by whole tiles. What events have moved, too,
   * isn't in the way: the parts of a car that they put back, for example.
   */
  private stepBack([fromX, fromY]: Motion): void {
    const { body, fixtures, position, world } = this;
    const [x, y] = [position!.x - fromX, position!.y - fromY];
    const part = getPushWay(0, Math.hypot(x, y) * world.scale);
    const isInWay = (other: Box2D.b2Fixture) =>
      !world.members.get(other.GetBody())!.isPlaced && other.TestPoint(body!.GetWorldCenter());
    if (!fixtures.some((fixture) => world.simulation!.findAround(fixture).some(isInWay))) return;
    this.ahead = { x: part * x, y: part * y };
    this.shiftBody(-part * x, -part * y);
  }
  private shiftBody(x: number, y: number): void {
    const { body, position, world } = this;
    body!.SetTransform(world.simulation!.toVector(position!.x + x, position!.y + y), body!.GetAngle());
  }
  /**
   * A kinematic body that events move in each frame doesn't jump: on its way, it pushes and carries others. One with a
   * velocity pushes with that: a conveyor belt that events put back, for example.
   */
  private startPush(body: Box2D.b2Body, from: Motion, seconds: number, last: Motion): void {
    if (seconds <= 0 || getMotion(body).some((speed) => speed !== 0)) return;
    const { x, y } = this.position!;
    const angle = body.GetAngle();
    const turned = toRadians(getAngleDifference(toDegrees(from[2]), toDegrees(angle)));
    // Events have moved it in the last frame, which may have been longer. Tweens have just done so.
    const time = this.placedIn === this.getScene().getFrameNumber() ? seconds : this.world.frameLength;
    const [speedX, speedY, turn] = [(x - from[0]) / time, (y - from[1]) / time, turned / time];
    this.pushMotion = [speedX, speedY, turn];
    this.pushedTo = [x, y, angle];
    const speed = Math.hypot(speedX, speedY);
    const share = getPushShare(speed, Math.hypot(last[0], last[1]));
    const turnShare = getPushShare(Math.abs(turn), Math.abs(last[2]));
    const { simulation, scale } = this.world;
    const way = getPushWay(share, speed * seconds * scale) * seconds;
    const start = simulation!.toVector(x - way * speedX, y - way * speedY);
    body.SetTransform(start, angle - turnShare * turned);
    body.SetLinearVelocity(simulation!.toVector(share * speedX, share * speedY));
    body.SetAngularVelocity(turnShare * turn);
  }
  /** Returns whether the object is where events have put it. */
  private endPush(): boolean {
    const { body, pushMotion, pushedTo, world } = this;
    if (pushMotion === still) return false;
    const simulation = world.simulation!;
    body!.SetTransform(simulation.toVector(pushedTo[0], pushedTo[1]), pushedTo[2]);
    body!.SetLinearVelocity(simulation.toVector(0, 0));
    body!.SetAngularVelocity(0);
    return true;
  }
  /** Sleeping bodies don't notice that what they rest on is gone. */
  private wakeTouched(): void {
    for (const other of this.touches.find('touching')) other.body?.SetAwake(true);
  }

  /** Sleeping bodies don't notice that a static one was put into them, or pulls at a joint. */
  private wakeReached(): void {
    const { world, fixtures, body } = this;
    if (!world.simulation || this.properties.bodyType !== 'Static' || !body?.IsEnabled()) return;
    for (const fixture of fixtures) world.simulation.wakeAround(fixture);
    world.joints.retuneAllOf(this);
  }

  private shapeBody(simulation: Simulation, body: Box2D.b2Body): void {
    const { api } = simulation;
    const { properties, owner } = this;
    this.isOutdated = false;
    this.solidParts = this.partsOwner?.getSolidParts() ?? null;
    const described = describeBody(owner, properties, this.vertices);
    this.isLarger = isLarger(described, this.shapeScale, owner);
    Object.assign(this.seen, { width: owner.getWidth(), height: owner.getHeight() });

    for (const fixture of this.fixtures) body.DestroyFixture(fixture);
    const types: Record<string, number> = { Static: api.b2_staticBody, Kinematic: api.b2_kinematicBody };
    body.SetType(types[properties.bodyType] ?? api.b2_dynamicBody);
    body.SetEnabled(this.activated());
    body.SetBullet(properties.bullet);
    body.SetFixedRotation(properties.fixedRotation);
    body.SetSleepingAllowed(properties.canSleep);
    body.SetLinearDamping(Math.max(0, properties.linearDamping));
    body.SetAngularDamping(Math.max(0, properties.angularDamping));
    body.SetGravityScale(properties.gravityScale);
    this.fixtures = simulation.use(new api.b2FixtureDef(), (definition) => {
      definition.density = Math.max(0, properties.density);
      definition.friction = Math.max(0, properties.friction);
      definition.restitution = Math.max(0, properties.restitution);
      definition.filter.categoryBits = properties.layers & 0xffff;
      definition.filter.maskBits = properties.masks & 0xffff;
      const factor = this.shapeScale / this.world.scale;
      return makeShapes(api, owner, properties, described, factor).map((made) =>
        simulation.use(made, (shape) => {
          definition.shape = shape;
          return body.CreateFixture(definition);
        }),
      );
    });
    // The body has its mass by now: that is the one of the whole shape.
    for (const fixture of this.fixtures) takeOffSkin(api, fixture.GetShape());
    // An edge, or a density of 0: without a mass, nothing would move it.
    if (body.GetMass() === 0)
      simulation.use(new api.b2MassData(), (data) => {
        Object.assign(data, { mass: 1, I: 0, center: simulation.toVector(0, 0) });
        body.SetMassData(data);
      });
    this.world.joints.retuneAllOf(this);
  }

  /** Puts a body that is nowhere back to where it was seen last. */
  recoverBody(): void {
    const { body, position, world } = this;
    if (Number.isFinite(position!.x + position!.y + body!.GetAngle())) return;
    this.placeBody();
    world.simulation!.stop(body!);
    this.isOutdated = true;
  }

  // --- From the body to the object

  followBody(): void {
    const { owner, seen, position, body, held, ahead } = this;
    this.isPlaced = false;
    this.ahead = null;
    if (ahead) this.shiftBody(ahead.x, ahead.y);
    const isInPlace = this.endPush();
    const wasAwake = seen.isAwake;
    seen.isAwake = body!.IsAwake();
    // One that has just fallen asleep has still moved in this frame.
    if (
      isInPlace ||
      !(seen.isAwake || wasAwake) ||
      this.properties.bodyType === 'Static' ||
      !this.activated()
    )
      return;
    const [x, y, angle] = [position!.x, position!.y, body!.GetAngle()];
    if (!Number.isFinite(x + y + angle)) {
      this.world.recover();
      return;
    }
    const { scale } = this.world;
    if (held) {
      held.after = copyVector(body!.GetLinearVelocity());
      reportPush(owner, held, position!, scale);
    }
    owner.setCenterPositionInScene(x * scale, y * scale);
    if (!this.properties.fixedRotation) owner.setAngle(toDegrees(angle));
    seen.x = owner.x;
    seen.y = owner.y;
    seen.angle = owner.angle;
  }
}
