/*
 * Bundles what the instances of an object share: a configuration chosen by type, variables,
 * effects and behaviors. Behaviors come from two lists. Those that users added can be renamed and
 * removed and are saved in the project; those of the type are derived again on reading whenever
 * the type's set has changed. The configuration's fields are saved on the same level as the
 * object's own, and loading replaces the configuration only when the record names another type.
 */
import { VectorString } from '../../binding/collections';
import { itemNamed, positionOf, removeNamed, replaceAll } from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { type JsonRecord, readList, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import type { ObjectData } from '../../tables/savedFormat';
import { newUuid } from '../../tables/uuid';
import { Behavior } from '../behaviors/Behavior';
import { EffectsContainer } from '../effects/EffectsContainer';
import { Namings } from '../NameIndex';
import { defaultBehaviorsOf } from '../types';
import { VariablesContainer } from '../variables/VariablesContainer';
import { createConfiguration } from './createConfiguration';
import type { ObjectConfiguration } from './ObjectConfiguration';

/**
 * One counter for all objects: giving a name to one of them raises it, so a reader can tell that
 * names may have changed since it last looked.
 */
export const objectNamings = new Namings();

/** An object of a game: its instances share its configuration and behaviors. */
export class vnObject extends SerializableObject {
  static override readonly trackedName = 'vnObject';

  private ownName = '';
  configuration: ObjectConfiguration;
  readonly variables = new VariablesContainer(VariablesContainer.Object);
  readonly effects = new EffectsContainer();
  persistentUuid = newUuid();
  assetStoreId = '';
  resourcesPreloading = 'with-scene';
  /** The behaviors that users added. */
  private readonly ownBehaviors: Behavior[] = [];
  /** The default behaviors of the type, created lazily. */
  private readonly defaultBehaviors: Behavior[] = [];

  constructor(
    type = '',
    private project?: Project,
  ) {
    super();
    this.configuration = createConfiguration(type, project);
  }

  get name(): string {
    return this.ownName;
  }
  set name(name: string) {
    this.ownName = name;
    // Counts even when the name is the same as before. load also sets the name through here;
    // writing to ownName directly would bypass the counter.
    objectNamings.count++;
  }
  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  /**
   * The type is held by the configuration alone, so the two can't disagree. Changing it means
   * replacing the configuration, as loadConfiguration does.
   */
  get type(): string {
    return this.configuration.type;
  }
  getType(): string {
    return this.type;
  }
  getConfiguration(): ObjectConfiguration {
    return this.configuration;
  }
  getVariables(): VariablesContainer {
    return this.variables;
  }
  getEffects(): EffectsContainer {
    return this.effects;
  }
  getPersistentUuid(): string {
    return this.persistentUuid;
  }
  resetPersistentUuid(): this {
    // save writes this identifier and load keeps it, so an object loaded from another's record
    // shares it until this is called.
    this.persistentUuid = newUuid();
    return this;
  }
  ensurePersistentUuids(): void {
    this.variables.ensurePersistentUuids();
  }
  getAssetStoreId(): string {
    return this.assetStoreId;
  }
  setAssetStoreId(id: string): void {
    this.assetStoreId = id;
  }
  getResourcesPreloading(): string {
    return this.resourcesPreloading;
  }
  setResourcesPreloading(mode: string): void {
    this.resourcesPreloading = mode;
  }

  // --- Behaviors

  /** The behaviors that users added, then those that come with the type. */
  get behaviors(): Behavior[] {
    // Builds a new array at each read, so pushing to the result adds no behavior. The behaviors in
    // it are the object's own, and changes to them last.
    return [...this.ownBehaviors, ...this.followType()];
  }
  /** Which behaviors come with a type can change while the project is open. */
  private followType(): Behavior[] {
    const types = defaultBehaviorsOf(this.type);
    const { defaultBehaviors } = this;
    // Types are compared position by position, so another order counts as a change too. If the
    // type now brings 2 behaviors and the list holds 1, the lengths differ and both are made anew,
    // which drops the former one. When nothing has changed, the same behaviors are returned as
    // before.
    const isUpToDate =
      types.length === defaultBehaviors.length &&
      types.every(({ type }, index) => defaultBehaviors[index]?.type === type);
    if (!isUpToDate) {
      const { project } = this;
      const behaviors = types.map((names) =>
        Object.assign(new Behavior(), { ...names, project, isDefault: true }),
      );
      // Refills the same array, since it is the one returned below and kept for the next
      // comparison.
      replaceAll(defaultBehaviors, behaviors);
    }
    return defaultBehaviors;
  }
  getAllBehaviorNames(): VectorString {
    return new VectorString(this.behaviors.map((behavior) => behavior.name));
  }
  hasBehaviorNamed(name: string): boolean {
    return positionOf(this.behaviors, name) >= 0;
  }
  getBehavior(name: string): Behavior {
    return itemNamed(this.behaviors, name, 'behavior');
  }
  /**
   * The name is taken as given; a caller that needs it to be unique checks hasBehaviorNamed first.
   */
  addNewBehavior(project: Project, type: string, name: string): Behavior {
    const behavior = Object.assign(new Behavior(), { type, name, project });
    behavior.initializeContent();
    // A behavior type that the project itself defines passes on its network setting. For other
    // types the new behavior keeps the one that it has.
    const definition = project.findEventsBasedBehavior(type);
    if (definition) behavior.synchronizedOverNetwork = definition.synchronizedOverNetwork;
    this.ownBehaviors.push(behavior);
    return behavior;
  }
  /**
   * Does nothing if no behavior added by users has the old name, or if the new name is taken.
   * Those of the type count as taken names too, but can't be renamed themselves.
   */
  renameBehavior(oldName: string, newName: string): void {
    const behavior = this.ownBehaviors.find((candidate) => candidate.name === oldName);
    if (behavior && !this.hasBehaviorNamed(newName)) behavior.name = newName;
  }
  removeBehavior(name: string): void {
    // Behaviors of the type aren't in this list, so they can't be removed this way.
    removeNamed(this.ownBehaviors, name);
  }

  // --- Storage

  save(): JsonRecord {
    // Behaviors of the type are left out, since followType creates them again from the type.
    const data = {
      name: this.name,
      type: this.type,
      persistentUuid: this.persistentUuid,
      assetStoreId: this.assetStoreId,
      resourcesPreloading: this.resourcesPreloading,
      variables: this.variables.save(),
      effects: this.effects.save(),
      behaviors: this.ownBehaviors.map((behavior) => behavior.saveEntry()),
    };
    // The configuration's keys are copied over those above and would win, so a configuration must
    // not use a key such as `name` or `behaviors` for something else.
    return Object.assign(data, this.configuration.save());
  }
  /** Only what the game needs. The behaviors that come with the type are behaviors like any other there. */
  saveForGame(): JsonRecord & ObjectData {
    // Unlike save, this leaves out the asset store identifier and the preloading mode. Reading
    // `behaviors` also brings those of the type up to date before they are written.
    const data = {
      name: this.name,
      type: this.type,
      persistentUuid: this.persistentUuid,
      variables: this.variables.save(),
      effects: this.effects.save(),
      behaviors: this.behaviors.map((behavior) => behavior.saveEntry()),
    };
    return Object.assign(data, this.configuration.saveForGame());
  }

  load(data: JsonRecord, project = this.project): void {
    // Set before the rest, because loadConfiguration takes the project from the field. Without a
    // second argument, the present project stays.
    this.project = project;
    this.name = readString(data, 'name');
    // A missing or empty identifier is replaced by a new one, so a loaded object has one in any
    // case.
    this.persistentUuid = readString(data, 'persistentUuid') || newUuid();
    this.assetStoreId = readString(data, 'assetStoreId');
    this.resourcesPreloading = readString(data, 'resourcesPreloading', 'with-scene');
    this.variables.loadMember(data, 'variables');
    this.effects.loadMember(data, 'effects');
    // The new list is complete before the old one is replaced, so a behavior that fails to load
    // leaves the former ones in place.
    const behaviors = readList(data, 'behaviors', (item) => new Behavior().loadEntry(item, project));
    replaceAll(this.ownBehaviors, behaviors);
    this.loadConfiguration(data);
  }
  /** Editors hold on to the configuration: it stays the same while the type does. */
  private loadConfiguration(data: JsonRecord): void {
    // A record without a type counts as having the present one, and the configuration is then
    // kept.
    const type = readString(data, 'type', this.type);
    if (type !== this.type) {
      // After a change of type, a configuration obtained earlier is destroyed and must be fetched
      // again with getConfiguration.
      this.configuration.destroy();
      this.configuration = createConfiguration(type, this.project);
    }
    this.configuration.load(data, this.project);
  }

  protected override makeEmpty(): vnObject {
    // The constructor picks the configuration from these two, so an empty object starts with one
    // of the same type.
    return new vnObject(this.type, this.project);
  }
  protected override destroyChildren(): void {
    replaceAll(this.ownBehaviors, []);
    replaceAll(this.defaultBehaviors, []);
    this.variables.destroy();
    this.effects.destroy();
    this.configuration.destroy();
  }
}
