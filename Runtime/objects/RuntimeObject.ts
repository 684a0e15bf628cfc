import { getAngleDifference, toDegrees, toRadians, turnToward } from '../angles';
import type { RuntimeBehavior } from '../behaviors/RuntimeBehavior';
import {
  castRay,
  doPolygonsOverlap,
  getSeparation,
  isPointInPolygon,
  type Polygon,
} from '../collisions/polygons';
import type { Bounded } from '../collisions/SpatialGrid';
import type { BehaviorData, InstanceData, ObjectData } from '../data';
import { EffectList } from '../effects/EffectList';
import type { RuntimeGame } from '../game/RuntimeGame';
import { behaviorClasses, capabilities, objectClasses } from '../registry';
import { reportError } from '../reportError';
import type { InstanceContainer } from '../scene/InstanceContainer';
import type { Layer } from '../scene/Layer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { Timers } from '../scene/Timer';
import { VariablesContainer } from '../variables/VariablesContainer';
import { Forces } from './Forces';

/** What shows an object. It reads the object when told that something changed. */
export interface ObjectRenderer {
  update(): void;
  /** Only the position or the angle is new: what thousands of objects do in each frame. */
  place(): void;
  destroy(): void;
}

/** What the renderer has yet to see. */
enum Change {
  None,
  Place,
  Look,
}

/**
 * An instance on a scene or in a custom object. Its position is that of its origin; it turns around its center.
 * The base of all objects: a type of object overrides what its picture decides (sizes, origin, hit boxes).
 */
export class RuntimeObject implements Bounded {
  readonly id: number;
  readonly name: string;
  readonly type: string;
  persistentUuid = '';

  x = 0;
  y = 0;
  angle = 0;
  layer = '';
  zOrder = 0;
  hidden = false;
  opacity = 255;
  isXFlipped = false;
  isYFlipped = false;

  _variables: VariablesContainer;
  _timers = new Timers();
  readonly effects: EffectList;
  readonly forces = new Forces();
  readonly behaviors: RuntimeBehavior[] = [];

  renderer: ObjectRenderer | null = null;
  private change = Change.None;
  private isDeleted = false;

  private areHitBoxesOutdated = true;
  /** The hit box is the picture itself, unturned. */
  private isRectangle = false;
  private hitBoxes: Polygon[] = [];
  private left = 0;
  private top = 0;
  private right = 0;
  private bottom = 0;

  constructor(
    readonly container: InstanceContainer,
    public data: ObjectData,
    instance?: InstanceData,
  ) {
    this.id = container.getGame().takeObjectId();
    this.name = data.name;
    this.type = data.type;
    this._variables = new VariablesContainer(data.variables);
    this.effects = new EffectList(data.effects);
    if (instance) {
      this.persistentUuid = instance.persistentUuid ?? '';
      this.placeLike(instance);
      if (instance.initialVariables) this._variables.load(instance.initialVariables);
    }
    for (const behavior of data.behaviors ?? []) {
      const own = instance?.behaviorOverridings?.find(({ name }) => name === behavior.name);
      this.addBehavior(own ? { ...behavior, content: { ...behavior.content, ...own.content } } : behavior);
    }
  }
  private addBehavior(behavior: BehaviorData): RuntimeBehavior | null {
    if (capabilities.has(behavior.type)) return null;
    const behaviorClass = behaviorClasses.get(behavior.type);
    if (!behaviorClass) {
      reportError(`The behavior "${behavior.name}" does nothing: there is no script for ${behavior.type}.`);
      return null;
    }
    const made = new behaviorClass(this as never, behavior);
    this.behaviors.push(made);
    return made;
  }

  /** Takes over where and how the instance stands on the scene. */
  placeLike(instance: InstanceData): void {
    this.x = instance.x ?? 0;
    this.y = instance.y ?? 0;
    this.angle = instance.angle ?? 0;
    this.layer = instance.layer ?? '';
    this.zOrder = instance.zOrder ?? 0;
    this.hidden = instance.hidden ?? false;
    this.opacity = instance.opacity ?? 255;
    this.isXFlipped = instance.flippedX ?? false;
    this.isYFlipped = instance.flippedY ?? false;
    this.markResized();
  }

  /** The object is complete and in its list: what needs its size or its neighbours can start. */
  start(): void {
    for (const behavior of this.behaviors) behavior.onCreated();
    this.onCreated();
  }

