import {
  type InstancedMesh,
  type Material,
  type Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
} from 'three';
import { clone } from 'three/examples/jsm/utils/SkeletonUtils.js';
import { followBones, measureSkin } from './followBones';
import type { Model } from './readModel';

export interface ModelLook {
  /** `Basic` shows the colours as they are, whatever the lights. */
  materialType?: string;
  isCastingShadow?: boolean;
  isReceivingShadow?: boolean;
}

/** Instances with the same look share their materials. */
const dressed = new WeakMap<Model, Map<string, Object3D>>();

function changeMaterial(material: Material, isBasic: boolean): Material {
  const { map, color, opacity, transparent, alphaTest, side, vertexColors } =
    material as MeshStandardMaterial;
  if (isBasic)
    return new MeshBasicMaterial({ map, color, opacity, transparent, alphaTest, side, vertexColors });
  const dull = material.clone();
  if ('metalness' in dull) dull.metalness = 0;
  return dull;
}

const isSkinned = (part: Object3D): part is SkinnedMesh => (part as SkinnedMesh).isSkinnedMesh;

function dress(model: Model, { materialType, isCastingShadow, isReceivingShadow }: ModelLook): Object3D {
  const copy = clone(model.scene);
  const changed = new Map<Material, Material>();
  const change = (material: Material) => {
    const known = changed.get(material) ?? changeMaterial(material, materialType === 'Basic');
    changed.set(material, known);
    return known;
  };
  copy.traverse((part) => {
    const mesh = part as Mesh;
    if (isSkinned(part)) measureSkin(part);
    if (!mesh.material) return;
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(change) : change(mesh.material);
    mesh.castShadow = isCastingShadow ?? true;
    mesh.receiveShadow = isReceivingShadow ?? true;
  });
  return copy;
}

/** A copy for one instance, with bones of its own. */
export function copyModel(model: Model, look: ModelLook): Object3D {
  const { materialType, isCastingShadow, isReceivingShadow } = look;
  const key = `${materialType} ${isCastingShadow} ${isReceivingShadow}`;
  const looks = dressed.get(model) ?? new Map<string, Object3D>();
  dressed.set(model, looks);
  const known = looks.get(key) ?? dress(model, look);
  looks.set(key, known);
  const copy = clone(known);
  copy.traverse((part) => {
    if (isSkinned(part)) followBones(part);
  });
  return copy;
}

/** Frees what a copy doesn't share with its model: the textures of its bones and the buffers of its instances. */
export function freeModelCopy(copy: Object3D): void {
  copy.traverse((part) => {
    const mesh = part as SkinnedMesh & InstancedMesh;
    mesh.skeleton?.dispose();
    if (mesh.isInstancedMesh) mesh.dispose();
  });
}
