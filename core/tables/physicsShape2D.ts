/** The shape of a 2D physics body, as the game simulates it and as the editor previews it. In pixels. */

export interface ShapePoint {
  x: number;
  y: number;
}

export interface ShapeProperties {
  shape: string;
  shapeDimensionA: number;
  shapeDimensionB: number;
  shapeOffsetX: number;
  shapeOffsetY: number;
  polygonOrigin: string;
}

/** The size of an object, and two of its points, from its top-left corner. */
export interface ShapeFrame {
  width: number;
  height: number;
  center: ShapePoint;
  origin: ShapePoint;
}

/** Points count from the top-left corner of the object. `base` is what the stored vertices are relative to. */
export type PhysicsShape =
  | { kind: 'circle'; center: ShapePoint; radius: number }
  | { kind: 'edge' | 'polygon'; base: ShapePoint; points: ShapePoint[] };

export const mostVertices = 8;

/** Null if it isn't a list. Coordinates that aren't numbers count as 0. */
export function readVertices(stored: unknown): ShapePoint[] | null {
  if (!Array.isArray(stored)) return null;
  const read = (value: unknown) => (Number.isFinite(value) ? Number(value) : 0);
  return stored.map((vertex) => ({ x: read(vertex?.x), y: read(vertex?.y) }));
}

export function describeShape(
  properties: ShapeProperties,
  vertices: readonly ShapePoint[],
  { width, height, center, origin }: ShapeFrame,
): PhysicsShape {
  const { shape, shapeDimensionA: first, shapeDimensionB: second, polygonOrigin } = properties;
  const choose = (own: number, followed: number) => (own > 0 ? own : followed > 0 ? followed : 1);
  const shift = ({ x, y }: ShapePoint) => ({
    x: x + properties.shapeOffsetX,
    y: y + properties.shapeOffsetY,
  });
  const around = (base: ShapePoint, points: readonly ShapePoint[]) => ({
    base,
    points: points.map(({ x, y }) => ({ x: base.x + x, y: base.y + y })),
  });
  const middle = shift({ x: width / 2, y: height / 2 });
  const half = choose(first, width) / 2;

  if (shape === 'Circle')
    return { kind: 'circle', center: middle, radius: choose(first, (width + height) / 4) };
  if (shape === 'Edge') {
    const angle = (second * Math.PI) / 180;
    const [x, y] = [half * Math.cos(angle), half * Math.sin(angle)];
    return {
      kind: 'edge',
      ...around(
        middle,
        [-1, 1].map((side) => ({ x: side * x, y: side * y })),
      ),
    };
  }
  if (shape === 'Polygon') {
    const base = polygonOrigin === 'Center' ? center : polygonOrigin === 'Origin' ? origin : { x: 0, y: 0 };
    return { kind: 'polygon', ...around(shift(base), vertices.slice(0, mostVertices)) };
  }
  const halfHeight = choose(second, height) / 2;
  const corners = [0, 1, 2, 3].map((corner) => ({
    x: corner % 3 === 0 ? -half : half,
    y: corner < 2 ? -halfHeight : halfHeight,
  }));
  return { kind: 'polygon', ...around(middle, corners) };
}
