import { Text } from 'pixi.js';
import { fitIntoTexture } from '../../drawing/fitIntoTexture';
import { alignInBox, measureText } from '../../drawing/textBox';
import { makeTextStyle } from '../../drawing/textStyle';
import type { TextRenderer as MeasuringRenderer, TextRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class TextRenderer extends PixiObjectRenderer<TextRuntimeObject, Text> implements MeasuringRenderer {
  /** The inputs that the style was built from. */
  private styledLook = '';

  constructor(object: TextRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Text({ anchor: 0.5 }));
  }

  private updateText(): void {
    const { object, view } = this;
    const { fonts } = this.surroundings.gameRenderer.game.resources;
    const family = fonts.getFontFamily(object.look.font);
    const look = JSON.stringify([object.look, family, object.wrappingWidth]);
    if (look === this.styledLook && view.text === object.getText()) return;
    if (look !== this.styledLook) {
      this.styledLook = look;
      view.style = makeTextStyle(object.look, family, object.wrappingWidth);
    }
    view.text = object.getText();
    fitIntoTexture(view);
  }
  measure(): { width: number; height: number } {
    this.updateText();
    return measureText(this.view);
  }

  protected updateView(): void {
    const { object, view } = this;
    this.updateText();
    view.scale.set(
      object.isXFlipped ? -object.getScaleX() : object.getScaleX(),
      object.isYFlipped ? -object.getScaleY() : object.getScaleY(),
    );
    alignInBox(view, object.look.alignment, object.getOriginalWidth(), object.getOriginalHeight());
  }
}
