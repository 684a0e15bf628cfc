/* Everything here is relative to the light, which is in the middle of a square that it can light. */

/** From a point, along a vector. */
type Edge = readonly [x: number, y: number, alongX: number, alongY: number];

/** Rays pass a corner on both sides by this angle: one stops there, the other goes on to what lies behind. */
const besideCorner = 0.00001;

function clipToSquare([x, y, alongX, alongY]: Edge, radius: number): Edge | null {
  let [start, end] = [0, 1];
  for (const [from, along] of [
    [x, alongX],
    [y, alongY],
  ] as const) {
    if (along === 0 && Math.abs(from) > radius) return null;
    if (along === 0) continue;
    const [first, second] = [(-radius - from) / along, (radius - from) / along];
    start = Math.max(start, Math.min(first, second));
    end = Math.min(end, Math.max(first, second));
  }
  if (start >= end) return null;
  return [x + alongX * start, y + alongY * start, alongX * (end - start), alongY * (end - start)];
}

/** The edges of a convex polygon that the light sees: none when it is inside. */
function* getFacingEdges(polygon: readonly number[], radius: number): Generator<Edge> {
  const edges: Edge[] = [];
  for (let i = 0, j = polygon.length - 2; i < polygon.length; j = i, i += 2)
    edges.push([polygon[j]!, polygon[j + 1]!, polygon[i]! - polygon[j]!, polygon[i + 1]! - polygon[j + 1]!]);
  const getSide = ([x, y, alongX, alongY]: Edge) => x * alongY - y * alongX;
  // Twice the signed area, which tells the winding.
  const winding = edges.reduce((sum, edge) => sum + getSide(edge), 0);
  for (const edge of edges) {
    const clipped = getSide(edge) * winding < 0 && clipToSquare(edge, radius);
    if (clipped) yield clipped;
  }
}

/** How many times a vector leads from a point to an edge; infinite when it misses. */
function getDistanceToEdge(fromX: number, fromY: number, rayX: number, rayY: number, edge: Edge): number {
  const [x, y] = [edge[0] - fromX, edge[1] - fromY];
  const cross = rayX * edge[3] - rayY * edge[2];
  const alongRay = (x * edge[3] - y * edge[2]) / cross;
  const alongEdge = (x * rayY - y * rayX) / cross;
  return alongRay >= 0 && alongEdge >= 0 && alongEdge <= 1 ? alongRay : Infinity;
}

/** The outline of what a light reaches between convex obstacles: x and y of each corner in turn, by their angle. */
export function getLitArea(radius: number, obstacles: readonly (readonly number[])[]): number[] {
  const edges = obstacles.flatMap((polygon) => [...getFacingEdges(polygon, radius)]);
  const angles = [-3, -1, 1, 3].map((eighth) => (eighth * Math.PI) / 4);
  edges.forEach(([x, y, alongX, alongY], index) => {
    for (const angle of [Math.atan2(y, x), Math.atan2(y + alongY, x + alongX)])
      angles.push(angle - besideCorner, angle + besideCorner);
    // Obstacles that overlap make corners of their own.
    for (let other = 0; other < index; other++) {
      const at = getDistanceToEdge(x, y, alongX, alongY, edges[other]!);
      if (at > 0 && at < 1) angles.push(Math.atan2(y + alongY * at, x + alongX * at));
    }
  });

  return angles
    .sort((a, b) => a - b)
    .flatMap((angle) => {
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      let distance = radius / Math.max(Math.abs(cos), Math.abs(sin));
      for (const edge of edges) distance = Math.min(distance, getDistanceToEdge(0, 0, cos, sin, edge));
      return [cos * distance, sin * distance];
    });
}
