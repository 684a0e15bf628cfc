import type { BehaviorData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import { toDegrees, toRadians, turnToward } from '../angles';
import { type HeldPart, RuntimeBehavior, restingReach } from '../behaviors/RuntimeBehavior';
import type { Polygon } from '../collisions/polygons';
import { EffectList } from '../effects/EffectList';
import type { RuntimeGame } from '../game/RuntimeGame';
import { behaviorClasses, capabilities, objectClasses } from '../registry';
import { guard, reportError } from '../reportError';
import type { InstanceContainer } from '../scene/InstanceContainer';
import type { Layer, Point } from '../scene/Layer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { Timers } from '../scene/Timer';
import { addDeletion } from '../tools/lists';
import { VariablesContainer } from '../variables/VariablesContainer';
import type { CustomRuntimeObject } from './custom/CustomRuntimeObject';
import { getChangedValues } from './custom/properties';
import { Forces } from './Forces';
import { getInitialVariables, withOwnProperties } from './ownValues';
import { PlacedObject } from './PlacedObject';
import { getSceneObject } from './sceneCoordinates';
import { TransformedObject } from './TransformedObject';

export interface SeenPoint extends Point {
  z: number;
  /** From the camera. What is flat lies on the ground, behind all that stands on it. */
  distance: number;
}

/** The renderer of an object. It reads the object when notified of a change. */
export interface ObjectRenderer {
  update(): void;
  /** Only the position or the angle changed: the fast path for thousands of objects per frame. */
  place(): void;
  destroy(): void;
}

/** Dirty flags for the renderer. */
enum Change {
  None,
  /** It isn't rendered yet, but its parent has read its hit boxes, and must be told of the next change. */
  Read,
  Place,
  Look,
}

/**
 * An instance on a scene or in a custom object. The base of all objects: a type of object overrides what its image
 * decides (sizes, origin, hit boxes).
 */
export class RuntimeObject extends PlacedObject {
  static override readonly notSaved: readonly string[] = [
    'id',
    'name',
    'type',
    'data',
    'initialInstance',
    'renderer',
    'change',
    'isForced',
    'isDeleted',
    'behaviors',
    'firstBeforeEvents',
    'firstAfterEvents',
    'deletionNumber',
    'isSteeredElsewhere',
    '_variables',
  ];

  // First what each frame reads of thousands of objects: neighbours in memory are read at once.
  /** The position of its latest deletion among all of the game; 0 while it lives. */
  deletionNumber = 0;
  private change = Change.None;
  renderer: ObjectRenderer | null = null;
  behaviors: RuntimeBehavior[] = [];
  /** The first behavior that does something before the events, and after them. Each knows the next one. */
  private firstBeforeEvents: RuntimeBehavior | null = null;
  private firstAfterEvents: RuntimeBehavior | null = null;
  /** Null until they are used, like the forces: in each frame, most objects have neither to update. */
  _timers: Timers | null = null;
  private forces: Forces | null = null;

  readonly id: number;
  /** That of its object, which only a hot reload changes. */
  name: string;
  readonly type: string;
  persistentUuid = '';

  layer = '';
  zOrder = 0;
  hidden = false;
  opacity = 255;
  isXFlipped = false;
  isYFlipped = false;
  /** Another player steers it on a computer of their own: the input of this one doesn't count. */
  isSteeredElsewhere = false;
  /** Whether forces have moved it in this frame. */
  isForced = false;

  _variables: VariablesContainer;
  readonly effects: EffectList;
  /** The instance of the editor that it was created from, if it wasn't by events. */
  protected initialInstance: InstanceData | undefined;

  constructor(
    readonly container: InstanceContainer,
    public data: ObjectData,
    instance?: InstanceData,
  ) {
    super();
    this.id = container.getGame().takeObjectId();
    this.name = data.name;
    this.type = data.type;
    this.initialInstance = instance;
    this._variables = new VariablesContainer(getInitialVariables(data, instance));
    this.effects = new EffectList(data.effects);
    if (instance) {
      this.persistentUuid = instance.persistentUuid ?? '';
      this.placeLike(instance);
    }
    for (const behavior of data.behaviors ?? []) this.addBehavior(withOwnProperties(behavior, instance));
    this.linkSteps();
  }
  private addBehavior(behavior: BehaviorData): RuntimeBehavior | null {
    if (capabilities.has(behavior.type)) return null;
    const behaviorClass = behaviorClasses.get(behavior.type);
    if (!behaviorClass) {
      reportError(`The behavior "${behavior.name}" does nothing: there is no script for ${behavior.type}.`);
      return null;
    }
    const made = new behaviorClass(this as never, behavior);
    // A push would reserve room for many more, in each of thousands of objects.
    this.behaviors = this.behaviors.concat(made);
    return made;
  }
  /** Links the behaviors that have steps: a list would cost each frame two more places in memory for each object. */
  private linkSteps(): void {
    const { doStepPreEvents, doStepPostEvents } = RuntimeBehavior.prototype;
    this.firstBeforeEvents = null;
    this.firstAfterEvents = null;
    for (let i = this.behaviors.length - 1; i >= 0; i--) {
      const behavior = this.behaviors[i]!;
      if (behavior.doStepPreEvents !== doStepPreEvents) {
        behavior.nextBeforeEvents = this.firstBeforeEvents;
        this.firstBeforeEvents = behavior;
      }
      if (behavior.doStepPostEvents !== doStepPostEvents) {
        behavior.nextAfterEvents = this.firstAfterEvents;
        this.firstAfterEvents = behavior;
      }
    }
  }

  /** Applies the position and other settings of an initial instance. */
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
    for (const behavior of this.behaviors) {
      if (this.runs(behavior)) behavior.onCreated();
      // It may have deleted the object: the later ones have ended then, and mustn't start. The same holds in each frame.
      if (this.wasDeleted()) return;
    }
    this.onCreated();
  }
  /** The 3D editor saves objects as they are there: only inside of custom objects may behaviors change them. */
  private runs(behavior: RuntimeBehavior): boolean {
    const { changesOwner } = behavior.constructor as typeof RuntimeBehavior;
    return !changesOwner || !this.getGame().options.isInGameEdition || this.getParent() !== null;
  }

  /**
   * The object was changed in the editor, or a property of its custom object in the game. What events have done to the
   * rest stays.
   */
  updateFrom(data: ObjectData): void {
    this.effects.updateFrom(this.data.effects, data.effects);
    this.updateInitialValues(data, this.initialInstance);
    this.markResized();
  }
  /**
   * Hot reload, before `updateFrom`: takes over the variables of the object and its instance at once. One that was renamed
   * has its new name in both; from one after the other, it would look like a new one.
   */
  updateVariables({ variables }: ObjectData, instance: InstanceData): void {
    const old = getInitialVariables(this.data, this.initialInstance);
    this.data = { ...this.data, variables };
    this.initialInstance = {
      ...(this.initialInstance ?? instance),
      initialVariables: instance.initialVariables,
    };
    this._variables.updateFrom(old, getInitialVariables(this.data, this.initialInstance));
  }
  /** Takes over changed variables and properties of behaviors, of the object or its instance. */
  updateInitialValues(data: ObjectData, instance: InstanceData | undefined): void {
    this._variables.updateFrom(
      getInitialVariables(this.data, this.initialInstance),
      getInitialVariables(data, instance),
    );
    this.updateBehaviors((data.behaviors ?? []).map((behavior) => withOwnProperties(behavior, instance)));
    this.data = data;
    this.initialInstance = instance;
  }

  /** Its instance was changed in the editor: takes over the properties that only its type has. */
  updateFromInstance(_previous: InstanceData, _instance: InstanceData): void {}

  private updateBehaviors(behaviors: readonly BehaviorData[]): void {
    for (const running of [...this.behaviors]) {
      if (behaviors.some(({ name, type }) => name === running.name && type === running.type)) continue;
      if (this.runs(running)) running.onDestroy();
      this.behaviors.splice(this.behaviors.indexOf(running), 1);
    }
    for (const behavior of behaviors) {
      const running = this.behaviors.find(({ name }) => name === behavior.name);
      if (running) {
        const old = this.data.behaviors?.find(({ name }) => name === behavior.name);
        const before = old && withOwnProperties(old, this.initialInstance);
        running.onHotReloading(getChangedValues(before?.content, behavior.content));
      } else {
        const added = this.addBehavior(behavior);
        if (added && this.runs(added)) added.onCreated();
      }
    }
    this.linkSteps();
  }
  /** Switches to the reloaded classes. All state is in fields, and is kept. */
  followReload(): void {
    const updateClass = (instance: object, current?: { prototype: object }) => {
      if (current && Object.getPrototypeOf(instance) !== current.prototype)
        Object.setPrototypeOf(instance, current.prototype);
    };
    updateClass(this, objectClasses.get(this.type));
    for (const behavior of this.behaviors) {
      updateClass(behavior, behaviorClasses.get(behavior.type));
      const data = this.data.behaviors?.find(({ name }) => name === behavior.name);
      behavior.followReload(data && withOwnProperties(data, this.initialInstance).content);
    }
    this.linkSteps();
    // Their images may have been replaced.
    this.effects.version++;
    this.onHotReloading();
  }

  // --- For types of objects, those made of events among them

  protected onCreated(): void {}
  /** Each frame, after the events of the scene. */
  protected doStepPostEvents(): void {}
  protected onHotReloading(): void {}
  protected onDestroy(): void {}

  /** The kind of renderer of the object; undefined for an invisible one. */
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
  /** The custom object that it is a child of. */
  getParent(): CustomRuntimeObject | null {
    return 'owner' in this.container ? (this.container.owner as CustomRuntimeObject) : null;
  }
  /** The custom objects that it is in, from the scene inward, and the object itself. */
  getLineage(): RuntimeObject[] {
    return [...(this.getParent()?.getLineage() ?? []), this];
  }
  /** Whether its layer is shown, and the custom objects that it is in. */
  isPlaceShown(): boolean {
    const parent = this.getParent();
    return this.getRuntimeLayer().isVisible() && (!parent || (!parent.isHidden() && parent.isPlaceShown()));
  }
  override seeFromHere(other: RuntimeObject): PlacedObject {
    return other.container === this.container ? other : new TransformedObject(other, this);
  }
  override collidesWith(other: RuntimeObject): boolean {
    return (other.container === this.container || this.isSceneObjectNear(other)) && super.collidesWith(other);
  }
  /** Fast path: children only collide inside the bounds of their custom object. */
  private isSceneObjectNear(other: RuntimeObject): boolean {
    return getSceneObject(this).isWithin(0, getSceneObject(other));
  }
  /**
   * The point of it that the player points at there. Null if the screen shows it elsewhere. In 3D, it can also be hidden: by one
   * of the objects that are `sought` together, or by the next tile of a board. The `rays` from the camera, by layer,
   * are the same for all of them.
   */
  findSeenPoint(
    onScreen: Point,
    isPrecise: boolean,
    _sought?: string[],
    _rays?: Map<string, unknown>,
  ): SeenPoint | null {
    const { x, y } = this.getRuntimeLayer().toLayer(onScreen.x, onScreen.y);
    return this.isPointNear(x, y) && (!isPrecise || this.isPointInside(x, y))
      ? { x, y, z: 0, distance: Number.MAX_VALUE }
      : null;
  }
  /** Where on its layer a point of the screen is, at a height. Null if it is never that high. */
  findPlaceAt({ x, y }: Point, _height: number): Point | null {
    return this.getRuntimeLayer().toLayer(x, y);
  }
  /** Whether the two collide, or a behavior keeps them from it: for players, a character touches the floor below it. */
  touches(other: RuntimeObject): boolean {
    if (other.container !== this.container) return this.collidesWith(other);
    // Fast path: most objects aren't anywhere near.
    return (
      this.isWithin(restingReach, other) &&
      (this.collidesWith(other) || this.restsAgainst(other) || other.restsAgainst(this))
    );
  }
  private restsAgainst(other: RuntimeObject): boolean {
    return this.behaviors.some((behavior) => behavior.activated() && behavior.restsAgainst(other));
  }
  /** `separateFrom` for events: its behaviors learn of it. */
  pushOutOf(others: Iterable<RuntimeObject>): boolean {
    const { x, y } = this;
    if (!this.separateFrom(others)) return false;
    this.reportPush(this.x - x, this.y - y);
    return true;
  }
  /** Something in its way has pushed it back. */
  reportPush(x: number, y: number): void {
    for (const behavior of this.behaviors) if (behavior.activated()) behavior.onPushedOut(x, y);
  }
  getVariables(): VariablesContainer {
    return this._variables;
  }
  getTimers(): Timers {
    this._timers ??= new Timers();
    return this._timers;
  }
  /** The elapsed time of this frame for the object, scaled by its layer. In milliseconds. */
  getElapsedTime(): number {
    return this.getRuntimeLayer().getElapsedTime();
  }

  // --- The frame

  stepPreEvents(): void {
    this._timers?.update(this.getElapsedTime());
    const { forces } = this;
    this.isForced = !!forces && !forces.isEmpty();
    if (forces && this.isForced) {
      const seconds = this.getElapsedTime() / 1000;
      this.setPosition(this.x + forces.x * seconds, this.y + forces.y * seconds);
      forces.fade(seconds);
    }
    this.update();
    for (let behavior = this.firstBeforeEvents; behavior; behavior = behavior.nextBeforeEvents) {
      if (behavior.activated()) behavior.doStepPreEvents();
      if (this.wasDeleted()) return;
    }
  }
  stepPostEvents(): void {
    for (let behavior = this.firstAfterEvents; behavior; behavior = behavior.nextAfterEvents) {
      if (behavior.activated()) behavior.doStepPostEvents();
      if (this.wasDeleted()) return;
    }
    this.doStepPostEvents();
  }
  /** The per-frame update of the object, such as playing its animation. */
  protected update(): void {}

  // --- Life

  deleteFromScene(): void {
    const wasDeleted = this.wasDeleted();
    // The second deletion counts, too: a function that was called with it stops seeing it from then on.
    this.deletionNumber = addDeletion();
    if (wasDeleted) return;
    this.container.removeInstance(this);
    // One that fails must not keep the others from freeing what they hold, nor the scene from ending.
    const failure = `"${this.name}" failed when it was deleted`;
    for (const behavior of this.behaviors)
      if (this.runs(behavior)) guard(failure, () => behavior.onDestroy());
    guard(failure, () => this.onDestroy());
  }
  /** Lists that events picked before may still hold it. */
  wasDeleted(): boolean {
    return this.deletionNumber > 0;
  }

  /** Call after any visual change. */
  markChanged(): void {
    if (this.change === Change.None) this.container.addChangedObject(this);
    else if (this.change === Change.Read) this.getParent()?.onChildChanged();
    this.change = Change.Look;
  }
  /** Its fields were changed from outside. */
  showAgain(): void {
    this.markResized();
  }
  protected markMoved(): void {
    if (this.change > Change.Read) return;
    if (this.change === Change.Read) {
      this.markChanged();
      return;
    }
    this.change = Change.Place;
    this.container.addChangedObject(this);
  }
  /** For its parent, which caches them until it is told of a change. */
  readHitBoxes(): readonly Polygon[] {
    if (this.change !== Change.None) this.change = Change.Read;
    return this.getHitBoxes();
  }
  render(): void {
    const { change, renderer } = this;
    this.change = Change.None;
    if (change === Change.Place) renderer?.place();
    else renderer?.update();
  }

  // --- Turning

  /** Rotates at a speed in degrees per second; instantly when it is 0. */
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
  /**
   * Whether it covers the other where they overlap. Children are in front of their custom object. `nearer` tells how much
   * nearer to the camera it is there, in 3D.
   */
  isInFrontOf(other: RuntimeObject, nearer = 0): boolean {
    const otherLineage = other.getLineage();
    const lineage = this.getLineage();
    const fork = lineage.findIndex((object, depth) => object !== otherLineage[depth]);
    const [own, its] = [lineage[fork], otherLineage[fork]];
    if (!own || !its) return own !== undefined;
    const layers = own.container.getLayers();
    const distance = layers.indexOf(own.getRuntimeLayer()) - layers.indexOf(its.getRuntimeLayer());
    return (distance || nearer || own.zOrder - its.zOrder || own.id - its.id) > 0;
  }
  getLayer(): string {
    return this.layer;
  }
  /** Unknown layers are ignored. */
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

  getTimerElapsedTime(name: string, limit = 0): number {
    return this._timers?.getTime(name, limit) ?? -limit;
  }
  isTimerPaused(name: string): boolean {
    return this._timers?.get(name)?.isPaused() ?? false;
  }
  resetTimer(name: string): void {
    this.getTimers().start(name);
  }
  pauseTimer(name: string): void {
    this.getTimers().pause(name);
  }
  resumeTimer(name: string): void {
    this.getTimers().resume(name);
  }
  removeTimer(name: string): void {
    this._timers?.delete(name);
  }

  // --- Behaviors

  /** A behavior by its name. One that stands for a capability of the object is the object itself. */
  getBehavior(name: string): RuntimeBehavior | RuntimeObject {
    return this.behaviors.find((behavior) => behavior.name === name) ?? this;
  }
  /** A behavior that another one needs: the one of that name if it has the type, or else the first of the type. */
  findBehavior<Found extends RuntimeBehavior>(type: string, name = ''): Found | null {
    let found: RuntimeBehavior | null = null;
    for (const behavior of this.behaviors)
      if (behavior.type === type && (!found || behavior.name === name)) found = behavior;
    return found as Found | null;
  }
  hasBehavior(name: string): boolean {
    return this.data.behaviors?.some((behavior) => behavior.name === name) ?? false;
  }
  /** Whether a behavior holds it there, such as a tween: what moves it otherwise gathers no speed meanwhile. */
  isHeld(part: HeldPart): boolean {
    return this.behaviors.some((behavior) => behavior.activated() && behavior.holds(part));
  }
  activateBehavior(name: string, isActive: boolean): void {
    this.behaviors.find((behavior) => behavior.name === name)?.activate(isActive);
  }
  behaviorActivated(name: string): boolean {
    return this.behaviors.find((behavior) => behavior.name === name)?.activated() ?? this.hasBehavior(name);
  }

  // --- Forces, in pixels per second

  addForce(x: number, y: number, multiplier: number): void {
    this.forces ??= new Forces();
    this.forces.add(x, y, multiplier);
  }
  addPolarForce(angle: number, length: number, multiplier: number): void {
    this.addForce(Math.cos(toRadians(angle)) * length, Math.sin(toRadians(angle)) * length, multiplier);
  }
  addForceTowardPosition(x: number, y: number, length: number, multiplier: number): void {
    const seconds = this.getElapsedTime() / 1000;
    // An instant force would carry it past the place, and back again in the next frame.
    const most = multiplier === 0 && seconds > 0 ? this.getDistanceToPosition(x, y) / seconds : Infinity;
    this.addPolarForce(this.getAngleToPosition(x, y), Math.min(length, most), multiplier);
  }
  clearForces(): void {
    this.forces?.clear();
  }
  hasNoForces(): boolean {
    return this.forces?.isEmpty() ?? true;
  }
  getForceX(): number {
    return this.forces?.x ?? 0;
  }
  getForceY(): number {
    return this.forces?.y ?? 0;
  }
  getForceLength(): number {
    return Math.hypot(this.getForceX(), this.getForceY());
  }
  getForceAngle(): number {
    return toDegrees(Math.atan2(this.getForceY(), this.getForceX()));
  }
}
