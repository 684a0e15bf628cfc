import { TilingSprite } from 'pixi.js';
import { getTileTexture } from '../../drawing/getTileTexture';
import { type TiledSpriteRuntimeObject, wrap } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class TiledSpriteRenderer extends PixiObjectRenderer<TiledSpriteRuntimeObject, TilingSprite> {
  constructor(object: TiledSpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new TilingSprite({ anchor: 0.5 }));
  }

  protected updateView(): void {
    const { object, view } = this;
    const image = this.surroundings.gameRenderer.images.get(object.texture);
    const width = image.width * object.imageScale;
    const height = image.height * object.imageScale;
    // However far a background has scrolled, the GPU calculates with small numbers.
    const x = wrap(object.offsetX, width);
    const y = wrap(object.offsetY, height);
    view.texture = getTileTexture(
      image,
      x !== 0 || object.getWidth() > width,
      y !== 0 || object.getHeight() > height,
    );
    view.width = object.getWidth();
    view.height = object.getHeight();
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
    view.tilePosition.set(-x || 0, -y || 0);
    view.tileScale.set(object.imageScale);
    view.tint = object.tint;
  }
}
