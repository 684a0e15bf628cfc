/*
 * Keeps an ordered list of object groups, which are found by name or by position. The groups are
 * made here, from a name, as a copy of another group or from saved data. Lookups return the stored
 * group itself, so a change to it is a change in the container.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { ObjectGroupData } from '../../tables/savedFormat';
import { ObjectGroup } from './ObjectGroup';

export class ObjectGroupsContainer extends SerializableList {
  static override readonly trackedName = 'ObjectGroupsContainer';

  readonly groups: ObjectGroup[] = [];

  count(): number {
    return this.groups.length;
  }
  has(name: string): boolean {
    return positionOf(this.groups, name) >= 0;
  }
  get(name: string): ObjectGroup {
    return itemNamed(this.groups, name, 'object group');
  }
  getAt(index: number): ObjectGroup {
    return itemAt(this.groups, index, 'object group');
  }
  /**
   * Negative when no group has the name, which is what `has` tests.
   */
  getPosition(name: string): number {
    return positionOf(this.groups, name);
  }
  insertNew(name: string, position: number): ObjectGroup {
    const group = new ObjectGroup();
    group.name = name;
    return insertAt(this.groups, group, position);
  }
  /** Stores a copy and returns it. */
  insert(group: ObjectGroup, position: number): ObjectGroup {
    return insertAt(this.groups, loaded(new ObjectGroup(), group.save()), position);
  }
  rename(oldName: string, newName: string): boolean {
    const group = this.groups.find((candidate) => candidate.name === oldName);
    // The present name of the group counts as taken too, so renaming 'A' to 'A' returns false.
    if (!group || this.has(newName)) return false;
    group.name = newName;
    return true;
  }
  move(from: number, to: number): void {
    moveItem(this.groups, from, to);
  }
  remove(name: string): void {
    removeNamed(this.groups, name);
  }
  clear(): void {
    replaceAll(this.groups, []);
  }

  save(): ObjectGroupData[] {
    return this.groups.map((group) => group.save());
  }
  load(data: Json): void {
    // All groups are built before the list is touched, so an item that fails to load leaves the
    // present groups in place.
    const groups = readItems(data, (item) => loaded(new ObjectGroup(), item));
    replaceAllNamed(this.groups, groups);
  }

  protected override destroyChildren(): void {
    this.clear();
  }
}
