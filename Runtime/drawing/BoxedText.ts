import { Text } from 'pixi.js';
import { getAnchorInBox } from './textAlignment';

/** WebGL has textures of this size on every device that runs games, and mostly of larger ones. */
const safeTextureSize = 4096;
let largestTextureSize: number | undefined;

function getLargestTextureSize(): number {
  if (largestTextureSize) return largestTextureSize;
  const gl = document.createElement('canvas').getContext('webgl2');
  largestTextureSize = (gl?.getParameter(gl.MAX_TEXTURE_SIZE) as number | undefined) || safeTextureSize;
  gl?.getExtension('WEBGL_lose_context')?.loseContext();
  return largestTextureSize;
}

/** In pixels. Larger ones look no better, but would take seconds and gigabytes. */
const largestLetters = 1000;

/** While a camera zooms, texts are drawn again only now and then. */
const magnifications = [1, 1.5, 2, 3, 4, 6, 8, 12, 16];
/** A text that is enlarged by less still looks sharp. */
const tolerance = 1.1;

/**
 * A text on its side of a box, drawn with as many pixels as it covers on the screen. The position of its view is the box's
 * middle. It extends no class of PixiJS: editors load this file long before that library.
 */
export class BoxedText {
  readonly view = new Text({ anchor: 0.5 });
  private magnification = 1;
  private rendererResolution = 1;

  constructor() {
    this.view.onRender = (renderer) => this.followScreen(renderer.resolution);
  }

  /** Zoomed layers, and whatever else enlarges it, would blur its letters. */
  private followScreen(rendererResolution: number): void {
    const { a, b, c, d } = this.view.worldTransform;
    const scale = Math.max(Math.hypot(a, b), Math.hypot(c, d)) / tolerance;
    const magnification = magnifications.find((each) => each >= scale) ?? magnifications.at(-1)!;
    if (magnification === this.magnification && rendererResolution === this.rendererResolution) return;
    this.magnification = magnification;
    this.rendererResolution = rendererResolution;
    this.fitIntoTexture();
  }

  /**
   * Draws it with fewer pixels if it is larger than a texture can or should be: otherwise it would be invisible, or stop
   * the game. To call when the text or its style has changed.
   */
  fitIntoTexture(): void {
    const { width, height } = this.view.getLocalBounds();
    const { padding, fontSize } = this.view.style;
    const side = Math.ceil(Math.max(width, height)) + 2 * padding;
    const wanted = this.rendererResolution * this.magnification;
    let most = largestLetters / fontSize;
    if (side * wanted > safeTextureSize)
      most = Math.min(most, getLargestTextureSize() / side, safeTextureSize / Math.sqrt(width * height));
    const resolution = Math.min(wanted, most);
    if (resolution !== this.view.resolution) this.view.resolution = resolution;
  }

  /**
   * Its size, in even numbers: when events put it in the middle of something, it begins on a whole pixel, too. Between two
   * of them, its letters would be blurred.
   */
  measure(): { width: number; height: number } {
    const { width, height } = this.view.getLocalBounds();
    return { width: Math.ceil(width / 2) * 2, height: Math.ceil(height / 2) * 2 };
  }

  /** Keeps it to a side of its box, and to the top. */
  align(alignment: string, boxWidth: number, boxHeight: number): void {
    const bounds = this.view.getLocalBounds();
    // PixiJS draws it on whole pixels, and those count for its anchor.
    const width = Math.max(1, Math.ceil(bounds.width));
    const height = Math.max(1, Math.ceil(bounds.height));
    this.view.anchor.set(getAnchorInBox(alignment, boxWidth, width), boxHeight / 2 / height);
  }
}
