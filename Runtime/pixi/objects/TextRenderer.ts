import type { Text } from 'pixi.js';
import { BoxedText } from '../../drawing/BoxedText';
import { makeTextStyle } from '../../drawing/textStyle';
import type { TextRenderer as MeasuringRenderer, TextRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class TextRenderer extends PixiObjectRenderer<TextRuntimeObject, Text> implements MeasuringRenderer {
  /** The inputs that the style was built from. */
  private styledLook = '';

  constructor(
    object: TextRuntimeObject,
    surroundings: Surroundings,
    private readonly box = new BoxedText(),
  ) {
    super(object, surroundings, box.view);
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
    this.box.fitIntoTexture();
  }
  measure(): { width: number; height: number } {
    this.updateText();
    return this.box.measure();
  }

  protected updateView(): void {
    const { object, view } = this;
    this.updateText();
    view.scale.set(
      object.isXFlipped ? -object.getScaleX() : object.getScaleX(),
      object.isYFlipped ? -object.getScaleY() : object.getScaleY(),
    );
    this.box.align(object.look.alignment, object.getOriginalWidth(), object.getOriginalHeight());
  }
}
