import { Sprite } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

/** The page's icons have more pixels than that, for dense screens. */
const iconSize = 32;

/** A renderer for objects that show nothing by themselves: it draws an icon of the page, whatever the instance's size. */
export const makeRenderedIconInstance = (iconPath: string) =>
  class RenderedIconInstance extends RenderedInstance {
    private readonly sprite = this.setCanvasObject(new Sprite());

    override update(): void {
      const { sprite } = this;
      sprite.texture = this._canvasResourcesLoader.getIconTexture(iconPath);
      const scale = iconSize / sprite.texture.width;
      sprite.pivot.set(this.getCenterX() / scale, this.getCenterY() / scale);
      this.placeAtCenter(sprite, scale, scale);
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.sprite.destroy();
    }
  };
