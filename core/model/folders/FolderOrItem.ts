import { BoundObject, nullObject } from '../../binding/BoundObject';
import { insertAt, itemAt, moveItem, type Named } from '../../binding/namedList';
import { type JsonRecord, readList, readString } from '../../serialization/json';

/**
 * A node of the folder tree of a container: a folder or an item. The container owns the tree and keeps every item in it
 * exactly once.
 */
export abstract class FolderOrItem<Item extends Named> extends BoundObject {
  parent?: this;
  readonly children: this[] = [];
  folderName = '';

  /** Without an item, it is a folder. */
  constructor(readonly item?: Item) {
    super();
  }

  /** The member of the stored tree that names an item. */
  protected abstract get itemKey(): string;

  isFolder(): boolean {
    return this.item === undefined;
  }
  isRootFolder(): boolean {
    return this.item === undefined && this.parent === undefined;
  }
  /** The parent of the root folder is the null object. */
  getParent(): this {
    return this.parent ?? nullObject(this.constructor as abstract new () => this);
  }
  isADescendantOf(folder: this): boolean {
    for (let node = this.parent; node; node = node.parent) if (node === folder) return true;
    return false;
  }

  getFolderName(): string {
    return this.folderName;
  }
  setFolderName(name: string): void {
    this.folderName = name;
  }
  getItem(): Item {
    if (!this.item) throw new Error(`The folder "${this.folderName}" is not a single item.`);
    return this.item;
  }

  // --- What a folder holds

  getChildrenCount(): number {
    return this.children.length;
  }
  getChildAt(index: number): this {
    return itemAt(this.children, index, 'folder or item');
  }
  getChildPosition(child: this): number {
    return this.children.indexOf(child);
  }
  getItemChild(name: string): this {
    return this.orNothing(this.children.find((child) => child.item?.name === name));
  }
  /** The node of the item of that name, at any depth. */
  getItemNamed(name: string): this {
    return this.orNothing(this.find((item) => item.name === name));
  }
  hasItemNamed(name: string): boolean {
    return this.find((item) => item.name === name) !== undefined;
  }
  private orNothing(node: this | undefined): this {
    return node ?? nullObject(this.constructor as abstract new () => this);
  }
  private find(isWanted: (item: Item) => boolean): this | undefined {
    if (this.item) return isWanted(this.item) ? this : undefined;
    for (const child of this.children) {
      const found = child.find(isWanted);
      if (found) return found;
    }
    return undefined;
  }
  /** The items below, in the order in which users see them. */
  *items(): Generator<Item> {
    if (this.item) yield this.item;
    for (const child of this.children) yield* child.items();
  }

  /** Every folder and item below, each folder before what it holds. */
  *descendants(): Generator<this> {
    for (const child of this.children) {
      yield child;
      yield* child.descendants();
    }
  }

  // --- Changes

  insertNewFolder(name: string, position: number): this {
    const folder = this.insertNode(position);
    folder.folderName = name;
    return folder;
  }
  getOrCreateChildFolder(name: string): this {
    const folder = this.children.find((child) => child.isFolder() && child.folderName === name);
    return folder ?? this.insertNewFolder(name, this.children.length);
  }
  moveChild(from: number, to: number): void {
    moveItem(this.children, from, to);
  }
  /** Moves a node with everything below it. A folder can't move into itself. */
  moveFolderOrItemToAnotherFolder(node: this, folder: this, position: number): void {
    if (node === folder || folder.isADescendantOf(node) || !node.parent) return;
    node.parent.takeOut(node);
    folder.putIn(node, position);
  }
  /** The folder's remaining children take its place. */
  removeFolderChild(folder: this): void {
    const position = this.children.indexOf(folder);
    if (position < 0 || !folder.isFolder()) return;
    const remaining = folder.children.splice(0);
    for (const node of remaining) node.parent = this;
    this.children.splice(position, 1, ...remaining);
    folder.destroy();
  }

  // --- For the container

  insertItem(item: Item, position = this.children.length): this {
    return this.insertNode(position, item);
  }
  removeItem(item: Item): void {
    const node = this.find((candidate) => candidate === item);
    node?.parent?.takeOut(node);
    node?.destroy();
  }
  takeOut(node: this): void {
    const position = this.children.indexOf(node);
    if (position >= 0) this.children.splice(position, 1);
  }
  putIn(node: this, position: number): void {
    node.parent = this;
    insertAt(this.children, node, position);
  }
  private insertNode(position: number, item?: Item): this {
    const node = new (this.constructor as new (item?: Item) => this)(item);
    this.putIn(node, position);
    return node;
  }

  save(): JsonRecord {
    if (this.item) return { [this.itemKey]: this.item.name };
    const children = this.children.map((child) => child.save());
    return this.folderName ? { folderName: this.folderName, children } : { children };
  }

  /** Arranges the items as stored. Those that the stored tree doesn't know go to the end. */
  load(data: JsonRecord, items: readonly Item[]): void {
    this.destroyChildren();
    const unplaced = new Set(items);
    const byName = new Map(items.map((item) => [item.name, item]));
    this.fill(data, (name) => {
      const item = byName.get(name);
      return item && unplaced.delete(item) ? item : undefined;
    });
    for (const item of unplaced) this.insertItem(item);
  }
  private fill(data: JsonRecord, take: (name: string) => Item | undefined): void {
    readList(data, 'children', (child) => {
      if (this.itemKey in child) {
        const name = readString(child, this.itemKey);
        const item = take(name);
        if (item) this.insertItem(item);
      } else {
        const folder = this.insertNewFolder(readString(child, 'folderName'), this.children.length);
        folder.fill(child, take);
      }
    });
  }

  protected override destroyChildren(): void {
    for (const child of this.children.splice(0)) child.destroy();
  }
}
