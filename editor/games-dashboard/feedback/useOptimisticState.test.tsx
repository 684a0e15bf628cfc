// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useOptimisticState } from './useOptimisticState';

// The save delay is stepped through by hand instead of waited for.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('saves the last of several quick changes, and keeps a newer one while an older is saved', async () => {
  // Each save stays open until the test calls its `end`, which allows changes in the middle of
  // one.
  const saves: { value: number; end: () => void }[] = [];
  const save = (value: number) => new Promise<void>((end) => saves.push({ value, end }));
  const { result, unmount } = renderHook(() => useOptimisticState<number>(0, save));
  const change = (value: number) => act(() => result.current[1](value));
  const wait = () => act(() => vi.advanceTimersByTimeAsync(500));

  change(1);
  change(2);
  expect(result.current[0]).toBe(2);
  await wait();
  expect(saves.map(({ value }) => value)).toEqual([2]);

  change(3);
  await wait();
  // One after the other, or the older one could arrive last.
  expect(saves).toHaveLength(1);
  // Ending the save of 2 must not clear the newer 3, and lets the save of 3 start.
  await act(async () => saves[0]!.end());
  expect(result.current[0]).toBe(3);
  expect(saves[1]!.value).toBe(3);
  await act(async () => saves[1]!.end());
  // The hook was given 0 as the saved value throughout, so 0 shows again.
  expect(result.current[0]).toBe(0);

  // Who leaves at once loses nothing, and saves nothing twice.
  change(4);
  // Unmounting saves at once; the wait then gives a leftover timer the chance to save twice.
  unmount();
  await wait();
  expect(saves.slice(2).map(({ value }) => value)).toEqual([4]);
});
