/*
 * Keeps all parts of a game in one tree and turns that tree into a plain record and back. Scenes,
 * external layouts and external events live in three folder-aware containers, and most methods for
 * them just forward there; extensions sit in a bare array that the `namedList` helpers work on.
 * Plain options come from the base class. Loading fills settings and resources first, then
 * extensions, then whatever is loaded with the project at hand, so the order of those steps
 * matters. Saving builds one record, in which the caller may decide how the larger items are
 * serialized.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
  replaceAllNamed,
} from '../binding/namedList';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { NamedEasingsContainer } from '../model/easings/NamedEasingsContainer';
import { ExternalEventsFolderOrExternalEvents } from '../model/folders/ExternalEventsFolderOrExternalEvents';
import { ExternalLayoutFolderOrExternalLayout } from '../model/folders/ExternalLayoutFolderOrExternalLayout';
import { ItemsInFolders, type SaveItem } from '../model/folders/ItemsInFolders';
import { LayoutFolderOrLayout } from '../model/folders/LayoutFolderOrLayout';
import { getSafeName, isNameSafe } from '../model/names';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { ResourcesContainer } from '../model/resources/ResourcesContainer';
import { TestsContainer } from '../model/tests/TestsContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import {
  type JsonRecord,
  readAllLevels,
  readItems,
  readList,
  readRecord,
  readString,
  readWithin,
} from '../serialization/json';
import { loaded } from '../serialization/SerializableObject';
import type { SerializerElement } from '../serialization/SerializerElement';
import { engineVersion } from '../tables/engineVersion';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExtensionProperties } from './ExtensionProperties';
import { ExternalEvents } from './ExternalEvents';
import { ExternalLayout } from './ExternalLayout';
import { Layout } from './Layout';
import { LoadingScreen } from './LoadingScreen';
import { PlatformSpecificAssets } from './PlatformSpecificAssets';
import { ProjectSettings } from './ProjectSettings';
import { Watermark } from './Watermark';
import { WholeProjectDiagnosticReport } from './WholeProjectDiagnosticReport';

/** The root of a game's data. */
export class Project extends ProjectSettings {
  static override readonly trackedName = 'Project';

  /**
   * The bare name inside is the imported function, not this method: a static method is reachable
   * only through its class, so there is no recursion. The same goes for `getSafeName`.
   */
  static isNameSafe(name: string): boolean {
    return isNameSafe(name);
  }
  static getSafeName(name: string): string {
    return getSafeName(name);
  }

  /**
   * Each of these three containers gets a label, a factory for new items and a root folder of the
   * matching type. They must stay above the lists that are read from them, because fields are
   * initialized in the order they are written.
   */
  private readonly scenes = new ItemsInFolders('scene', () => new Layout(), new LayoutFolderOrLayout());
  private readonly externalLayoutsInFolders = new ItemsInFolders(
    'external layout',
    () => new ExternalLayout(),
    new ExternalLayoutFolderOrExternalLayout(),
  );
  private readonly externalEventsInFolders = new ItemsInFolders(
    'external events',
    () => new ExternalEvents(),
    new ExternalEventsFolderOrExternalEvents(),
  );
  /**
   * These three are the containers' own arrays, not copies. The reference is taken once, at
   * construction, so a container has to change its array in place for them to stay current.
   */
  readonly layouts = this.scenes.items;
  readonly externalLayouts = this.externalLayoutsInFolders.items;
  readonly externalEvents = this.externalEventsInFolders.items;
  /**
   * The array stays the same for the life of the project; loading and destroying change its
   * contents only.
   */
  readonly extensions: EventsFunctionsExtension[] = [];
  readonly objects = new ObjectsContainer(ObjectsContainer.Global);
  readonly variables = new VariablesContainer(VariablesContainer.Global);
  readonly resources = new ResourcesContainer(ResourcesContainer.Global);
  readonly namedEasings = new NamedEasingsContainer();
  readonly tests = new TestsContainer();
  readonly loadingScreen = new LoadingScreen();
  /** Refactorings change them all: editors may keep a former one to restore. */
  readonly loadingScreens = [this.loadingScreen];
  readonly watermark = new Watermark();
  readonly platformSpecificAssets = new PlatformSpecificAssets();
  readonly extensionProperties = new ExtensionProperties();
  /** The scene that the game starts with; without one, the first in the list. */
  firstLayout = '';
  /** The scene that every preview starts with, if any. */
  previewLayout = '';
  /** As `save` writes it. Another one than this version's own only while it stands for a newer save: in an autosave. */
  savedWithVersion = engineVersion;
  /**
   * Not part of what `save` writes, and `load` doesn't touch it.
   */
  readonly diagnosticReport = new WholeProjectDiagnosticReport();

