/*
 * Joins the names and flags of a custom object type with its variants. The object keeps no
 * children, layers or area of its own: the accessors for these go straight to defaultVariant, so a
 * change made through either one is seen through both. Named variants live apart in a container
 * that does not include the default one. Saving and loading start with the common entity part and
 * end with both kinds of variants.
 */
import type { InitialInstancesContainer } from '../../model/instances/InitialInstancesContainer';
import type { LayersContainer } from '../../model/layers/LayersContainer';
import type { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import type { Project } from '../../project/Project';
import { type JsonRecord, readBoolean, readString } from '../../serialization/json';
import { EventsBasedEntity } from './EventsBasedEntity';
import { EventsBasedObjectVariant } from './EventsBasedObjectVariant';
import { EventsBasedObjectVariantsContainer } from './EventsBasedObjectVariantsContainer';
import { EventsFunctionsContainer } from './EventsFunctionsContainer';

/** An object made of other objects and of events. What it looks like is in its variants. */
export class EventsBasedObject extends EventsBasedEntity {
  readonly eventsFunctions = new EventsFunctionsContainer(1);
  /** What new objects of this type are called; empty for the name of the type. */
  defaultName = '';
  assetStoreTag = '';
  /**
   * This flag and the ones below are stored as given; setting one changes nothing else in this
   * class.
   */
  renderedIn3D = false;
  animatable = false;
  textContainer = false;
  /** Children are anchored to the edges when the object changes its size; otherwise they are scaled. */
  innerAreaFollowingParentSize = false;
  usingLegacyInstancesRenderer = false;
  /**
   * Made with the object and kept for its whole life: load fills it in place, so a reference from
   * getDefaultVariant still points to the current one afterwards.
   */
  readonly defaultVariant = new EventsBasedObjectVariant();
  readonly variants = new EventsBasedObjectVariantsContainer();

  getDefaultName(): string {
    return this.defaultName;
  }
  setDefaultName(name: string): void {
    this.defaultName = name;
  }
  getAssetStoreTag(): string {
    return this.assetStoreTag;
  }
  setAssetStoreTag(tag: string): void {
    this.assetStoreTag = tag;
  }
  isRenderedIn3D(): boolean {
    return this.renderedIn3D;
  }
  markAsRenderedIn3D(is3D: boolean): void {
    this.renderedIn3D = is3D;
  }
  isAnimatable(): boolean {
    return this.animatable;
  }
  markAsAnimatable(isAnimatable: boolean): void {
    this.animatable = isAnimatable;
  }
  isTextContainer(): boolean {
    return this.textContainer;
  }
  markAsTextContainer(isTextContainer: boolean): void {
    this.textContainer = isTextContainer;
  }
  isInnerAreaFollowingParentSize(): boolean {
    return this.innerAreaFollowingParentSize;
  }
  markAsInnerAreaFollowingParentSize(isFollowing: boolean): void {
    this.innerAreaFollowingParentSize = isFollowing;
  }
  isUsingLegacyInstancesRenderer(): boolean {
    return this.usingLegacyInstancesRenderer;
  }
  /** The name used by callers. */
  makAsUsingLegacyInstancesRenderer(isLegacy: boolean): void {
    this.usingLegacyInstancesRenderer = isLegacy;
  }

  getDefaultVariant(): EventsBasedObjectVariant {
    return this.defaultVariant;
  }
  getVariants(): EventsBasedObjectVariantsContainer {
    return this.variants;
  }

  // --- What the default variant holds

  getObjects(): ObjectsContainer {
    // This is the default variant's own container, not a copy. A child added here is missing from
    // the named variants until EventsBasedObjectVariantHelper brings them in line.
    return this.defaultVariant.objects;
  }
  getLayers(): LayersContainer {
    return this.defaultVariant.layers;
  }
  getInitialInstances(): InitialInstancesContainer {
    return this.defaultVariant.instances;
  }
  getAreaMinX(): number {
    // Goes through the variant on every call, because loading a variant puts a new area record in
    // place of the former one.
    return this.defaultVariant.area.minX;
  }
  getAreaMinY(): number {
    return this.defaultVariant.area.minY;
  }
  getAreaMinZ(): number {
    return this.defaultVariant.area.minZ;
  }
  getAreaMaxX(): number {
    return this.defaultVariant.area.maxX;
  }
  getAreaMaxY(): number {
    return this.defaultVariant.area.maxY;
  }
  getAreaMaxZ(): number {
    return this.defaultVariant.area.maxZ;
  }
  /**
   * Writes one bound and leaves the other five alone, without comparing it to the maximum. After
   * setAreaMinX(-10), getAreaMinX gives -10 both here and on the default variant, while named
   * variants keep their own value.
   */
  setAreaMinX(value: number): void {
    this.defaultVariant.area.minX = value;
  }
  setAreaMinY(value: number): void {
    this.defaultVariant.area.minY = value;
  }
  setAreaMinZ(value: number): void {
    this.defaultVariant.area.minZ = value;
  }
  setAreaMaxX(value: number): void {
    this.defaultVariant.area.maxX = value;
  }
  setAreaMaxY(value: number): void {
    this.defaultVariant.area.maxY = value;
  }
  setAreaMaxZ(value: number): void {
    this.defaultVariant.area.maxZ = value;
  }

  /**
   * Some keys differ from the field names: renderedIn3D is stored as is3D and animatable as
   * isAnimatable. Renaming a field must leave its key alone, or load will no longer find the value
   * in saved data.
   */
  override save(): JsonRecord {
    return {
      ...super.save(),
      defaultName: this.defaultName,
      assetStoreTag: this.assetStoreTag,
      is3D: this.renderedIn3D,
      isAnimatable: this.animatable,
      isTextContainer: this.textContainer,
      isInnerAreaFollowingParentSize: this.innerAreaFollowingParentSize,
      isUsingLegacyInstancesRenderer: this.usingLegacyInstancesRenderer,
      defaultVariant: this.defaultVariant.save(),
      variants: this.variants.save(),
    };
  }
  override load(data: JsonRecord, project?: Project): void {
    super.load(data, project);
    this.defaultName = readString(data, 'defaultName');
    this.assetStoreTag = readString(data, 'assetStoreTag');
    this.renderedIn3D = readBoolean(data, 'is3D');
    this.animatable = readBoolean(data, 'isAnimatable');
    this.textContainer = readBoolean(data, 'isTextContainer');
    this.innerAreaFollowingParentSize = readBoolean(data, 'isInnerAreaFollowingParentSize');
    this.usingLegacyInstancesRenderer = readBoolean(data, 'isUsingLegacyInstancesRenderer');
    // Both kinds of variants get the project, since they pass it on when they load their objects
    // and instances.
    this.defaultVariant.loadMember(data, 'defaultVariant', project);
    this.variants.loadMember(data, 'variants', project);
  }

  protected override destroyChildren(): void {
    super.destroyChildren();
    // The default variant is not in the variants container, so it needs a destroy call of its own.
    this.defaultVariant.destroy();
    this.variants.destroy();
  }
}
