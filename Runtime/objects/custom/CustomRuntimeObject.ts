/*
 * Runs an object that is built from children: it looks up its type and variant in the game's data,
 * fills its properties and keeps the children in a container of their own. Mapped properties are
 * written into the children's object data, which then updates the running children. Size, flipping
 * and angle are applied when points go from child coordinates to the layer or back, so the
 * children themselves aren't changed by them; with `laysOutChildren` they get a resized area
 * instead of a scale. When the type changes, children are updated in place if the layout is the
 * same, and otherwise created anew.
 */
import {
  type PropertyMapping,
  propertyMappingsName,
  readPropertyMappings,
} from '@core/tables/propertyMappings';
import type {
  AnimationData,
  Area3D,
  CustomObjectTypeData,
  InstanceData,
  ObjectData,
  VariantData,
} from '@core/tables/savedFormat';
import { toRadians } from '../../angles';
import type { Polygon } from '../../collisions/polygons';
import type { Area, InstanceContainer } from '../../scene/InstanceContainer';
import type { Point } from '../../scene/Layer';
import { OnceTriggers } from '../../scene/OnceTriggers';
import { AnimatedRuntimeObject } from '../sprite/AnimatedRuntimeObject';
import { readAnimations } from '../sprite/animations';
import { CustomObjectContainer } from './CustomObjectContainer';
import { getChangedValues, type PropertyValue, type PropertyValues, readProperties } from './properties';

export interface CustomObjectData extends ObjectData {
  /** Values of its properties. */
  content?: object;
  /** The name of the variant; the default one when it's empty or gone. */
  variant?: string;
  animatable?: { animations?: AnimationData[] };
  /** The object's overrides of its children, by their names. */
  overridesChildren?: boolean;
  childrenContent?: Record<string, Record<string, unknown>>;
}

/**
 * For variants without an area. The object is shared by all that lack one, so its values must not
 * be changed in place.
 */
const noArea: Area3D = { minX: 0, minY: 0, minZ: 0, maxX: 64, maxY: 64, maxZ: 64 };

/**
 * A custom object, the base class of the code generated for its type: its functions are methods of that class. The
 * children live in coordinates of their own, in which the object's position is 0;0.
 */
export class CustomRuntimeObject extends AnimatedRuntimeObject {
  /**
   * These fields hold parts of the game's data, or are derived from it, and `readType` can look
   * them up again.
   */
  static override readonly notSaved = ['objectType', 'variant', 'area', 'mappings'];

  children: CustomObjectContainer;
  private objectType: CustomObjectTypeData | undefined;
  private variant: VariantData = {};
  protected area = noArea;
  /** The children are laid out again for each size, and not stretched. */
  protected laysOutChildren = false;
  /**
   * The child property names in here are already those of the child's data, see `findNameInData`.
   */
  private mappings: readonly PropertyMapping[] = [];
  private readonly properties: PropertyValues;
  private width: number;
  private height: number;
  /**
   * In child coordinates; null means the middle of the object.
   */
  private center: Point | null = null;
  onceTriggers: OnceTriggers | null = null;

