import type { TableValues } from '@core/tables/propertyValues';
import { restingReach } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Quaternion, Vector3 } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import type { Triangles } from '../../internal/modelTriangles';
import { getSize, zero } from '../../internal/space';
import type { bodyProperties } from './bodyProperties';
import type { Simulation } from './Simulation';

export type BodyProperties = TableValues<typeof bodyProperties>;

/** A convex shape, in pixels and in the frame of its object, from the object's center. */
export interface Solid {
  kind: string;
  /** Along which a capsule or a cylinder is extended. */
  axis: 'x' | 'y' | 'z';
  /** The size of the box around it. */
  size: Vector3;
  offset: Vector3;
  massCenter: Vector3;
  /** How much of the sides of a box its upright edges lose. */
  bevel?: number;
}

/** Jolt can't collide what has no thickness. In pixels. */
const thinnest = 0.5;

export function describeSolid(object: RuntimeObject3D, properties: BodyProperties): Solid {
  const { shape: kind, shapeDimensionA: a, shapeDimensionB: b, shapeDimensionC: c } = properties;
  const axis = properties.shapeOrientation === 'X' ? 'x' : properties.shapeOrientation === 'Y' ? 'y' : 'z';
  const whole = getSize(object);
  const or = (given: number, fallback: number) => (given > 0 && Number.isFinite(given) ? given : fallback);

  const size = new Vector3(or(a, whole.x), or(b, whole.y), or(c, whole.z));
  if (kind === 'Sphere') size.setScalar(or(2 * a, Math.cbrt(whole.x * whole.y * whole.z)));
  else if (kind === 'Capsule' || kind === 'Cylinder') {
    const [first, second] = (['x', 'y', 'z'] as const).filter((other) => other !== axis);
    const length = or(b, whole[axis]);
    const diameter = or(2 * a, Math.sqrt(whole[first!] * whole[second!]));
    size.setScalar(diameter)[axis] = kind === 'Capsule' ? Math.max(length, diameter) : length;
  }
  const toMiddle = object.getLocalBox().getCenter(new Vector3());
  return {
    kind,
    axis,
    size: size.clampScalar(thinnest, Number.MAX_VALUE),
    offset: new Vector3(properties.shapeOffsetX, properties.shapeOffsetY, properties.shapeOffsetZ).add(
      toMiddle,
    ),
    massCenter: new Vector3(
      properties.massCenterOffsetX,
      properties.massCenterOffsetY,
      properties.massCenterOffsetZ,
    ).add(toMiddle),
  };
}

/** Whether a body reaches so far beyond its object that it touches what that is nowhere near. */
export function isLarger({ size, offset }: Solid, object: RuntimeObject3D): boolean {
  const shift = offset.distanceTo(object.getLocalBox().getCenter(new Vector3()));
  return size.length() / 2 + shift > getSize(object).length() / 2 + restingReach;
}

/** In meters. With more below them, bodies would sink into the floor. */
const clearance = { aside: 0.02, below: 0.002 };
/** Makes a solid smaller than its object, for crates and balls to get through openings of their own size. */
export function leaveClearance({ kind, size }: Solid, scale: number): void {
  for (const axis of ['x', 'y', 'z'] as const) {
    const length = kind === 'Sphere' || axis === 'z' ? clearance.below : clearance.aside;
    size[axis] -= Math.min(length * scale, size[axis] / 4);
  }
}

/** Frees the settings. The caller releases the shape. */
function create({ api }: Simulation, settings: Jolt.ShapeSettings): Jolt.Shape | null {
  const result = settings.Create();
  const shape = result.IsValid() ? result.Get() : null;
  shape?.AddRef();
  result.Clear();
  api.destroy(settings);
  return shape;
}

/** Jolt's capsules and cylinders are extended along Y. */
const turnsFromY = {
  x: new Quaternion(0, 0, Math.SQRT1_2, Math.SQRT1_2),
  y: new Quaternion(),
  z: new Quaternion(Math.SQRT1_2, 0, 0, Math.SQRT1_2),
};

