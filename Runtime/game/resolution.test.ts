import { expect, test } from 'vitest';
import { adaptResolution, fitInside } from './resolution';

const game = { width: 800, height: 600 };

test.each([
  ['', 1600, 600, 800, 600],
  ['adaptWidth', 1600, 600, 1600, 600],
  ['adaptWidth', 300, 600, 300, 600],
  ['adaptHeight', 400, 800, 800, 1600],
  ['adaptHeight', 1600, 600, 800, 300],
  ['scaleOuter', 1600, 600, 1600, 600],
  ['scaleOuter', 400, 800, 800, 1600],
  // The same middle as the game: half a pixel beside it, all pictures would be blurred.
  ['adaptWidth', 801, 600, 802, 600],
  ['adaptWidth', 1366, 768, 1068, 600],
  ['adaptHeight', 800, 599, 800, 600],
  ['adaptWidth', 0, 0, 800, 600],
  ['adaptWidth', 800, 1, 8192, 600],
])(
  'the mode "%s" makes the game fit a window of %i x %i',
  (mode, windowWidth, windowHeight, width, height) => {
    expect(adaptResolution(mode, game, { width: windowWidth, height: windowHeight })).toEqual({
      width,
      height,
    });
  },
);

test('the aspect ratio is kept', () => {
  expect(fitInside(game, { width: 1000, height: 300 })).toEqual({ width: 400, height: 300 });
  // What was added to the window's width is cut, rather than making the game smaller.
  expect(fitInside({ width: 802, height: 600 }, { width: 801, height: 600 })).toEqual({
    width: 802,
    height: 600,
  });
});