  /** The object was changed in the editor while the game runs: takes what still has its first value from the new data. */
  updateFrom(data: ObjectData): void {
    for (const variable of data.variables ?? [])
      if (!this._variables.has(variable.name ?? '')) this._variables.get(variable.name ?? '').load(variable);
    this.effects.load(data.effects ?? []);
    this.updateBehaviors(data.behaviors ?? []);
    this.data = data;
    this.markResized();
    this.onHotReloading();
  }

  private updateBehaviors(behaviors: readonly BehaviorData[]): void {
    for (const running of [...this.behaviors]) {
      if (behaviors.some(({ name, type }) => name === running.name && type === running.type)) continue;
      running.onDestroy();
      this.behaviors.splice(this.behaviors.indexOf(running), 1);
    }
    for (const behavior of behaviors) {
      const running = this.behaviors.find(({ name }) => name === behavior.name);
      if (running) running.onHotReloading(behavior);
      else this.addBehavior(behavior)?.onCreated();
    }
  }
  /** What their classes do was loaded again. All that they remember is in fields, and stays. */
  updateClasses(): void {
    const updateClass = (instance: object, current?: { prototype: object }) => {
      if (current && Object.getPrototypeOf(instance) !== current.prototype)
        Object.setPrototypeOf(instance, current.prototype);
    };
    updateClass(this, objectClasses.get(this.type));
    for (const behavior of this.behaviors) updateClass(behavior, behaviorClasses.get(behavior.type));
  }

  // --- For types of objects, those made of events among them

  protected onCreated(): void {}
  /** Each frame, after the events of the scene. */
  protected doStepPostEvents(): void {}
  protected onHotReloading(): void {}
  protected onDestroy(): void {}

  /** Which kind of picture shows the object; none for one that can't be seen. */
  getRendererType(): string {
    return this.type;
  }
  getName(): string {
    return this.name;
  }
  getScene(): RuntimeScene {
    return this.container.getScene();
  }
  getGame(): RuntimeGame {
    return this.container.getGame();
  }
  getVariables(): VariablesContainer {
    return this._variables;
  }
  getTimers(): Timers {
    return this._timers;
  }
  /** How long this frame lasts for the object, at the pace of its layer. In milliseconds. */
  getElapsedTime(): number {
    return this.getRuntimeLayer().getElapsedTime();
  }

  // --- The frame

  stepPreEvents(): void {
    const elapsedTime = this.getElapsedTime();
    this._timers.update(elapsedTime);
    if (!this.forces.isEmpty()) {
      const seconds = elapsedTime / 1000;
      this.setPosition(this.x + this.forces.x * seconds, this.y + this.forces.y * seconds);
      this.forces.fade();
    }
    this.update(elapsedTime);
    for (const behavior of this.behaviors) if (behavior.activated()) behavior.doStepPreEvents();
  }
  stepPostEvents(): void {
    for (const behavior of this.behaviors) if (behavior.activated()) behavior.doStepPostEvents();
    this.doStepPostEvents();
  }
  /** What the object does by itself each frame, such as playing its animation. */
  protected update(_elapsedTime: number): void {}

  // --- Life

  deleteFromScene(): void {
    if (this.isDeleted) return;
    this.isDeleted = true;
    this.container.removeInstance(this);
    for (const behavior of this.behaviors) behavior.onDestroy();
    this.onDestroy();
  }
  /** Lists that events picked before may still hold it. */
  wasDeleted(): boolean {
    return this.isDeleted;
  }

  /** To call after any change of the look. */
  markChanged(): void {
    if (this.change === Change.None) this.container.addChangedObject(this);
    this.change = Change.Look;
  }
  /** To call after any change of the size or the hit boxes. */
  protected markResized(): void {
    this.areHitBoxesOutdated = true;
    this.markChanged();
  }
  /** Its fields were changed from outside. */
  showAgain(): void {
    this.markResized();
  }
  /** To call after a change of the position or the angles alone. */
  protected markPlaced(): void {
    this.areHitBoxesOutdated = true;
    if (this.change !== Change.None) return;
    this.change = Change.Place;
    this.container.addChangedObject(this);
  }
  render(): void {
    const { change, renderer } = this;
    this.change = Change.None;
    if (change === Change.Look) renderer?.update();
    else renderer?.place();
  }

  // --- Position

