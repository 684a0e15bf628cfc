import { Box3, type BufferGeometry, type SkinnedMesh, Vector3 } from 'three';

/** How far the vertices of a geometry are from each of the bones that move them, in the frame of the bone. */
const reaches = new WeakMap<BufferGeometry, number[]>();

/** Several skins can share a geometry. */
export function measureSkin({ geometry, skeleton, bindMatrix }: SkinnedMesh): void {
  const { position, skinIndex, skinWeight } = geometry.attributes;
  if (!position || !skinIndex || !skinWeight) return;
  const reach = reaches.get(geometry) ?? [];
  reaches.set(geometry, reach);
  const toBones = skeleton.boneInverses.map((inverse) => inverse.clone().multiply(bindMatrix));
  const vertex = new Vector3();
  for (let index = 0; index < position.count; index++)
    for (let influence = 0; influence < 4; influence++) {
      const bone = skinIndex.getComponent(index, influence);
      const toBone = toBones[bone];
      if (!toBone || skinWeight.getComponent(index, influence) === 0) continue;
      const distance = vertex.fromBufferAttribute(position, index).applyMatrix4(toBone).length();
      reach[bone] = Math.max(reach[bone] ?? 0, distance);
    }
}

/**
 * Has a skinned mesh drawn whenever it can be in view. The 3D library measures it only once, so that it would vanish where
 * an animation lays it down or carries it away. Runs for each mesh in each frame: it allocates nothing.
 */
export function followBones(mesh: SkinnedMesh): void {
  const reach = reaches.get(mesh.geometry) ?? [];
  const [box, position] = [new Box3(), new Vector3()];
  mesh.intersectsFrustum = (frustum) => {
    const { bones } = mesh.skeleton;
    let farthest = 0;
    box.makeEmpty();
    reach.forEach((distance, index) => {
      const bone = bones[index];
      if (!bone) return;
      farthest = Math.max(farthest, distance * bone.matrixWorld.getMaxScaleOnAxis());
      box.expandByPoint(position.setFromMatrixPosition(bone.matrixWorld));
    });
    return frustum.intersectsBox(box.expandByScalar(farthest));
  };
}
