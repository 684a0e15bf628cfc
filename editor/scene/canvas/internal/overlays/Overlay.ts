import type { Rectangle } from '@editor/geometry/Rectangle';
import type { CanvasPoint } from '../../../geometry/ViewPosition';

export const selectionColor = '#6868e8';

/** A plain 2D canvas above the scene, so that hovering and selecting never draw the scene again. In canvas pixels. */
export class Overlay {
  readonly element = document.createElement('canvas');
  readonly context = this.element.getContext('2d')!;
  #pixelRatio = 1;
  #lineWidth = 1;
  #fontFamily: string | undefined;

  beginFrame(width: number, height: number, pixelRatio: number): void {
    const { element, context } = this;
    const [pixelsX, pixelsY] = [Math.round(width * pixelRatio), Math.round(height * pixelRatio)];
    if (element.width !== pixelsX || element.height !== pixelsY) {
      element.width = pixelsX;
      element.height = pixelsY;
    }
    this.#pixelRatio = pixelRatio;
    context.setTransform(pixelRatio, 0, 0, pixelRatio, 0, 0);
    context.clearRect(0, 0, width + 1, height + 1);
    this.#lineWidth = Math.max(1, Math.floor(pixelRatio)) / pixelRatio;
    context.lineWidth = this.#lineWidth;
  }

  /** Where a line must run to cover whole device pixels, and stay sharp at any display scale. */
  align(position: number): number {
    return Math.round(position * this.#pixelRatio) / this.#pixelRatio + this.#lineWidth / 2;
  }

  drawBoxes(
    boxes: Iterable<Rectangle>,
    style: { line: string; fill?: string; fillAlpha?: number; alpha?: number },
  ) {
    const { context } = this;
    const { alpha = 1, fillAlpha = 1 } = style;
    context.strokeStyle = style.line;
    if (style.fill) context.fillStyle = style.fill;
    // One by one: a path of thousands of rectangles is much slower to fill.
    for (const box of boxes) {
      const [left, top] = [this.align(box.left), this.align(box.top)];
      const [width, height] = [this.align(box.right) - left, this.align(box.bottom) - top];
      context.globalAlpha = alpha * fillAlpha;
      if (style.fill) context.fillRect(left, top, width, height);
      context.globalAlpha = alpha;
      context.strokeRect(left, top, width, height);
    }
    context.globalAlpha = 1;
  }

  /** White lines on a dark plate. `place` gets the size of the plate and returns its top left corner. */
  drawLabel(
    lines: string[],
    { fontSize, align }: { fontSize: number; align: 'left' | 'center' },
    place: (width: number, height: number) => CanvasPoint,
  ): void {
    const { context } = this;
    const [padding, lineHeight] = [6, Math.round(fontSize * 1.3)];
    this.#fontFamily ??= getComputedStyle(this.element).fontFamily;
    context.font = `${fontSize}px ${this.#fontFamily}`;
    const width = Math.max(...lines.map((line) => context.measureText(line).width)) + 2 * padding;
    const height = lines.length * lineHeight + 2 * padding;
    const { x, y } = place(width, height);
    context.fillStyle = 'rgba(0, 0, 0, 0.8)';
    context.beginPath();
    context.roundRect(x, y, width, height, 5);
    context.fill();
    context.fillStyle = 'white';
    context.textAlign = align;
    context.textBaseline = 'middle';
    for (const [index, line] of lines.entries())
      context.fillText(
        line,
        x + (align === 'left' ? padding : width / 2),
        y + padding + (index + 0.5) * lineHeight,
      );
  }
}
