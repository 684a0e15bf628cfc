import { describeShape, readVertices, type ShapePoint } from '@core/tables/physicsShape2D';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import {
  ConfiguredBehavior,
  getAngleDifference,
  type RuntimeObject,
  reportError,
  type Saved,
  toDegrees,
  toRadians,
} from '@runtime/engine';
import { bodyProperties } from './bodyProperties';
import { Touches } from './Touches';
import { getWorld, type Simulation } from './World';

/** In meters and radians per second. */
type Motion = [x: number, y: number, angular: number];

/** The library can't work with thinner polygons. In meters. */
const thinnest = 0.005;
/** The library keeps polygons apart as if each were larger by this much on all sides. In meters. */
const skin = 0.01;
/** What events move farther in one frame is somewhere else: it hurls nothing away, and keeps its speed. In meters. */
const longestPush = 2;

/** How far the points are from lying on one line. */
function getThickness([first, ...others]: readonly ShapePoint[]): number {
  if (!first) return 0;
  const ways = others.map(({ x, y }) => ({ x: x - first.x, y: y - first.y }));
  const length = Math.max(0, ...ways.map(({ x, y }) => Math.hypot(x, y)));
  return Math.max(0, ...ways.flatMap((a) => ways.map((b) => a.x * b.y - a.y * b.x))) / length || 0;
}

/** Moves the sides of a convex polygon inwards. Null if it is too small for that. */
function takeOffSkin(points: readonly ShapePoint[], normals: readonly ShapePoint[]): ShapePoint[] | null {
  const depth = Math.min(skin, getThickness(points) / 4);
  const inner = points.map(({ x, y }, i) => {
    const [last, next] = [normals.at(i - 1)!, normals[i]!];
    const factor = depth / (1 + last.x * next.x + last.y * next.y);
    return { x: x - (last.x + next.x) * factor, y: y - (last.y + next.y) * factor };
  });
  const isLeft = inner.every((point, i) => {
    const [last, { x, y }] = [inner.at(i - 1)!, normals.at(i - 1)!];
    return (point.y - last.y) * x - (point.x - last.x) * y > thinnest;
  });
  return isLeft ? inner : null;
}

