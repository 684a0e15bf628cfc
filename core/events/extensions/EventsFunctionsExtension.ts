/*
 * Holds an extension as plain texts plus containers for its variables, easings, tests, functions,
 * behaviors and objects, and turns the whole into JSON data and back. Containers are created once
 * with the extension, and loading refills them, so references to them stay valid. save() writes
 * the full record, from which serializeToExternal() drops two entries. load() reads that record
 * again, and update() wraps load() to carry over variants of custom objects that the new data
 * lacks.
 */
import { Vector, VectorString } from '../../binding/collections';
import { removeAt, replaceAll } from '../../binding/namedList';
import { DependencyMetadata } from '../../metadata/DependencyMetadata';
import { NamedEasingsContainer } from '../../model/easings/NamedEasingsContainer';
import { TestsContainer } from '../../model/tests/TestsContainer';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Project } from '../../project/Project';
import {
  type JsonRecord,
  readBoolean,
  readList,
  readRecord,
  readString,
  readTexts,
} from '../../serialization/json';
import { loaded, SerializableObject } from '../../serialization/SerializableObject';
import type { SerializerElement } from '../../serialization/SerializerElement';
import { EventsBasedBehaviorsList } from './EventsBasedBehaviorsList';
import { EventsBasedObjectsList } from './EventsBasedObjectsList';
import { EventsBasedObjectVariantHelper } from './EventsBasedObjectVariantHelper';
import { EventsFunctionsContainer } from './EventsFunctionsContainer';
import { SourceFileMetadata } from './SourceFileMetadata';

/** An extension that users make with events, inside a project. */
export class EventsFunctionsExtension extends SerializableObject {
  name = '';
  fullName = '';
  shortDescription = '';
  /** Markdown. */
  description = '';
  version = '';
  category = '';
  /** `2D`, `3D`, `2D/3D`, or empty where it makes no difference. */
  dimension = '';
  author = '';
  helpPath = '';
  iconUrl = '';
  previewIconUrl = '';
  /** Where it was installed from, and what it is called there; both empty when it was made here. */
  originName = '';
  originIdentifier = '';
  /** It brought JavaScript into the project, which the user hasn't agreed to run yet. */
  isUntrusted = false;
  readonly tags = new VectorString();
  readonly authorIds = new VectorString();
  readonly dependencies = new Vector<DependencyMetadata>();
  readonly sourceFiles = new Vector<SourceFileMetadata>();
  /**
   * Both variable containers are of the same class; the argument tells global variables of the
   * extension from those of a scene.
   */
  readonly globalVariables = new VariablesContainer(VariablesContainer.ExtensionGlobal);
  readonly sceneVariables = new VariablesContainer(VariablesContainer.ExtensionScene);
  readonly namedEasings = new NamedEasingsContainer();
  readonly tests = new TestsContainer();
  /**
   * Made without an argument, so the count of own parameters is 0: these functions are free and
   * have no object or behavior as their owner.
   */
  readonly eventsFunctions = new EventsFunctionsContainer();
  readonly behaviors = new EventsBasedBehaviorsList();
  readonly objects = new EventsBasedObjectsList();

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getFullName(): string {
    return this.fullName;
  }
  setFullName(fullName: string): void {
    this.fullName = fullName;
  }
  getShortDescription(): string {
    return this.shortDescription;
  }
  setShortDescription(description: string): void {
    this.shortDescription = description;
  }
  getDescription(): string {
    return this.description;
  }
  setDescription(description: string): void {
    this.description = description;
  }
  getVersion(): string {
    return this.version;
  }
  setVersion(version: string): void {
    this.version = version;
  }
  getCategory(): string {
    return this.category;
  }
  setCategory(category: string): void {
    this.category = category;
  }
  getDimension(): string {
    return this.dimension;
  }
  setDimension(dimension: string): void {
    this.dimension = dimension;
  }
  getAuthor(): string {
    return this.author;
  }
  setAuthor(author: string): void {
    this.author = author;
  }
  getHelpPath(): string {
    return this.helpPath;
  }
  setHelpPath(path: string): void {
    this.helpPath = path;
  }
  getIconUrl(): string {
    return this.iconUrl;
  }
  setIconUrl(url: string): void {
    this.iconUrl = url;
  }
  getPreviewIconUrl(): string {
    return this.previewIconUrl;
  }
  setPreviewIconUrl(url: string): void {
    this.previewIconUrl = url;
  }
  getOriginName(): string {
    return this.originName;
  }
  getOriginIdentifier(): string {
    return this.originIdentifier;
  }
  /**
   * The name decides whether save() writes an origin. With an empty name the identifier is left
   * out too, so the two should be set together.
   */
  setOrigin(name: string, identifier: string): void {
    this.originName = name;
    this.originIdentifier = identifier;
  }
  getTags(): VectorString {
    return this.tags;
  }
  getAuthorIds(): VectorString {
    return this.authorIds;
  }

