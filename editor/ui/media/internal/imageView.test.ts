/*
 * Checks the fitting and zooming arithmetic on a few small cases that can be followed by hand.
 */
import { expect, it } from 'vitest';
import { centerView, getFitFactor, zoomViewBy } from './imageView';

const pane = { width: 500, height: 300 };

// The first image is limited by height: 300 / 10 * 0.95 = 28.5, floored to 28. The large one is
// limited by width: 2000 pixels into 500 give 0.25 * 0.95, left unrounded.
it.each([
  [{ width: 10, height: 10 }, false, 28],
  [{ width: 10, height: 10 }, true, 21],
  [{ width: 2000, height: 1000 }, false, 0.2375],
  [{ width: 0, height: 0 }, false, 1],
])('fits %o (spaced: %s) at %d', (image, isSpaced, factor) => {
  expect(getFitFactor(image, pane, isSpaced)).toBeCloseTo(factor);
});

it('keeps the pixel under the pointer in place, and stops at the limit', () => {
  const view = centerView({ width: 10, height: 10 }, pane, 28);
  const pointer = { x: view.x + 3 * 28, y: view.y + 7 * 28 };
  const zoomed = zoomViewBy(view, 100, pointer, 28);
  expect(zoomed).toEqual({ factor: 112, x: pointer.x - 3 * 112, y: pointer.y - 7 * 112 });
  // The same object comes back at the limit, not an equal copy.
  expect(zoomViewBy(zoomed, 2, { x: 0, y: 0 }, 28)).toBe(zoomed);
});
