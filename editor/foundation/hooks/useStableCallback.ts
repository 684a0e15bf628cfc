import { useCallback } from 'react';
import { useLatestRef } from './useLatestRef';

/** A function that never changes and calls the latest one given. */
export function useStableCallback<Arguments extends unknown[], Result>(
  callback: (...args: Arguments) => Result,
): (...args: Arguments) => Result {
  const latestCallback = useLatestRef(callback);
  return useCallback((...args) => latestCallback.current(...args), []);
}
