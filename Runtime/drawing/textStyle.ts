import { CanvasTextMetrics, type Text, TextStyle } from 'pixi.js';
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

/** WebGL has textures of this size on every device that runs games, and mostly of larger ones. */
const safeTextureSize = 4096;
let largestTextureSize: number | undefined;

function getLargestTextureSize(): number {
  if (largestTextureSize) return largestTextureSize;
  const gl = new OffscreenCanvas(1, 1).getContext('webgl2');
  largestTextureSize = (gl?.getParameter(gl.MAX_TEXTURE_SIZE) as number | undefined) || safeTextureSize;
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  return largestTextureSize;
}

/**
 * Draws a text with fewer pixels if it is larger than a texture can be: otherwise it would be invisible. To call when it
 * has changed, with the resolution of the renderer.
 */
export function fitIntoTexture(text: Text, rendererResolution = 1): void {
  const { width, height } = text.getLocalBounds();
  const side = Math.ceil(Math.max(width, height)) + 2 * text.style.padding;
  const isTooLarge =
    side * rendererResolution > safeTextureSize && side * rendererResolution > getLargestTextureSize();
  // With null, which its type lacks, a text follows the renderer.
  text.resolution = isTooLarge ? getLargestTextureSize() / side : (null as never);
}

/** The anchor that keeps a text to its side of a wider box, when it is positioned at the middle of that box. */
export function getAlignedAnchorX(alignment: string, drawnWidth: number, boxWidth: number): number {
  const side = alignment === 'right' ? 1 : alignment === 'center' ? 0.5 : 0;
  return drawnWidth > 0 ? 0.5 - ((boxWidth - drawnWidth) * (side - 0.5)) / drawnWidth : 0.5;
}
