/*
 * Keeps the declared properties as a list and as a tree of folders, and leaves the work on both to
 * one ItemsInFolders. Changes have to go through the methods here, so that the list and the tree
 * can be kept in step.
 */
import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import { ItemsInFolders } from '../../model/folders/ItemsInFolders';
import type { JsonRecord } from '../../serialization/json';
import { NamedPropertyDescriptor } from './NamedPropertyDescriptor';
import { PropertyFolderOrProperty } from './PropertyFolderOrProperty';

/** The properties that users declare for a behavior or an object made of events. */
export class PropertiesContainer extends BoundObject {
  private readonly all = new ItemsInFolders(
    'property',
    () => new NamedPropertyDescriptor(),
    new PropertyFolderOrProperty(),
  );
  /**
   * The very list that `all` holds, not a copy. Fields are set in order, so this one must stay
   * below `all`.
   */
  readonly properties = this.all.items;

  getCount(): number {
    return this.properties.length;
  }
  getAt(index: number): NamedPropertyDescriptor {
    return this.all.getAt(index);
  }
  has(name: string): boolean {
    return this.all.has(name);
  }
  get(name: string): NamedPropertyDescriptor {
    return this.all.get(name);
  }
  getRootFolder(): PropertyFolderOrProperty {
    return this.all.rootFolder;
  }
  /** Folders come before what they hold. */
  getAllPropertyFolderOrProperty(): Vector<PropertyFolderOrProperty> {
    // Makes a new vector at each call: adding to it or removing from it doesn't change the
    // folders.
    return new Vector([...this.all.rootFolder.descendants()]);
  }

  insertNew(name: string, position: number): NamedPropertyDescriptor {
    return this.all.insertNew(name, position);
  }
  insertNewPropertyInFolder(
    name: string,
    folder: PropertyFolderOrProperty,
    position: number,
  ): NamedPropertyDescriptor {
    return this.all.insertNewInFolder(name, folder, position);
  }
  remove(name: string): void {
    this.all.remove(name);
  }

  /**
   * The caller picks the key, so one record can hold several containers.
   */
  saveAs(key: string): JsonRecord {
    return this.all.saveAs(key);
  }
  loadFrom(data: JsonRecord, key: string): void {
    this.all.loadFrom(data, key);
  }

  protected override destroyChildren(): void {
    this.all.destroy();
  }
}
