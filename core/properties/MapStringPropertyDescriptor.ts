/*
 * Stores property descriptors under a name and writes that name into each descriptor on the way
 * in, so a descriptor taken from `getOrCreate` or passed to `set` carries its key.
 */
import { MapString } from '../binding/collections';
import { PropertyDescriptor } from './PropertyDescriptor';

/** Properties by name, in the order in which editors show them. */
export class MapStringPropertyDescriptor extends MapString<PropertyDescriptor> {
  getOrCreate(name: string): PropertyDescriptor {
    const existing = this.items.get(name);
    if (existing) return existing;
    const property = new PropertyDescriptor();
    this.set(name, property);
    return property;
  }
  override set(name: string, property: PropertyDescriptor): void {
    property.name = name;
    super.set(name, property);
  }
}
