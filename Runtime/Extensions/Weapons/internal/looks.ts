import { perScene, type RuntimeObject, type RuntimeScene } from '@runtime/engine';
import {
  Color,
  type Material,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  type Quaternion,
  type Vector3,
  type WebGLRenderer,
} from 'three';

/** How an object is drawn in one frame. The object itself doesn't change. */
export interface ObjectLook {
  /** Draws it there and over the world, as a weapon in hand. */
  inHand?: { center: Vector3; rotation: Quaternion; scale: number };
  isHidden?: boolean;
  opacity?: number;
  flash?: { color: number; amount: number };
  /** For the materials whose name is accepted. */
  glow?: { color: number; accepts(materialName: string): boolean };
}

export const getObjectLooks = perScene(() => new Map<RuntimeObject, ObjectLook>());

/** To call after the events, in each frame. */
export function changeObjectLook(object: RuntimeObject, look: ObjectLook): void {
  const looks = getObjectLooks(object.getScene());
  looks.set(object, { ...looks.get(object), ...look });
}

type ColoredMaterial = Material &
  Partial<Pick<MeshStandardMaterial, 'color' | 'emissive' | 'emissiveIntensity'>>;

/** Objects share their materials. Transparent copies are kept apart, since they compile to another program. */
const copies = {
  opaque: new WeakMap<Mesh, Map<Material, Material>>(),
  transparent: new WeakMap<Mesh, Map<Material, Material>>(),
};

function restyle(mesh: Mesh, original: ColoredMaterial, { opacity = 1, flash, glow }: ObjectLook): Material {
  const glows = glow?.accepts(original.name);
  if (opacity >= 1 && !flash && !glows) return original;
  const cache = copies[opacity < 1 ? 'transparent' : 'opaque'];
  const known = cache.get(mesh) ?? new Map<Material, Material>();
  const copy: ColoredMaterial = known.get(original) ?? original.clone();
  cache.set(mesh, known.set(original, copy));

  copy.copy(original);
  copy.transparent ||= opacity < 1;
  copy.opacity *= opacity;
  if (glow && glows) {
    copy.color?.set(glow.color);
    copy.emissive?.set(glow.color);
    copy.emissiveIntensity = 1;
  }
  if (!flash) return copy;
  const color = new Color(flash.color);
  if (copy.emissive) {
    copy.emissive.lerp(color, 0.8 * flash.amount);
    copy.emissiveIntensity = 1;
  } else copy.color?.lerp(color.multiplyScalar(6), flash.amount);
  return copy;
}

/** In the nearest slice of the depth buffer, a mesh hides the world but not its own front. It needs no second pass. */
const overTheWorld = {
  onBeforeRender: (renderer: WebGLRenderer) => renderer.getContext().depthRange(0, 0.02),
  onAfterRender: (renderer: WebGLRenderer) => renderer.getContext().depthRange(0, 1),
  castShadow: false,
};

/** Returns what undoes it. */
export function applyLooks(scene: RuntimeScene): () => void {
  const undos: (() => void)[] = [];
  function change<Target extends object>(target: Target, values: Partial<Target>): void {
    const before = Object.fromEntries(Object.keys(values).map((name) => [name, Reflect.get(target, name)]));
    Object.assign(target, values);
    undos.push(() => Object.assign(target, before));
  }

  for (const [object, look] of getObjectLooks(scene)) {
    const view = (object.renderer as { view?: Object3D } | null)?.view;
    if (!view?.isObject3D) continue;
    if (look.isHidden) change(view, { visible: false });
    if (!view.visible) continue;
    const { inHand } = look;
    if (inHand) {
      change(view, { matrixAutoUpdate: false, matrixWorldNeedsUpdate: true });
      view.matrix.compose(inHand.center, inHand.rotation, view.scale.clone().multiplyScalar(inHand.scale));
    }
    view.traverse((part) => {
      const mesh = part as Mesh;
      if (!mesh.isMesh) return;
      const { material } = mesh;
      change(mesh, {
        material: Array.isArray(material)
          ? material.map((one) => restyle(mesh, one, look))
          : restyle(mesh, material, look),
        ...(inHand && overTheWorld),
      });
    });
  }
  return () => {
    for (const undo of undos.reverse()) undo();
  };
}
