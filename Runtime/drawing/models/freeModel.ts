import type { Material, Mesh, Object3D, SkinnedMesh, Texture } from 'three';

/** Frees the memory of a loaded model, GPU memory included. */
export function freeModel(model: Object3D): void {
  model.traverse((node) => {
    const { geometry, material, skeleton } = node as Partial<Mesh & SkinnedMesh>;
    geometry?.dispose();
    skeleton?.dispose();
    for (const each of [material ?? []].flat()) freeMaterial(each);
  });
}

function freeMaterial(material: Material): void {
  for (const value of Object.values(material)) if (value?.isTexture) freeTexture(value);
  material.dispose();
}

function freeTexture(texture: Texture): void {
  const image: unknown = texture.image;
  texture.dispose();
  if (image instanceof ImageBitmap) image.close();
}
