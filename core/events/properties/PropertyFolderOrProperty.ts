/*
 * Fits the general tree of folders and items to properties: it supplies the two strings that the
 * base class asks for, and offers the base class's methods under names that speak of properties.
 * Arguments are passed on unchanged, so the base class decides what happens with a folder or an
 * unknown name.
 */
import { GroupingFolderOrItem } from '../GroupingFolderOrItem';
import type { NamedPropertyDescriptor } from './NamedPropertyDescriptor';

/** A folder of properties, or one property. */
export class PropertyFolderOrProperty extends GroupingFolderOrItem<NamedPropertyDescriptor> {
  protected get itemKey(): string {
    return 'propertyName';
  }
  /** The one that makes subgroups where editors show the properties. */
  protected get separator(): string {
    return ' > ';
  }

  getProperty(): NamedPropertyDescriptor {
    return this.getItem();
  }
  getPropertyChild(name: string): this {
    return this.getItemChild(name);
  }
  getPropertyNamed(name: string): this {
    return this.getItemNamed(name);
  }
  hasPropertyNamed(name: string): boolean {
    return this.hasItemNamed(name);
  }
  movePropertyFolderOrPropertyToAnotherFolder(node: this, folder: this, position: number): void {
    this.moveFolderOrItemToAnotherFolder(node, folder, position);
  }
}
