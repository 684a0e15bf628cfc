/*
 * Holds what one placed object has of its own: position, layer, size, settings, type-specific
 * properties, variables and behavior overrides. Frequent values are plain fields; the rest starts
 * out shared or undefined and gets its own storage when needed. The setters of layer and Z order
 * also raise a static counter, by which containers notice that their sorted lists are stale.
 * Saving leaves out usual settings and empty lists, and loading restores that sparse state.
 * Cloning is a save followed by a load, plus the default sizes, which aren't stored.
 */
import { itemNamed, positionOf, removeAt, removeNamed } from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import { hasFormerContent, passFormerContentOn } from '../../serialization/formerContent';
import {
  type Json,
  type JsonRecord,
  readBoolean,
  readLike,
  readList,
  readNumber,
  readString,
} from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { type InstanceData, usualInstance } from '../../tables/savedFormat';
import { newUuid } from '../../tables/uuid';
import { Behavior } from '../behaviors/Behavior';
import type { ObjectConfiguration } from '../objects/ObjectConfiguration';
import type { ObjectsContainer } from '../objects/ObjectsContainer';
import type { vnObject } from '../objects/vnObject';
import { VariablesContainer } from '../variables/VariablesContainer';

/**
 * Listed once, as save and load go through these names for many instances. The cast is needed
 * because `Object.keys` is typed as returning plain strings.
 */
const rareMembers = Object.keys(usualInstance) as (keyof typeof usualInstance)[];

/** An object placed in a scene. There can be a hundred thousand of them: rarely used parts are created lazily. */
export class InitialInstance extends SerializableObject {
  /** Counts Z order and layer changes of all instances: it invalidates the containers' cached order. */
  static stackingChanges = 0;

  objectName = '';
  /**
   * Private, so that a change from outside has to go through the setter and is counted.
   */
  private ownLayer = '';
  private ownZOrder = 0;
  x = 0;
  y = 0;
  /** Around Z, in degrees like the rotations around X and Y. */
  angle = 0;
  customSize = false;
  width = 0;
  height = 0;
  /** Shared copy-on-write: most instances have the usual settings. */
  private rare: Readonly<typeof usualInstance> = usualInstance;
  /** The size without a custom one. The editor's canvas sets it; it isn't stored. */
  defaultWidth = 0;
  defaultHeight = 0;
  defaultDepth = 0;
  /** What the object's type keeps for each instance, such as the animation. */
  numberProperties?: Map<string, number>;
  stringProperties?: Map<string, string>;
  /**
   * Undefined until the `variables` getter is first used. Code that only checks for variables must
   * read this field, since the getter would create a container.
   */
  private ownVariables?: VariablesContainer;
  private behaviorOverridings?: Behavior[];
  /** Kept by the container, which alone can tell whether it is still right. */
  placeInList = -1;

  /**
   * An empty string counts as given and doesn't trigger the default. Callers that load right
   * afterwards pass it to avoid generating an identifier that is replaced at once.
   */
  constructor(public persistentUuid = newUuid()) {
    super();
  }

  getObjectName(): string {
    return this.objectName;
  }
  setObjectName(name: string): void {
    this.objectName = name;
  }
  getPersistentUuid(): string {
    return this.persistentUuid;
  }
  /**
   * Needed when a clone should become an instance in its own right, because cloning keeps the
   * identifier. Returns the instance itself for chaining.
   */
  resetPersistentUuid(): this {
    this.persistentUuid = newUuid();
    return this;
  }
  get layer(): string {
    return this.ownLayer;
  }
  /**
   * Counts even when the name stays the same, which costs containers a new sort but never leaves
   * them with a stale one.
   */
  set layer(name: string) {
    this.ownLayer = name;
    InitialInstance.stackingChanges++;
  }
  get zOrder(): number {
    return this.ownZOrder;
  }
  /**
   * A container that saw the count 7 finds 8 after this and drops its sorted lists, even if the
   * instance belongs to another container.
   */
  set zOrder(zOrder: number) {
    this.ownZOrder = zOrder;
    InitialInstance.stackingChanges++;
  }
  getLayer(): string {
    return this.layer;
  }
  setLayer(name: string): void {
    this.layer = name;
  }
  getZOrder(): number {
    return this.zOrder;
  }
  setZOrder(zOrder: number): void {
    this.zOrder = zOrder;
  }