export function makeSolidShape(
  simulation: Simulation,
  solid: Solid,
  metersPerPixel: number,
  isStill = false,
): Jolt.Shape | null {
  const { api } = simulation;
  const { kind, axis, offset, massCenter } = solid;
  const half = solid.size.clone().multiplyScalar(metersPerPixel / 2);
  const radius = half[axis === 'x' ? 'y' : 'x'];
  // Floors are made of many boxes, with a groove at each seam. Without any rounding, characters get stuck on stairs.
  const rounding = Math.min(isStill ? 0.001 : 0.05, 0.1 * Math.min(half.x, half.y, half.z));
  const isExtended = kind === 'Cylinder' || (kind === 'Capsule' && half[axis] > radius * 1.001);

  let settings: Jolt.ShapeSettings;
  if (kind === 'Cylinder') settings = new api.CylinderShapeSettings(half[axis], radius, rounding);
  else if (isExtended) settings = new api.CapsuleShapeSettings(half[axis] - radius, radius);
  else if (kind === 'Sphere' || kind === 'Capsule') settings = new api.SphereShapeSettings(radius);
  else if (solid.bevel) {
    const hull = new api.ConvexHullShapeSettings();
    const bevel = solid.bevel * metersPerPixel;
    for (const x of [-1, 1])
      for (const y of [-1, 1])
        for (const z of [-half.z, half.z]) {
          hull.mPoints.push_back(simulation.toVector({ x: x * (half.x - bevel), y: y * half.y, z }));
          hull.mPoints.push_back(simulation.toVector({ x: x * half.x, y: y * (half.y - bevel), z }));
        }
    hull.mMaxConvexRadius = rounding;
    settings = hull;
  } else settings = new api.BoxShapeSettings(simulation.toVector(half), rounding);

  if (isExtended || offset.lengthSq() > 0)
    settings = new api.RotatedTranslatedShapeSettings(
      simulation.toVector(offset, metersPerPixel),
      simulation.toRotation(turnsFromY[isExtended ? axis : 'y']),
      settings,
    );
  if (!massCenter.equals(offset))
    settings = new api.OffsetCenterOfMassShapeSettings(
      simulation.toVector(massCenter.clone().sub(offset), metersPerPixel),
      settings,
    );
  return create(simulation, settings);
}

/** Jolt needs far more memory to make a shape than for the shape itself, so a large one is made of several. */
export const mostTriangles = 2 ** 16;

function makeMeshPiece(simulation: Simulation, triangles: Triangles, toMeters: Vector3): Jolt.Shape | null {
  const { api } = simulation;
  const factors = toMeters.toArray();
  const settings = simulation.use(new api.TriangleList(), (list) => {
    list.resize(triangles.length / 9);
    for (let at = 0; at < triangles.length; at += 9) {
      // Straight into Jolt's heap: a call for each number would take as long as all the rest.
      const to = api.getPointer(list.at(at / 9).get_mV(0)) / 4;
      for (let offset = 0; offset < 9; offset++)
        api.HEAPF32[to + offset] = triangles[at + offset]! * factors[offset % 3]!;
    }
    return new api.MeshShapeSettings(list);
  });
  return create(simulation, settings);
}
/** Null when no triangle has an area. */
export function makeMeshShape(
  simulation: Simulation,
  triangles: Triangles,
  toMeters: Vector3,
): Jolt.Shape | null {
  const pieces: Jolt.Shape[] = [];
  for (let start = 0; start < triangles.length; start += 9 * mostTriangles) {
    const piece = makeMeshPiece(simulation, triangles.subarray(start, start + 9 * mostTriangles), toMeters);
    if (piece) pieces.push(piece);
  }
  if (pieces.length < 2) return pieces[0] ?? null;
  const whole = new simulation.api.StaticCompoundShapeSettings();
  for (const piece of pieces) {
    whole.AddShapeShape(simulation.toVector(zero), simulation.toRotation(turnsFromY.y), piece, 0);
    piece.Release();
  }
  return create(simulation, whole);
}
