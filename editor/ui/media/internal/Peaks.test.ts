import { expect, test } from 'vitest';
import { Peaks } from './Peaks';

test.each([5_000, 1_000_000])('%d values have few peaks, each where it is loud', (count) => {
  const peaks = new Peaks();
  // Silent, but for one value in its third quarter.
  const values = new Float32Array(count);
  values[count * 0.7] = -0.5;
  // Parts are decoded in any length.
  for (let start = 0; start < count; start += 1001) peaks.add(values.subarray(start, start + 1001));
  const found = peaks.get();
  expect(found.length).toBeLessThanOrEqual(4096);
  expect(found.indexOf(0.5) / found.length).toBeCloseTo(0.7, 1);
  expect(found.filter((peak) => peak > 0)).toHaveLength(1);
});
