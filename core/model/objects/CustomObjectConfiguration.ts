/*
 * Holds what one object of an events-based type stores for itself: property values, a variant
 * name, animations and overrides of its children. The descriptions of the properties and the
 * default children come from the definition, which is found through `project` and `type`. Child
 * overrides start as stored JSON and become configurations when they are first asked for, moving
 * from `storedChildren` to `children`; saving merges the two. Code that has to reach the overrides
 * still in JSON goes through getChangedChildren, which deserializes those that the definition
 * knows.
 */
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import {
  copyJson,
  type JsonRecord,
  readBoolean,
  readRecord,
  readString,
  readTexts,
  readWithin,
} from '../../serialization/json';
import { SerializerElement } from '../../serialization/SerializerElement';
import { isRecord } from '../../tables/isRecord';
import { PropertiesImplementation } from '../behaviors/PropertiesImplementation';
import type { InitialInstance } from '../instances/InitialInstance';
import type { ResourceRenaming } from '../resources/resourceProperties';
import { createConfiguration } from './createConfiguration';
import { describeAnimation, updateAnimation } from './instanceAnimation';
import { ObjectConfiguration } from './ObjectConfiguration';
import { SpriteAnimationList } from './sprites/SpriteAnimationList';

/**
 * The configuration of an events-based object. The type is looked up in the project on each access, so nothing is lost
 * while its extension is missing.
 */
export class CustomObjectConfiguration extends ObjectConfiguration {
  /** How a child is anchored when the object is resized. */
  static readonly NoAnchor = 0;
  static readonly MinEdge = 1;
  static readonly MaxEdge = 2;
  static readonly Proportional = 3;
  static readonly Center = 4;
  /**
   * A word that isn't in the table counts as no anchor: 'WindowRight' gives 2, an unknown word 0.
   */
  static getEdgeAnchorFromString(value: string): number {
    return anchors.get(value) ?? CustomObjectConfiguration.NoAnchor;
  }

  /** The values of its own properties. One that is missing is the default. */
  readonly content = new SerializerElement();
  /** Empty for the default variant. */
  variantName = '';
  readonly animations = new SpriteAnimationList();
  /**
   * Child overrides, which older projects have instead of variants: as stored, and those deserialized on demand since.
   */
  private storedChildren: JsonRecord = {};
  /** Objects of a missing extension of any kind are loaded as custom objects. They are saved as they came. */
  private hadOnlyContent = false;
  /**
   * Overrides that are deserialized, by the name of the child. This object owns them and destroys
   * them when they are removed or cleared.
   */
  private readonly children = new Map<string, ObjectConfiguration>();
  private overridesChildren = false;
  private readonly foldedChildren = new Set<string>();

  private get definition() {
    // Undefined without a project as well, so each use needs a fallback for a definition that
    // isn't there.
    return this.project?.findEventsBasedObject(this.type);
  }

  getVariantName(): string {
    return this.variantName;
  }
  setVariantName(name: string): void {
    this.variantName = name;
  }
  getAnimations(): SpriteAnimationList {
    return this.animations;
  }
  override getAnimationsCount(): number {
    return this.animations.animations.length;
  }
  override getAnimationName(index: number): string {
    return this.animations.animations[index]?.name ?? '';
  }

