/*
 * Keeps the named variants of a custom object in an ordered array, reached by index or by name.
 * New variants enter through insertNewVariant, load or addMissing: load replaces the present
 * content, while addMissing keeps it and only appends. The array is emptied when the container is
 * destroyed.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  positionOf,
  removeNamed,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import type { Project } from '../../project/Project';
import { type Json, readItems, readString } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import { EventsBasedObjectVariant } from './EventsBasedObjectVariant';

/** The variants of a custom object that have a name: all but the default one. */
export class EventsBasedObjectVariantsContainer extends SerializableList {
  readonly variants: EventsBasedObjectVariant[] = [];

  getVariantsCount(): number {
    return this.variants.length;
  }
  getVariantAt(index: number): EventsBasedObjectVariant {
    return itemAt(this.variants, index, 'variant');
  }
  hasVariantNamed(name: string): boolean {
    return positionOf(this.variants, name) >= 0;
  }
  getVariant(name: string): EventsBasedObjectVariant {
    return itemNamed(this.variants, name, 'variant');
  }
  insertNewVariant(name: string, position: number): EventsBasedObjectVariant {
    const variant = new EventsBasedObjectVariant();
    // Set before inserting, since an empty name is the mark of the default variant.
    variant.name = name;
    return insertAt(this.variants, variant, position);
  }
  removeVariant(name: string): void {
    removeNamed(this.variants, name);
  }

  save(): Json[] {
    return this.variants.map((variant) => variant.save());
  }
  load(data: Json, project?: Project): void {
    const variants = readItems(data, (item) => loaded(new EventsBasedObjectVariant(), item, project));
    replaceAllNamed(this.variants, variants);
  }
  /** Adds those of the stored variants whose names are free. */
  addMissing(data: Json, project: Project): void {
    // Present variants win over stored ones. With A in the list and A and B in the data, A keeps
    // its current state and B is appended.
    const names = new Set(this.variants.map(({ name }) => name));
    // The items are taken as raw records, so that a name can be checked before a variant is
    // created for it.
    for (const item of readItems(data, (record) => record))
      if (!names.has(readString(item, 'name')))
        this.variants.push(loaded(new EventsBasedObjectVariant(), item, project));
  }

  protected override destroyChildren(): void {
    replaceAll(this.variants, []);
  }
}