  getX(): number {
    return this.x;
  }
  setX(x: number): void {
    this.x = x;
  }
  getY(): number {
    return this.y;
  }
  setY(y: number): void {
    this.y = y;
  }
  getZ(): number {
    return this.rare.z;
  }
  setZ(z: number): void {
    this.change('z', z);
  }
  getAngle(): number {
    return this.angle;
  }
  setAngle(degrees: number): void {
    this.angle = degrees;
  }
  getRotationX(): number {
    return this.rare.rotationX;
  }
  setRotationX(degrees: number): void {
    this.change('rotationX', degrees);
  }
  getRotationY(): number {
    return this.rare.rotationY;
  }
  setRotationY(degrees: number): void {
    this.change('rotationY', degrees);
  }
  isFlippedX(): boolean {
    return this.rare.flippedX;
  }
  setFlippedX(isFlipped: boolean): void {
    this.change('flippedX', isFlipped);
  }
  isFlippedY(): boolean {
    return this.rare.flippedY;
  }
  setFlippedY(isFlipped: boolean): void {
    this.change('flippedY', isFlipped);
  }
  isFlippedZ(): boolean {
    return this.rare.flippedZ;
  }
  setFlippedZ(isFlipped: boolean): void {
    this.change('flippedZ', isFlipped);
  }
  getOpacity(): number {
    return this.rare.opacity;
  }
  setOpacity(opacity: number): void {
    this.change('opacity', opacity);
  }

  hasCustomSize(): boolean {
    return this.customSize;
  }
  /**
   * Independent of the width and height: turning it off keeps both values, and setting them
   * doesn't turn it on.
   */
  setHasCustomSize(hasCustomSize: boolean): void {
    this.customSize = hasCustomSize;
  }
  getCustomWidth(): number {
    return this.width;
  }
  setCustomWidth(width: number): void {
    this.width = width;
  }
  getCustomHeight(): number {
    return this.height;
  }
  setCustomHeight(height: number): void {
    this.height = height;
  }
  hasCustomDepth(): boolean {
    return this.rare.customDepth;
  }
  /**
   * Like the custom size, this leaves the stored depth as it is.
   */
  setHasCustomDepth(hasCustomDepth: boolean): void {
    this.change('customDepth', hasCustomDepth);
  }
  getCustomDepth(): number {
    return this.rare.depth;
  }
  setCustomDepth(depth: number): void {
    this.change('depth', depth);
  }
  getDefaultWidth(): number {
    return this.defaultWidth;
  }
  setDefaultWidth(width: number): void {
    this.defaultWidth = width;
  }
  getDefaultHeight(): number {
    return this.defaultHeight;
  }
  setDefaultHeight(height: number): void {
    this.defaultHeight = height;
  }
  getDefaultDepth(): number {
    return this.defaultDepth;
  }
  setDefaultDepth(depth: number): void {
    this.defaultDepth = depth;
  }
  shouldKeepRatio(): boolean {
    return this.rare.keepRatio;
  }
  setShouldKeepRatio(shouldKeepRatio: boolean): void {
    this.change('keepRatio', shouldKeepRatio);
  }

  isHidden(): boolean {
    return this.rare.hidden;
  }
  setHidden(isHidden: boolean): void {
    this.change('hidden', isHidden);
  }
  isLocked(): boolean {
    return this.rare.locked;
  }
  setLocked(isLocked: boolean): void {
    this.change('locked', isLocked);
  }
  isSealed(): boolean {
    return this.rare.sealed;
  }
  setSealed(isSealed: boolean): void {
    this.change('sealed', isSealed);
  }

  /**
   * Replaces the settings object instead of writing into it, because it may be the one that other
   * instances share. An equal value changes nothing, so setting a usual value on an untouched
   * instance doesn't create a copy.
   */
  private change<Key extends keyof typeof usualInstance>(key: Key, value: (typeof usualInstance)[Key]): void {
    if (this.rare[key] !== value) this.rare = { ...this.rare, [key]: value };
  }

  // --- What the object's type keeps for each instance

