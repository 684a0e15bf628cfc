import { Matrix4, type Mesh, Vector3 } from 'three';
import type { Model3DRuntimeObject } from '../3D/Model3DRuntimeObject';

/** From a model to the frame of its object, in pixels from the object's center. */
export function getModelMatrix(object: Model3DRuntimeObject, fitted = object.getFittedModel()): Matrix4 {
  const stretch = (size: number, isFlipped: boolean) => (isFlipped ? -size : size);
  return new Matrix4()
    .makeScale(
      stretch(object.getWidth(), object.isXFlipped),
      stretch(object.getHeight(), object.isYFlipped),
      stretch(object.getDepth(), object.isZFlipped),
    )
    .multiply(fitted.matrix);
}

/** The triangles of the object's model, or of another one that is fitted into the object in the same way. */
export function getModelTriangles(object: Model3DRuntimeObject, resourceName?: string): Float32Array {
  const { scene } = object.getModel(resourceName);
  const toObject = getModelMatrix(object, object.getFittedModel(resourceName));
  const numbers: number[] = [];
  const corner = new Vector3();
  scene.traverse((part) => {
    const mesh = part as Mesh;
    if (!mesh.isMesh) return;
    const { index, attributes } = mesh.geometry;
    const matrix = toObject.clone().multiply(mesh.matrixWorld);
    // A mirror would turn the triangles inside out.
    const order = matrix.determinant() < 0 ? [0, 2, 1] : [0, 1, 2];
    const count = (index ?? attributes['position'])?.count ?? 0;
    for (let first = 0; first + 2 < count; first += 3)
      for (const step of order) {
        mesh.getVertexPosition(index?.getX(first + step) ?? first + step, corner).applyMatrix4(matrix);
        numbers.push(corner.x, corner.y, corner.z);
      }
  });
  return new Float32Array(numbers);
}
