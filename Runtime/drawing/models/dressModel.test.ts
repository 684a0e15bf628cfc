import {
  Bone,
  BoxGeometry,
  Float32BufferAttribute,
  Frustum,
  Group,
  Matrix4,
  MeshBasicMaterial,
  PerspectiveCamera,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from 'three';
import { expect, it } from 'vitest';
import { copyModel } from './dressModel';
import { makeMissingModel } from './readModel';

/** A figure of 2 by 18 that stands on its only bone. */
function makeFigure() {
  const geometry = new BoxGeometry(2, 18, 2).translate(0, 9, 0);
  const { count } = geometry.getAttribute('position');
  geometry.setAttribute('skinIndex', new Uint16BufferAttribute(new Uint16Array(4 * count), 4));
  const weights = Float32Array.from({ length: 4 * count }, (_, index) => Number(index % 4 === 0));
  geometry.setAttribute('skinWeight', new Float32BufferAttribute(weights, 4));
  const mesh = new SkinnedMesh(geometry, new MeshBasicMaterial());
  const bone = new Bone();
  mesh.bind(new Skeleton([bone]));
  const copy = copyModel({ ...makeMissingModel(), scene: new Group().add(mesh.add(bone)) }, {});
  return { copy, mesh: copy.children[0] as SkinnedMesh };
}

it('draws an animated figure where its bones have taken it, and not where nobody sees it', () => {
  const { copy, mesh } = makeFigure();
  const camera = new PerspectiveCamera(60, 1, 1, 500);
  const isDrawn = (x: number, y: number) => {
    copy.updateMatrixWorld(true);
    camera.position.set(x, y, 20);
    camera.updateMatrixWorld();
    const seen = new Matrix4().multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
    return mesh.intersectsFrustum(new Frustum().setFromProjectionMatrix(seen));
  };
  const bone = mesh.skeleton.bones[0]!;
  const standing = [isDrawn(0, 9), isDrawn(60, 9)];
  bone.rotation.z = -Math.PI / 2;
  const lying = isDrawn(26, 0);
  bone.position.x = 200;
  expect([standing, lying, isDrawn(200, 0), isDrawn(0, 9)]).toEqual([[true, false], true, true, false]);
});
