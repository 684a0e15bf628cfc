/*
 * Keeps an ordered array of entities that are reached by index or by name, and leaves the making
 * of an entity to the subclass. Inserting and loading both go through makeEntity, while lookups,
 * moves and removals pass the same array to the named-list helpers.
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
import type { Project } from '../../project/Project';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { EventsBasedEntity } from './EventsBasedEntity';

/** The behaviors or the objects of an extension. */
export abstract class EventsBasedEntitiesList<Entity extends EventsBasedEntity> extends SerializableList {
  readonly entities: Entity[] = [];
  protected abstract makeEntity(): Entity;

  getCount(): number {
    return this.entities.length;
  }
  size(): number {
    return this.entities.length;
  }
  getAt(index: number): Entity {
    return itemAt(this.entities, index, 'behavior or object');
  }
  at(index: number): Entity {
    return this.getAt(index);
  }
  has(name: string): boolean {
    return positionOf(this.entities, name) >= 0;
  }
  get(name: string): Entity {
    return itemNamed(this.entities, name, 'behavior or object');
  }
  /**
   * Compares by identity, not by name, and gives -1 for an entity that is not in this list.
   */
  getPosition(entity: Entity): number {
    return this.entities.indexOf(entity);
  }
  insertNew(name: string, position: number): Entity {
    const entity = this.makeEntity();
    // Named before it is inserted, so the array does not hold it under the empty default name.
    entity.name = name;
    return insertAt(this.entities, entity, position);
  }
  move(from: number, to: number): void {
    moveItem(this.entities, from, to);
  }
  remove(name: string): void {
    removeNamed(this.entities, name);
  }

  save(): Json[] {
    return this.entities.map((entity) => entity.save());
  }
  load(data: Json, project?: Project): void {
    // The project is passed on for entities that need it, such as objects with variants.
    const entities = readItems(data, (item) => loaded(this.makeEntity(), item, project));
    replaceAllNamed(this.entities, entities);
  }

  protected override destroyChildren(): void {
    replaceAll(this.entities, []);
  }
}