/** Keeps an object and its body alike. The body's origin is the center around which the object rotates. */
export class SimulatedBehavior
  extends ConfiguredBehavior(
    bodyProperties,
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
  )
  implements Saved
{
  static readonly notSaved = [
    'world',
    'touches',
    'body',
    'position',
    'fixture',
    'isOutdated',
    'seen',
    'stepped',
    'ownMotion',
    'placedAt',
    'lastStep',
  ];

  readonly world = getWorld(this.getScene());
  readonly touches = new Touches<SimulatedBehavior>();
  protected vertices: ShapePoint[];
  protected shapeScale = 1;

  private body: Box2D.b2Body | null = null;
  /** A view of the body's own field. */
  private position: Box2D.b2Vec2 | null = null;
  private fixture: Box2D.b2Fixture | null = null;
  protected isOutdated = true;
  /** Where events have put a dynamic body since the last step. In meters. */
  private placedAt: ShapePoint | null = null;
  /** Of a body that events had moved: from where to where it went, and how fast it was then. In meters. */
  private lastStep: { from: ShapePoint; to: ShapePoint; velocity: ShapePoint } | null = null;
  /** The object as it was last seen, to notice when something else moves or resizes it. */
  private readonly seen = { x: Number.NaN, y: 0, angle: 0, width: 0, height: 0, isAwake: true };
  /** Where the body was after the last step, while events have moved it since. The angle is in radians. */
  private stepped: Motion | null = null;
  /** Its velocity, while another one carries it to where events have put the object. */
  private ownMotion: Motion | null = null;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.vertices = readVertices(data.content?.['vertices']) ?? [];
  }

  override onCreated(): void {
    this.makeBody();
  }
  override onActivate(): void {
    this.getBody()?.SetEnabled(true);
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
  getSaveState(): Motion {
    const body = this.getBody();
    return body
      ? [body.GetLinearVelocity().x, body.GetLinearVelocity().y, body.GetAngularVelocity()]
      : [0, 0, 0];
  }
  onRestored([x, y, angular]: Motion): void {
    this.isOutdated = true;
    const body = this.getBody();
    body?.SetLinearVelocity(this.world.simulation!.toVector(x, y));
    body?.SetAngularVelocity(angular);
  }

  private makeBody(): void {
    const { simulation, members } = this.world;
    if (!simulation || this.body || this.owner.wasDeleted()) return;
    this.body = simulation.use(new simulation.api.b2BodyDef(), (made) => simulation.world.CreateBody(made));
    this.position = this.body.GetPosition();
    members.set(this.body, this);
  }
  /** The body, with all that events have changed so far. Null once the object or its scene is gone. */
  getBody(): Box2D.b2Body | null {
    this.makeBody();
    if (!this.world.simulation || !this.body) return null;
    this.followObject();
    return this.body;
  }

  // --- From the object to the body

  followObject(): void {
    const { owner, seen } = this;
    const isResized = this.isOutdated || owner.getWidth() !== seen.width || owner.getHeight() !== seen.height;
    const isMoved = owner.x !== seen.x || owner.y !== seen.y || owner.angle !== seen.angle;
    if (!isResized && !isMoved) return;
    const { position, body } = this;
    if (isResized) this.stepped = null;
    else this.stepped ??= [position!.x, position!.y, body!.GetAngle()];
    this.placeBody();
    if (isResized) this.shapeBody(this.world.simulation!, this.body!);
    this.wakeReached();
  }
  private placeBody(): void {
    const { owner, world } = this;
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
    if (this.properties.bodyType !== 'Dynamic') return;
    this.stopWhereHeld(this.body!);
    this.stopWherePutBack(this.body!, { x, y });
  }
  /** A kinematic body doesn't jump to where events have put its object: on its way, it pushes and carries others. */
  startPush(seconds: number): void {
    const { body, position, stepped, world } = this;
    this.stepped = null;
    if (!stepped || seconds <= 0 || this.properties.bodyType !== 'Kinematic' || !this.activated()) return;
    const [x, y] = [position!.x - stepped[0], position!.y - stepped[1]];
    if (!(Math.hypot(x, y) < longestPush)) return;
    const turned = toRadians(getAngleDifference(toDegrees(stepped[2]), toDegrees(body!.GetAngle())));
    const simulation = world.simulation!;
    this.ownMotion = this.getSaveState();
    const [speedX, speedY, angular] = this.ownMotion;
    body!.SetTransform(simulation.toVector(stepped[0], stepped[1]), body!.GetAngle() - turned);
    body!.SetLinearVelocity(simulation.toVector(speedX + x / seconds, speedY + y / seconds));
    body!.SetAngularVelocity(angular + turned / seconds);
  }
  /** Returns whether the object is where events have put it, since it has no velocity of its own. */
  private endPush(): boolean {
    const { body, ownMotion, world } = this;
    if (!ownMotion) return false;
    this.ownMotion = null;
    body!.SetLinearVelocity(world.simulation!.toVector(ownMotion[0], ownMotion[1]));
    body!.SetAngularVelocity(ownMotion[2]);
    return ownMotion.every((speed) => speed === 0);
  }
  /** While the player or a tween holds it, it doesn't gather speed as if it fell. */
  private stopWhereHeld(body: Box2D.b2Body): void {
    const { owner, world } = this;
    const [isXHeld, isYHeld] = [owner.isHeld('X'), owner.isHeld('Y')];
    if (isXHeld || isYHeld) {
      const { x, y } = body.GetLinearVelocity();
      body.SetLinearVelocity(world.simulation!.toVector(isXHeld ? 0 : x, isYHeld ? 0 : y));
    }
    if (owner.isHeld('Angle')) body.SetAngularVelocity(0);
  }
  /** Neither does what events put back in frame after frame, such as a crate that follows the mouse. */
  private stopWherePutBack(body: Box2D.b2Body, place: ShapePoint): void {
    this.placedAt = place;
    if (!this.lastStep) return;
    const { from, to, velocity } = this.lastStep;
    const current = body.GetLinearVelocity();
    const getSpeed = (axis: 'x' | 'y') => {
      const [way, back] = [to[axis] - from[axis], place[axis] - to[axis]];
      // Not one that leaves the screen on one side and enters it on the other.
      const isPutBack =
        way * back < 0 && Math.abs(back) > 0.9 * Math.abs(way) && Math.abs(back) < longestPush;
      if (!isPutBack) return current[axis];
      // What events have added since then stays, as when they throw it.
      const added = current[axis] - velocity[axis];
      velocity[axis] = 0;
      return added;
    };
    body.SetLinearVelocity(this.world.simulation!.toVector(getSpeed('x'), getSpeed('y')));
  }
  /** Sleeping bodies don't notice that what they rest on is gone. */
  private wakeTouched(): void {
    for (const other of this.touches.find('touching')) other.body?.SetAwake(true);
  }

  /** Nor what a static body does: the others are pushed by what is there now, and joints pull. */
  private wakeReached(): void {
    const { world, fixture } = this;
    if (!world.simulation || !fixture || this.properties.bodyType !== 'Static' || !this.activated()) return;
    world.simulation.wakeAround(fixture);
    world.joints.retuneAllOf(this);
  }

  private shapeBody(simulation: Simulation, body: Box2D.b2Body): void {
    const { api } = simulation;
    const { properties, owner } = this;
    this.isOutdated = false;
    Object.assign(this.seen, { width: owner.getWidth(), height: owner.getHeight() });

    if (this.fixture) body.DestroyFixture(this.fixture);
    const types: Record<string, number> = { Static: api.b2_staticBody, Kinematic: api.b2_kinematicBody };
    body.SetType(types[properties.bodyType] ?? api.b2_dynamicBody);
    body.SetEnabled(this.activated());
    body.SetBullet(properties.bullet);
    body.SetFixedRotation(properties.fixedRotation);
    body.SetSleepingAllowed(properties.canSleep);
    body.SetLinearDamping(Math.max(0, properties.linearDamping));
    body.SetAngularDamping(Math.max(0, properties.angularDamping));
    body.SetGravityScale(properties.gravityScale);
    simulation.use(new api.b2FixtureDef(), (definition) =>
      simulation.use(this.makeShape(simulation), (shape) => {
        definition.shape = shape;
        definition.density = Math.max(0, properties.density);
        definition.friction = Math.max(0, properties.friction);
        definition.restitution = Math.max(0, properties.restitution);
        // What loses no speed goes on bouncing.
        definition.restitutionThreshold = properties.restitution >= 1 ? 0.3 : 1;
        definition.filter.categoryBits = properties.layers & 0xffff;
        definition.filter.maskBits = properties.masks & 0xffff;
        this.fixture = body.CreateFixture(definition);
      }),
    );
    // The body has its mass by now: that is the one of the whole shape.
    this.takeOffSkin(simulation, this.fixture!.GetShape());
    // An edge, or a density of 0: without a mass, nothing would move it.
    if (body.GetMass() === 0)
      simulation.use(new api.b2MassData(), (data) => {
        Object.assign(data, { mass: 1, I: 0, center: simulation.toVector(0, 0) });
        body.SetMassData(data);
      });
    this.world.joints.retuneAllOf(this);
  }

  private makeShape({ api }: Simulation): Box2D.b2Shape {
    const { owner, properties, vertices } = this;
    const center = { x: owner.getCenterX(), y: owner.getCenterY() };
    const origin = { x: owner.getOriginX(), y: owner.getOriginY() };
    const frame = { width: owner.getWidth(), height: owner.getHeight(), center, origin };
    const factor = this.shapeScale / this.world.scale;
    const toBody = ({ x, y }: ShapePoint) => ({ x: (x - center.x) * factor, y: (y - center.y) * factor });

    const shape = describeShape(properties, vertices, frame);
    if (shape.kind === 'circle') {
      const circle = new api.b2CircleShape();
      const { x, y } = toBody(shape.center);
      circle.m_radius = Math.max(thinnest, shape.radius * factor);
      circle.m_p.Set(x, y);
      return circle;
    }
    const points = shape.points.map(toBody);
    if (shape.kind === 'edge') {
      const edge = new api.b2EdgeShape();
      edge.m_vertex1.Set(points[0]!.x, points[0]!.y);
      edge.m_vertex2.Set(points[1]!.x, points[1]!.y);
      edge.m_oneSided = false;
      return edge;
    }
    const polygon = new api.b2PolygonShape();
    if (getThickness(points) > thinnest) {
      const [list, free] = api.pointsToVec2Array(points);
      polygon.Set(list, points.length);
      free();
    } else {
      if (properties.shape === 'Polygon')
        console.warn(`The physics polygon of "${owner.name}" has no area: a box is used instead.`);
      const getHalf = (length: number) => Math.max(thinnest, (length * factor) / 2 || 0);
      polygon.SetAsBox(getHalf(frame.width), getHalf(frame.height));
    }
    return polygon;
  }

  /** With it, objects would hover over each other, and not fit into openings of their own size. */
  private takeOffSkin({ api }: Simulation, shape: Box2D.b2Shape): void {
    if (shape.GetType() !== api.b2Shape.e_polygon) return;
    const polygon = api.castObject(shape, api.b2PolygonShape);
    const read = (get: (index: number) => Box2D.b2Vec2) =>
      Array.from({ length: polygon.m_count }, (_, i) => {
        const { x, y } = get(i);
        return { x, y };
      });
    const inner = takeOffSkin(
      read((i) => polygon.get_m_vertices(i)),
      read((i) => polygon.get_m_normals(i)),
    );
    if (!inner) return;
    const [list, free] = api.pointsToVec2Array(inner);
    polygon.Set(list, inner.length);
    free();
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
    const { owner, seen, position, body, placedAt } = this;
    this.placedAt = null;
    this.lastStep = null;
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
    if (placedAt) {
      const velocity = body!.GetLinearVelocity();
      this.lastStep = { from: placedAt, to: { x, y }, velocity: { x: velocity.x, y: velocity.y } };
    }
    const { scale } = this.world;
    owner.setCenterPositionInScene(x * scale, y * scale);
    if (!this.properties.fixedRotation) owner.setAngle(toDegrees(angle));
    seen.x = owner.x;
    seen.y = owner.y;
    seen.angle = owner.angle;
  }
}
