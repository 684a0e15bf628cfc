import { getAlignmentFactor } from '@runtime/drawing/textAlignment';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import { initialContent } from '../internal/content';
import { RichText } from '../internal/RichText';

export function makeRenderer(service: ObjectsRenderingService) {
  return class RenderedBBTextInstance extends makeContentRenderer(
    service,
    'JsPlatform/Extensions/bbcode24.png',
    initialContent,
  ) {
    private readonly richText = new RichText(console.warn);
    private readonly view = this.setCanvasObject(this.richText.view);

    override update(): void {
      const { text, color, fontSize, fontFamily, align } = this.getContent();
      this.richText.update({
        text: this.getPropertyOverridings()?.get('Text') ?? text,
        color: service.rgbOrHexToHexNumber(color),
        fontSize,
        fontFamily: this._canvasResourcesLoader.getLoadedFontFamily(this._project, fontFamily),
        align,
        wrappingWidth: this._instance.hasCustomSize() ? Math.max(1, this.getCustomWidth()) : null,
      });
      this.placeAtCenter(this.view);
    }

    override getDefaultWidth(): number {
      return this.richText.size.width;
    }
    override getDefaultHeight(): number {
      return this.richText.size.height;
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
