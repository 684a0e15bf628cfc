import { BoxFaces } from '@runtime/drawing/box/BoxFaces';
import { readColor } from '@runtime/engine';
import { registerObject3DRenderer, type Surroundings3D } from '@runtime/three';
import { getStretch, RuntimeObject3DRenderer } from './A_RuntimeObject3DRenderer';
import type { Cube3DRuntimeObject } from './Cube3DRuntimeObject';

class Cube3DRuntimeObjectRenderer extends RuntimeObject3DRenderer<Cube3DRuntimeObject> {
  private readonly faces: BoxFaces;

  constructor(object: Cube3DRuntimeObject, surroundings: Surroundings3D) {
    const { materials, images } = surroundings.gameRenderer;
    const faces = new BoxFaces({
      getMaterial: (name, look) => materials.getMaterial(name, look),
      getPlainMaterial: (look) => materials.getPlainMaterial(look),
      getSize: (name) => images.getSize(name),
    });
    super(object, surroundings, faces.mesh);
    this.faces = faces;
  }

  protected updateView(): void {
    const { object } = this;
    const tint = readColor(object.getColor());
    this.faces.update(object.content, (face) => object.isFaceVisible(face), getStretch(object), tint);
  }

  override destroy(): void {
    super.destroy();
    this.faces.destroy();
  }
}

registerObject3DRenderer<Cube3DRuntimeObject>(
  'Scene3D::Cube3DObject',
  (...made) => new Cube3DRuntimeObjectRenderer(...made),
);