  constructor(container: InstanceContainer, data: CustomObjectData, instance?: InstanceData) {
    super(container, data, instance, data.animatable?.animations);
    // The order matters: the properties need the type's descriptors, the original size needs the
    // area, and the container asks for child data that contains the mapped properties.
    this.readType();
    this.properties = this.readInitialProperties();
    this.width = instance?.customSize ? (instance.width ?? 0) : this.getOriginalWidth();
    this.height = instance?.customSize ? (instance.height ?? 0) : this.getOriginalHeight();
    this.children = new CustomObjectContainer(this, this.variant);
  }
  private readType(): void {
    const objectType = this.getGame().findCustomObjectType(this.type);
    const { variant: variantName } = this.data as CustomObjectData;
    const chosen = variantName && objectType?.variants?.find(({ name }) => name === variantName);
    this.objectType = objectType;
    // An empty name, an unknown name and a missing variant list all end at the default variant. An
    // object whose type isn't found gets an empty variant and thus no children.
    this.variant = chosen || (objectType?.defaultVariant ?? {});
    this.area = this.variant.area ?? noArea;
    this.laysOutChildren = objectType?.isInnerAreaFollowingParentSize ?? false;
    const mappings = objectType?.propertyDescriptors?.find(({ name }) => name === propertyMappingsName);
    this.mappings = readPropertyMappings(mappings?.choices).map((mapping) => ({
      ...mapping,
      childProperty: this.findNameInData(mapping),
    }));
  }
  /** Built-in types write their properties with a small first letter in their data. */
  private findNameInData({ childName, childProperty: name }: PropertyMapping): string {
    const child = this.variant.objects?.find((object) => object.name === childName);
    const isCustom = child && this.getGame().findCustomObjectType(child.type);
    // "Label.Text=Caption" becomes `text` for a built-in text, whereas "Top.Caption=Title" keeps
    // `Caption` when Top is a custom object. A child that isn't found is treated as built-in.
    return isCustom ? name : name.charAt(0).toLowerCase() + name.slice(1);
  }
  private readInitialProperties(): PropertyValues {
    return readProperties(this.objectType?.propertyDescriptors, (this.data as CustomObjectData).content);
  }
  /** The children's object data with this object's overrides. */
  getChildObjects(variant: VariantData): ObjectData[] {
    const { overridesChildren, childrenContent } = this.data as CustomObjectData;
    // Overrides count for the default variant only; the other variants use their children as they
    // are.
    const isChanged = overridesChildren && variant === this.objectType?.defaultVariant;
    return (variant.objects ?? []).map((child) => {
      // A shallow merge: an override of `content` replaces the whole content of the child, not
      // single values in it.
      const changed = isChanged ? { ...child, ...childrenContent?.[child.name] } : child;
      const mapped = this.mappings.filter(({ childName }) => childName === child.name);
      if (mapped.length === 0) return changed;
      const values = mapped.map(({ childProperty, property }) => [childProperty, this.getProperty(property)]);
      // Mapped values are spread last and so win over the child's own content and the overrides.
      // With Caption 'Start' the label gets the text 'Start' instead of its 'Text'.
      return { ...changed, content: { ...(changed['content'] as object), ...Object.fromEntries(values) } };
    });
  }

  override start(): void {
    // The children exist before the object itself starts, so whatever runs in its start can
    // already use them.
    this.children.start();
    super.start();
  }
  override updateFrom(data: CustomObjectData): void {
    // Has to be read before `super.updateFrom` gets the new data, or `followType` would have
    // nothing to compare with.
    const oldProperties = this.readInitialProperties();
    this.animator.setAnimations(readAnimations(data.animatable?.animations ?? []));
    super.updateFrom(data);
    this.followType(oldProperties);
  }
  /** What takes new children when it changes. Running ones follow their objects, but aren't anchored anew. */
  private describeLayout(): string {
    const { objects = [], ...others } = this.variant;
    // For stretched children the names and types are enough, because their other data can be
    // updated in place. If they are laid out, any change of their data counts. The area, layers
    // and placed instances count in both cases.
    const kept = this.laysOutChildren ? objects : objects.map(({ name, type }) => [name, type]);
    return JSON.stringify([others, kept]);
  }
  /** Children that the editor didn't change stay as they are: events may have done a lot with them. */
  private followType(oldProperties = this.readInitialProperties()): void {
    // This and the two sizes describe the old type, so they are taken before `readType` replaces
    // it.
    const old = this.describeLayout();
    const isOriginalWidth = this.width === this.getOriginalWidth();
    const isOriginalHeight = this.height === this.getOriginalHeight();
    this.readType();
    // Takes over what differs between the old and new data, such as a default that went from 3 to
    // 4. A value that was set while running stays if its data is unchanged.
    Object.assign(this.properties, getChangedValues(oldProperties, this.readInitialProperties()));
    if (this.describeLayout() === old) {
      this.updateChildren(this.getChildObjects(this.variant));
      return;
    }
    // An object at its original size follows the new one, for example from 100 to 150; one that
    // was resized keeps its size.
    if (isOriginalWidth) this.width = this.getOriginalWidth();
    if (isOriginalHeight) this.height = this.getOriginalHeight();
    // The old children go first, then the renderer that showed them. The new container must be in
    // place before `addObject` receives this object again, and its children start only after that.
    this.children.unload();
    this.renderer?.destroy();
    this.children = new CustomObjectContainer(this, this.variant);
    this.container.renderer?.addObject(this);
    this.children.start();
    this.markResized();
  }
  private updateChildren(children: readonly ObjectData[]): void {
    for (const child of children) {
      // Registering comes first so that children created later get the new data too; the running
      // ones are then updated one by one.
      this.children.registerObject(child);
      for (const instance of this.children.getObjects(child.name)) instance.updateFrom(child);
    }
  }
  override stepPreEvents(): void {
    super.stepPreEvents();
    this.children.stepPreEvents();
  }
  override stepPostEvents(): void {
    // The reverse of `stepPreEvents`: here the children step before the object does.
    this.children.stepPostEvents();
    super.stepPostEvents();
  }
  override deleteFromScene(): void {
    // A second call must not unload the children again.
    if (this.wasDeleted()) return;
    super.deleteFromScene();
    this.children.unload();
  }
  override render(): void {
    super.render();
    this.children.render();
  }
  override followReload(): void {
    // First, because it may replace `children`, and the next line has to reach the new ones.
    this.followType();
    this.children.followReload();
    super.followReload();
  }
  override showAgain(): void {
    this.passProperties();
    super.showAgain();
    this.children.showAgain();
  }
  onChildChanged(): void {
    this.markResized();
  }

