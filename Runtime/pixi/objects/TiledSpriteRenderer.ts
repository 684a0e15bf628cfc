import { TilingSprite } from 'pixi.js';
import { type TiledSpriteRuntimeObject, wrap } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class TiledSpriteRenderer extends PixiObjectRenderer<TiledSpriteRuntimeObject, TilingSprite> {
  constructor(object: TiledSpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new TilingSprite({ anchor: 0.5 }));
  }

  protected updateView(): void {
    const { object, view } = this;
    view.texture = this.surroundings.gameRenderer.images.get(object.texture);
    view.width = object.getWidth();
    view.height = object.getHeight();
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
    // However far a background has scrolled, the GPU calculates with small numbers.
    const { width, height } = view.texture;
    view.tilePosition.set(
      -wrap(object.offsetX, width * object.imageScale) || 0,
      -wrap(object.offsetY, height * object.imageScale) || 0,
    );
    view.tileScale.set(object.imageScale);
    view.tint = object.tint;
  }
}
