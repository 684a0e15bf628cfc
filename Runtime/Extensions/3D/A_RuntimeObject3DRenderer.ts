import { type ObjectRenderer, toRadians } from '@runtime/engine';
import type { Surroundings3D } from '@runtime/three';
import { type Object3D, Vector3 } from 'three';
import type { RuntimeObject3D } from './A_RuntimeObject3D';

/** What shows an object needs to know of its place. Its other members belong to the type. */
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

/** Without any thickness, light would find no side to fall on. */
const thinnest = 0.001;

/** What stretches a picture of the size 1 to the size of its object. */
export function getStretch(object: RuntimeObject3D): Vector3 {
  const stretch = (size: number, isFlipped: boolean) => Math.max(size, thinnest) * (isFlipped ? -1 : 1);
  return new Vector3(
    stretch(object.getWidth(), object.isXFlipped),
    stretch(object.getHeight(), object.isYFlipped),
    stretch(object.getDepth(), object.isZFlipped),
  );
}

/** The base of what shows a 3D object: keeps its picture on the right layer, at the right place. */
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
  }

  update(): void {
    const { object, view } = this;
    if (object.layer !== this.layer) {
      this.layer = object.layer;
      this.surroundings.getLayerGroup(object.layer).add(view);
    }
    view.visible = !object.hidden;
    this.updateView();
    this.place();
  }
  /** Shows what is special to the type. */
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