  /**
   * Gives out the vector itself, so changes made to it are changes to the extension. The same goes
   * for the tags, author ids and source files.
   */
  getAllDependencies(): Vector<DependencyMetadata> {
    return this.dependencies;
  }
  addDependency(): DependencyMetadata {
    const dependency = new DependencyMetadata();
    this.dependencies.push_back(dependency);
    return dependency;
  }
  removeDependencyAt(index: number): void {
    removeAt(this.dependencies.items, index);
  }
  getAllSourceFiles(): Vector<SourceFileMetadata> {
    return this.sourceFiles;
  }
  addSourceFile(): SourceFileMetadata {
    const sourceFile = new SourceFileMetadata();
    this.sourceFiles.push_back(sourceFile);
    return sourceFile;
  }
  removeSourceFileAt(index: number): void {
    removeAt(this.sourceFiles.items, index);
  }

  getGlobalVariables(): VariablesContainer {
    return this.globalVariables;
  }
  getSceneVariables(): VariablesContainer {
    return this.sceneVariables;
  }
  getNamedEasings(): NamedEasingsContainer {
    return this.namedEasings;
  }
  getTests(): TestsContainer {
    return this.tests;
  }
  getEventsFunctions(): EventsFunctionsContainer {
    return this.eventsFunctions;
  }
  getEventsBasedBehaviors(): EventsBasedBehaviorsList {
    return this.behaviors;
  }
  getEventsBasedObjects(): EventsBasedObjectsList {
    return this.objects;
  }

  /** The format of extension files, which leaves out what is known of this copy. */
  serializeToExternal(element: SerializerElement): void {
    // The rest pattern collects each entry of save() except the two named ones. A new entry in
    // save() therefore also reaches extension files, unless its name is added here.
    const { origin, isUntrusted, ...data } = this.save();
    element.setPlain(data);
  }