  override getProperties(): MapStringPropertyDescriptor {
    const { definition } = this;
    return definition
      ? new PropertiesImplementation(definition.properties).propertiesOf(this.content)
      : new MapStringPropertyDescriptor();
  }
  override updateProperty(name: string, value: string): boolean {
    const { definition } = this;
    // Without the definition nothing describes the property, so the change is refused and
    // `content` stays as it is.
    if (!definition) return false;
    return new PropertiesImplementation(definition.properties).changeProperty(this.content, name, value);
  }
  /** Keeps the value of a property that is renamed. A deleted one of the new name may have left its own. */
  renameProperty(oldName: string, newName: string): void {
    this.content.removeChild(newName);
    this.content.renameChild(oldName, newName);
  }
  override getInitialInstanceProperties(instance: InitialInstance): MapStringPropertyDescriptor {
    return this.definition?.animatable ? describeAnimation(instance) : new MapStringPropertyDescriptor();
  }
  override updateInitialInstanceProperty(instance: InitialInstance, name: string, value: string): boolean {
    // The conversion to a boolean turns a missing definition into a refusal, and updateAnimation
    // is then not called.
    return Boolean(this.definition?.animatable) && updateAnimation(instance, name, value);
  }
  override renameResources(rename: ResourceRenaming): void {
    super.renameResources(rename);
    this.animations.renameResources(rename);
    // This deserializes stored overrides on the way, so that the resources they refer to are
    // mapped too.
    for (const child of this.getChangedChildren()) child.renameResources(rename);
  }

  // --- Children

  /** Objects of an older kind have no variants. */
  isForcedToOverrideEventsBasedObjectChildrenConfiguration(): boolean {
    // False while the definition is missing, so saveForGame then writes the object's own flag.
    return this.definition?.usingLegacyInstancesRenderer ?? false;
  }
  isMarkedAsOverridingEventsBasedObjectChildrenConfiguration(): boolean {
    return this.overridesChildren;
  }
  setMarkedAsOverridingEventsBasedObjectChildrenConfiguration(isOverriding: boolean): void {
    this.overridesChildren = isOverriding;
  }
  /** The child as it looks in this object; at first as in the default variant. */
  getChildObjectConfiguration(name: string): ObjectConfiguration {
    // Later calls get the same configuration, so what a caller changes in it is kept and saved.
    const existing = this.children.get(name);
    if (existing) return existing;
    // A clone, so that changes to the override don't reach the default variant. When the
    // definition has no child of this name, createConfiguration supplies a stand-alone one
    // instead.
    const child = this.findChild(name)?.clone() ?? createConfiguration('', this.project);
    const stored = this.storedChildren[name];
    if (isRecord(stored)) readWithin(`childrenContent.${name}`, () => child.load(stored, this.project));
    // This comes after the load, so a record that fails to load is still there to be saved. From
    // here on the child is saved from `children`.
    delete this.storedChildren[name];
    this.children.set(name, child);
    return child;
  }
  /** The child overrides of this object. */
  getChangedChildren(): ObjectConfiguration[] {
    // The names are copied into an array first, because getChildObjectConfiguration moves entries
    // between the two collections while they are mapped.
    const names = [...this.children.keys(), ...Object.keys(this.storedChildren)];
    // Overrides of children that the default variant lacks are skipped but not deleted, so save
    // still writes them.
    return names.filter((name) => this.findChild(name)).map((name) => this.getChildObjectConfiguration(name));
  }
  /** Children that aren't deserialized yet resolve their type later. */
  override renameTypes(rename: (type: string) => string): void {
    super.renameTypes(rename);
    for (const child of this.children.values()) child.renameTypes(rename);
  }
  clearChildrenConfiguration(): void {
    for (const child of this.children.values()) child.destroy();
    this.children.clear();
    this.storedChildren = {};
  }
  /** Keeps a child's override when it is renamed. */
  renameChild(oldName: string, newName: string): void {
    const child = this.children.get(oldName);
    if (child) this.children.set(newName, child);
    this.children.delete(oldName);
    const { [oldName]: stored = null, ...others } = this.storedChildren;
    // The fallback of `stored` can't show whether there was an entry, so this decides; otherwise a
    // rename would add an entry for a child without an override. Renaming A to C turns { A: x, B:
    // y } into { B: y, C: x }, and leaves { B: y } alone.
    const isStored = Object.hasOwn(this.storedChildren, oldName);
    this.storedChildren = isStored ? { ...others, [newName]: stored } : others;
    // Deleting from a set returns true only if the name was in it, so an unfolded child stays
    // unfolded under its new name.
    if (this.foldedChildren.delete(oldName)) this.foldedChildren.add(newName);
  }
  removeChild(name: string): void {
    this.children.get(name)?.destroy();
    this.children.delete(name);
    delete this.storedChildren[name];
    this.foldedChildren.delete(name);
  }
  private saveChildren(): JsonRecord {
    const known = Array.from(this.children, ([name, child]) => [name, child.save()]);
    // Deserialized children are spread last, so their present state wins over a stored record of
    // the same name.
    return { ...copyJson(this.storedChildren), ...Object.fromEntries(known) };
  }
  isChildObjectFolded(name: string): boolean {
    return this.foldedChildren.has(name);
  }
  setChildObjectFolded(name: string, isFolded: boolean): void {
    if (isFolded) this.foldedChildren.add(name);
    else this.foldedChildren.delete(name);
  }
  private findChild(name: string): ObjectConfiguration | undefined {
    // Children are looked up in the default variant, whatever `variantName` is.
    const objects = this.definition?.defaultVariant.objects.objects;
    return objects?.find((object) => object.name === name)?.configuration;
  }

