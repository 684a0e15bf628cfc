/*
 * Holds one easing curve as a name and four plain numbers, and converts it to and from its saved
 * record. The setters store what they get, and save and load use the same five members.
 */
import { type JsonRecord, readNumber, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import type { NamedEasingData } from '../../tables/savedFormat';

/** A cubic curve from (0, 0) to (1, 1) by its two control points, under a name for events. */
export class NamedEasing extends SerializableObject {
  name = '';
  x1 = 0.25;
  y1 = 0.1;
  x2 = 0.25;
  y2 = 1;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getX1(): number {
    return this.x1;
  }
  setX1(value: number): void {
    this.x1 = value;
  }
  getY1(): number {
    return this.y1;
  }
  setY1(value: number): void {
    this.y1 = value;
  }
  getX2(): number {
    return this.x2;
  }
  setX2(value: number): void {
    this.x2 = value;
  }
  getY2(): number {
    return this.y2;
  }
  setY2(value: number): void {
    this.y2 = value;
  }

  save(): NamedEasingData {
    return { name: this.name, x1: this.x1, y1: this.y1, x2: this.x2, y2: this.y2 };
  }
  /**
   * The fallbacks repeat the initial values of the fields, so a record without coordinates gives
   * the same curve as a new easing. Change both together.
   */
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    this.x1 = readNumber(data, 'x1', 0.25);
    this.y1 = readNumber(data, 'y1', 0.1);
    this.x2 = readNumber(data, 'x2', 0.25);
    this.y2 = readNumber(data, 'y2', 1);
  }
}
