import type { Container } from 'pixi.js';
import type { CustomRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiContainerRenderer } from '../PixiContainerRenderer';
import { PixiObjectRenderer } from './PixiObjectRenderer';

/** Renders the children of a custom object, which move and rotate with it. */
export class CustomObjectRenderer extends PixiObjectRenderer<CustomRuntimeObject, Container> {
  private readonly layers: { update(): void };

  constructor(
    object: CustomRuntimeObject,
    surroundings: Surroundings,
    inside = new PixiContainerRenderer(surroundings.gameRenderer, object.children),
  ) {
    super(object, surroundings, inside.view);
    object.children.setRenderer(inside);
    this.layers = { update: () => inside.updateLayers() };
    surroundings.updatedInFrames.add(this.layers);
  }

  protected updateView(): void {
    const { object, view } = this;
    const scaleX = object.getInnerScaleX();
    const scaleY = object.getInnerScaleY();
    view.scale.set(object.isXFlipped ? -scaleX : scaleX, object.isYFlipped ? -scaleY : scaleY);
    view.pivot.set(
      (object.getCenterX() - object.getOriginX()) / (scaleX || 1),
      (object.getCenterY() - object.getOriginY()) / (scaleY || 1),
    );
  }
  override destroy(): void {
    this.surroundings.updatedInFrames.delete(this.layers);
    this.object.children.destroyRenderer();
    super.destroy();
  }
}
