import type { ShapePoint } from '@core/tables/physicsShape2D';

/** Returns false for a polygon without an area, or with the same vertex twice. */
export function isPolygonConvex(vertices: readonly ShapePoint[]): boolean {
  const turns = vertices.map((vertex, index) => {
    const [before, after] = [vertices.at(index - 1)!, vertices[(index + 1) % vertices.length]!];
    return (vertex.x - before.x) * (after.y - vertex.y) - (vertex.y - before.y) * (after.x - vertex.x);
  });
  return (
    new Set(turns.map((turn) => turn > 0)).size === 1 &&
    turns.some((turn) => turn !== 0) &&
    new Set(vertices.map(({ x, y }) => `${x} ${y}`)).size === vertices.length
  );
}