  getRawDoubleProperty(name: string): number {
    // A property that was never set can't be told apart from one set to 0.
    return this.numberProperties?.get(name) ?? 0;
  }
  setRawDoubleProperty(name: string, value: number): void {
    this.numberProperties ??= new Map();
    this.numberProperties.set(name, value);
  }
  getRawStringProperty(name: string): string {
    return this.stringProperties?.get(name) ?? '';
  }
  setRawStringProperty(name: string, value: string): void {
    this.stringProperties ??= new Map();
    this.stringProperties.set(name, value);
  }
  getCustomProperties(
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): MapStringPropertyDescriptor {
    // When neither container has the object, the result is an empty descriptor, so that callers
    // can list properties without a check.
    const configuration = this.findConfiguration(globalObjects, objects);
    return configuration?.getInitialInstanceProperties(this) ?? new MapStringPropertyDescriptor();
  }
  updateCustomProperty(
    name: string,
    value: string,
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): boolean {
    // The configuration decides whether it accepts the value; false is also the answer when the
    // object isn't found.
    const configuration = this.findConfiguration(globalObjects, objects);
    return configuration?.updateInitialInstanceProperty(this, name, value) ?? false;
  }
  /**
   * Looks the object up by name on each call, so a renamed or removed object is never served from
   * a stale reference. `objects` goes first: an object there hides a global one with the same
   * name.
   */
  private findConfiguration(
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): ObjectConfiguration | undefined {
    const { objectName } = this;
    return (objects.findObject(objectName) ?? globalObjects.findObject(objectName))?.configuration;
  }

  // --- What differs from the object

  get variables(): VariablesContainer {
    // Even a mere read creates the container. It stays out of the saved data as long as it has no
    // variables.
    this.ownVariables ??= new VariablesContainer(VariablesContainer.Object);
    return this.ownVariables;
  }
  getVariables(): VariablesContainer {
    return this.variables;
  }
  /** Behavior overrides: named like the object's behaviors, with only the values that the instance changes. */
  get overridings(): readonly Behavior[] {
    return this.behaviorOverridings ?? none;
  }
  hasBehaviorOverridingNamed(name: string): boolean {
    return this.behaviorOverridings !== undefined && positionOf(this.behaviorOverridings, name) >= 0;
  }
  getBehaviorOverriding(name: string): Behavior {
    return itemNamed(this.overridings, name, 'behavior overriding');
  }
  /**
   * The name isn't compared with those of existing overrides; `hasBehaviorOverridingNamed` tells
   * beforehand whether there is one. The list itself is created with the first override.
   */
  addNewBehaviorOverriding(project: Project, type: string, name: string): Behavior {
    const overriding = Object.assign(new Behavior(), { type, name, project });
    this.behaviorOverridings ??= [];
    this.behaviorOverridings.push(overriding);
    return overriding;
  }
  removeBehaviorOverriding(name: string): void {
    if (this.behaviorOverridings) removeNamed(this.behaviorOverridings, name);
  }
  /**
   * Overrides of behaviors that the object no longer has move to one of the same type without overrides, or are
   * dropped.
   */
  followBehaviorsOf({ behaviors }: vnObject): void {
    // Goes through a copy, since dropping an override shortens the list. Take overrides A and B of
    // one type and an object whose only behavior of that type is now C: A is renamed to C, C is
    // then no longer free, and B is dropped.
    for (const own of [...this.overridings]) {
      if (behaviors.some((behavior) => isSame(own, behavior))) continue;
      // Reads the current list each time, so that an override renamed earlier in the loop already
      // occupies its new behavior.
      const isFree = (behavior: Behavior) => !this.overridings.some((other) => isSame(other, behavior));
      const heir = behaviors.find((behavior) => behavior.type === own.type && isFree(behavior));
      if (heir) own.name = heir.name;
      else removeAt(this.behaviorOverridings ?? [], this.overridings.indexOf(own));
    }
  }
  hasAnyOverriddenProperty(object: vnObject): boolean {
    return object.behaviors.some((behavior) => this.hasAnyOverriddenPropertyForBehavior(behavior));
  }
  /**
   * Compares names only, unlike `followBehaviorsOf`. An override without any content doesn't
   * count, as it changes no value.
   */
  hasAnyOverriddenPropertyForBehavior(behavior: Behavior): boolean {
    const overriding = this.behaviorOverridings?.find(({ name }) => name === behavior.name);
    return overriding !== undefined && overriding.content.getChildrenCount() > 0;
  }

  // --- Storage

  clone(): InitialInstance {
    const copy = new InitialInstance('');
    // Going through saved data gives the copy its own variables, overrides and property maps. Only
    // overrides need the project, so it is taken from the first one; without overrides it isn't
    // used.
    copy.load(this.save(), this.behaviorOverridings?.[0]?.project);
    // These are missing from the saved data, so the copy would otherwise have a size of 0 until
    // they are set again.
    const { defaultWidth, defaultHeight, defaultDepth } = this;
    return Object.assign(copy, { defaultWidth, defaultHeight, defaultDepth });
  }

