/*
 * Represents polygons as ordered lists of corners, builds them, moves them and tests whether they
 * are convex. The last corner connects back to the first. Both ways of building go through from,
 * which creates its own corners, and adding to a polygon list uses it as well to make the copy.
 */
import { BoundObject } from '../../binding/BoundObject';
import { Vector } from '../../binding/collections';
import { removeAt } from '../../binding/namedList';
import { Vector2f, VectorVector2f } from './Vector2f';

/** A part of a collision mask. */
export class Polygon2d extends BoundObject {
  readonly vertices = new VectorVector2f();

  /** Around the point 0, 0. */
  static createRectangle(width: number, height: number): Polygon2d {
    // Half the size to each side: 10 by 6 gives corners from -5, -3 to 5, 3.
    const [x, y] = [width / 2, height / 2];
    return Polygon2d.from([
      { x: -x, y: -y },
      { x, y: -y },
      { x, y },
      { x: -x, y },
    ]);
  }
  static from(vertices: readonly { x: number; y: number }[]): Polygon2d {
    const polygon = new Polygon2d();
    for (const { x, y } of vertices) polygon.vertices.items.push(new Vector2f(x, y));
    return polygon;
  }

  getVertices(): VectorVector2f {
    return this.vertices;
  }
  /**
   * Shifts the corners in place, so whoever holds this polygon or its vertices sees the move.
   */
  move(x: number, y: number): void {
    for (const vertex of this.vertices.items) {
      vertex.x += x;
      vertex.y += y;
    }
  }
  /** Whether all corners turn the same way, once around: those of a star do so twice. */
  isConvex(): boolean {
    const { items } = this.vertices;
    const turns = items.map((corner, index) => {
      // The index -1 gives the last corner, and the remainder below leads from the last corner
      // back to the first.
      const before = items.at(index - 1) ?? corner;
      const after = items[(index + 1) % items.length] ?? corner;
      const [x1, y1, x2, y2] = [
        corner.x - before.x,
        corner.y - before.y,
        after.x - corner.x,
        after.y - corner.y,
      ];
      // The signed angle between the edges, from their cross and dot products. In the triangle 0,
      // 0; 4, 0; 0, 4, the edges 4, 0 and -4, 4 meet at the second corner: atan2(16, -16) is 135
      // degrees.
      return Math.atan2(x1 * y2 - y1 * x2, x1 * x2 + y1 * y2);
    });
    // A turn of 0 suits both directions, so a corner in the middle of a straight edge does no
    // harm.
    const isOneWay = turns.every((turn) => turn >= 0) || turns.every((turn) => turn <= 0);
    // Once around adds up to 2π and twice to 4π, so the limit of 3π lies between them with room
    // for rounding.
    const around = Math.abs(turns.reduce((sum, turn) => sum + turn, 0));
    return items.length >= 3 && isOneWay && around < 3 * Math.PI;
  }
}

/** It keeps copies of the polygons that callers add. */
export class VectorPolygon2d extends Vector<Polygon2d> {
  /**
   * The copy includes the corners, so moving the caller's polygon later leaves the one in the list
   * where it was.
   */
  override push_back(polygon: Polygon2d): void {
    super.push_back(Polygon2d.from(polygon.vertices.items));
  }
}

export function removeFromVectorPolygon2d(vector: VectorPolygon2d, index: number): void {
  removeAt(vector.items, index);
}
