/*
 * Keeps the objects of one owner in two structures that must agree: a flat list, which is searched
 * by name and saved in order, and a tree of folders over the same vnObject instances. Methods that
 * add, remove or transfer objects change both, while lookups by name go through an index over the
 * list. Loading builds the objects first, then the folders, which are given those objects. Groups
 * are held beside the two, and are saved and destroyed with them.
 */
import { Vector } from '../../binding/collections';
import {
  insertAt,
  itemAt,
  moveItem,
  positionOf,
  removeAt,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { type JsonRecord, readList, readRecord, readString, readWithin } from '../../serialization/json';
import { loaded, SerializableObject } from '../../serialization/SerializableObject';
import { ObjectFolderOrObject } from '../folders/ObjectFolderOrObject';
import { NameIndex } from '../NameIndex';
import { ObjectGroupsContainer } from './ObjectGroupsContainer';
import { objectNamings, vnObject } from './vnObject';

/** The objects of a project, a scene or a custom object, with their folders and groups. */
export class ObjectsContainer extends SerializableObject {
  static override readonly trackedName = 'ObjectsContainer';

  /** Whose objects these are. */
  static readonly Unknown = 0;
  static readonly Global = 1;
  static readonly Scene = 2;
  /** The children of a custom object. */
  static readonly Object = 3;
  /** The object parameters of a function. */
  static readonly Function = 4;

  /**
   * The index below is built over this very array, so it is edited in place and never swapped for
   * a new one.
   */
  readonly objects: vnObject[] = [];
  private readonly index = new NameIndex(this.objects, objectNamings);
  readonly rootFolder = new ObjectFolderOrObject();
  readonly groups = new ObjectGroupsContainer();

  constructor(readonly sourceType: number = ObjectsContainer.Unknown) {
    super();
  }

  getSourceType(): number {
    return this.sourceType;
  }
  getObjectsCount(): number {
    return this.objects.length;
  }
  findObject(name: string): vnObject | undefined {
    return this.index.find(name);
  }
  hasObjectNamed(name: string): boolean {
    return this.findObject(name) !== undefined;
  }
  getObject(name: string): vnObject {
    const object = this.findObject(name);
    if (!object) throw new RangeError(`There is no object named "${name}".`);
    return object;
  }
  getObjectAt(index: number): vnObject {
    return itemAt(this.objects, index, 'object');
  }
  getObjectGroups(): ObjectGroupsContainer {
    return this.groups;
  }
  getRootFolder(): ObjectFolderOrObject {
    return this.rootFolder;
  }
  /** Every folder and object, at any depth, in the order in which users see them. */
  getAllObjectFolderOrObjects(): Vector<ObjectFolderOrObject> {
    return new Vector([...this.rootFolder.descendants()]);
  }

  /**
   * One position serves both the root folder and the list.
   */
  insertNewObject(project: Project, type: string, name: string, position: number): vnObject {
    const object = this.makeObject(project, type, name);
    this.rootFolder.insertItem(object, position);
    return insertAt(this.objects, object, position);
  }
  /** The position is the one in the folder: in the container, the object comes last. */
  insertNewObjectInFolder(
    project: Project,
    type: string,
    name: string,
    folder: ObjectFolderOrObject,
    position: number,
  ): vnObject {
    const object = this.makeObject(project, type, name);
    folder.insertItem(object, position);
    this.objects.push(object);
    return object;
  }
  /**
   * The result is in no folder or list yet: both callers insert it.
   */
  private makeObject(project: Project, type: string, name: string): vnObject {
    const object = new vnObject(type, project);
    object.name = name;
    return object;
  }
  /**
   * Changes the order of the list only; the folders keep theirs.
   */
  moveObject(from: number, to: number): void {
    moveItem(this.objects, from, to);
  }
  removeObject(name: string): void {
    const position = positionOf(this.objects, name);
    const object = this.objects[position];
    if (!object) return;
    // The object leaves both structures, so that no folder keeps an entry for an object that the
    // list has lost.
    this.rootFolder.removeItem(object);
    removeAt(this.objects, position);
  }
  /** Moves an object, or a folder with everything in it. They stay the same objects. */
  moveObjectFolderOrObjectToAnotherContainerInFolder(
    node: ObjectFolderOrObject,
    target: ObjectsContainer,
    folder: ObjectFolderOrObject,
    position: number,
  ): void {
    // A folder can't go into itself or into one of its own descendants: the tree would become a
    // cycle, cut off from its root.
    if (node === folder || folder.isADescendantOf(node)) return;
    node.parent?.moveFolderOrItemToAnotherFolder(node, folder, position);
    if (target === this) return;
    // The objects must come from this container's list. With A, B and C here and D in the target,
    // moving a folder of A and C leaves B here and gives D, A, C there, whatever the position in
    // the folder.
    for (const object of node.items()) {
      this.objects.splice(this.objects.indexOf(object), 1);
      target.objects.push(object);
    }
    // Both arrays were changed directly, and a name found here before may now belong to the other
    // container.
    this.index.forget();
    target.index.forget();
  }

  /** These members are stored in the owner's record. */
  save(): JsonRecord {
    return {
      objects: this.objects.map((object) => object.save()),
      objectsFolderStructure: this.rootFolder.save(),
      objectsGroups: this.groups.save(),
    };
  }
  load(data: JsonRecord, project?: Project): void {
    // Read completely before anything is replaced: if an item fails to load, the current list
    // stays as it was.
    const objects = readList(data, 'objects', (item) =>
      loaded(new vnObject(readString(item, 'type'), project), item, project),
    );
    replaceAllNamed(this.objects, objects);
    this.index.forget();
    this.groups.loadMember(data, 'objectsGroups');
    // Folders come last because they are rebuilt from the objects read above.
    const folders = readRecord(data, 'objectsFolderStructure');
    readWithin('objectsFolderStructure', () => this.rootFolder.load(folders, objects));
  }

  protected override makeEmpty(): ObjectsContainer {
    return new ObjectsContainer(this.sourceType);
  }
  protected override destroyChildren(): void {
    this.rootFolder.destroy();
    this.groups.destroy();
    replaceAll(this.objects, []);
  }
}
