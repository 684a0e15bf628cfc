/*
 * Checks the levels on both sides of the limits for count and age.
 */
import { expect, it, vi } from 'vitest';
import { getUnsavedChangesLevel } from './getUnsavedChangesLevel';

const minute = 60_000;

it.each([
  [0, 0, 'none'],
  [13, 4 * minute, 'small'],
  [13, 6 * minute, 'significant'],
  [12, 19 * minute, 'small'],
  [201, 1000, 'risky'],
  [1, 21 * minute, 'risky'],
])('%i changes in %i ms are %s', (count, age, level) => {
  // With the clock held at 100 minutes, an age of 4 minutes means a first change at exactly minute
  // 96.
  vi.useFakeTimers({ now: 100 * minute });
  const changes = {
    hasUnsavedChanges: count > 0,
    triggerUnsavedChanges() {},
    sealUnsavedChanges() {},
    getChangesCount: () => count,
    getTimeOfFirstChangeSinceLastSave: () => (count > 0 ? 100 * minute - age : null),
  };
  expect(getUnsavedChangesLevel(changes)).toBe(level);
  vi.useRealTimers();
});
