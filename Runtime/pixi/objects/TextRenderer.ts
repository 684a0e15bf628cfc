import { Text } from 'pixi.js';
import { fitIntoTexture } from '../../drawing/fitIntoTexture';
import { getAlignedAnchorX, makeTextStyle } from '../../drawing/textStyle';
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
    const { width, height } = this.view.getLocalBounds();
    return { width, height };
  }

  protected updateView(): void {
    const { object, view } = this;
    this.updateText();
    view.scale.set(
      object.isXFlipped ? -object.getScaleX() : object.getScaleX(),
      object.isYFlipped ? -object.getScaleY() : object.getScaleY(),
    );
    const drawnWidth = view.getLocalBounds().width;
    view.anchor.set(getAlignedAnchorX(object.look.alignment, drawnWidth, object.getOriginalWidth()), 0.5);
  }
}
