/*
 * Pins down which names count as numbered variants, and in which order.
 */
import { expect, test } from 'vitest';
import { findNumberedVariants } from './numberedVariants';

test('the variants of a name differ from it by their number, however many digits a name has', () => {
  const start = performance.now();
  // Without its lookbehind, the stem's pattern would retry from every digit here, in quadratic
  // time.
  const others = ['step_10.wav', 'step_2.wav', 'step_.wav', 'stop_3.wav', `${'1'.repeat(200_000)}_`];
  expect(findNumberedVariants('step_1.wav', others)).toEqual(['step_1.wav', 'step_2.wav', 'step_10.wav']);
  expect(performance.now() - start).toBeLessThan(5000);
});
