import { TilingSprite } from 'pixi.js';
import type { TiledSpriteRuntimeObject } from '../../engine';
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
    view.tilePosition.set(-object.offsetX, -object.offsetY);
    view.tileScale.set(object.imageScale);
    view.tint = object.tint;
  }
}
