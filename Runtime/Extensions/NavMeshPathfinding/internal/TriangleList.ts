export type Corner = readonly [x: number, y: number, z: number];
/** Only what faces up can be walked on. By default, it faces where the order of its corners says. */
export type Facing = 'up' | 'down' | undefined;

/** Triangles in the space of the mesh, where Y is divided by a scale. */
export class TriangleList {
  /** Nine for each triangle. */
  readonly values: number[] = [];

  constructor(private readonly scaleY: number) {}

  /** It has to be convex. */
  addPolygon(corners: readonly Corner[], facing: Facing): void {
    for (let index = 2; index < corners.length; index++) {
      const [a, b, c] = [corners[0]!, corners[index - 1]!, corners[index]!];
      const upward = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0]);
      if (!Number.isFinite(upward + a[2] + b[2] + c[2])) continue;
      const isTurned = (facing === 'down' && upward > 0) || (facing === 'up' && upward < 0);
      for (const [x, y, z] of isTurned ? [a, c, b] : [a, b, c]) this.values.push(x, y / this.scaleY, z);
    }
  }
  addTriangles(
    values: ArrayLike<number>,
    facing: Facing,
    toScene = (x: number, y: number, z: number): Corner => [x, y, z],
  ): void {
    const cornerAt = (index: number) => toScene(values[index]!, values[index + 1]!, values[index + 2]!);
    for (let index = 0; index < values.length; index += 9)
      this.addPolygon([cornerAt(index), cornerAt(index + 3), cornerAt(index + 6)], facing);
  }
}