  getX(): number {
    return this.x;
  }
  getY(): number {
    return this.y;
  }
  setX(x: number): void {
    if (x === this.x) return;
    this.x = x;
    this.markPlaced();
  }
  setY(y: number): void {
    if (y === this.y) return;
    this.y = y;
    this.markPlaced();
  }
  setPosition(x: number, y: number): void {
    if (x === this.x && y === this.y) return;
    this.x = x;
    this.y = y;
    this.markPlaced();
  }
  /** The left side of the picture before it is turned. */
  getDrawableX(): number {
    return this.x - this.getOriginX();
  }
  getDrawableY(): number {
    return this.y - this.getOriginY();
  }
  getCenterXInScene(): number {
    return this.getDrawableX() + this.getCenterX();
  }
  getCenterYInScene(): number {
    return this.getDrawableY() + this.getCenterY();
  }
  setCenterXInScene(x: number): void {
    this.setX(this.x + x - this.getCenterXInScene());
  }
  setCenterYInScene(y: number): void {
    this.setY(this.y + y - this.getCenterYInScene());
  }
  setCenterPositionInScene(x: number, y: number): void {
    this.setCenterXInScene(x);
    this.setCenterYInScene(y);
  }

  // --- Size. Distances of origin and center are from the left and top of the picture.

  getWidth(): number {
    return 0;
  }
  getHeight(): number {
    return 0;
  }
  setWidth(_width: number): void {}
  setHeight(_height: number): void {}
  setSize(width: number, height: number): void {
    this.setWidth(width);
    this.setHeight(height);
  }
  /** The size at a scale of 1. */
  getOriginalWidth(): number {
    return this.getWidth();
  }
  getOriginalHeight(): number {
    return this.getHeight();
  }
  getScaleX(): number {
    return this.getOriginalWidth() === 0 ? 1 : this.getWidth() / this.getOriginalWidth();
  }
  getScaleY(): number {
    return this.getOriginalHeight() === 0 ? 1 : this.getHeight() / this.getOriginalHeight();
  }
  /** The scale, or the average of the two when they differ. */
  getScale(): number {
    return Math.sqrt(this.getScaleX() * this.getScaleY());
  }
  setScaleX(scale: number): void {
    this.setWidth(this.getOriginalWidth() * Math.max(0, scale));
  }
  setScaleY(scale: number): void {
    this.setHeight(this.getOriginalHeight() * Math.max(0, scale));
  }
  setScale(scale: number): void {
    this.setScaleX(scale);
    this.setScaleY(scale);
  }
  getOriginX(): number {
    return 0;
  }
  getOriginY(): number {
    return 0;
  }
  getCenterX(): number {
    return this.getWidth() / 2;
  }
  getCenterY(): number {
    return this.getHeight() / 2;
  }

  // --- Angle

  getAngle(): number {
    return this.angle;
  }
  /** How far the picture is turned. */
  getPictureAngle(): number {
    return this.angle;
  }
  setAngle(angle: number): void {
    if (angle === this.angle) return;
    this.angle = angle;
    this.markPlaced();
  }
  /** Turns at a speed in degrees per second; at once when it is 0. */
  rotateTowardAngle(angle: number, speed: number): void {
    this.setAngle(
      speed === 0 ? angle : turnToward(this.angle, angle, (speed * this.getElapsedTime()) / 1000),
    );
  }
  rotateTowardPosition(x: number, y: number, speed: number): void {
    this.rotateTowardAngle(this.getAngleToPosition(x, y), speed);
  }
  rotate(speed: number): void {
    this.setAngle(this.angle + (speed * this.getElapsedTime()) / 1000);
  }

  // --- Look

  isHidden(): boolean {
    return this.hidden;
  }
  isVisible(): boolean {
    return !this.hidden;
  }
  show(): void {
    this.hide(false);
  }
  hide(isHidden = true): void {
    if (isHidden === this.hidden) return;
    this.hidden = isHidden;
    this.markChanged();
  }
  getOpacity(): number {
    return this.opacity;
  }
  setOpacity(opacity: number): void {
    const clamped = Math.min(255, Math.max(0, opacity));
    if (clamped === this.opacity) return;
    this.opacity = clamped;
    this.markChanged();
  }
  flipX(isFlipped: boolean): void {
    if (isFlipped === this.isXFlipped) return;
    this.isXFlipped = isFlipped;
    this.markResized();
  }
  flipY(isFlipped: boolean): void {
    if (isFlipped === this.isYFlipped) return;
    this.isYFlipped = isFlipped;
    this.markResized();
  }
  isFlippedX(): boolean {
    return this.isXFlipped;
  }
  isFlippedY(): boolean {
    return this.isYFlipped;
  }
  getZOrder(): number {
    return this.zOrder;
  }
  setZOrder(zOrder: number): void {
    if (zOrder === this.zOrder) return;
    this.zOrder = zOrder;
    this.markChanged();
  }
  /** Whether it covers the other where they lie over each other. */
  isInFrontOf(other: RuntimeObject): boolean {
    const layers = this.container.getLayers();
    const distance = layers.indexOf(this.getRuntimeLayer()) - layers.indexOf(other.getRuntimeLayer());
    return (distance || this.zOrder - other.zOrder || this.id - other.id) > 0;
  }
  getLayer(): string {
    return this.layer;
  }
  /** A layer that doesn't exist is no place to go to. */
  setLayer(layer: string): void {
    if (layer === this.layer || !this.container.hasLayer(layer)) return;
    this.layer = layer;
    this.markChanged();
  }
  isOnLayer(layer: string): boolean {
    return layer === this.layer;
  }
  getRuntimeLayer(): Layer {
    return this.container.getLayer(this.layer);
  }

