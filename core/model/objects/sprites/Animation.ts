/*
 * Holds a named list of directions and converts it to and from saved data. An ordinary save and
 * one for the game differ only in how each direction is saved; the surrounding record is the same.
 */
import { itemAt, removeAt, replaceAll } from '../../../binding/namedList';
import { type JsonRecord, readBoolean, readList, readString } from '../../../serialization/json';
import { loaded, SerializableObject } from '../../../serialization/SerializableObject';
import type { AnimationData, DirectionData } from '../../../tables/savedFormat';
import { Direction } from './Direction';

/** An animation made of images: one direction, or one for each step of 45 degrees. */
export class Animation extends SerializableObject {
  /** May be empty. */
  name = '';
  readonly directions: Direction[] = [];
  hasMultipleDirections = false;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getDirectionsCount(): number {
    return this.directions.length;
  }
  /**
   * Adds new directions or removes the last ones until the count fits: going from 1 to 8 keeps the
   * first and adds seven. The flag for multiple directions isn't changed.
   */
  setDirectionsCount(count: number): void {
    while (this.directions.length < count) this.directions.push(new Direction());
    while (this.directions.length > count) removeAt(this.directions, this.directions.length - 1);
  }
  hasNoDirections(): boolean {
    return this.directions.length === 0;
  }
  getDirection(index: number): Direction {
    return itemAt(this.directions, index, 'direction');
  }
  /** Stores a copy. */
  setDirection(direction: Direction, index: number): void {
    // Goes through saved data into the direction already at the index, so that one keeps its
    // identity.
    this.getDirection(index).load(direction.save());
  }
  useMultipleDirections(): boolean {
    return this.hasMultipleDirections;
  }

  save(): AnimationData {
    return this.saveWith(this.directions.map((direction) => direction.save()));
  }
  saveForGame(): AnimationData {
    return this.saveWith(this.directions.map((direction) => direction.saveForGame()));
  }
  private saveWith(directions: DirectionData[]): AnimationData {
    return { name: this.name, useMultipleDirections: this.hasMultipleDirections, directions };
  }
  load(data: JsonRecord): void {
    // Read before any member is assigned, so a direction that fails to load leaves the animation
    // unchanged.
    const directions = readList(data, 'directions', (item) => loaded(new Direction(), item));
    this.name = readString(data, 'name');
    this.hasMultipleDirections = readBoolean(data, 'useMultipleDirections');
    replaceAll(this.directions, directions);
  }

  /**
   * Empties the list in place, as the array itself can't be reassigned.
   */
  protected override destroyChildren(): void {
    replaceAll(this.directions, []);
  }
}
