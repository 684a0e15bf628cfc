import type { BehaviorContent } from '@core/tables/savedFormat';
import {
  ConfiguredBehavior,
  clamp,
  getAngleDifference,
  registerBehavior,
  toDegrees,
  turnToward,
} from '@runtime/engine';
import { is3D } from '../internal/objectKinds';
import { NavWalker } from './A_recast-navigation-generators';
import type { NavPoint } from './internal/NavWalker';
import { characterProperties } from './internal/properties';
import { farthestMove, NavMeshObstaclesManager } from './NavMeshObstacleRuntimeBehavior';

/** Positions are those of the object's center, and in 3D of its feet. */
export class NavMeshCharacterRuntimeBehavior extends ConfiguredBehavior(
  characterProperties,
  'acceleration',
  'maxSpeed',
  'angularMaxSpeed',
  'angleOffset',
  'rotateObject',
) {
  readonly #area = NavMeshObstaclesManager.of(this.getScene()).getArea(this.name);
  #hasWarned = false;
  /** Where events have sent it, until it has a way there. */
  #sentTo: NavPoint | null = null;
  #largestRadius = 0;
  #declaredRadius = 0;
  #scale = 1;
  private readonly walker = new NavWalker();
  private movementAngle = 0;

  override onCreated(): void {
    this.#declaredRadius = this.getRadius();
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    this.#area.add(this);
    this.#area.world.walkers.add(this.walker);
  }
  override onDeActivate(): void {
    this.#area.remove(this);
    this.#area.world.remove(this.walker);
    this.walker.velocity = { x: 0, y: 0 };
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    this.#largestRadius = 0;
  }

  getRadius(): number {
    const { owner, properties } = this;
    return Math.max(
      1,
      properties.radius > 0 ? properties.radius : Math.min(owner.getWidth(), owner.getHeight()) / 2,
    );
  }
  /** The largest one so far at this scale: an animation whose images differ in size doesn't build the mesh anew. */
  getLargestRadius(): number {
    // Another player could close all narrow ways by making theirs larger.
    if (this.owner.isSteeredElsewhere) return this.#declaredRadius;
    const scale = this.owner.getScale();
    if (scale !== this.#scale) [this.#scale, this.#largestRadius] = [scale, 0];
    this.#largestRadius = Math.max(this.#largestRadius, this.getRadius());
    return this.#largestRadius;
  }
  private getFeet(): NavPoint {
    const { owner } = this;
    return {
      x: owner.getCenterXInScene(),
      y: owner.getCenterYInScene(),
      z: is3D(owner) ? owner.getDrawableZ() : 0,
    };
  }
  /** Before the crowd's step: events may have moved or changed the object. */
  readObject(): void {
    const { walker, properties } = this;
    walker.radius = this.getRadius();
    walker.maxSpeed = properties.maxSpeed;
    walker.acceleration = properties.acceleration;
    walker.sightRange = properties.avoidanceSightRange;
    this.#area.noteRadius(this.getLargestRadius());
    const { x, y: sceneY, z } = this.getFeet();
    const y = sceneY / this.#area.scaleY;
    const { position } = walker;
    const rise = is3D(this.owner) ? z - position.z : 0;
    if (Math.abs(x - position.x) + Math.abs(y - position.y) + Math.abs(rise) <= 0.01) return;
    walker.position = { x, y, z };
    if (walker.goal) this.#area.cover(x, sceneY, farthestMove);
  }
  moveObject(seconds: number): void {
    const { owner, walker, properties } = this;
    const { x, y, z } = walker.position;
    const { scaleY } = this.#area;
    this.warnIfUnreachable();
    owner.setCenterPositionInScene(x, y * scaleY);
    if (is3D(owner)) owner.setZ(z + owner.getOriginZ());
    if (!walker.goal || walker.getSpeed() < 1) return;
    this.movementAngle = toDegrees(Math.atan2(walker.velocity.y * scaleY, walker.velocity.x));
    if (properties.rotateObject)
      owner.setAngle(
        turnToward(
          owner.angle,
          this.movementAngle + properties.angleOffset,
          Math.max(0, properties.angularMaxSpeed) * seconds,
        ),
      );
  }

  moveTo(x: number, y: number, z: number): void {
    if (!this.activated()) return;
    this.readObject();
    const [area, feet] = [this.#area, this.getFeet()];
    area.cover(feet.x, feet.y);
    area.cover(x, y);
    const goal = { x, y: y / area.scaleY, z: is3D(this.owner) ? z : 0 };
    const { goal: before, isPathFound, hasArrived, position } = this.walker;
    const isSame = before?.x === goal.x && before.y === goal.y && before.z === goal.z;
    const isThere =
      hasArrived &&
      Math.hypot(position.x - goal.x, position.y - goal.y) < 1 &&
      Math.abs(position.z - goal.z) < area.settings.walkableDepth;
    // Events often send it to the same place in every frame.
    if ((isSame && isPathFound && !area.isOutdated) || isThere) return;
    area.world.moveTo(this.walker, goal);
    this.#sentTo = { x, y, z };
  }
  private warnIfUnreachable(): void {
    if (!this.#sentTo || this.walker.hasNewGoal) return;
    const { x, y, z } = this.#sentTo;
    if (this.walker.isPathFound) this.#sentTo = null;
    else if (!this.#hasWarned) {
      this.#hasWarned = true;
      console.warn(`"${this.owner.name}" finds no path to ${x}; ${y}; ${z}.`);
    }
  }
  /** Obstacles are only looked at now and then: a door may have opened just before it was sent through. */
  tryAgain(hasLevelChanged: boolean): void {
    if (!this.#sentTo || this.walker.hasNewGoal) return;
    const { x, y, z } = this.#sentTo;
    this.#sentTo = null;
    if (hasLevelChanged) this.moveTo(x, y, z);
  }
  /** Its way is only searched in the next frames, unless events ask for it. */
  private findWay(): NavWalker {
    const { walker } = this;
    if (walker.hasNewGoal) {
      this.#area.prepare();
      this.#area.world.findWay(walker);
    }
    return walker;
  }
  pathFound(): boolean {
    return this.findWay().isPathFound;
  }
  destinationReached(): boolean {
    return this.walker.hasArrived;
  }
  getSpeed(): number {
    return this.walker.getSpeed();
  }
  setSpeed(wanted: number): void {
    const walker = this.findWay();
    const next = walker.goal && walker.path[walker.nextNode];
    if (!next) return;
    const speed = clamp(wanted || 0, 0, this.properties.maxSpeed);
    const angle = Math.atan2(next.y - walker.position.y, next.x - walker.position.x);
    walker.velocity = { x: speed * Math.cos(angle), y: speed * Math.sin(angle) };
  }
  getMovementAngle(): number {
    return this.movementAngle;
  }
  isMovementAngleAround(angle: number, tolerance: number): boolean {
    return Math.abs(getAngleDifference(this.movementAngle, angle)) <= tolerance;
  }

  // --- Nodes

  getNodeCount(): number {
    return this.findWay().path.length;
  }
  getNextNodeIndex(): number {
    return this.findWay().nextNode;
  }
  getNodeX(index: number): number {
    return this.findWay().path[Math.floor(index)]?.x ?? 0;
  }
  getNodeY(index: number): number {
    return (this.findWay().path[Math.floor(index)]?.y ?? 0) * this.#area.scaleY;
  }
  getNodeZ(index: number): number {
    return this.findWay().path[Math.floor(index)]?.z ?? 0;
  }
  getNextNodeX(): number {
    return this.getNodeX(this.findWay().nextNode);
  }
  getNextNodeY(): number {
    return this.getNodeY(this.findWay().nextNode);
  }
  getNextNodeZ(): number {
    return this.getNodeZ(this.findWay().nextNode);
  }
  getPreviousNodeX(): number {
    return this.getNodeX(Math.max(0, this.findWay().nextNode - 1));
  }
  getPreviousNodeY(): number {
    return this.getNodeY(Math.max(0, this.findWay().nextNode - 1));
  }
  getPreviousNodeZ(): number {
    return this.getNodeZ(Math.max(0, this.findWay().nextNode - 1));
  }
  getDestinationX(): number {
    return this.getNodeX(this.getNodeCount() - 1);
  }
  getDestinationY(): number {
    return this.getNodeY(this.getNodeCount() - 1);
  }
  getDestinationZ(): number {
    return this.getNodeZ(this.getNodeCount() - 1);
  }

  // --- Configuration

  getAcceleration(): number {
    return this.properties.acceleration;
  }
  setAcceleration(value: number): void {
    this.properties.acceleration = value || 0;
  }
  getMaxSpeed(): number {
    return this.properties.maxSpeed;
  }
  setMaxSpeed(value: number): void {
    this.properties.maxSpeed = value || 0;
  }
  getAngularMaxSpeed(): number {
    return this.properties.angularMaxSpeed;
  }
  setAngularMaxSpeed(value: number): void {
    this.properties.angularMaxSpeed = value || 0;
  }
  getAngleOffset(): number {
    return this.properties.angleOffset;
  }
  setAngleOffset(value: number): void {
    this.properties.angleOffset = value || 0;
  }
  isObjectRotated(): boolean {
    return this.properties.rotateObject;
  }
  setRotateObject(isRotated: boolean): void {
    this.properties.rotateObject = isRotated;
  }
}

registerBehavior('NavMeshPathfinding::NavMeshCharacterBehavior', NavMeshCharacterRuntimeBehavior);
