import type { Polygon } from '@runtime/engine';

/**
 * Shortens `distances`, one for each direction around a light, to where the light ends. It ends at the far side of a
 * polygon, so that walls are lit themselves. A polygon around the light casts no shadow.
 */
export function castShadows(distances: Float32Array, lightX: number, lightY: number, polygon: Polygon): void {
  const edges: [number, number, number, number][] = [];
  let area = 0;
  for (let i = 0; i < polygon.length; i += 2) {
    const next = (i + 2) % polygon.length;
    const [ax, ay, bx, by] = [
      polygon[i]! - lightX,
      polygon[i + 1]! - lightY,
      polygon[next]! - lightX,
      polygon[next + 1]! - lightY,
    ];
    area += ax * by - ay * bx;
    edges.push([ax, ay, bx, by]);
  }
  const farEdges = edges.filter(([ax, ay, bx, by]) => (ax * by - ay * bx) * area > 0);
  if (farEdges.length === edges.length) return;

  const count = distances.length;
  const step = (2 * Math.PI) / count;
  for (const [ax, ay, bx, by] of farEdges) {
    const cross = ax * by - ay * bx;
    const start = cross > 0 ? Math.atan2(ay, ax) : Math.atan2(by, bx);
    const end = start + Math.atan2(Math.abs(cross), ax * bx + ay * by);
    for (let index = Math.ceil(start / step); index * step <= end; index++) {
      const distance = cross / (Math.cos(index * step) * (by - ay) - Math.sin(index * step) * (bx - ax));
      const slot = (index + count) % count;
      if (distance > 0 && distance < distances[slot]!) distances[slot] = distance;
    }
  }
}
