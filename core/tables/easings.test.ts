/*
 * Checks that the built-in easings are continuous, that curve texts survive a round trip or are
 * refused, and that curves are evaluated at a time.
 */
import { expect, test } from 'vitest';
import {
  defaultEasingNames,
  formatCubicBezier,
  getEasingFunction,
  makeCubicBezierEasing,
  parseCubicBezier,
} from './easings';

test('every built-in easing leads from 0 to 1 without a jump', () => {
  for (const name of defaultEasingNames) {
    const ease = getEasingFunction(name)!;
    expect(ease(0), name).toBeCloseTo(0, 2);
    expect(ease(1), name).toBeCloseTo(1, 2);
    const steps = Array.from({ length: 1000 }, (_, step) => ease((step + 1) / 1000) - ease(step / 1000));
    // The limit has to allow steep ends: `easeOutCirc` already moves by about 0.045 in its first
    // thousandth.
    expect(Math.max(...steps.map(Math.abs)), name).toBeLessThan(0.06);
  }
});

test('a curve reads back as it was written, and times outside of it are refused', () => {
  expect(parseCubicBezier(formatCubicBezier([0.25, -0.5, 0.75, 1.5]))).toEqual([0.25, -0.5, 0.75, 1.5]);
  for (const text of [
    'cubic-bezier(1.1, 0, 1, 1)',
    'cubic-bezier(0, 0, 1)',
    'cubic-bezier(0, , 1, 1)',
    'linear',
  ])
    expect(parseCubicBezier(text), text).toBeUndefined();
});

test('curves are followed by time, not by their own parameter', () => {
  expect(makeCubicBezierEasing([0, 0, 1, 1])(0.3)).toBeCloseTo(0.3, 5);
  expect(makeCubicBezierEasing([0.42, 0, 0.58, 1])(0.5)).toBeCloseTo(0.5, 5);
  // Taking 0.5 as the curve's parameter would give 0.5375 here. The symmetric curve above gives
  // 0.5 either way, so it can't tell the two apart.
  expect(makeCubicBezierEasing([0.25, 0.1, 0.25, 1])(0.5)).toBeCloseTo(0.8024, 3);
});
