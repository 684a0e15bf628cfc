/**
 * Points of a plane and the arithmetic on them; results are new objects, and the arguments stay
 * unchanged.
 */
export interface Point {
  x: number;
  y: number;
}

export const addPoints = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });

export const subtractPoints = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y });

export const getDistance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);

/** Clockwise on a screen, where Y goes down. */
export function rotatePoint(point: Point, center: Point, degrees: number): Point {
  const radians = (degrees * Math.PI) / 180;
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)];
  const { x, y } = subtractPoints(point, center);
  // Turning (1, 0) around (0, 0) by 90 degrees gives about (0, 1), which is below the center on a
  // screen.
  return { x: center.x + x * cos - y * sin, y: center.y + x * sin + y * cos };
}
