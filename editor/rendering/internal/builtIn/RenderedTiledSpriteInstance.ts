import type { TiledSpriteObject } from '@core/library';
import { layTiles } from '@runtime/drawing/tiles';
import { TilingSprite } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

export class RenderedTiledSpriteInstance extends RenderedInstance<TiledSpriteObject> {
  private readonly sprite = this.setCanvasObject(new TilingSprite({ anchor: 0.5 }));

  override update(): void {
    const { sprite } = this;
    const imageName = this._associatedObjectConfiguration.getTexture();
    const image = this._canvasResourcesLoader.getCanvasTexture(this._project, imageName);
    layTiles(sprite, image, { width: this.getWidth(), height: this.getHeight() });
    this.placeAtCenter(sprite);
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.sprite.destroy();
  }

  override getDefaultWidth(): number {
    return this._associatedObjectConfiguration.getWidth();
  }
  override getDefaultHeight(): number {
    return this._associatedObjectConfiguration.getHeight();
  }
}
