/*
 * Keeps an ordered list of easings that can be reached by index or by name. Lookups search the
 * list itself, so there is no index by name to update when an easing is renamed. Loading builds
 * the new easings first and only then swaps the contents of the list.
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
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { NamedEasingData } from '../../tables/savedFormat';
import { NamedEasing } from './NamedEasing';

/** The easings that users drew for a project or an extension. */
export class NamedEasingsContainer extends SerializableList {
  readonly easings: NamedEasing[] = [];

  getNamedEasingsCount(): number {
    return this.easings.length;
  }
  getNamedEasingAt(index: number): NamedEasing {
    return itemAt(this.easings, index, 'easing');
  }
  hasNamedEasingNamed(name: string): boolean {
    return positionOf(this.easings, name) >= 0;
  }
  getNamedEasing(name: string): NamedEasing {
    return itemNamed(this.easings, name, 'easing');
  }
  /**
   * The name is set before the easing enters the list, and the curve starts with the defaults of
   * NamedEasing. Names are not compared here, so a caller that needs a unique one checks
   * hasNamedEasingNamed first.
   */
  insertNewNamedEasing(name: string, position: number): NamedEasing {
    const easing = new NamedEasing();
    easing.name = name;
    return insertAt(this.easings, easing, position);
  }
  removeNamedEasing(name: string): void {
    removeNamed(this.easings, name);
  }

  save(): NamedEasingData[] {
    return this.easings.map((easing) => easing.save());
  }
  load(data: Json): void {
    // If an item can't be read, this throws before the list is touched, so the old easings stay.
    const easings = readItems(data, (item) => loaded(new NamedEasing(), item));
    replaceAllNamed(this.easings, easings);
  }

  protected override destroyChildren(): void {
    replaceAll(this.easings, []);
  }
}
