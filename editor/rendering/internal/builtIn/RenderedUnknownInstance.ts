import { Sprite } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

/** For an instance without an object, or whose object has no renderer. */
export class RenderedUnknownInstance extends RenderedInstance<null> {
  private readonly sprite = this.setCanvasObject(
    new Sprite({ texture: this._canvasResourcesLoader.getInvalidCanvasTexture(), anchor: 0.5 }),
  );

  override update(): void {
    const { width, height } = this.sprite.texture;
    this.placeAtCenter(this.sprite, this.getWidth() / width, this.getHeight() / height);
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.sprite.destroy();
  }
}