  /**
   * Doesn't depend on the project: any project gets its platform from the same static call.
   */
  getCurrentPlatform(): JsPlatform {
    return JsPlatform.get();
  }
  /**
   * Hands out the container itself, as the getters below do down to the diagnostic report. A
   * change made through it is a change to the project.
   */
  getObjects(): ObjectsContainer {
    return this.objects;
  }
  getVariables(): VariablesContainer {
    return this.variables;
  }
  getResourcesManager(): ResourcesContainer {
    return this.resources;
  }
  getNamedEasings(): NamedEasingsContainer {
    return this.namedEasings;
  }
  getTests(): TestsContainer {
    return this.tests;
  }
  getLoadingScreen(): LoadingScreen {
    return this.loadingScreen;
  }
  getWatermark(): Watermark {
    return this.watermark;
  }
  getPlatformSpecificAssets(): PlatformSpecificAssets {
    return this.platformSpecificAssets;
  }
  getExtensionProperties(): ExtensionProperties {
    return this.extensionProperties;
  }
  getWholeProjectDiagnosticReport(): WholeProjectDiagnosticReport {
    return this.diagnosticReport;
  }

  // --- Scenes

  getFirstLayout(): string {
    return this.firstLayout;
  }
  /**
   * Stores the name without looking it up among the scenes, so it can be set before the scene
   * exists. The same holds for the preview scene.
   */
  setFirstLayout(name: string): void {
    this.firstLayout = name;
  }
  getPreviewLayout(): string {
    return this.previewLayout;
  }
  setPreviewLayout(name: string): void {
    this.previewLayout = name;
  }
  getLayoutsRootFolder(): LayoutFolderOrLayout {
    return this.scenes.rootFolder;
  }
  getLayoutsCount(): number {
    return this.layouts.length;
  }
  getLayoutAt(index: number): Layout {
    return this.scenes.getAt(index);
  }
  hasLayoutNamed(name: string): boolean {
    return this.scenes.has(name);
  }
  getLayout(name: string): Layout {
    return this.scenes.get(name);
  }
  getLayoutPosition(name: string): number {
    return this.scenes.getPosition(name);
  }
  insertNewLayout(name: string, position: number): Layout {
    return this.scenes.insertNew(name, position);
  }
  moveLayout(from: number, to: number): void {
    this.scenes.move(from, to);
  }
  removeLayout(name: string): void {
    this.scenes.remove(name);
  }

  // --- External layouts

  getExternalLayoutsRootFolder(): ExternalLayoutFolderOrExternalLayout {
    return this.externalLayoutsInFolders.rootFolder;
  }
  getExternalLayoutsCount(): number {
    return this.externalLayouts.length;
  }
  getExternalLayoutAt(index: number): ExternalLayout {
    return this.externalLayoutsInFolders.getAt(index);
  }
  hasExternalLayoutNamed(name: string): boolean {
    return this.externalLayoutsInFolders.has(name);
  }
  getExternalLayout(name: string): ExternalLayout {
    return this.externalLayoutsInFolders.get(name);
  }
  insertNewExternalLayout(name: string, position: number): ExternalLayout {
    return this.externalLayoutsInFolders.insertNew(name, position);
  }
  removeExternalLayout(name: string): void {
    this.externalLayoutsInFolders.remove(name);
  }

  // --- External events

  getExternalEventsRootFolder(): ExternalEventsFolderOrExternalEvents {
    return this.externalEventsInFolders.rootFolder;
  }
  getExternalEventsCount(): number {
    return this.externalEvents.length;
  }
  getExternalEventsAt(index: number): ExternalEvents {
    return this.externalEventsInFolders.getAt(index);
  }
  hasExternalEventsNamed(name: string): boolean {
    return this.externalEventsInFolders.has(name);
  }
  getExternalEvents(name: string): ExternalEvents {
    return this.externalEventsInFolders.get(name);
  }
  insertNewExternalEvents(name: string, position: number): ExternalEvents {
    return this.externalEventsInFolders.insertNew(name, position);
  }
  removeExternalEvents(name: string): void {
    this.externalEventsInFolders.remove(name);
  }

  // --- Extensions made of events

