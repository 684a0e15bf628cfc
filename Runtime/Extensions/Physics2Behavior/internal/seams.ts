import type { ShapePoint } from '@core/tables/physicsShape2D';
import { clamp } from '@runtime/engine';
import { readOutline, skin } from './shapes';
import type { Simulation } from './World';

/** In meters. A neighbor that is this near covers a side: it is more than the skin of polygons. */
const nearby = 0.03;
/** In meters. What is deeper in a block has hit it. */
const deepest = 0.03;
/** The cosine of the angle between a side and what runs along it. */
const parallel = 0.01;

const copy = ({ x, y }: Box2D.b2Vec2) => ({ x, y });

/** The normal points from the first body to the second. The point is the middle. */
function readTouch(simulation: Simulation, contact: Box2D.b2Contact) {
  const count = contact.GetManifold().pointCount;
  const indexes = Array.from({ length: count }, (_, index) => index);
  const manifold = simulation.readContact(contact);
  const points = indexes.map((index) => copy(manifold.get_points(index)));
  const getMean = (axis: 'x' | 'y') => points.reduce((sum, point) => sum + point[axis], 0) / count;
  return {
    normal: copy(manifold.normal),
    point: { x: getMean('x'), y: getMean('y') },
    depth: Math.max(...indexes.map((index) => -manifold.get_separations(index))),
  };
}

/** The center of a circle in the frame of another body. Null for other shapes. */
function findCenter({ api }: Simulation, fixture: Box2D.b2Fixture, body: Box2D.b2Body): ShapePoint | null {
  const shape = fixture.GetShape();
  if (shape.GetType() !== api.b2Shape.e_circle) return null;
  const center = fixture.GetBody().GetWorldPoint(api.castObject(shape, api.b2CircleShape).m_p);
  return copy(body.GetLocalPoint(center));
}

/**
 * Called before a contact is solved. Floors and walls are made of many blocks, whose seams would trip what rolls or slides
 * along them: a side that another block covers can't push. Returns whether the contact is with such a side.
 */
export function smoothSeam(simulation: Simulation, contact: Box2D.b2Contact): boolean {
  const ends = [contact.GetFixtureA(), contact.GetFixtureB()] as const;
  const [block, mover, way] = simulation.isMoving(ends[1]) ? [...ends, 1] : [ends[1], ends[0], -1];
  const neighbors = simulation
    .findContacts(mover.GetBody())
    .flatMap(([, other]) => (other === block || simulation.isMoving(other) ? [] : other));
  const outline = neighbors.length > 0 && readOutline(simulation.api, block.GetShape());
  if (!outline) return false;

  const { normal, point, depth } = readTouch(simulation, contact);
  if (depth > deepest) return false;
  const body = block.GetBody();
  const outward = copy(body.GetLocalVector(simulation.toVector(normal.x * way, normal.y * way)));
  const touched = copy(body.GetLocalPoint(simulation.toVector(point.x, point.y)));
  for (const [index, side] of outline.normals.entries()) {
    const lean = outward.x * side.x + outward.y * side.y;
    const [from, to] = [outline.points[index]!, outline.points[(index + 1) % outline.points.length]!];
    const depthInSide = (from.x - touched.x) * side.x + (from.y - touched.y) * side.y;
    if (lean < parallel || depthInSide > nearby) continue;
    const length = Math.hypot(to.x - from.x, to.y - from.y);
    const along = { x: (to.x - from.x) / length, y: (to.y - from.y) / length };
    const inset = Math.min(nearby, length / 2);
    const distance = (touched.x - from.x) * along.x + (touched.y - from.y) * along.y;
    const at = clamp(distance, inset, length - inset);
    const beside = simulation.toVector(
      from.x + along.x * at + side.x * nearby,
      from.y + along.y * at + side.y * nearby,
    );
    if (!neighbors.some((neighbor) => neighbor.TestPoint(body.GetWorldPoint(beside)))) continue;

    const center = findCenter(simulation, mover, body);
    if (center && (center.x - from.x) * side.x + (center.y - from.y) * side.y < 1.1 * skin) {
      // It is above this block, in the gap that the skin leaves to the next one. Only the direction is wrong.
      const straight = { x: outward.x - lean * side.x, y: outward.y - lean * side.y };
      const size = Math.hypot(straight.x, straight.y);
      contact.GetManifold().localNormal.Set(straight.x / size, straight.y / size);
    } else contact.SetEnabled(false);
    return true;
  }
  return false;
}