  override getRendererType(): string {
    return 'CustomObject';
  }

  // --- For generated code

  getProperty(name: string): PropertyValue {
    // Falls back to the type's default when the object has no value of its own, and to 0 when the
    // type doesn't know the property. Empty texts, 0 and false are values and are returned as they
    // are.
    return this.properties[name] ?? readProperties(this.objectType?.propertyDescriptors)[name] ?? 0;
  }
  setProperty(name: string, value: PropertyValue): void {
    if (this.properties[name] === value) return;
    this.properties[name] = value;
    this.passProperties();
  }
  /** Games may change properties in each frame: the children that have their values already are left alone. */
  private passProperties(): void {
    const changed = this.mappings.filter(({ childName, childProperty, property }) => {
      const content = this.children._objects.get(childName)?.content as Record<string, unknown> | undefined;
      // Compares with the object data of the child, not with its instances: a label that events
      // gave another text isn't reset until the property itself gets a new value.
      return content?.[childProperty] !== this.getProperty(property);
    });
    if (changed.length === 0) return;
    const isChanged = (child: ObjectData) => changed.some(({ childName }) => childName === child.name);
    this.updateChildren(this.getChildObjects(this.variant).filter(isChanged));
  }
  /** "Trigger once": true if it wasn't called in the previous frame. */
  triggerOnce(id: number): boolean {
    this.onceTriggers ??= new OnceTriggers();
    return this.onceTriggers.trigger(id, this.getScene().getFrameNumber());
  }
  /** The rotation center, in the coordinates of its children. */
  setRotationCenter(x: number, y: number): void {
    this.center = { x, y };
    this.markResized();
  }
  /** For types that are marked as showing a text: it is their property of that name. */
  getText(): string {
    return String(this.getProperty('Text'));
  }
  setText(text: string): void {
    this.setProperty('Text', text);
  }

  // --- Size

  override getOriginalWidth(): number {
    return this.area.maxX - this.area.minX;
  }
  override getOriginalHeight(): number {
    return this.area.maxY - this.area.minY;
  }
  override getWidth(): number {
    return this.width;
  }
  override getHeight(): number {
    return this.height;
  }
  override setWidth(width: number): void {
    this.width = Math.max(0, width);
    this.markResized();
  }
  override setHeight(height: number): void {
    this.height = Math.max(0, height);
    this.markResized();
  }
  override getOriginX(): number {
    // The distance from the left edge to the children's 0, in outer pixels. An area from -50 to 50
    // at a width of 200 gives 50 / 100 * 200 = 100. The `|| 1` prevents a division by 0 for an
    // empty area.
    return (-this.area.minX / (this.getOriginalWidth() || 1)) * this.width;
  }
  override getOriginY(): number {
    return (-this.area.minY / (this.getOriginalHeight() || 1)) * this.height;
  }
  override getCenterX(): number {
    // A center set by `setRotationCenter` is scaled and moved to be measured from the left edge: X
    // 10 in that same example gives 10 * 2 + 100 = 120.
    return this.center ? this.center.x * this.getInnerScaleX() + this.getOriginX() : this.width / 2;
  }
  override getCenterY(): number {
    return this.center ? this.center.y * this.getInnerScaleY() + this.getOriginY() : this.height / 2;
  }
  getInnerScaleX(): number {
    return this.laysOutChildren ? 1 : this.width / (this.getOriginalWidth() || 1);
  }
  getInnerScaleY(): number {
    return this.laysOutChildren ? 1 : this.height / (this.getOriginalHeight() || 1);
  }
  /** The area that the children are anchored in. */
  getInnerArea(isOriginal: boolean): Area {
    const { minX, minY, maxX, maxY } = this.area;
    // Stretched children keep the original area, as `getInnerScaleX` and `getInnerScaleY` account
    // for the size already. If they are laid out, an area from 0 to 100 at a width of 200 goes
    // from 0 to 200.
    const isSame = isOriginal || !this.laysOutChildren;
    // Never empty: children that are anchored proportionally would lose their places in it for good.
    const scaleX = isSame ? 1 : Math.max(0.01, this.width) / (this.getOriginalWidth() || 1);
    const scaleY = isSame ? 1 : Math.max(0.01, this.height) / (this.getOriginalHeight() || 1);
    return { left: minX * scaleX, top: minY * scaleY, right: maxX * scaleX, bottom: maxY * scaleY };
  }

