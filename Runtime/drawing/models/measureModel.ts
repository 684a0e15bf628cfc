import {
  Box3,
  Euler,
  type InstancedMesh,
  MathUtils,
  Matrix4,
  type Mesh,
  type Object3D,
  type SkinnedMesh,
  Vector3,
} from 'three';

/** In degrees. */
export interface ModelRotation {
  rotationX: number;
  rotationY: number;
  rotationZ: number;
}

export const getModelRotation = ({ rotationX, rotationY, rotationZ }: ModelRotation): Euler =>
  new Euler(
    MathUtils.degToRad(rotationX),
    MathUtils.degToRad(rotationY),
    MathUtils.degToRad(rotationZ),
    'ZYX',
  );

/** The box of a mesh's vertices where bones and morph targets put them, in the mesh's own frame. */
function measureVertices(mesh: Mesh): Box3 {
  const { geometry } = mesh;
  const { position } = geometry.attributes;
  if (!position) return new Box3();
  if (!(mesh as SkinnedMesh).isSkinnedMesh && !geometry.morphAttributes.position) {
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    return geometry.boundingBox!;
  }
  // The geometry's own box ignores bones, and includes every morph target at full weight.
  const box = new Box3();
  const vertex = new Vector3();
  for (let index = 0; index < position.count; index++)
    box.expandByPoint(mesh.getVertexPosition(index, vertex));
  return box;
}

/** From a mesh to its model, for each time that it is drawn there. */
export function getDrawnMatrices(mesh: Mesh): Matrix4[] {
  const { isInstancedMesh, count, matrixWorld } = mesh as InstancedMesh;
  if (!isInstancedMesh) return [matrixWorld];
  return Array.from({ length: count }, (_, index) => {
    const matrix = new Matrix4();
    (mesh as InstancedMesh).getMatrixAt(index, matrix);
    return matrix.premultiply(matrixWorld);
  });
}

/** Going through the vertices is slow, and every instance of an object asks. */
const restBoxes = new WeakMap<Mesh, Box3>();

/**
 * The box around what a loaded model draws in its rest pose, once turned. The game, the editor and the tools all size
 * models with this. It holds the turned box of each mesh, so it can be a little larger than the vertices need.
 *
 * @param model a root without a parent, which isn't animated
 */
export function measureModel(model: Object3D, rotation = new Euler()): Box3 {
  model.updateMatrixWorld(true);
  const turn = new Matrix4().makeRotationFromEuler(rotation);
  const box = new Box3();
  model.traverse((part) => {
    const mesh = part as Mesh;
    if (!mesh.geometry) return;
    const ownBox = restBoxes.get(mesh) ?? measureVertices(mesh);
    restBoxes.set(mesh, ownBox);
    for (const matrix of getDrawnMatrices(mesh))
      box.union(ownBox.clone().applyMatrix4(turn.clone().multiply(matrix)));
  });
  return box.isEmpty() ? new Box3(new Vector3(), new Vector3()) : box;
}

/** With `keepsModelOrigin`, the box also holds the model's origin. The model itself is left as it is. */
export function getModelBoundingBoxWithRotation(
  model: Object3D,
  { keepsModelOrigin, ...rotation }: ModelRotation & { keepsModelOrigin: boolean },
): Box3 {
  const box = measureModel(model, getModelRotation(rotation));
  return keepsModelOrigin ? box.expandByPoint(new Vector3()) : box;
}
