import type { Point } from '@editor/geometry/Point';
import type { Pixels } from './PixelDocument';

/** The part of a drawing that is painted on: its pixels are changed in place. */
export interface Surface {
  pixels: Pixels;
  width: number;
  height: number;
}

export const isInside = ({ width, height }: Surface, { x, y }: Point): boolean =>
  x >= 0 && y >= 0 && x < width && y < height;

/** Draws a line from one pixel to another with a square brush, both ends included. */
export function drawLine(surface: Surface, from: Point, to: Point, brushSize: number, color: number): void {
  const steps = Math.max(Math.abs(to.x - from.x), Math.abs(to.y - from.y));
  const corner = Math.floor((brushSize - 1) / 2);
  for (let step = 0; step <= steps; step++) {
    const progress = steps === 0 ? 0 : step / steps;
    const x = Math.round(from.x + (to.x - from.x) * progress) - corner;
    const y = Math.round(from.y + (to.y - from.y) * progress) - corner;
    fillRectangle(surface, x, y, brushSize, color);
  }
}

function fillRectangle(
  { pixels, width, height }: Surface,
  left: number,
  top: number,
  size: number,
  color: number,
) {
  const start = Math.max(0, left);
  const end = Math.min(width, left + size);
  if (start >= end) return;
  for (let y = Math.max(0, top); y < Math.min(height, top + size); y++)
    pixels.fill(color, y * width + start, y * width + end);
}

/** Flood fill: colours the pixel and all connected pixels of its colour. */
export function fillArea(surface: Surface, start: Point, color: number): void {
  if (!isInside(surface, start)) return;
  const { pixels, width } = surface;
  const former = pixels[start.y * width + start.x]!;
  if (former === color) return;
  const waiting = [start.y * width + start.x];
  while (waiting.length > 0) {
    const position = waiting.pop()!;
    const row = position - (position % width);
    let left = position;
    while (left > row && pixels[left - 1] === former) left--;
    let right = position + 1;
    while (right < row + width && pixels[right] === former) right++;
    pixels.fill(color, left, right);
    // One seed pixel for each run above and below is enough.
    for (const neighbour of [-width, width])
      for (let x = left; x < right; x++) {
        const other = x + neighbour;
        if (pixels[other] === former && (x === left || pixels[other - 1] !== former)) waiting.push(other);
      }
  }
}

/** Fills the drawing with a shifted image. What leaves the drawing is clipped. */
export function drawMoved({ pixels, width, height }: Surface, picture: Pixels, { x, y }: Point): void {
  pixels.fill(0);
  if (Math.abs(x) >= width) return;
  const [start, end] = [Math.max(0, -x), width - Math.max(0, x)];
  for (let row = Math.max(0, y); row < Math.min(height, height + y); row++) {
    const source = (row - y) * width;
    pixels.set(picture.subarray(source + start, source + end), row * width + Math.max(0, x));
  }
}
