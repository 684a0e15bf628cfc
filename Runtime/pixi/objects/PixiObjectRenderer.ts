import type { Container } from 'pixi.js';
import { destroyView } from '../../drawing/destroyView';
import { type ObjectRenderer, type RuntimeObject, toRadians } from '../../engine';
import { FilterList } from '../FilterList';
import type { Surroundings } from '../objectRenderers';

/** The base class of object renderers: keeps the display object on the right layer, at the right position. */
export abstract class PixiObjectRenderer<
  Type extends RuntimeObject = RuntimeObject,
  View extends Container = Container,
> implements ObjectRenderer
{
  /** From the position of the object to its center. */
  private centerX = 0;
  private centerY = 0;
  private layer: string | null = null;
  private filters: FilterList | null = null;

  constructor(
    protected readonly object: Type,
    protected readonly surroundings: Surroundings,
    readonly view: View,
  ) {}

  update(): void {
    const { object, view } = this;
    if (object.layer !== this.layer) {
      this.layer = object.layer;
      this.surroundings.getLayerContainer(object.layer).addChild(view);
    }
    view.visible = !object.hidden;
    view.alpha = object.opacity / 255;
    view.zIndex = object.zOrder;
    if (!this.filters && object.effects.effects.length > 0) {
      this.filters = new FilterList(this.surroundings.gameRenderer, { owner: object, view });
      this.surroundings.updatedInFrames.add(this.filters);
    }
    this.updateView();
    this.centerX = object.getCenterX() - object.getOriginX();
    this.centerY = object.getCenterY() - object.getOriginY();
    this.place();
  }
  /** Updates what is specific to the type. */
  protected abstract updateView(): void;

  /** The display object's origin is the center of the object. */
  place(): void {
    const { object, view } = this;
    view.rotation = toRadians(object.getPictureAngle());
    view.position.set(object.x + this.centerX, object.y + this.centerY);
  }

  destroy(): void {
    if (this.filters) this.surroundings.updatedInFrames.delete(this.filters);
    destroyView(this.view);
  }
}

/** Returns null for objects that aren't drawn in 2D. */
export const getObjectView = ({ renderer }: RuntimeObject): Container | null =>
  renderer instanceof PixiObjectRenderer ? renderer.view : null;
