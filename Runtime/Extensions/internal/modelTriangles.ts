import { getDrawnMatrices } from '@runtime/drawing/models/measureModel';
import { Matrix4, type Mesh, type Object3D, Vector3 } from 'three';
import type { Model3DRuntimeObject } from '../3D/Model3DRuntimeObject';

/** Nine numbers for each triangle, whose front is where `(b - a) × (c - a)` points. */
export type Triangles = Float32Array;

/** What remains of an object that is made flat, so that one can still divide by its size. */
const thinnest = 1e-6;

/** From the unit box around the object's center to pixels. Negative where the object is flipped. */
export function getStretch(object: Model3DRuntimeObject): Vector3 {
  const stretch = (size: number, isFlipped: boolean) => (isFlipped ? -1 : 1) * (size || thinnest);
  return new Vector3(
    stretch(object.getWidth(), object.isXFlipped),
    stretch(object.getHeight(), object.isYFlipped),
    stretch(object.getDepth(), object.isZFlipped),
  );
}
/** From a model to the frame of its object, in pixels from the object's center. */
export const getModelMatrix = (object: Model3DRuntimeObject): Matrix4 =>
  new Matrix4().makeScale(...getStretch(object).toArray()).multiply(object.getFittedModel().matrix);

/** What a mirror does to triangles, so that it doesn't turn them inside out. */
const getMirrored = (triangles: Triangles): Triangles =>
  triangles.map((_, at) => triangles[at + [0, 3, -3][Math.floor(at / 3) % 3]!]!);

function readMesh(mesh: Mesh, matrix: Matrix4): Triangles {
  const { index, attributes } = mesh.geometry;
  const corners = new Float32Array(3 * (attributes['position']?.count ?? 0));
  const corner = new Vector3();
  for (let at = 0; at < corners.length; at += 3)
    mesh
      .getVertexPosition(at / 3, corner)
      .applyMatrix4(matrix)
      .toArray(corners, at);
  const count = Math.floor((index?.count ?? corners.length / 3) / 3);
  const triangles = new Float32Array(9 * count);
  for (let at = 0; at < triangles.length; at += 3) {
    const from = 3 * (index?.getX(at / 3) ?? at / 3);
    triangles[at] = corners[from]!;
    triangles[at + 1] = corners[from + 1]!;
    triangles[at + 2] = corners[from + 2]!;
  }
  return matrix.determinant() < 0 ? getMirrored(triangles) : triangles;
}
export function readTriangles(model: Object3D, matrix: Matrix4): Triangles {
  const parts: Triangles[] = [];
  model.traverse((part) => {
    if (!(part as Mesh).isMesh) return;
    for (const drawn of getDrawnMatrices(part as Mesh))
      parts.push(readMesh(part as Mesh, matrix.clone().multiply(drawn)));
  });
  const all = new Float32Array(parts.reduce((sum, { length }) => sum + length, 0));
  let start = 0;
  for (const part of parts) {
    all.set(part, start);
    start += part.length;
  }
  return all;
}

export function stretchTriangles(triangles: Triangles, stretch: Vector3): Triangles {
  const factors = stretch.toArray();
  const stretched = triangles.map((value, at) => value * factors[at % 3]!);
  return stretch.x * stretch.y * stretch.z < 0 ? getMirrored(stretched) : stretched;
}
