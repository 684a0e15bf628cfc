import {
  describeShape,
  type PhysicsShape,
  type ShapePoint,
  type ShapeProperties,
} from '@core/tables/physicsShape2D';
import { type Polygon, type RuntimeObject, restingReach } from '@runtime/engine';
import { hasSolidParts } from '../../internal/solidParts';
import type { Box2DModule } from './World';

/** A convex polygon, and the directions out of its sides. The first side ends at the second point. */
export interface Outline {
  points: ShapePoint[];
  normals: ShapePoint[];
}

/** The library can't work with thinner polygons. In meters. */
const thinnest = 0.005;
/** The library keeps polygons apart as if each were larger by this much on all sides. In meters. */
export const skin = 0.01;
/** In meters. Crates in a stack would tilt as they settle if they didn't touch each other from the start. */
const hold = 0.0001;
/** Of a polygon of the library. */
const mostCorners = 8;

/** How far the points are from lying on one line. */
function getThickness(points: readonly ShapePoint[]): number {
  const first = points[0]!;
  let [length, area] = [0, 0];
  for (const a of points) {
    const [x, y] = [a.x - first.x, a.y - first.y];
    length = Math.max(length, Math.hypot(x, y));
    for (const b of points) area = Math.max(area, x * (b.y - first.y) - y * (b.x - first.x));
  }
  return area / length || 0;
}

function makePolygon(api: Box2DModule, points: ShapePoint[]): Box2D.b2PolygonShape {
  const polygon = new api.b2PolygonShape();
  setPoints(api, polygon, points);
  return polygon;
}
function setPoints(api: Box2DModule, polygon: Box2D.b2PolygonShape, points: ShapePoint[]): void {
  const [list, free] = api.pointsToVec2Array(points);
  polygon.Set(list, points.length);
  free();
}

/** Null for a circle and an edge. */
export function readOutline(api: Box2DModule, shape: Box2D.b2Shape): Outline | null {
  if (shape.GetType() !== api.b2Shape.e_polygon) return null;
  const polygon = api.castObject(shape, api.b2PolygonShape);
  const read = (get: (index: number) => Box2D.b2Vec2) =>
    Array.from({ length: polygon.m_count }, (_, index) => {
      const { x, y } = get(index);
      return { x, y };
    });
  return {
    points: read((index) => polygon.get_m_vertices(index)),
    normals: read((index) => polygon.get_m_normals(index)),
  };
}

/** Moves the sides of a convex polygon inwards. Null if it is too small for that. */
function shrink({ points, normals }: Outline, most: number): ShapePoint[] | null {
  const depth = Math.min(most, getThickness(points) / 4);
  const inner = points.map(({ x, y }, i) => {
    const [last, next] = [normals.at(i - 1)!, normals[i]!];
    const factor = depth / (1 + last.x * next.x + last.y * next.y);
    const [wayX, wayY] = [last.x + next.x, last.y + next.y];
    return { x: x - wayX * factor, y: y - wayY * factor + Math.sign(wayY) * hold };
  });
  const isLeft = inner.every((point, i) => {
    const [last, { x, y }] = [inner.at(i - 1)!, normals.at(i - 1)!];
    return (point.y - last.y) * x - (point.x - last.x) * y > thinnest;
  });
  return isLeft ? inner : null;
}
/** With the library's skin, objects would hover over each other, and not fit into openings of their own size. */
export function takeOffSkin(api: Box2DModule, shape: Box2D.b2Shape): void {
  const outline = readOutline(api, shape);
  const inner = outline && shrink(outline, skin);
  if (inner) setPoints(api, api.castObject(shape, api.b2PolygonShape), inner);
}

/** Splits what has too many corners for the library. */
function splitPolygon(polygon: Polygon): ShapePoint[][] {
  const points = Array.from({ length: polygon.length / 2 }, (_, index) => ({
    x: polygon[2 * index]!,
    y: polygon[2 * index + 1]!,
  }));
  const pieces: ShapePoint[][] = [];
  for (let start = 1; start < points.length - 1; start += mostCorners - 2)
    pieces.push([points[0]!, ...points.slice(start, start + mostCorners - 1)]);
  return pieces;
}

export function describeBody(
  owner: RuntimeObject,
  properties: ShapeProperties,
  vertices: readonly ShapePoint[],
): PhysicsShape {
  const center = { x: owner.getCenterX(), y: owner.getCenterY() };
  const origin = { x: owner.getOriginX(), y: owner.getOriginY() };
  const frame = { width: owner.getWidth(), height: owner.getHeight(), center, origin };
  return describeShape(properties, vertices, frame);
}
/** Whether a body reaches so far beyond its object that it touches what that is nowhere near. */
export function isLarger(shape: PhysicsShape, scale: number, owner: RuntimeObject): boolean {
  const [halfWidth, halfHeight] = [owner.getWidth() / 2, owner.getHeight() / 2];
  const [points, radius] = shape.kind === 'circle' ? [[shape.center], shape.radius] : [shape.points, 0];
  const reaches = points.map(({ x, y }) => Math.hypot(x - halfWidth, y - halfHeight) + radius);
  return Math.max(...reaches) * scale > Math.hypot(halfWidth, halfHeight) + restingReach;
}

/** The shapes of an object's body, around its center. */
export function makeShapes(
  api: Box2DModule,
  owner: RuntimeObject,
  properties: ShapeProperties,
  shape: PhysicsShape,
  metersPerPixel: number,
): Box2D.b2Shape[] {
  const center = { x: owner.getCenterX(), y: owner.getCenterY() };
  const toBody = ({ x, y }: ShapePoint) => ({
    x: (x - center.x) * metersPerPixel,
    y: (y - center.y) * metersPerPixel,
  });
  const { shape: kind, shapeDimensionA, shapeDimensionB } = properties;
  const followsObject = kind === 'Box' && !(shapeDimensionA > 0) && !(shapeDimensionB > 0);
  const parts = followsObject && hasSolidParts(owner) ? owner.getSolidParts() : null;
  if (parts)
    return parts
      .flatMap(splitPolygon)
      .map((points) => points.map(toBody))
      .filter((points) => getThickness(points) > thinnest)
      .map((points) => makePolygon(api, points));

  if (shape.kind === 'circle') {
    const circle = new api.b2CircleShape();
    const { x, y } = toBody(shape.center);
    circle.m_radius = Math.max(thinnest, shape.radius * metersPerPixel);
    circle.m_p.Set(x, y);
    return [circle];
  }
  const points = shape.points.map(toBody);
  if (shape.kind === 'edge') {
    const edge = new api.b2EdgeShape();
    edge.m_vertex1.Set(points[0]!.x, points[0]!.y);
    edge.m_vertex2.Set(points[1]!.x, points[1]!.y);
    edge.m_oneSided = false;
    return [edge];
  }
  if (getThickness(points) > thinnest) return [makePolygon(api, points)];
  if (kind === 'Polygon')
    console.warn(`The physics polygon of "${owner.name}" has no area: a box is used instead.`);
  const getHalf = (length: number) => Math.max(thinnest, (length * metersPerPixel) / 2 || 0);
  const polygon = new api.b2PolygonShape();
  polygon.SetAsBox(getHalf(owner.getWidth()), getHalf(owner.getHeight()));
  return [polygon];
}