  // --- Effects

  isEffectEnabled(name: string): boolean {
    return this.effects.isEnabled(name);
  }
  enableEffect(name: string, isEnabled: boolean): void {
    this.effects.setEnabled(name, isEnabled);
    this.markChanged();
  }
  setEffectDoubleParameter(name: string, parameter: string, value: number): void {
    this.effects.setNumber(name, parameter, value);
    this.markChanged();
  }
  setEffectStringParameter(name: string, parameter: string, value: string): void {
    this.effects.setText(name, parameter, value);
    this.markChanged();
  }
  setEffectBooleanParameter(name: string, parameter: string, value: boolean): void {
    this.effects.setBoolean(name, parameter, value);
    this.markChanged();
  }

  // --- Timers, in seconds

  getTimerElapsedTime(name: string): number {
    return this._timers.getTime(name);
  }
  isTimerPaused(name: string): boolean {
    return this._timers.get(name)?.isPaused() ?? false;
  }
  resetTimer(name: string): void {
    this._timers.start(name);
  }
  pauseTimer(name: string): void {
    this._timers.pause(name);
  }
  resumeTimer(name: string): void {
    this._timers.resume(name);
  }
  removeTimer(name: string): void {
    this._timers.delete(name);
  }

  // --- Behaviors

  /** A behavior by its name. One that stands for a capability of the object is the object itself. */
  getBehavior(name: string): RuntimeBehavior | RuntimeObject {
    return this.behaviors.find((behavior) => behavior.name === name) ?? this;
  }
  hasBehavior(name: string): boolean {
    return this.data.behaviors?.some((behavior) => behavior.name === name) ?? false;
  }
  activateBehavior(name: string, isActive: boolean): void {
    this.behaviors.find((behavior) => behavior.name === name)?.activate(isActive);
  }
  behaviorActivated(name: string): boolean {
    return this.behaviors.find((behavior) => behavior.name === name)?.activated() ?? this.hasBehavior(name);
  }

  // --- Forces, in pixels per second

  addForce(x: number, y: number, multiplier: number): void {
    this.forces.add(x, y, multiplier);
  }
  addPolarForce(angle: number, length: number, multiplier: number): void {
    this.forces.add(Math.cos(toRadians(angle)) * length, Math.sin(toRadians(angle)) * length, multiplier);
  }
  addForceTowardPosition(x: number, y: number, length: number, multiplier: number): void {
    this.addPolarForce(this.getAngleToPosition(x, y), length, multiplier);
  }
  clearForces(): void {
    this.forces.clear();
  }
  hasNoForces(): boolean {
    return this.forces.isEmpty();
  }
  getForceX(): number {
    return this.forces.x;
  }
  getForceY(): number {
    return this.forces.y;
  }
  getForceLength(): number {
    return Math.hypot(this.forces.x, this.forces.y);
  }
  getForceAngle(): number {
    return toDegrees(Math.atan2(this.forces.y, this.forces.x));
  }

  // --- Other places

  getDistanceToPosition(x: number, y: number): number {
    return Math.hypot(x - this.getCenterXInScene(), y - this.getCenterYInScene());
  }
  getDistanceToObject(other: RuntimeObject | null): number {
    return other ? this.getDistanceToPosition(other.getCenterXInScene(), other.getCenterYInScene()) : 0;
  }
  getAngleToPosition(x: number, y: number): number {
    return toDegrees(Math.atan2(y - this.getCenterYInScene(), x - this.getCenterXInScene()));
  }
  getAngleToObject(other: RuntimeObject | null): number {
    return other ? this.getAngleToPosition(other.getCenterXInScene(), other.getCenterYInScene()) : 0;
  }
  isTurnedToward(other: RuntimeObject, tolerance: number): boolean {
    return Math.abs(getAngleDifference(this.angle, this.getAngleToObject(other))) <= tolerance / 2;
  }
  putAround(x: number, y: number, distance: number, angle: number): void {
    this.setCenterPositionInScene(
      x + Math.cos(toRadians(angle)) * distance,
      y + Math.sin(toRadians(angle)) * distance,
    );
  }

