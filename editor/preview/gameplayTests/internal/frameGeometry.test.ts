/*
 * Checks the frame geometry for a game of 1000 by 500 pixels in a window of 1200 by 900, with
 * resizes that start from a game area of 400 by 200.
 */
import { expect, test } from 'vitest';
import { assumedChrome, clampPosition, fitZoom, type ResizeDirection, resizeFrame } from './frameGeometry';

const surroundings = {
  resolution: { width: 1000, height: 500 },
  window: { width: 1200, height: 900 },
  chrome: assumedChrome,
};

// The third case asks for a zoom of 0.4 + 0.9 = 1.3, but stops at 588 / 1000, where the left edge
// meets the margin of 12.
test.each<[ResizeDirection, number, number, number, number, number]>([
  ['right', 100, 999, 0.5, 200, 200],
  ['left', -100, 0, 0.5, 100, 200],
  ['left', -900, 0, 0.588, 12, 200],
  ['bottom-right', 10, 50, 0.5, 200, 150],
  ['top', 0, 900, 0.27, 200, 200],
])(
  'resizing from the %s by %d, %d keeps the opposite edges',
  (direction, dx, dy, zoomFactor, left, bottom) => {
    const start = { zoomFactor: 0.4, position: { left: 200, bottom: 200 } };
    expect(resizeFrame(start, direction, dx, dy, surroundings)).toEqual({
      zoomFactor: expect.closeTo(zoomFactor),
      position: { left, bottom },
    });
  },
);

test('the frame stays in the window, and only enlarges a game that is too small to see', () => {
  expect(fitZoom(3, surroundings)).toBe(1);
  // The smallest zoom, max(240 / 200, 135 / 100) = 1.35, wins over the upper limit of 1.
  expect(fitZoom(3, { ...surroundings, resolution: { width: 200, height: 100 } })).toBe(1.35);
  expect(
    clampPosition({ left: -50, bottom: 5000 }, { width: 300, height: 200 }, surroundings.window),
  ).toEqual({ left: 12, bottom: 664 });
});
