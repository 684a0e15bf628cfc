import type { Point } from './Point';

/** An axis-aligned box, in the units of the space that it lives in. Methods that change it work in place. */
export class Rectangle {
  constructor(
    public left = 0,
    public top = 0,
    public right = 0,
    public bottom = 0,
    public zMin = 0,
    public zMax = 0,
  ) {}

  /** From two opposite corners, in any order. */
  static between(a: Point, b: Point): Rectangle {
    return new Rectangle(Math.min(a.x, b.x), Math.min(a.y, b.y), Math.max(a.x, b.x), Math.max(a.y, b.y));
  }

  /** The smallest box that holds all the others; null without any. */
  static around(boxes: Iterable<Rectangle>): Rectangle | null {
    let union: Rectangle | null = null;
    for (const box of boxes) union = union ? union.union(box) : box.clone();
    return union;
  }

  clone(): Rectangle {
    return new Rectangle(this.left, this.top, this.right, this.bottom, this.zMin, this.zMax);
  }

  width(): number {
    return this.right - this.left;
  }
  height(): number {
    return this.bottom - this.top;
  }
  depth(): number {
    return this.zMax - this.zMin;
  }
  centerX(): number {
    return (this.left + this.right) / 2;
  }
  centerY(): number {
    return (this.top + this.bottom) / 2;
  }
  center(): Point {
    return { x: this.centerX(), y: this.centerY() };
  }

  /** The point at a relative position: (0, 0) is the top left corner, (1, 1) the bottom right one. */
  pointAt({ x, y }: Point): Point {
    return { x: this.left + x * this.width(), y: this.top + y * this.height() };
  }

  union(other: Rectangle): this {
    this.left = Math.min(this.left, other.left);
    this.top = Math.min(this.top, other.top);
    this.right = Math.max(this.right, other.right);
    this.bottom = Math.max(this.bottom, other.bottom);
    this.zMin = Math.min(this.zMin, other.zMin);
    this.zMax = Math.max(this.zMax, other.zMax);
    return this;
  }

  grow(margin: number): this {
    this.left -= margin;
    this.top -= margin;
    this.right += margin;
    this.bottom += margin;
    return this;
  }

  /** The left and top edges belong to the box, the right and bottom edges don't. */
  containsPoint({ x, y }: Point): boolean {
    return this.left <= x && x < this.right && this.top <= y && y < this.bottom;
  }

  /** Edges included; depth is ignored. */
  contains(other: Rectangle): boolean {
    return (
      this.left <= other.left &&
      other.right <= this.right &&
      this.top <= other.top &&
      other.bottom <= this.bottom
    );
  }

  /** Boxes that only touch count; depth is ignored. */
  intersects(other: Rectangle): boolean {
    return (
      this.left <= other.right &&
      other.left <= this.right &&
      this.top <= other.bottom &&
      other.top <= this.bottom
    );
  }
}
