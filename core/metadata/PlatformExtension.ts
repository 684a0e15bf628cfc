/*
 * Collects what an extension declares in maps keyed by full type, which the platform and its index
 * read afterwards. The add methods build the type from the namespace, store new metadata under it
 * and return that metadata for the caller to complete. The name and hasPrefix must therefore be
 * settled first, because types already stored don't follow a later change. Lookups of an unknown
 * object, behavior or effect give placeholder metadata instead of undefined. The static helpers
 * join and split full types without needing an extension.
 */
import { MapString, Vector, VectorString } from '../binding/collections';
import type { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import type { PropertyDescriptor } from '../properties/PropertyDescriptor';
import { BehaviorMetadata, type BehaviorTemplate, type SharedDataTemplate } from './BehaviorMetadata';
import { DependencyMetadata } from './DependencyMetadata';
import { EffectMetadata } from './EffectMetadata';
import { EventMetadata } from './EventMetadata';
import type { ExpressionMetadata } from './ExpressionMetadata';
import { InstructionMetadata } from './InstructionMetadata';
import { InstructionOrExpressionGroupMetadata } from './InstructionOrExpressionGroupMetadata';
import { InstructionsOwner } from './InstructionsOwner';
import { ObjectMetadata } from './ObjectMetadata';
import { unknownBehavior, unknownEffect, unknownObject } from './unknownMetadata';

const separator = '::';

/** Everything that an extension brings: objects, behaviors, effects, events, instructions and expressions. */
export class PlatformExtension extends InstructionsOwner {
  /**
   * What is declared directly on an extension belongs to no object, whereas ObjectMetadata has 1
   * here.
   */
  protected override readonly ownParametersCount = 0;
  /** Made with events, in the open project. */
  isOfProject = false;
  author = '';
  license = '';
  shortDescription = '';
  dimension = '';
  category = '';
  iconUrl = '';
  readonly tags = new VectorString();
  /** The types of most built-in extensions have no namespace: `Create`, `Sprite`... */
  hasPrefix = true;

  /** By type; the base of all objects has the empty one. */
  readonly objects = new Map<string, ObjectMetadata>();
  readonly behaviors = new Map<string, BehaviorMetadata>();
  readonly effects = new Map<string, EffectMetadata>();
  readonly events = new MapString<EventMetadata>();
  readonly groups = new Map<string, InstructionOrExpressionGroupMetadata>();
  readonly properties = new MapStringPropertyDescriptor();
  readonly dependencies = new Vector<DependencyMetadata>();
  readonly gameplayTestHelpers: Array<{ path: string; guide: string }> = [];
  /** Lifecycle functions of events-based extensions: the game calls them itself, so they aren't instructions. */
  readonly lifecycleFunctions: InstructionMetadata[] = [];

  get namespace(): string {
    // Worked out on each read from the current name: Jukebox gives Jukebox::, and an extension
    // without prefix gives an empty string, which leaves its types bare.
    return this.hasPrefix ? this.name + separator : '';
  }
  protected override get scope(): string {
    return this.namespace;
  }
  protected override expressionName(name: string): string {
    // Free expressions carry the namespace in their name, unlike those of an object, which are
    // found by the bare name, such as Pitch for Jukebox::Box.
    return this.namespace + name;
  }

  /** A copy with its own lifetime. The declarations are shared, since they no longer change. */
  clone(): PlatformExtension {
    // Object.assign copies the references of the maps and vectors, so an object added to either
    // extension shows up in both, while a plain field such as category can differ from then on.
    // The address is reset last, otherwise the copy would take over the one of the original.
    return Object.assign(new PlatformExtension(), this, { address: -1 });
  }

  setExtensionInformation(
    name: string,
    fullName: string,
    description: string,
    author: string,
    license: string,
  ): this {
    // Comes before the add methods: they read the name through the namespace at the moment they
    // are called.
    return Object.assign(this, { name, fullName, description, author, license });
  }
  getAuthor(): string {
    return this.author;
  }
  getShortDescription(): string {
    // The field keeps the text as declared, and it is localized on each read, so a change of
    // language needs no new declaration.
    return this.localize(this.shortDescription);
  }
  setShortDescription(description: string): this {
    this.shortDescription = description;
    return this;
  }
  /** `2D`, `3D`, `2D/3D`, or empty when it doesn't matter. */
  getDimension(): string {
    return this.dimension;
  }
  setDimension(dimension: string): this {
    this.dimension = dimension;
    return this;
  }
  getCategory(): string {
    return this.category;
  }
  setCategory(category: string): this {
    this.category = category;
    return this;
  }
  getTags(): VectorString {
    return this.tags;
  }
  /** Words separated by commas. */
  setTags(tags: string): this {
    // A new call replaces the former tags, in the same vector that getTags hands out.
    this.tags.clear();
    // Spaces around a tag and empty parts are dropped: "music, sound,," gives music and sound.
    for (const tag of tags.split(',')) if (tag.trim()) this.tags.push_back(tag.trim());
    return this;
  }
  setExtensionHelpPath(path: string): this {
    return this.setHelpPath(path);
  }
  getIconUrl(): string {
    return this.iconUrl;
  }
  setIconUrl(url: string): this {
    this.iconUrl = url;
    return this;
  }

  addInstructionOrExpressionGroupMetadata(name: string): InstructionOrExpressionGroupMetadata {
    const group = new InstructionOrExpressionGroupMetadata();
    // The key is the name without namespace, as the platform compares it with the name it is asked
    // for, both as declared and translated.
    this.groups.set(name, group);
    return group;
  }

  addObject(
    name: string,
    fullName: string,
    description: string,
    icon: string,
    configuration?: ObjectConfiguration,
  ): ObjectMetadata {
    // An empty name stays empty instead of becoming a lone namespace, which is how the base of all
    // objects gets the empty type. Box in Jukebox gives Jukebox::Box.
    const type = name && this.namespace + name;
    const metadata = new ObjectMetadata(this.namespace, configuration);
    // Declaring a type again replaces its metadata, but the type keeps its place in the order of
    // the map.
    this.objects.set(type, metadata);
    return this.describe(metadata, type, { fullName, description, icon });
  }
  addBehavior(
    name: string,
    fullName: string,
    defaultName: string,
    description: string,
    group: string,
    icon: string,
    _className: string,
    behavior: BehaviorTemplate,
    sharedData: SharedDataTemplate,
  ): BehaviorMetadata {
    const type = this.namespace + name;
    // The namespace goes along so that the behavior can build the types of its own instructions,
    // as it does for objects.
    const metadata = new BehaviorMetadata(this.namespace, behavior, sharedData);
    this.behaviors.set(type, metadata);
    return this.describe(metadata, type, { fullName, defaultName, description, group, icon });
  }
  addEffect(name: string): EffectMetadata {
    const type = this.namespace + name;
    const metadata = new EffectMetadata();
    this.effects.set(type, metadata);
    // Nothing but the type is known at this point; the caller completes the rest on the returned
    // metadata.
    return this.describe(metadata, type, {});
  }
  addEvent(name: string, fullName: string, description: string, group: string, icon: string): EventMetadata {
    const type = this.namespace + name;
    const metadata = new EventMetadata();
    this.events.set(type, metadata);
    return this.describe(metadata, type, { fullName, description, group, icon });
  }

  addLifecycleFunction(): InstructionMetadata {
    const metadata = new InstructionMetadata(this.namespace);
    // Kept in a list and not under a type, so a lookup of actions or conditions doesn't find it.
    this.lifecycleFunctions.push(metadata);
    return metadata;
  }

  /** Declares a property that each project using the extension sets. */
  registerProperty(name: string): PropertyDescriptor {
    return this.properties.getOrCreate(name);
  }
  getAllProperties(): MapStringPropertyDescriptor {
    return this.properties;
  }
  addDependency(): DependencyMetadata {
    const dependency = new DependencyMetadata();
    this.dependencies.push_back(dependency);
    return dependency;
  }
  getAllDependencies(): Vector<DependencyMetadata> {
    return this.dependencies;
  }
  /**
   * A script that is only exported for gameplay tests.
   * @param guide Markdown that tells agents what the script adds to the harness
   */
  addGameplayTestIncludeFile(path: string, guide: string): this {
    this.gameplayTestHelpers.push({ path, guide });
    return this;
  }

  getExtensionObjectsTypes(): VectorString {
    // A new vector of the keys: changing it leaves the declarations alone. The empty type is among
    // them when this extension declares the base of all objects.
    return new VectorString([...this.objects.keys()]);
  }
  getBehaviorsTypes(): VectorString {
    return new VectorString([...this.behaviors.keys()]);
  }
  getExtensionEffectTypes(): VectorString {
    return new VectorString([...this.effects.keys()]);
  }
  getAllEvents(): MapString<EventMetadata> {
    return this.events;
  }
  getObjectMetadata(type: string): ObjectMetadata {
    // Callers can chain on the result without checking for undefined. To tell whether the type
    // exists, they have to test for bad metadata, as MetadataProvider.isBadObjectMetadata does.
    return this.objects.get(type) ?? unknownObject();
  }
  getBehaviorMetadata(type: string): BehaviorMetadata {
    return this.behaviors.get(type) ?? unknownBehavior();
  }
  getEffectMetadata(type: string): EffectMetadata {
    return this.effects.get(type) ?? unknownEffect();
  }

  getAllActionsForObject(type: string): MapString<InstructionMetadata> {
    // An unknown type doesn't throw here: the collection is then the one of the placeholder. The
    // seven methods below work the same way.
    return this.getObjectMetadata(type).actions;
  }
  getAllConditionsForObject(type: string): MapString<InstructionMetadata> {
    return this.getObjectMetadata(type).conditions;
  }
  getAllExpressionsForObject(type: string): MapString<ExpressionMetadata> {
    return this.getObjectMetadata(type).expressions;
  }
  getAllStrExpressionsForObject(type: string): MapString<ExpressionMetadata> {
    return this.getObjectMetadata(type).strExpressions;
  }
  getAllActionsForBehavior(type: string): MapString<InstructionMetadata> {
    return this.getBehaviorMetadata(type).actions;
  }
  getAllConditionsForBehavior(type: string): MapString<InstructionMetadata> {
    return this.getBehaviorMetadata(type).conditions;
  }
  getAllExpressionsForBehavior(type: string): MapString<ExpressionMetadata> {
    return this.getBehaviorMetadata(type).expressions;
  }
  getAllStrExpressionsForBehavior(type: string): MapString<ExpressionMetadata> {
    return this.getBehaviorMetadata(type).strExpressions;
  }

  // --- Full types: "Extension::Object", "Extension::Behavior"

  static getNamespaceSeparator(): string {
    return separator;
  }
  static getBehaviorFullType(extensionName: string, behaviorName: string): string {
    // Adds the separator whatever hasPrefix says, since it gets a name and not an extension. It
    // therefore suits extensions whose types have a namespace.
    return extensionName + separator + behaviorName;
  }
  static getObjectFullType(extensionName: string, objectName: string): string {
    return extensionName + separator + objectName;
  }
  static getExtensionFromFullBehaviorType(type: string): string {
    return extensionPart(type);
  }
  static getExtensionFromFullObjectType(type: string): string {
    return extensionPart(type);
  }
  static getBehaviorNameFromFullBehaviorType(type: string): string {
    return ownPart(type);
  }
  static getObjectNameFromFullObjectType(type: string): string {
    return ownPart(type);
  }
}

/**
 * Jukebox::Box gives Jukebox, and Sprite gives an empty string. The check is needed because
 * splitting a text without separator returns the whole text as its first part, which would pass
 * Sprite off as an extension.
 */
const extensionPart = (type: string) => (type.includes(separator) ? (type.split(separator)[0] ?? '') : '');
/**
 * Jukebox::Box gives Box, and a type without namespace, such as Sprite, is returned whole. Of a
 * longer type such as Jukebox::Box::Pitch, it is the second part, Box.
 */
const ownPart = (type: string) => type.split(separator)[1] ?? type;
