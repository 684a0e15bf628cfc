import { expect, test } from 'vitest';
import { FrameLimiter } from './FrameLimiter';

test.each([
  [60, 60, 60],
  [59.94, 60, 59],
  [75, 60, 60],
  [90, 60, 60],
  [144, 60, 60],
  [30, 60, 30],
  [60, 30, 30],
  [144, 0, 144],
])('a screen of %f Hz shows a game of at most %i frames per second at %i', (rate, most, expected) => {
  const limiter = new FrameLimiter();
  const frames = Array.from({ length: Math.floor(rate) }, (_, index) => 5000 + (index * 1000) / rate);
  const shown = frames.filter((time) => limiter.isDue(time, most)).length;
  expect(Math.abs(shown - expected)).toBeLessThanOrEqual(1);
});