  getEventsFunctionsExtensionsCount(): number {
    return this.extensions.length;
  }
  getEventsFunctionsExtensionAt(index: number): EventsFunctionsExtension {
    return itemAt(this.extensions, index, 'extension');
  }
  hasEventsFunctionsExtensionNamed(name: string): boolean {
    // `positionOf` answers with a negative number when no extension has the name, so position 0
    // counts as found.
    return positionOf(this.extensions, name) >= 0;
  }
  getEventsFunctionsExtension(name: string): EventsFunctionsExtension {
    return itemNamed(this.extensions, name, 'extension');
  }
  /**
   * Callers must be ready for the negative result that stands for an unknown name, unlike with
   * `getEventsFunctionsExtension`, which looks for the item itself.
   */
  getEventsFunctionsExtensionPosition(name: string): number {
    return positionOf(this.extensions, name);
  }
  insertNewEventsFunctionsExtension(name: string, position: number): EventsFunctionsExtension {
    const extension = new EventsFunctionsExtension();
    // The name is set before the extension enters the list, so the list doesn't hold it under its
    // initial name even for a moment.
    extension.name = name;
    return insertAt(this.extensions, extension, position);
  }
  moveEventsFunctionsExtension(from: number, to: number): void {
    moveItem(this.extensions, from, to);
  }
  removeEventsFunctionsExtension(name: string): void {
    removeNamed(this.extensions, name);
  }
  /** Takes a list of extensions. One that the project has by the same name is updated. */
  unserializeAndInsertExtensionsFrom(element: SerializerElement): void {
    // Each entry is loaded into a fresh extension and kept together with its raw data. The fresh
    // one tells the name, and joins the list if that name is new; the raw data is what `update`
    // needs if it isn't.
    const added = readItems(element.toPlain(), (data) => [this.loadExtension(data), data] as const);
    for (const [extension, data] of added) {
      // With A and B in the project, an element that brings B and C updates B and appends C, which
      // gives A, B, C. The search runs again for each entry, so a second entry with the name C
      // would update the one just added.
      const former = this.extensions.find(({ name }) => name === extension.name);
      if (!former) this.extensions.push(extension);
      else {
        // Updating in place keeps the former object and its position in the list, so references
        // that others hold to it go on pointing at the project's extension.
        former.update(data, this);
        // Only its name was needed. It never entered the list, so nothing else would dispose of
        // it.
        extension.destroy();
      }
    }
  }
  /**
   * The result isn't in the list yet: `load` replaces the whole list with such extensions, while
   * the insertion above decides one by one.
   */
  private loadExtension(data: JsonRecord): EventsFunctionsExtension {
    return loaded(new EventsFunctionsExtension(), data, this);
  }

  /** By the full type, such as `Extension::Object`. */
  findEventsBasedObject(type: string): EventsBasedObject | undefined {
    // `Fire::Bullet` gives `Fire` and `Bullet`. A type without `::`, such as `Sprite`, leaves
    // `name` undefined, which equals no object's name. Parts after a second `::` are ignored.
    const [extensionName, name] = type.split('::');
    const extension = this.extensions.find((candidate) => candidate.name === extensionName);
    // An unknown extension and an unknown object both end as undefined; callers can't tell which
    // of the two was missing.
    return extension?.objects.entities.find((object) => object.name === name);
  }
  hasEventsBasedObject(type: string): boolean {
    return this.findEventsBasedObject(type) !== undefined;
  }
  /**
   * For callers that know the type exists. Where it may not, `findEventsBasedObject` gives
   * undefined instead of throwing.
   */
  getEventsBasedObject(type: string): EventsBasedObject {
    const object = this.findEventsBasedObject(type);
    if (!object) throw new RangeError(`No extension of the project has the object "${type}".`);
    return object;
  }
  /**
   * Splits the type as `findEventsBasedObject` does, but searches the behaviors. The two lists are
   * separate, so an object and a behavior of one extension can share a name and each is still
   * found by its own method.
   */
  findEventsBasedBehavior(type: string): EventsBasedBehavior | undefined {
    const [extensionName, name] = type.split('::');
    const extension = this.extensions.find((candidate) => candidate.name === extensionName);
    return extension?.behaviors.entities.find((behavior) => behavior.name === name);
  }
  hasEventsBasedBehavior(type: string): boolean {
    return this.findEventsBasedBehavior(type) !== undefined;
  }
  getEventsBasedBehavior(type: string): EventsBasedBehavior {
    const behavior = this.findEventsBasedBehavior(type);
    if (!behavior) throw new RangeError(`No extension of the project has the behavior "${type}".`);
    return behavior;
  }

