import {
  BoxGeometry,
  Color,
  Float32BufferAttribute,
  type Material,
  Mesh,
  MeshBasicMaterial,
  Vector3,
} from 'three';
import type { CubeContent, FaceName } from '../../Extensions/3D/Cube3DRuntimeObject';
import { type FaceIndex, getStretchedCoordinates, getTiledCoordinates } from './faceCoordinates';
import type { MaterialLook } from './MaterialCache';

/** In the order of the geometry: toward +X, -X, +Y (down), -Y, +Z (the viewer), -Z. */
const facesOfGeometry: readonly FaceName[] = ['right', 'left', 'bottom', 'top', 'front', 'back'];
const cornersOfFace = 4;

let hiddenMaterial: Material | undefined;
const getHiddenMaterial = () => (hiddenMaterial ??= new MeshBasicMaterial({ visible: false }));

export interface BoxImages {
  getMaterial(imageName: string, look: MaterialLook): Material;
  /** For faces without an image, which show the tint. */
  getPlainMaterial(look: MaterialLook): Material;
  getSize(imageName: string): { width: number; height: number };
}

/** The mesh of a 3D box, with an image on each face. */
export class BoxFaces {
  readonly mesh = new Mesh<BoxGeometry, Material | Material[]>(new BoxGeometry(), getHiddenMaterial());
  private content: CubeContent = {};
  private materials: Material[] = [];
  private tint = -1;

  constructor(private readonly images: BoxImages) {}

  /**
   * @param content compared by identity: pass another record when something in it changed
   * @param size negative on the axes on which the box is flipped
   */
  update(
    content: CubeContent,
    isFaceVisible: (face: FaceName) => boolean,
    size: Vector3,
    tint: number,
  ): void {
    const { mesh } = this;
    const look = {
      isBasic: content.materialType === 'Basic',
      isTransparent: content.enableTextureTransparency ?? false,
    };
    const materials = facesOfGeometry.map((face) => {
      if (!isFaceVisible(face)) return getHiddenMaterial();
      const imageName = content[`${face}FaceResourceName`] ?? '';
      if (!imageName) return this.images.getPlainMaterial(look);
      const isStretched = !content[`${face}FaceResourceRepeat`];
      return this.images.getMaterial(imageName, { ...look, isStretched });
    });
    if (tint !== this.tint || content !== this.content) this.showTint(content, tint);
    const areFacesSame = materials.every((material, face) => material === this.materials[face]);
    if (areFacesSame && content === this.content && size.equals(mesh.scale)) return;
    this.content = content;
    this.materials = materials;
    // With the same material on all faces, the box takes one draw call instead of six.
    mesh.material = materials.every((material) => material === materials[0]) ? materials[0]! : materials;
    mesh.castShadow = content.isCastingShadow ?? false;
    mesh.receiveShadow = content.isReceivingShadow ?? false;
    mesh.scale.copy(size);
    this.layImages();
  }

  private showTint(content: CubeContent, tint: number): void {
    this.tint = tint;
    const overImage = [tint >> 16, (tint >> 8) & 255, tint & 255].map((part) => part / 255);
    // Vertex colours are linear: without an image, the very colour that the user chose must come out.
    const plain = new Color(tint).toArray();
    const colors = facesOfGeometry.flatMap((face) => {
      const color = content[`${face}FaceResourceName`] ? overImage : plain;
      return Array.from({ length: cornersOfFace }, () => color).flat();
    });
    this.mesh.geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  }

  private layImages(): void {
    const { mesh, content } = this;
    const { position, uv } = mesh.geometry.attributes;
    const options = {
      orientation: content.facesOrientation || 'Y',
      backOrientation: content.backFaceUpThroughWhichAxisRotation || 'X',
    };
    const tileScale = content.tileScale || 1;
    const corner = new Vector3();
    for (let index = 0; index < position!.count; index++) {
      const face = Math.floor(index / cornersOfFace) as FaceIndex;
      const name = facesOfGeometry[face]!;
      corner.fromBufferAttribute(position!, index);
      if (content[`${name}FaceResourceRepeat`]) {
        const image = this.images.getSize(content[`${name}FaceResourceName`] ?? '');
        const [u, v] = getTiledCoordinates(face, corner, options, mesh.scale, image);
        uv!.setXY(index, u / tileScale, v / tileScale);
      } else uv!.setXY(index, ...getStretchedCoordinates(face, corner, options));
    }
    uv!.needsUpdate = true;
  }

  destroy(): void {
    this.mesh.geometry.dispose();
  }
}
