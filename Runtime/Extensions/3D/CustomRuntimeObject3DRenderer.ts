import type { Layer, RuntimeObject } from '@runtime/engine';
import { CustomObjectRenderer, PixiContainerRenderer } from '@runtime/pixi';
import { registerObject3DRenderer, type Surroundings3D } from '@runtime/three';
import { Group, type Object3D } from 'three';
import { RuntimeObject3DRenderer } from './A_RuntimeObject3DRenderer';
import type { CustomRuntimeObject3D } from './CustomRuntimeObject3D';

/** The children of a custom object. 2D ones are on the ground, like all 2D objects. */
class InnerRenderer extends PixiContainerRenderer implements Surroundings3D {
  readonly group = new Group();
  private readonly layerGroups = new Map<Layer, Group>();
  hasFlatObjects = false;

  constructor(
    override readonly gameRenderer: Surroundings3D['gameRenderer'],
    object: CustomRuntimeObject3D,
  ) {
    super(gameRenderer, object.children);
  }
  getLayerGroup(name: string): Object3D {
    const layer = this.container.getLayer(name);
    const known = this.layerGroups.get(layer);
    if (known) return known;
    const made = new Group();
    this.layerGroups.set(layer, made);
    this.group.add(made);
    return made;
  }
  override updateLayers(): void {
    super.updateLayers();
    for (const [layer, group] of this.layerGroups) group.visible = layer.isVisible();
  }
  override addObject(object: RuntimeObject): void {
    super.addObject(object);
    if (!(object.renderer instanceof RuntimeObject3DRenderer)) this.hasFlatObjects = true;
  }
}

class CustomRuntimeObject3DRenderer extends RuntimeObject3DRenderer<CustomRuntimeObject3D> {
  private readonly inside: InnerRenderer;
  private readonly flat: CustomObjectRenderer;

  constructor(object: CustomRuntimeObject3D, surroundings: Surroundings3D) {
    super(object, surroundings, new Group());
    this.inside = new InnerRenderer(surroundings.gameRenderer, object);
    this.flat = new CustomObjectRenderer(object, surroundings, this.inside);
    this.view.add(this.inside.group);
  }

  protected updateView(): void {
    const { object, view, inside } = this;
    inside.group.scale.set(object.getInnerScaleX(), object.getInnerScaleY(), object.getInnerScaleZ());
    inside.group.position.set(
      object.getOriginX() - object.getCenterX(),
      object.getOriginY() - object.getCenterY(),
      object.getOriginZ() - object.getCenterZ(),
    );
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1, object.isZFlipped ? -1 : 1);
    if (inside.hasFlatObjects) this.flat.update();
  }
  override place(): void {
    super.place();
    if (this.inside.hasFlatObjects) this.flat.place();
  }
  override destroy(): void {
    super.destroy();
    this.flat.destroy();
  }
}

registerObject3DRenderer<CustomRuntimeObject3D>(
  'CustomObject3D',
  (...made) => new CustomRuntimeObject3DRenderer(...made),
);
