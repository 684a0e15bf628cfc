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
});