  save(): InstanceData {
    const data: InstanceData = {
      name: this.objectName,
      persistentUuid: this.persistentUuid,
      layer: this.layer,
      zOrder: this.zOrder,
      x: this.x,
      y: this.y,
      angle: this.angle,
      customSize: this.customSize,
      width: this.width,
      height: this.height,
    };
    // The identity check spares untouched instances the loop. A setting that was changed and then
    // set back leaves an own object with usual values, for which the comparison of each key writes
    // nothing.
    if (this.rare !== usualInstance)
      for (const key of rareMembers)
        if (this.rare[key] !== usualInstance[key]) Object.assign(data, { [key]: this.rare[key] });
    if (this.numberProperties?.size) data.numberProperties = savePairs(this.numberProperties);
    if (this.stringProperties?.size) data.stringProperties = savePairs(this.stringProperties);
    // Reads the field rather than the getter, so that saving doesn't create containers.
    if (this.ownVariables) {
      if (this.ownVariables.variables.length) data.initialVariables = this.ownVariables.save();
      // Outside the check for variables: former content is passed on even when the list is empty.
      passFormerContentOn(this.ownVariables.variables, data);
    }
    if (this.behaviorOverridings?.length)
      data.behaviorOverridings = this.behaviorOverridings.map((behavior) => behavior.saveEntry());
    return data;
  }
  load(data: JsonRecord, project?: Project): void {
    this.objectName = readString(data, 'name');
    // An empty identifier is replaced as well as a missing one, so a loaded instance has one in
    // any case.
    this.persistentUuid = readString(data, 'persistentUuid') || newUuid();
    // Layer and Z order go through their setters, so loading an instance that is already in a
    // container also invalidates the sorted lists.
    this.layer = readString(data, 'layer');
    this.zOrder = readNumber(data, 'zOrder');
    this.x = readNumber(data, 'x');
    this.y = readNumber(data, 'y');
    this.angle = readNumber(data, 'angle');
    this.customSize = readBoolean(data, 'customSize');
    this.width = readNumber(data, 'width');
    this.height = readNumber(data, 'height');
    // Without any rare member in the data, the instance goes back to sharing the usual settings,
    // whatever it had before.
    this.rare = rareMembers.some((key) => key in data) ? readLike(data, usualInstance) : usualInstance;
    this.numberProperties = readPairs(data, 'numberProperties', readNumber);
    this.stringProperties = readPairs(data, 'stringProperties', readString);
    // An existing container is loaded even from data without variables, as its former ones would
    // otherwise stay. If there is neither a container nor anything to read, none is created.
    if (this.ownVariables || hasItems(data['initialVariables']) || hasFormerContent(data)) {
      this.variables.loadMember(data, 'initialVariables');
      passFormerContentOn(data, this.variables.variables);
    }
    // The former overrides are destroyed only after the new list has taken their place, so the
    // instance doesn't refer to dead ones in between. If reading the new ones throws, the former
    // ones are still there and alive.
    const former = this.overridings;
    this.behaviorOverridings = hasItems(data['behaviorOverridings'])
      ? readList(data, 'behaviorOverridings', (item) => new Behavior().loadEntry(item, project))
      : undefined;
    for (const overriding of former) overriding.destroy();
  }

  protected override destroyChildren(): void {
    // Uses the field, because the getter would create a container just to destroy it.
    this.ownVariables?.destroy();
    for (const overriding of this.overridings) overriding.destroy();
  }
}

/**
 * Stands in for a missing list, so that reading the overrides of an instance without any allocates
 * nothing. It is shared and must stay empty.
 */
const none: readonly Behavior[] = [];
/**
 * The name alone isn't enough: a behavior may have been replaced by one of another type under the
 * same name, and the overridden values wouldn't fit it.
 */
const isSame = (one: Behavior, other: Behavior) => one.name === other.name && one.type === other.type;

/**
 * False for a missing member and for null, too.
 */
const hasItems = (list: Json) => Array.isArray(list) && list.length > 0;

/**
 * Keeps the order in which the properties were first set, as a `Map` iterates in insertion order.
 */
const savePairs = <Value>(properties: Map<string, Value>): { name: string; value: Value }[] =>
  Array.from(properties, ([name, value]) => ({ name, value }));

function readPairs<Value>(
  data: JsonRecord,
  key: string,
  readValue: (item: JsonRecord, key: string) => Value,
): Map<string, Value> | undefined {
  // Undefined rather than an empty map, so that loaded instances without properties take no extra
  // memory.
  if (!hasItems(data[key])) return undefined;
  // When a name occurs twice in the data, the last value wins.
  return new Map(readList(data, key, (item) => [readString(item, 'name'), readValue(item, 'value')]));
}
