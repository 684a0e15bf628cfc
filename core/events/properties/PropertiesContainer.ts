import { Vector } from '../../binding/collections';
import { itemAt, itemNamed, positionOf } from '../../model/namedList';
import { GroupedContainer } from '../GroupedContainer';
import { NamedPropertyDescriptor } from './NamedPropertyDescriptor';
import { PropertyFolderOrProperty } from './PropertyFolderOrProperty';

/** The properties of a behavior or an object made of events. */
export class PropertiesContainer extends GroupedContainer<NamedPropertyDescriptor, PropertyFolderOrProperty> {
  readonly properties: NamedPropertyDescriptor[] = [];
  readonly rootFolder = new PropertyFolderOrProperty();

  getCount(): number {
    return this.properties.length;
  }
  getAt(index: number): NamedPropertyDescriptor {
    return itemAt(this.properties, index, 'property');
  }
  has(name: string): boolean {
    return positionOf(this.properties, name) >= 0;
  }
  get(name: string): NamedPropertyDescriptor {
    return itemNamed(this.properties, name, 'property');
  }
  getRootFolder(): PropertyFolderOrProperty {
    return this.rootFolder;
  }
  /** Folders come before what they hold. */
  getAllPropertyFolderOrProperty(): Vector<PropertyFolderOrProperty> {
    return new Vector([...this.rootFolder.descendants()]);
  }

  insertNew(name: string, position: number): NamedPropertyDescriptor {
    return this.add(this.makeItem().setName(name), position);
  }
  insertNewPropertyInFolder(
    name: string,
    folder: PropertyFolderOrProperty,
    position: number,
  ): NamedPropertyDescriptor {
    return this.addInFolder(this.makeItem().setName(name), folder, position);
  }
  remove(name: string): void {
    this.removeItem(name);
  }

  protected get items(): NamedPropertyDescriptor[] {
    return this.properties;
  }
  protected makeItem(): NamedPropertyDescriptor {
    return new NamedPropertyDescriptor();
  }
}
