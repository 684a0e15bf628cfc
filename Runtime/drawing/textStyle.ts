import { CanvasTextMetrics, TextStyle } from 'pixi.js';
import type { TextLook } from '../engine';

/** Before the first combining mark, each character but a line break stands for itself. */
const simpleText = /^[ -\u02ff]*$/;
const splitAnyText = CanvasTextMetrics.graphemeSegmenter;
// PixiJS splits each line that it measures, which takes most of the time when the browser does it.
CanvasTextMetrics.graphemeSegmenter = (text) => (simpleText.test(text) ? text.split('') : splitAnyText(text));

export const makeTextStyle = (look: TextLook, fontFamily: string, wrappingWidth: number | null): TextStyle =>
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
          angle: (look.shadowAngle * Math.PI) / 180,
          distance: look.shadowDistance,
        }
      : false,
    // Shadows reach beyond the letters.
    padding: look.hasShadow ? Math.ceil(look.shadowDistance + look.shadowBlurRadius) : 0,
  });
