import type { TiledSpriteObject } from '@core/library';
import { TilingSprite } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

export class RenderedTiledSpriteInstance extends RenderedInstance<TiledSpriteObject> {
  private readonly sprite = this.setCanvasObject(new TilingSprite({ anchor: 0.5 }));

  override update(): void {
    const { sprite } = this;
    const imageName = this._associatedObjectConfiguration.getTexture();
    sprite.texture = this._canvasResourcesLoader.getCanvasTexture(this._project, imageName);
    const width = this.getWidth();
    const height = this.getHeight();
    if (width !== sprite.width || height !== sprite.height) sprite.setSize(width, height);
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