  // --- Collisions

  /** The shapes that collide, on the scene. */
  getHitBoxes(): readonly Polygon[] {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    // Most objects are only ever looked at as the rectangle that they are.
    if (this.isRectangle)
      this.hitBoxes = [
        [this.left, this.top, this.right, this.top, this.right, this.bottom, this.left, this.bottom],
      ];
    return this.hitBoxes;
  }
  getLeft(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.left;
  }
  getTop(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.top;
  }
  getRight(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.right;
  }
  getBottom(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.bottom;
  }

  /**
   * The hit boxes before the object is placed and turned: from the left and top of the picture at its current size.
   * None means the whole picture.
   */
  protected getLocalHitBoxes(): readonly Polygon[] | null {
    return null;
  }

  private updateHitBoxes(): void {
    this.areHitBoxesOutdated = false;
    const boxes = this.getLocalHitBoxes();
    const angle = this.getPictureAngle() % 360;
    const width = this.getWidth();
    const height = this.getHeight();
    this.isRectangle = !boxes && angle === 0;
    if (this.isRectangle) {
      this.left = this.getDrawableX();
      this.top = this.getDrawableY();
      this.right = this.left + width;
      this.bottom = this.top + height;
    } else this.placeHitBoxes(boxes ?? [[0, 0, width, 0, width, height, 0, height]], toRadians(angle));
  }
  private placeHitBoxes(boxes: readonly Polygon[], angle: number): void {
    const centerX = this.getCenterX();
    const centerY = this.getCenterY();
    const sceneX = this.getDrawableX() + centerX;
    const sceneY = this.getDrawableY() + centerY;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    this.hitBoxes = boxes.map((box) => {
      const placed: Polygon = [];
      for (let i = 0; i < box.length; i += 2) {
        const fromCenterX = box[i]! - centerX;
        const fromCenterY = box[i + 1]! - centerY;
        const x = sceneX + fromCenterX * cos - fromCenterY * sin;
        const y = sceneY + fromCenterX * sin + fromCenterY * cos;
        placed.push(x, y);
        left = Math.min(left, x);
        right = Math.max(right, x);
        top = Math.min(top, y);
        bottom = Math.max(bottom, y);
      }
      return placed;
    });
    if (left > right) [left, top, right, bottom] = [sceneX, sceneY, sceneX, sceneY];
    this.left = left;
    this.top = top;
    this.right = right;
    this.bottom = bottom;
  }

  isNear(left: number, top: number, right: number, bottom: number): boolean {
    return (
      this.getLeft() < right && this.getRight() > left && this.getTop() < bottom && this.getBottom() > top
    );
  }
  collidesWith(other: RuntimeObject): boolean {
    if (other === this || !this.isNear(other.getLeft(), other.getTop(), other.getRight(), other.getBottom()))
      return false;
    if (this.isRectangle && other.isRectangle) return true;
    return this.getHitBoxes().some((box) =>
      other.getHitBoxes().some((otherBox) => doPolygonsOverlap(box, otherBox)),
    );
  }
  isPointInside(x: number, y: number): boolean {
    return this.getHitBoxes().some((box) => isPointInPolygon(box, x, y));
  }
  /** Where a ray first meets the object, from 0 (start) to 1 (end); none when it misses. */
  castRay(fromX: number, fromY: number, toX: number, toY: number): number | null {
    let nearest: number | null = null;
    for (const box of this.getHitBoxes()) {
      const at = castRay(box, fromX, fromY, toX, toY);
      if (at !== null && (nearest === null || at < nearest)) nearest = at;
    }
    return nearest;
  }

  /** Moves the object out of the others. Gives whether it had to move. */
  separateFrom(others: Iterable<RuntimeObject>): boolean {
    let hasMoved = false;
    for (const other of others) {
      if (!this.collidesWith(other)) continue;
      for (const otherBox of other.getHitBoxes())
        for (let i = 0; i < this.getHitBoxes().length; i++) {
          const separation = getSeparation(this.getHitBoxes()[i]!, otherBox);
          if (!separation) continue;
          this.setPosition(this.x + separation.x, this.y + separation.y);
          hasMoved = true;
        }
    }
    return hasMoved;
  }
}
