import { CanvasTextMetrics, TextStyle } from 'pixi.js';
import { splitCharacters } from './characters';
import type { TextLook } from './textLook';

// PixiJS splits each line that it measures, which takes most of the time when the browser does it.
CanvasTextMetrics.graphemeSegmenter = splitCharacters;

/** The first letter is Hebrew, Arabic or of another script that is written from right to left. */
const rightToLeftLine = /^\P{L}*[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/u;
/** Invisible characters around a text: whatever surrounds it, it is written from right to left. */
const fromRightToLeft = (text: string) => `\u2067${text}\u2069`;

// A canvas writes from left to right, and puts the "!" of such lines on the wrong side.
const { measureText } = CanvasTextMetrics;
CanvasTextMetrics.measureText = (...given) => {
  const measured = measureText(...given);
  for (const [index, line] of measured.lines.entries()) {
    // PixiJS keeps what it has measured.
    if (!rightToLeftLine.test(line) || line.startsWith(fromRightToLeft('').charAt(0))) continue;
    measured.lines[index] = fromRightToLeft(line);
    const runs = measured.runsByLine?.[index];
    for (const run of runs?.reverse() ?? []) run.text = fromRightToLeft(run.text);
  }
  return measured;
};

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