  // --- Coordinates

  /** Transforms from child coordinates to the layer. */
  toOutside(x: number, y: number): Point {
    // Scaled and flipped around the center first, then turned, then moved. For an object of 200 x
    // 40 at 200;100 with an area of 100 x 40, the inner point 80;10 is 60;-10 from the center
    // 300;120, so it lands on 360;110.
    const { fromCenterX, fromCenterY } = this.fromCenter(x, y);
    const angle = toRadians(this.angle);
    return {
      x: this.getCenterXInScene() + fromCenterX * Math.cos(angle) - fromCenterY * Math.sin(angle),
      y: this.getCenterYInScene() + fromCenterX * Math.sin(angle) + fromCenterY * Math.cos(angle),
    };
  }
  toInside(x: number, y: number): Point {
    const fromCenterX = x - this.getCenterXInScene();
    const fromCenterY = y - this.getCenterYInScene();
    // Undoes `toOutside` in the opposite order: move, turn back, flip back, and only then unscale.
    // At a size of 0 there is no way back, and the `|| 1` merely keeps the result finite.
    const angle = toRadians(-this.angle);
    const turnedX = fromCenterX * Math.cos(angle) - fromCenterY * Math.sin(angle);
    const turnedY = fromCenterX * Math.sin(angle) + fromCenterY * Math.cos(angle);
    const originToCenterX = this.getCenterX() - this.getOriginX();
    const originToCenterY = this.getCenterY() - this.getOriginY();
    return {
      x: ((this.isXFlipped ? -turnedX : turnedX) + originToCenterX) / (this.getInnerScaleX() || 1),
      y: ((this.isYFlipped ? -turnedY : turnedY) + originToCenterY) / (this.getInnerScaleY() || 1),
    };
  }
  private fromCenter(x: number, y: number): { fromCenterX: number; fromCenterY: number } {
    const fromCenterX = x * this.getInnerScaleX() + this.getOriginX() - this.getCenterX();
    // Common to `toOutside` and the hit boxes, so both scale and flip alike; the angle isn't
    // applied here.
    const fromCenterY = y * this.getInnerScaleY() + this.getOriginY() - this.getCenterY();
    return {
      fromCenterX: this.isXFlipped ? -fromCenterX : fromCenterX,
      fromCenterY: this.isYFlipped ? -fromCenterY : fromCenterY,
    };
  }
  /** The hit boxes are those of the children. */
  protected override getLocalHitBoxes(): readonly Polygon[] | null {
    const children = this.children.getAllInstances();
    if (children.length === 0) return null;
    // The children's boxes are in child coordinates, with their own angles and sizes included.
    return children.flatMap((child) =>
      child.readHitBoxes().map((box) => {
        const local: Polygon = [];
        for (let i = 0; i < box.length; i += 2) {
          // A box is a flat list of X and Y in turn. The points are scaled and flipped but not
          // turned, and then measured from the object's corner again by adding the center.
          const { fromCenterX, fromCenterY } = this.fromCenter(box[i]!, box[i + 1]!);
          local.push(fromCenterX + this.getCenterX(), fromCenterY + this.getCenterY());
        }
        return local;
      }),
    );
  }
}
