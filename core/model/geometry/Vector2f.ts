import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import { moveItem, removeAt } from '../../binding/namedList';

/** A position, or the corner of a polygon. */
export class Vector2f extends BoundObject {
  constructor(
    public x = 0,
    public y = 0,
  ) {
    super();
  }
}

/** Corners in order. It keeps copies of what callers add. */
export class VectorVector2f extends Vector<Vector2f> {
  override push_back(vertex: Vector2f): void {
    super.push_back(new Vector2f(vertex.x, vertex.y));
  }
  moveVector2fInVector(from: number, to: number): void {
    moveItem(this.items, from, to);
  }
}

export function removeFromVectorVector2f(vector: VectorVector2f, index: number): void {
  removeAt(vector.items, index);
}