  save(): JsonRecord {
    // Optional entries are spread from a condition: spreading an empty text or `false` adds no
    // key, so an extension without an origin has no `origin` entry, rather than an empty one.
    // Tests and functions are spread because they return records whose keys belong at this level,
    // while the other containers are stored under a key given here.
    return {
      name: this.name,
      fullName: this.fullName,
      shortDescription: this.shortDescription,
      description: this.description,
      version: this.version,
      category: this.category,
      dimension: this.dimension,
      author: this.author,
      authorIds: [...this.authorIds.items],
      tags: [...this.tags.items],
      helpPath: this.helpPath,
      iconUrl: this.iconUrl,
      previewIconUrl: this.previewIconUrl,
      ...(this.originName && { origin: { name: this.originName, identifier: this.originIdentifier } }),
      ...(this.isUntrusted && { isUntrusted: true }),
      dependencies: this.dependencies.items.map((dependency) => dependency.save()),
      sourceFiles: this.sourceFiles.items.map((sourceFile) => sourceFile.save()),
      globalVariables: this.globalVariables.save(),
      sceneVariables: this.sceneVariables.save(),
      namedEasings: this.namedEasings.save(),
      ...this.tests.save(),
      ...this.eventsFunctions.saveAs('eventsFunctions'),
      eventsBasedBehaviors: this.behaviors.save(),
      eventsBasedObjects: this.objects.save(),
    };
  }
  /**
   * Overwrites the current content, with keys that have to match those of save(). The project is
   * optional and is handed only to behaviors and objects. Calling this directly on an extension in
   * use loses the variants that the data lacks; update() is the way to keep them.
   */
  load(data: JsonRecord, project?: Project): void {
    const origin = readRecord(data, 'origin');
    this.name = readString(data, 'name');
    this.fullName = readString(data, 'fullName');
    this.shortDescription = readString(data, 'shortDescription');
    this.description = readString(data, 'description');
    this.version = readString(data, 'version');
    this.category = readString(data, 'category');
    this.dimension = readString(data, 'dimension');
    this.author = readString(data, 'author');
    this.helpPath = readString(data, 'helpPath');
    this.iconUrl = readString(data, 'iconUrl');
    this.previewIconUrl = readString(data, 'previewIconUrl');
    this.originName = readString(origin, 'name');
    this.originIdentifier = readString(origin, 'identifier');
    this.isUntrusted = readBoolean(data, 'isUntrusted');
    // The vectors are readonly fields that callers may hold, so their content is replaced and not
    // the vectors.
    replaceTexts(this.authorIds, readTexts(data, 'authorIds'));
    replaceTexts(this.tags, readTags(data));
    // The new list is built completely before the old items are replaced, so an error while
    // reading an item leaves the former dependencies in place. Source files below follow the same
    // order.
    const dependencies = readList(data, 'dependencies', (item) => loaded(new DependencyMetadata(), item));
    replaceAll(this.dependencies.items, dependencies);
    const sourceFiles = readList(data, 'sourceFiles', (item) => loaded(new SourceFileMetadata(), item));
    replaceAll(this.sourceFiles.items, sourceFiles);
    this.globalVariables.loadMember(data, 'globalVariables');
    this.sceneVariables.loadMember(data, 'sceneVariables');
    this.namedEasings.loadMember(data, 'namedEasings');
    // Gets the whole record instead of one member, as the counterpart of the spread
    // `tests.save()`.
    this.tests.load(data);
    this.eventsFunctions.loadFrom(data, 'eventsFunctions');
    this.behaviors.loadMember(data, 'eventsBasedBehaviors', project);
    this.objects.loadMember(data, 'eventsBasedObjects', project);
  }
  /** Loads another version. Variants that only the project has are kept: its objects use them. */
  update(data: JsonRecord, project: Project): void {
    // Has to come before load(), which replaces the content of the objects. The variants are kept
    // as saved data under the name of their object, so they don't depend on anything that loading
    // discards.
    const former = new Map(this.objects.entities.map(({ name, variants }) => [name, variants.save()]));
    this.load(data, project);
    for (const object of this.objects.entities) {
      // Variants are matched by the name of their object. An object that is new in this version
      // has no former ones and gets an empty list; those of an object that is gone are dropped. A
      // variant that is in both keeps the new data: if `Old` is in the data and `Mine` isn't, only
      // `Mine` is added.
      object.variants.addMissing(former.get(object.name) ?? [], project);
      // Comes after the former variants are back, because they were made for the earlier children
      // of the object and have to be adapted to the present ones.
      EventsBasedObjectVariantHelper.complyVariantsToEventsBasedObject(project, object);
    }
  }

  /**
   * The containers were created by the fields above and belong to this extension, so they are
   * destroyed along with it. A new container field needs its own line here.
   */
  protected override destroyChildren(): void {
    this.dependencies.destroy();
    this.sourceFiles.destroy();
    this.globalVariables.destroy();
    this.sceneVariables.destroy();
    this.namedEasings.destroy();
    this.tests.destroy();
    this.eventsFunctions.destroy();
    this.behaviors.destroy();
    this.objects.destroy();
  }
}

function replaceTexts(vector: VectorString, texts: string[]): void {
  // An infinite count is cut down to the length of the array, so each old text goes and the new
  // ones take their place in the same array. With no new texts it ends up empty.
  vector.items.splice(0, Number.POSITIVE_INFINITY, ...texts);
}

/** Some files have all tags in one text. */
function readTags(data: JsonRecord): string[] {
  const { tags } = data;
  // A list, or a missing entry, goes the usual way. Only a single text is split and put in lower
  // case here.
  if (typeof tags !== 'string') return readTexts(data, 'tags');
  // `Platformer, movement, ` splits into three parts, which become `platformer`, `movement` and an
  // empty text after trimming. The filter below drops the empty one, so a comma at the end or an
  // empty text adds no tag.
  const words = tags.split(',').map((tag) => tag.trim().toLowerCase());
  return words.filter(Boolean);
}
