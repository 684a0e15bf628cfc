import { MapStringPropertyDescriptor } from '../../events/properties/MapStringPropertyDescriptor';
import {
  type Json,
  type JsonRecord,
  readBoolean,
  readList,
  readNumber,
  readString,
} from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { Behavior } from '../behaviors/Behavior';
import { itemNamed, positionOf, removeNamed } from '../namedList';
import type { ObjectConfiguration } from '../objects/ObjectConfiguration';
import type { ObjectsContainer } from '../objects/ObjectsContainer';
import type { vnObject } from '../objects/vnObject';
import type { Project } from '../project/Project';
import { newUuid } from '../uuid';
import { VariablesContainer } from '../variables/VariablesContainer';

/** The members that are only stored where they differ: most of a big project file is instances. */
const usual = {
  z: 0,
  rotationX: 0,
  rotationY: 0,
  flippedX: false,
  flippedY: false,
  flippedZ: false,
  opacity: 255,
  customDepth: false,
  depth: 0,
  keepRatio: true,
  hidden: false,
  locked: false,
  sealed: false,
};
const rareMembers = Object.keys(usual) as (keyof typeof usual)[];

/**
 * An object placed in a scene. There can be a hundred thousand of them: what most never have is made when
 * somebody asks for it.
 */
export class InitialInstance extends SerializableObject {
  /** Counts the changes of what lies above what, of all instances: containers keep their order until then. */
  static stackingChanges = 0;

