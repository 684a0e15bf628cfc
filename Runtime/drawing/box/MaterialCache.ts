import type { TextureSource as ImageSource, Texture as ImageTexture } from 'pixi.js';
import {
  ClampToEdgeWrapping,
  DoubleSide,
  FrontSide,
  LinearFilter,
  LinearMipmapLinearFilter,
  type Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
  NearestFilter,
  RepeatWrapping,
  SRGBColorSpace,
  Texture,
} from 'three';

export interface MaterialLook {
  /** Unlit: shows the image as is. */
  isBasic: boolean;
  isTransparent: boolean;
  /** The image is shown once: if it could begin anew at its edges, they would show some of the opposite ones. */
  isStretched?: boolean;
}

/** The images of a game as textures and materials of the 3D renderer. Objects that look the same share them. */
export class MaterialCache {
  private readonly textures = {
    repeated: new Map<ImageSource, Texture>(),
    stretched: new Map<ImageSource, Texture>(),
  };
  private readonly materials = new Map<string, Material>();

  constructor(private readonly images: { get(name: string): ImageTexture }) {}

  private getTexture(imageName: string, isStretched: boolean): Texture {
    const { source } = this.images.get(imageName);
    const textures = isStretched ? this.textures.stretched : this.textures.repeated;
    const known = textures.get(source);
    if (known) return known;
    const texture = new Texture(source.resource as HTMLImageElement | ImageData);
    const isSmoothed = source.scaleMode !== 'nearest';
    texture.wrapS = texture.wrapT = isStretched ? ClampToEdgeWrapping : RepeatWrapping;
    texture.magFilter = isSmoothed ? LinearFilter : NearestFilter;
    texture.minFilter = isSmoothed ? LinearMipmapLinearFilter : NearestFilter;
    texture.colorSpace = SRGBColorSpace;
    texture.needsUpdate = true;
    textures.set(source, texture);
    return texture;
  }

  /** Materials multiply their image by the vertex colours. */
  getMaterial(imageName: string, look: MaterialLook): Material {
    return this.findOrMake(this.getTexture(imageName, look.isStretched ?? false), look);
  }
  /** Shows the vertex colours alone. */
  getPlainMaterial(look: MaterialLook): Material {
    return this.findOrMake(null, look);
  }

  private findOrMake(map: Texture | null, { isBasic, isTransparent }: MaterialLook): Material {
    const key = `${map?.id ?? 'plain'} ${isBasic} ${isTransparent}`;
    const known = this.materials.get(key);
    if (known) return known;
    const look = {
      map,
      vertexColors: true,
      transparent: isTransparent,
      // Through the holes of an image, the other faces are seen from behind.
      side: isTransparent ? DoubleSide : FrontSide,
    };
    const material = isBasic ? new MeshBasicMaterial(look) : new MeshStandardMaterial(look);
    this.materials.set(key, material);
    return material;
  }

  /** Frees what was made from an image: its file was changed, or nothing needs it any more. */
  forget(source: ImageSource): void {
    for (const textures of Object.values(this.textures)) {
      const texture = textures.get(source);
      if (!texture) continue;
      textures.delete(source);
      for (const [key, material] of this.materials) {
        if (!key.startsWith(`${texture.id} `)) continue;
        material.dispose();
        this.materials.delete(key);
      }
      texture.dispose();
    }
  }
}