  save(): JsonRecord {
    const content = copyJson(this.content.toPlain() ?? {});
    // An object that came with `content` alone goes out in the same shape while its type is
    // unknown. Once the definition is found, the full form is written.
    if (this.hadOnlyContent && !this.definition) return { content };
    return {
      content,
      variant: this.variantName,
      animatable: this.animations.save(),
      overridesChildren: this.overridesChildren,
      childrenContent: this.saveChildren(),
      foldedChildren: [...this.foldedChildren],
    };
  }
  override saveForGame(): JsonRecord {
    // Deserializes the others.
    this.getChangedChildren();
    // Records that are still in `storedChildren` now have no child in the definition, so the game
    // doesn't get them, although save keeps them.
    const children = Array.from(this.children, ([name, child]) => [name, child.saveForGame()]);
    return {
      content: copyJson(this.content.toPlain() ?? {}),
      variant: this.variantName,
      animatable: this.animations.saveForGame(),
      overridesChildren:
        this.overridesChildren || this.isForcedToOverrideEventsBasedObjectChildrenConfiguration(),
      childrenContent: Object.fromEntries(children),
    };
  }
  load(data: JsonRecord): void {
    const content = readRecord(data, 'content');
    // One of the three keys is enough for the full form to be saved later, even if its value is
    // empty.
    this.hadOnlyContent = ['variant', 'animatable', 'childrenContent'].every((key) => !(key in data));
    // Destroys the former overrides before the new data brings its own under what may be the same
    // names.
    this.clearChildrenConfiguration();
    // Entries are deleted from this record as children are deserialized, so it has to be a copy or
    // the caller's data would lose them.
    this.storedChildren = copyJson(readRecord(data, 'childrenContent'));
    this.content.setPlain(copyJson(content));
    this.variantName = readString(data, 'variant');
    this.animations.loadMember(data, 'animatable');
    this.overridesChildren = readBoolean(data, 'overridesChildren');
    this.foldedChildren.clear();
    for (const name of readTexts(data, 'foldedChildren')) this.foldedChildren.add(name);
  }

  /**
   * The children, the content and the animations belong to this object and go with it; the
   * definition belongs to the project and is left alone.
   */
  protected override destroyChildren(): void {
    this.clearChildrenConfiguration();
    this.content.destroy();
    this.animations.destroy();
  }
}

/**
 * The values read static fields, so the map is made after the class. That is early enough for
 * getEdgeAnchorFromString, which reads it only when called. Left and top share MinEdge, right and
 * bottom MaxEdge, so one set of numbers serves both axes.
 */
const anchors = new Map([
  ['WindowLeft', CustomObjectConfiguration.MinEdge],
  ['WindowTop', CustomObjectConfiguration.MinEdge],
  ['WindowRight', CustomObjectConfiguration.MaxEdge],
  ['WindowBottom', CustomObjectConfiguration.MaxEdge],
  ['WindowCenter', CustomObjectConfiguration.Center],
  ['Proportional', CustomObjectConfiguration.Proportional],
]);