  // --- Storage

  save(): JsonRecord {
    // Every item saves itself in full here, so the record is complete without further work by the
    // caller.
    return this.saveWith((item) => item.save());
  }
  /** The caller serializes the scenes, external events, external layouts and extensions. */
  saveWith(saveItem: SaveItem): JsonRecord {
    // The order of the keys is also their order in the JSON text. Objects and tests are spread
    // into the top level, so their keys must differ from the others here: of two equal keys, the
    // later one wins. `saveItem` has to ignore further arguments, since `map` also passes it the
    // index and the list.
    return {
      vnVersion: this.savedWithVersion,
      firstLayout: this.firstLayout,
      previewLayout: this.previewLayout,
      properties: {
        ...this.saveSettings(),
        loadingScreen: this.loadingScreen.save(),
        watermark: this.watermark.save(),
        platformSpecificAssets: this.platformSpecificAssets.save(),
        extensionProperties: this.extensionProperties.save(),
      },
      resources: this.resources.save(),
      ...this.objects.save(),
      variables: this.variables.save(),
      namedEasings: this.namedEasings.save(),
      ...this.tests.save(),
      ...this.scenes.saveAs('layouts', saveItem),
      ...this.externalEventsInFolders.saveAs('externalEvents', saveItem),
      ...this.externalLayoutsInFolders.saveAs('externalLayouts', saveItem),
      eventsFunctionsExtensions: this.extensions.map(saveItem),
    };
  }
  /**
   * Every reader in here has to accept a missing key, because `loadSafely` calls this with an
   * empty record to clear the project. `vnVersion` is not read, so `savedWithVersion` stays as it
   * was.
   */
  load(data: JsonRecord): void {
    this.firstLayout = readString(data, 'firstLayout');
    this.previewLayout = readString(data, 'previewLayout');
    const properties = readRecord(data, 'properties');
    readWithin('properties', () => {
      this.loadSettings(properties);
      // The key is both the name of the field and the name in the record: `watermark` makes
      // `this.watermark` load the member `watermark` of `properties`.
      for (const key of storedProperties) this[key].loadMember(properties, key);
    });
    this.resources.loadMember(data, 'resources');
    // Extensions come before the global objects, scenes, external events and external layouts.
    // Those are loaded with the project as an argument, and through it can look up object and
    // behavior types that the extensions define. Moved further down, this would leave them with
    // the former extensions, or with none.
    const extensions = readList(data, 'eventsFunctionsExtensions', (item) => this.loadExtension(item));
    replaceAllNamed(this.extensions, extensions);
    // Gets the whole record rather than one member, because `saveWith` spreads the objects' keys
    // into the top level. The tests below are read the same way.
    this.objects.load(data, this);
    this.variables.loadMember(data, 'variables');
    this.namedEasings.loadMember(data, 'namedEasings');
    this.tests.load(data);
    this.scenes.loadFrom(data, 'layouts', this);
    this.externalEventsInFolders.loadFrom(data, 'externalEvents', this);
    this.externalLayoutsInFolders.loadFrom(data, 'externalLayouts', this);
  }
  /**
   * A project is loaded while it is new. Damaged data leaves it empty: to load everything twice, only to find
   * damage first, would cost too much.
   */
  protected override loadSafely(data: JsonRecord): void {
    try {
      readAllLevels(() => this.load(data));
    } catch (error) {
      // Damage can turn up late: when a scene fails, the settings, resources, extensions and
      // global objects have already been replaced. Loading an empty record drops them, and the
      // first error then goes on to the caller.
      this.load({});
      throw error;
    }
  }

  /**
   * A new container among the fields has to be destroyed here as well, unless its name is in
   * `storedProperties`, which the loop below covers.
   */
  protected override destroyChildren(): void {
    for (const container of [this.scenes, this.externalLayoutsInFolders, this.externalEventsInFolders])
      container.destroy();
    replaceAll(this.extensions, []);
    this.objects.destroy();
    this.variables.destroy();
    this.resources.destroy();
    this.namedEasings.destroy();
    this.tests.destroy();
    for (const key of storedProperties) this[key].destroy();
    this.diagnosticReport.destroy();
  }
}

/**
 * Drives both loading and destroying. `saveWith` names the same four by hand, so an addition
 * belongs in both places. `as const` keeps the literal names, without which `this[key]` would have
 * no type.
 */
const storedProperties = [
  'loadingScreen',
  'watermark',
  'platformSpecificAssets',
  'extensionProperties',
] as const;
