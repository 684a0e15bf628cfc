import { BoundObject } from '../binding/BoundObject';
import { insertAt, positionOf, replaceAll } from '../model/namedList';
import { type JsonRecord, readList, readRecord } from '../serialization/json';
import type { SerializableObject } from '../serialization/SerializableObject';
import type { Grouped, GroupingFolderOrItem } from './GroupingFolderOrItem';

/** Items in the order in which they were made, and the tree in which people arrange them. */
export abstract class GroupedContainer<
  Item extends Grouped & SerializableObject,
  Folder extends GroupingFolderOrItem<Item>,
> extends BoundObject {
  protected abstract get items(): Item[];
  abstract readonly rootFolder: Folder;
  protected abstract makeItem(): Item;

  protected add(item: Item, position: number): Item {
    this.rootFolder.insertItem(item);
    return insertAt(this.items, item, position);
  }
  protected addInFolder(item: Item, folder: Folder, position: number): Item {
    folder.insertItem(item, position);
    this.items.push(item);
    return item;
  }
  protected removeItem(name: string): void {
    const position = positionOf(this.items, name);
    const [item] = position < 0 ? [] : this.items.splice(position, 1);
    if (!item) return;
    this.rootFolder.removeItem(item);
    item.destroy();
  }

  /** The members that hold the items and their tree in the record of the owner. */
  saveAs(key: string): JsonRecord {
    return {
      [key]: this.items.map((item) => item.save()),
      [`${key}FolderStructure`]: this.rootFolder.save(),
    };
  }
  loadFrom(data: JsonRecord, key: string): void {
    const items = readList(data, key, (record) => {
      const item = this.makeItem();
      item.load(record);
      return item;
    });
    const treeKey = `${key}FolderStructure`;
    // Files written by hand may have no tree: there the groups say where the items go.
    if (treeKey in data) this.rootFolder.load(readRecord(data, treeKey), items);
    else this.rootFolder.arrangeByGroup(items);
    replaceAll(this.items, items);
  }

  protected override destroyChildren(): void {
    this.rootFolder.destroy();
    replaceAll(this.items, []);
  }
}
