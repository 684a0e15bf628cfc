import { type ObjectRenderer, toRadians } from '@runtime/engine';
import type { Surroundings3D } from '@runtime/three';
import { type Object3D, Vector3 } from 'three';
import type { RuntimeObject3D } from './A_RuntimeObject3D';

/** The transform that a renderer reads from an object. Its other members belong to the type. */
export type Placed3D = Pick<
  RuntimeObject3D,
  | 'x'
  | 'y'
  | 'angle'
  | 'getZ'
  | 'getRotationX'
  | 'getRotationY'
  | 'layer'
  | 'hidden'
  | 'getCenterX'
  | 'getCenterY'
  | 'getCenterZ'
  | 'getOriginX'
  | 'getOriginY'
  | 'getOriginZ'
>;

/** A zero thickness would break the normals, and so the lighting. */
const thinnest = 0.001;

/** The scale that stretches a unit-sized mesh to the size of its object. */
export function getStretch(object: RuntimeObject3D): Vector3 {
  const stretch = (size: number, isFlipped: boolean) => Math.max(size, thinnest) * (isFlipped ? -1 : 1);
  return new Vector3(
    stretch(object.getWidth(), object.isXFlipped),
    stretch(object.getHeight(), object.isYFlipped),
    stretch(object.getDepth(), object.isZFlipped),
  );
}

/** The base class of 3D object renderers: keeps the mesh on the right layer, at the right position. */
export abstract class RuntimeObject3DRenderer<Type extends Placed3D = RuntimeObject3D>
  implements ObjectRenderer
{
  private layer: string | null = null;

  constructor(
    protected readonly object: Type,
    protected readonly surroundings: Surroundings3D,
    /** Its own origin is the center of the object. */
    readonly view: Object3D,
  ) {
    view.rotation.order = 'ZYX';
    // At once: a layer is in 3D, also for events, as soon as it has such objects.
    this.followLayer();
  }
  private followLayer(): void {
    const { layer } = this.object;
    if (layer === this.layer) return;
    this.layer = layer;
    this.surroundings.getLayerGroup(layer).add(this.view);
  }

  update(): void {
    const { object, view } = this;
    this.followLayer();
    view.visible = !object.hidden;
    this.updateView();
    this.place();
  }
  /** Updates what is specific to the type. */
  protected abstract updateView(): void;

  place(): void {
    const { object, view } = this;
    view.position.set(
      object.x + object.getCenterX() - object.getOriginX(),
      object.y + object.getCenterY() - object.getOriginY(),
      object.getZ() + object.getCenterZ() - object.getOriginZ(),
    );
    view.rotation.set(
      toRadians(object.getRotationX()),
      toRadians(object.getRotationY()),
      toRadians(object.angle),
    );
  }

  destroy(): void {
    this.view.removeFromParent();
  }
}
