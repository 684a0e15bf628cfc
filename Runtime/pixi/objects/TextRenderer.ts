import { Text, TextStyle } from 'pixi.js';
import {
  type TextRenderer as MeasuringRenderer,
  type TextLook,
  type TextRuntimeObject,
  toRadians,
} from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

const makeStyle = (look: TextLook, fontFamily: string, wrappingWidth: number | null): TextStyle =>
  new TextStyle({
    fontFamily,
    fontSize: Math.max(1, look.characterSize),
    fontStyle: look.isItalic ? 'italic' : 'normal',
    fontWeight: look.isBold ? 'bold' : 'normal',
    lineHeight: look.lineHeight || undefined,
    fill: look.color,
    align: look.alignment === 'center' || look.alignment === 'right' ? look.alignment : 'left',
    wordWrap: wrappingWidth !== null,
    wordWrapWidth: wrappingWidth ?? 0,
    breakWords: true,
    stroke:
      look.hasOutline && look.outlineThickness > 0
        ? { color: look.outlineColor, width: look.outlineThickness, join: 'round' }
        : undefined,
    dropShadow: look.hasShadow
      ? {
          color: look.shadowColor,
          alpha: look.shadowOpacity / 255,
          blur: look.shadowBlurRadius,
          angle: toRadians(look.shadowAngle),
          distance: look.shadowDistance,
        }
      : false,
    // Shadows reach beyond the letters.
    padding: look.hasShadow ? Math.ceil(look.shadowDistance + look.shadowBlurRadius) : 0,
  });

export class TextRenderer extends PixiObjectRenderer<TextRuntimeObject, Text> implements MeasuringRenderer {
  /** What the style was made from. */
  private styledLook = '';

  constructor(object: TextRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Text({ anchor: 0.5 }));
  }

  private updateText(): void {
    const { object, view } = this;
    const { fonts } = this.surroundings.gameRenderer.game.resources;
    const family = fonts.getFontFamily(object.look.font);
    const look = JSON.stringify([object.look, family, object.wrappingWidth]);
    if (look !== this.styledLook) {
      this.styledLook = look;
      view.style = makeStyle(object.look, family, object.wrappingWidth);
    }
    if (view.text !== object.getText()) view.text = object.getText();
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
    // In a box that is wider than the text, the text keeps to its side of it.
    const drawnWidth = view.getLocalBounds().width;
    const spare = object.getOriginalWidth() - drawnWidth;
    const side = { left: 0, center: 0.5, right: 1 }[object.look.alignment] ?? 0;
    view.anchor.set(drawnWidth > 0 ? 0.5 - (spare * (side - 0.5)) / drawnWidth : 0.5, 0.5);
  }
}
