/*
 * Holds a name and two coordinates that start at 0, and copies them to and from a plain record.
 * Loading overwrites the name as well, so Sprite sets only the coordinates of its origin and
 * center, which have to keep theirs.
 */
import { type JsonRecord, readNumber, readString } from '../../../serialization/json';
import { SerializableObject } from '../../../serialization/SerializableObject';
import type { PointData } from '../../../tables/savedFormat';

/** A point of an image, in its pixels. */
export class Point extends SerializableObject {
  x = 0;
  y = 0;

  constructor(public name = '') {
    super();
  }

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getX(): number {
    return this.x;
  }
  setX(x: number): void {
    this.x = x;
  }
  getY(): number {
    return this.y;
  }
  setY(y: number): void {
    this.y = y;
  }

  save(): PointData {
    return { name: this.name, x: this.x, y: this.y };
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    this.x = readNumber(data, 'x');
    this.y = readNumber(data, 'y');
  }
}
