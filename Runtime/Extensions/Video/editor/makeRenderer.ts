/*
 * Draws a video in the editor as a centred sprite. `update` sets the texture first, because the
 * default size is read from that texture and the scale from the default size.
 */
import { Sprite } from 'pixi.js';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import { initialContent } from '../internal/content';

export function makeRenderer(service: ObjectsRenderingService) {
  /** The first frame of the video. */
  return class RenderedVideoObjectInstance extends makeContentRenderer(
    service,
    'JsPlatform/Extensions/videoicon24.png',
    initialContent,
  ) {
    private readonly sprite = this.setCanvasObject(new Sprite({ anchor: 0.5 }));

    override update(): void {
      this.sprite.texture = this._canvasResourcesLoader.getCanvasVideoTexture(
        this._project,
        this.getContent().videoResource,
      );
      // An instance 320 wide with a texture 640 wide gets a horizontal ratio of 0.5.
      this.placeAtCenter(
        this.sprite,
        this.getWidth() / this.getDefaultWidth(),
        this.getHeight() / this.getDefaultHeight(),
      );
    }
    override getDefaultWidth(): number {
      return this.sprite.texture.width;
    }
    override getDefaultHeight(): number {
      return this.sprite.texture.height;
    }
  };
}
