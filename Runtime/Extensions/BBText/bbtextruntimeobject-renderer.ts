import { readColor, reportError, type TextRenderer } from '@runtime/engine';
import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import type { Text } from 'pixi.js';
import type { BBTextRuntimeObject } from './bbtextruntimeobject';
import { RichText } from './internal/RichText';

class BBTextRenderer extends PixiObjectRenderer<BBTextRuntimeObject, Text> implements TextRenderer {
  constructor(
    object: BBTextRuntimeObject,
    surroundings: Surroundings,
    private readonly richText = new RichText(reportError),
  ) {
    super(object, surroundings, richText.view);
  }

  protected updateView(): void {
    const { object } = this;
    const { text, color, fontSize, fontFamily, align } = object.content;
    this.richText.update({
      text,
      color: readColor(color),
      fontSize,
      fontFamily: object.getGame().resources.fonts.getFontFamily(fontFamily),
      align,
      wrappingWidth: object.isWrapping() ? object.getWrappingWidth() / (object.getScaleX() || 1) : null,
    });
    this.view.scale.set(object.getScaleX(), object.getScaleY());
  }
  measure(): { width: number; height: number } {
    this.updateView();
    const { width, height } = this.richText.size;
    return { width: width * this.object.getScaleX(), height: height * this.object.getScaleY() };
  }
}

registerObjectRenderer<BBTextRuntimeObject>('BBText::BBText', (...made) => new BBTextRenderer(...made));
