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
      wrappingWidth: object.isWrapping() ? object.getWrappingWidth() : null,
    });
  }
  measure(): { width: number; height: number } {
    this.updateView();
    return this.richText.size;
  }
}

registerObjectRenderer<BBTextRuntimeObject>('BBText::BBText', (...made) => new BBTextRenderer(...made));
