import { readColor } from '@runtime/engine';
import { registerObject3DRenderer, type Surroundings3D } from '@runtime/three';
import {
  type FaceIndex,
  getStretchedCoordinates,
  getTiledCoordinates,
} from '@runtime/three/cube/faceCoordinates';
import { BoxGeometry, Float32BufferAttribute, type Material, Mesh, MeshBasicMaterial, Vector3 } from 'three';
import { getStretch, RuntimeObject3DRenderer } from './A_RuntimeObject3DRenderer';
import type { Cube3DRuntimeObject, CubeContent, FaceName } from './Cube3DRuntimeObject';

/** In the order of the geometry: toward +X, -X, +Y (down), -Y, +Z (the viewer), -Z. */
const facesOfGeometry: readonly FaceName[] = ['right', 'left', 'bottom', 'top', 'front', 'back'];
const cornersOfFace = 4;
const hidden = new MeshBasicMaterial({ visible: false });

class Cube3DRuntimeObjectRenderer extends RuntimeObject3DRenderer<Cube3DRuntimeObject> {
  private readonly mesh: Mesh<BoxGeometry, Material | Material[]>;
  private content: CubeContent = {};
  private faces: Material[] = [];

  constructor(object: Cube3DRuntimeObject, surroundings: Surroundings3D) {
    const mesh = new Mesh(new BoxGeometry(), hidden);
    super(object, surroundings, mesh);
    this.mesh = mesh;
  }

  protected updateView(): void {
    const { object, mesh } = this;
    const { content } = object;
    const size = getStretch(object);
    const faces = this.getFaces();
    const areFacesNew = faces.some((material, face) => material !== this.faces[face]);
    const isContentNew = content !== this.content;
    const isResized = !size.equals(mesh.scale);
    this.content = content;
    if (areFacesNew) this.showFaces(faces);
    if (isContentNew) this.showColors();
    if (isResized) mesh.scale.copy(size);
    if (areFacesNew || isContentNew || isResized) this.layImages();
  }

  private getFaces(): Material[] {
    const { content } = this.object;
    const { materials } = this.surroundings.gameRenderer;
    const look = {
      isBasic: content.materialType === 'Basic',
      isTransparent: content.enableTextureTransparency ?? false,
    };
    return facesOfGeometry.map((face) =>
      this.object.isFaceVisible(face)
        ? materials.getMaterial(content[`${face}FaceResourceName`] ?? '', look)
        : hidden,
    );
  }
  private showFaces(faces: Material[]): void {
    this.faces = faces;
    // With the same material everywhere, the box is drawn at once and not face by face.
    this.mesh.material = faces.every((material) => material === faces[0]) ? faces[0]! : faces;
  }
  private showColors(): void {
    const { mesh, content } = this;
    mesh.castShadow = content.isCastingShadow ?? false;
    mesh.receiveShadow = content.isReceivingShadow ?? false;
    const tint = readColor(content.tint || '255;255;255');
    const corner = [tint >> 16, (tint >> 8) & 255, tint & 255].map((part) => part / 255);
    const colors = Array.from({ length: facesOfGeometry.length * cornersOfFace }, () => corner).flat();
    mesh.geometry.setAttribute('color', new Float32BufferAttribute(colors, 3));
  }
  private layImages(): void {
    const { mesh, content } = this;
    const { images } = this.surroundings.gameRenderer;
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
        const image = images.getSize(content[`${name}FaceResourceName`] ?? '');
        const [u, v] = getTiledCoordinates(face, corner, options, mesh.scale, image);
        uv!.setXY(index, u / tileScale, v / tileScale);
      } else uv!.setXY(index, ...getStretchedCoordinates(face, corner, options));
    }
    uv!.needsUpdate = true;
  }

  override destroy(): void {
    super.destroy();
    this.mesh.geometry.dispose();
  }
}

registerObject3DRenderer<Cube3DRuntimeObject>(
  'Scene3D::Cube3DObject',
  (...made) => new Cube3DRuntimeObjectRenderer(...made),
);
