type Point = Readonly<{ x: number; y: number }>;

export const getFlatDistance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y);
