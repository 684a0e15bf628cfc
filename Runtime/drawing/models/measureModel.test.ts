import {
  Bone,
  BoxGeometry,
  Float32BufferAttribute,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from 'three';
import { expect, it } from 'vitest';
import { getModelBoundingBoxWithRotation } from './measureModel';

/** From -1 to 1. */
const makeCube = () => new BoxGeometry(2, 2, 2);
const forEachVertex = (values: number[]) => Array.from({ length: 24 }, () => values).flat();

/** Compressed models store small vertices, and their real size in the bones. */
function makeSkinned(): Object3D {
  const geometry = makeCube()
    .setAttribute('skinIndex', new Uint16BufferAttribute(forEachVertex([0, 0, 0, 0]), 4))
    .setAttribute('skinWeight', new Float32BufferAttribute(forEachVertex([1, 0, 0, 0]), 4));
  const mesh = new SkinnedMesh(geometry);
  const bone = new Bone();
  mesh.bind(new Skeleton([bone], [new Matrix4().makeScale(50, 10, 1)]), new Matrix4());
  return new Group().add(mesh, bone);
}

function makeInstanced(): Object3D {
  const mesh = new InstancedMesh(makeCube(), undefined, 2);
  mesh.setMatrixAt(1, new Matrix4().makeTranslation(10, 0, 0));
  mesh.scale.setScalar(2);
  return mesh;
}

function makeMorphing(weight: number): Object3D {
  const geometry = makeCube();
  geometry.morphAttributes.position = [geometry.clone().scale(9, 1, 1).getAttribute('position')];
  const mesh = new Mesh(geometry);
  mesh.morphTargetInfluences = [weight];
  return mesh;
}

const besideOrigin = () => new Mesh(makeCube().translate(5, 0, 0));

it.each([
  ['where its bones put it', makeSkinned(), {}, [-50, -10, -1, 50, 10, 1]],
  ['with its bones, turned', makeSkinned(), { rotationZ: 90 }, [-10, -50, -1, 10, 50, 1]],
  ['with all its instances', makeInstanced(), {}, [-2, -2, -2, 22, 2, 2]],
  ['without the morph targets that it rests without', makeMorphing(0), {}, [-1, -1, -1, 1, 1, 1]],
  ['with the morph targets that it rests with', makeMorphing(0.5), {}, [-5, -1, -1, 5, 1, 1]],
  ['with its origin', besideOrigin(), { keepsModelOrigin: true }, [0, -1, -1, 6, 1, 1]],
  ['without meshes', new Group(), {}, [0, 0, 0, 0, 0, 0]],
])('measures a model %s', (_name, model, options, expected) => {
  const unturned = { rotationX: 0, rotationY: 0, rotationZ: 0, keepsModelOrigin: false };
  const { min, max } = getModelBoundingBoxWithRotation(model, { ...unturned, ...options });
  expect([...min, ...max]).toEqual(expected.map((value) => expect.closeTo(value)));
});
