import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  type Named,
  positionOf,
  removeAt,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { type JsonRecord, readList, readRecord, readWithin } from '../../serialization/json';
import { loaded, type SerializableObject } from '../../serialization/SerializableObject';
import type { FolderOrItem } from './FolderOrItem';

/** Returns the serialized form of an item for the owner's record. */
export type SaveItem = (item: SerializableObject) => JsonRecord;

/** An ordered list of named items, which users arrange in folders: scenes, tests and the like. */
export class ItemsInFolders<
  Item extends Named & SerializableObject,
  Folder extends FolderOrItem<Item> = FolderOrItem<Item>,
> {
  readonly items: Item[] = [];

  constructor(
    /** The name of an item's kind in messages. */
    private readonly kind: string,
    private readonly make: () => Item,
    readonly rootFolder: Folder,
  ) {}

  has(name: string): boolean {
    return positionOf(this.items, name) >= 0;
  }
  get(name: string): Item {
    return itemNamed(this.items, name, this.kind);
  }
  getAt(index: number): Item {
    return itemAt(this.items, index, this.kind);
  }
  getPosition(name: string): number {
    return positionOf(this.items, name);
  }
  insertNew(name: string, position: number): Item {
    const item = this.make();
    item.name = name;
    this.rootFolder.insertItem(item, position);
    return insertAt(this.items, item, position);
  }
  /** The position is the one in the folder: among all items, the new one comes last. */
  insertNewInFolder(name: string, folder: Folder, position: number): Item {
    const item = this.make();
    item.name = name;
    folder.insertItem(item, position);
    this.items.push(item);
    return item;
  }
  move(from: number, to: number): void {
    moveItem(this.items, from, to);
  }
  remove(name: string): void {
    const position = positionOf(this.items, name);
    const item = this.items[position];
    if (!item) return;
    this.rootFolder.removeItem(item);
    removeAt(this.items, position);
  }

  /** These members are stored in the owner's record. */
  saveAs(key: string, saveItem: SaveItem = (item) => item.save()): JsonRecord {
    return {
      [key]: this.items.map(saveItem),
      [`${key}FolderStructure`]: this.rootFolder.save(),
    };
  }
  loadFrom(data: JsonRecord, key: string, project?: Project): void {
    const items = readList(data, key, (record) => loaded(this.make(), record, project));
    replaceAllNamed(this.items, items);
    const folderKey = `${key}FolderStructure`;
    const folders = readRecord(data, folderKey);
    readWithin(folderKey, () => this.rootFolder.load(folders, items));
  }
  destroy(): void {
    this.rootFolder.destroy();
    replaceAll(this.items, []);
  }
}
