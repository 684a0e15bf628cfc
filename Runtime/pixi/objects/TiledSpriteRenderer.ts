import { TilingSprite } from 'pixi.js';
import { layTiles } from '../../drawing/tiles';
import type { TiledSpriteRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class TiledSpriteRenderer extends PixiObjectRenderer<TiledSpriteRuntimeObject, TilingSprite> {
  constructor(object: TiledSpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new TilingSprite({ anchor: 0.5 }));
  }

  protected updateView(): void {
    const { object, view } = this;
    const { offsetX, offsetY, imageScale } = object;
    layTiles(view, this.surroundings.gameRenderer.images.get(object.texture), {
      width: object.getWidth(),
      height: object.getHeight(),
      offsetX,
      offsetY,
      imageScale,
    });
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
    view.tint = object.tint;
  }
}
