/*
 * Arranges objects in a folder tree, and offers the inherited operations under names that speak of
 * objects.
 */
import type { vnObject } from '../objects/vnObject';
import { FolderOrItem } from './FolderOrItem';

export class ObjectFolderOrObject extends FolderOrItem<vnObject> {
  static override readonly trackedName = 'ObjectFolderOrObject';

  /**
   * On loading, a stored node with this member is an object and one without it a folder, so
   * another key would turn saved objects into folders.
   */
  protected get itemKey(): string {
    return 'objectName';
  }

  /**
   * Throws on a folder, so check isFolder first.
   */
  getObject(): vnObject {
    return this.getItem();
  }
  getObjectChild(name: string): this {
    return this.getItemChild(name);
  }
  getObjectNamed(name: string): this {
    return this.getItemNamed(name);
  }
  hasObjectNamed(name: string): boolean {
    return this.hasItemNamed(name);
  }
  getOrCreateFolderChild(name: string): this {
    return this.getOrCreateChildFolder(name);
  }
  /**
   * Does nothing if the folder is the node itself or lies below it, or if the node is a root.
   */
  moveObjectFolderOrObjectToAnotherFolder(node: this, folder: this, position: number): void {
    this.moveFolderOrItemToAnotherFolder(node, folder, position);
  }
}
