import type { Named } from '../binding/namedList';
import { FolderOrItem } from '../model/folders/FolderOrItem';
import type { JsonRecord } from '../serialization/json';

export interface Grouped extends Named {
  /** The folder path to it, from the root. */
  group: string;
  /** Its place in the tree of the container that holds it. */
  node?: { followGroup(): void };
}

/** A tree in which an item's folder is also its group: moving it changes the group, and changing the group moves it. */
export abstract class GroupingFolderOrItem<Item extends Grouped> extends FolderOrItem<Item> {
  /** The separator between folders in a group name. */
  protected abstract get separator(): string;

  override setFolderName(name: string): void {
    super.setFolderName(name);
    this.groupItems();
  }
  override putIn(node: this, position: number): void {
    super.putIn(node, position);
    node.groupItems();
  }
  override removeFolderChild(folder: this): void {
    super.removeFolderChild(folder);
    this.groupItems();
  }

  /** Moves the item to the folders that its group names. Where it is there already, it keeps its position. */
  followGroup(): void {
    const { item, parent } = this;
    if (!item || !parent || item.group === parent.path) return;
    let root = parent;
    while (root.parent) root = root.parent;
    root.moveFolderOrItemToAnotherFolder(this, root.folderOf(item.group), Number.POSITIVE_INFINITY);
  }
  /** Files written by hand may have no tree: there, items go where their groups say. */
  override load(data: JsonRecord, items: readonly Item[]): void {
    if ('children' in data) super.load(data, items);
    else {
      this.destroyChildren();
      for (const item of items) this.folderOf(item.group).insertItem(item);
    }
  }
  private folderOf(group: string): this {
    const names = group.split(this.separator).filter((name) => name !== '');
    return names.reduce<this>((folder, name) => folder.getOrCreateChildFolder(name), this);
  }

  private get path(): string {
    if (!this.parent) return '';
    const { path } = this.parent;
    return path ? path + this.separator + this.folderName : this.folderName;
  }
  private groupItems(): void {
    if (this.item) {
      this.item.node = this;
      this.item.group = this.parent?.path ?? '';
    }
    for (const child of this.children) child.groupItems();
  }
}
