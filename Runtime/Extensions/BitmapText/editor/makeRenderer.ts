import { getAlignmentFactor } from '@runtime/drawing/textAlignment';
import type { Texture } from 'pixi.js';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import { readEmbeddedResources } from '../../editor/readEmbeddedResources';
import type { ObjectsRenderingService } from '../../JsExtension';
import { BitmapTextDrawing } from '../internal/BitmapTextDrawing';
import { initialContent } from '../internal/content';

function warnOfDefaultFont(error: unknown): void {
  console.warn('Unable to load font data:', error);
  console.info(
    'Is the texture atlas properly set for the Bitmap Text object? The default font will be used instead.',
  );
}

export function makeRenderer(service: ObjectsRenderingService) {
  return class RenderedBitmapTextInstance extends makeContentRenderer(
    service,
    'JsPlatform/Extensions/bitmapfont24.png',
    initialContent,
  ) {
    private readonly drawing = new BitmapTextDrawing();
    private readonly view = this.setCanvasObject(this.drawing.view);

    override update(): void {
      const { text, align, tint, scale, bitmapFontResourceName, textureAtlasResourceName } =
        this.getContent();
      const description = this._canvasResourcesLoader.getLoadedBitmapFontData(
        this._project,
        bitmapFontResourceName,
      );
      const embedded = readEmbeddedResources(this._project, bitmapFontResourceName);
      this.drawing.setFont(
        description,
        this.getLoadedTexture(textureAtlasResourceName),
        (page) => this.getLoadedTexture(embedded[page] ?? page),
        warnOfDefaultFont,
      );
      this.drawing.update({
        text: this.getPropertyOverridings()?.get('Text') ?? text,
        align,
        tint: service.rgbOrHexToHexNumber(tint),
        scaleX: scale,
        wrappingWidth: this._instance.hasCustomSize() ? Math.max(1, this.getCustomWidth()) : null,
      });
      this.placeAtCenter(this.view, scale, scale);
    }
    private getLoadedTexture(name: string): Texture | null {
      const loader = this._canvasResourcesLoader;
      const texture = loader.getCanvasTexture(this._project, name);
      return texture === loader.getLoadingCanvasTexture() || texture === loader.getInvalidCanvasTexture()
        ? null
        : texture;
    }
    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.drawing.releaseFont();
    }

    override getDefaultWidth(): number {
      return this.drawing.size.width * this.getContent().scale;
    }
    override getDefaultHeight(): number {
      return this.drawing.size.height * this.getContent().scale;
    }
    /** A text is as high as its lines, as in the game. */
    override getHeight(): number {
      return this.getDefaultHeight();
    }
    override getOriginY(): number {
      return this.getHeight() * getAlignmentFactor(this.getContent().verticalTextAlignment);
    }
  };
}