  objectName = '';
  private ownLayer = '';
  private ownZOrder = 0;
  x = 0;
  y = 0;
  z = 0;
  /** Around Z, in degrees like the two others. */
  angle = 0;
  rotationX = 0;
  rotationY = 0;
  flippedX = false;
  flippedY = false;
  flippedZ = false;
  opacity = usual.opacity;
  customSize = false;
  width = 0;
  height = 0;
  customDepth = false;
  depth = 0;
  keepRatio = usual.keepRatio;
  hidden = false;
  locked = false;
  sealed = false;
  /** The size without a custom one. The editor's canvas tells it; it isn't stored. */
  defaultWidth = 0;
  defaultHeight = 0;
  defaultDepth = 0;
  /** What the object's type keeps for each instance, such as the animation. */
  numberProperties?: Map<string, number>;
  stringProperties?: Map<string, string>;
  private ownVariables?: VariablesContainer;
  private behaviorOverridings?: Behavior[];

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
  resetPersistentUuid(): this {
    this.persistentUuid = newUuid();
    return this;
  }
  get layer(): string {
    return this.ownLayer;
  }
  set layer(name: string) {
    this.ownLayer = name;
    InitialInstance.stackingChanges++;
  }
  get zOrder(): number {
    return this.ownZOrder;
  }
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
    return this.z;
  }
  setZ(z: number): void {
    this.z = z;
  }
  getAngle(): number {
    return this.angle;
  }
  setAngle(degrees: number): void {
    this.angle = degrees;
  }
  getRotationX(): number {
    return this.rotationX;
  }
  setRotationX(degrees: number): void {
    this.rotationX = degrees;
  }
  getRotationY(): number {
    return this.rotationY;
  }
  setRotationY(degrees: number): void {
    this.rotationY = degrees;
  }
  isFlippedX(): boolean {
    return this.flippedX;
  }
  setFlippedX(isFlipped: boolean): void {
    this.flippedX = isFlipped;
  }
  isFlippedY(): boolean {
    return this.flippedY;
  }
  setFlippedY(isFlipped: boolean): void {
    this.flippedY = isFlipped;
  }
  isFlippedZ(): boolean {
    return this.flippedZ;
  }
  setFlippedZ(isFlipped: boolean): void {
    this.flippedZ = isFlipped;
  }
  getOpacity(): number {
    return this.opacity;
  }
  setOpacity(opacity: number): void {
    this.opacity = opacity;
  }

  hasCustomSize(): boolean {
    return this.customSize;
  }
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
    return this.customDepth;
  }
  setHasCustomDepth(hasCustomDepth: boolean): void {
    this.customDepth = hasCustomDepth;
  }
  getCustomDepth(): number {
    return this.depth;
  }
  setCustomDepth(depth: number): void {
    this.depth = depth;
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
    return this.keepRatio;
  }
  setShouldKeepRatio(shouldKeepRatio: boolean): void {
    this.keepRatio = shouldKeepRatio;
  }

  isHidden(): boolean {
    return this.hidden;
  }
  setHidden(isHidden: boolean): void {
    this.hidden = isHidden;
  }
  isLocked(): boolean {
    return this.locked;
  }
  setLocked(isLocked: boolean): void {
    this.locked = isLocked;
  }
  isSealed(): boolean {
    return this.sealed;
  }
  setSealed(isSealed: boolean): void {
    this.sealed = isSealed;
  }

  // --- What the object's type keeps for each instance

  getRawDoubleProperty(name: string): number {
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
    const configuration = this.findConfiguration(globalObjects, objects);
    return configuration?.getInitialInstanceProperties(this) ?? new MapStringPropertyDescriptor();
  }
  updateCustomProperty(
    name: string,
    value: string,
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): boolean {
    const configuration = this.findConfiguration(globalObjects, objects);
    return configuration?.updateInitialInstanceProperty(this, name, value) ?? false;
  }
  private findConfiguration(
    globalObjects: ObjectsContainer,
    objects: ObjectsContainer,
  ): ObjectConfiguration | undefined {
    const isNamed = (object: vnObject) => object.name === this.objectName;
    return (objects.objects.find(isNamed) ?? globalObjects.objects.find(isNamed))?.configuration;
  }

  // --- What differs from the object

  get variables(): VariablesContainer {
    this.ownVariables ??= new VariablesContainer(VariablesContainer.Object);
    return this.ownVariables;
  }
  getVariables(): VariablesContainer {
    return this.variables;
  }
  /** Behaviors of the object's names that hold only the values of the instance's own. */
  get overridings(): readonly Behavior[] {
    return this.behaviorOverridings ?? none;
  }
  hasBehaviorOverridingNamed(name: string): boolean {
    return this.behaviorOverridings !== undefined && positionOf(this.behaviorOverridings, name) >= 0;
  }
  getBehaviorOverriding(name: string): Behavior {
    return itemNamed(this.overridings, name, 'behavior overriding');
  }
  addNewBehaviorOverriding(project: Project, type: string, name: string): Behavior {
    const overriding = Object.assign(new Behavior(), { type, name, project });
    this.behaviorOverridings ??= [];
    this.behaviorOverridings.push(overriding);
    return overriding;
  }
  removeBehaviorOverriding(name: string): void {
    if (this.behaviorOverridings) removeNamed(this.behaviorOverridings, name);
  }
  hasAnyOverriddenProperty(object: vnObject): boolean {
    return object.behaviors.some((behavior) => this.hasAnyOverriddenPropertyForBehavior(behavior));
  }
  hasAnyOverriddenPropertyForBehavior(behavior: Behavior): boolean {
    const overriding = this.behaviorOverridings?.find(({ name }) => name === behavior.name);
    return overriding !== undefined && overriding.content.getChildrenCount() > 0;
  }

  // --- Storage

  clone(): InitialInstance {
    const copy = new InitialInstance('');
    copy.load(this.save(), this.behaviorOverridings?.[0]?.project);
    const { defaultWidth, defaultHeight, defaultDepth } = this;
    return Object.assign(copy, { defaultWidth, defaultHeight, defaultDepth });
  }

  save(): JsonRecord {
    const data: JsonRecord = {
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
    for (const key of rareMembers) if (this[key] !== usual[key]) data[key] = this[key];
    if (this.numberProperties?.size) data['numberProperties'] = savePairs(this.numberProperties);
    if (this.stringProperties?.size) data['stringProperties'] = savePairs(this.stringProperties);
    if (this.ownVariables?.variables.length) data['initialVariables'] = this.ownVariables.save();
    if (this.behaviorOverridings?.length)
      data['behaviorOverridings'] = this.behaviorOverridings.map((behavior) => behavior.saveEntry());
    return data;
  }
  load(data: JsonRecord, project?: Project): void {
    this.objectName = readString(data, 'name');
    this.persistentUuid = readString(data, 'persistentUuid') || newUuid();
    this.layer = readString(data, 'layer');
    this.zOrder = readNumber(data, 'zOrder');
    this.x = readNumber(data, 'x');
    this.y = readNumber(data, 'y');
    this.z = readNumber(data, 'z');
    this.angle = readNumber(data, 'angle');
    this.rotationX = readNumber(data, 'rotationX');
    this.rotationY = readNumber(data, 'rotationY');
    this.flippedX = readBoolean(data, 'flippedX');
    this.flippedY = readBoolean(data, 'flippedY');
    this.flippedZ = readBoolean(data, 'flippedZ');
    this.opacity = readNumber(data, 'opacity', usual.opacity);
    this.customSize = readBoolean(data, 'customSize');
    this.width = readNumber(data, 'width');
    this.height = readNumber(data, 'height');
    this.customDepth = readBoolean(data, 'customDepth');
    this.depth = readNumber(data, 'depth');
    this.keepRatio = readBoolean(data, 'keepRatio', usual.keepRatio);
    this.hidden = readBoolean(data, 'hidden');
    this.locked = readBoolean(data, 'locked');
    this.sealed = readBoolean(data, 'sealed');
    this.numberProperties = readPairs(data, 'numberProperties', readNumber);
    this.stringProperties = readPairs(data, 'stringProperties', readString);
    if (this.ownVariables || hasItems(data['initialVariables']))
      this.variables.loadMember(data, 'initialVariables');
    const former = this.overridings;
    this.behaviorOverridings = hasItems(data['behaviorOverridings'])
      ? readList(data, 'behaviorOverridings', (item) => new Behavior().loadEntry(item, project))
      : undefined;
    for (const overriding of former) overriding.destroy();
  }

  protected override destroyChildren(): void {
    this.ownVariables?.destroy();
    for (const overriding of this.overridings) overriding.destroy();
  }
}

const none: readonly Behavior[] = [];

const hasItems = (list: Json) => Array.isArray(list) && list.length > 0;

const savePairs = (properties: Map<string, string | number>): JsonRecord[] =>
  Array.from(properties, ([name, value]) => ({ name, value }));

function readPairs<Value>(
  data: JsonRecord,
  key: string,
  readValue: (item: JsonRecord, key: string) => Value,
): Map<string, Value> | undefined {
  if (!hasItems(data[key])) return undefined;
  return new Map(readList(data, key, (item) => [readString(item, 'name'), readValue(item, 'value')]));
}
