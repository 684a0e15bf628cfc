import { useCallback } from 'react';
import { useLatestRef } from './useLatestRef';
import { useLazyValue } from './useLazyValue';

/** Returns a function with a stable identity that calls the latest callback. */
export function useStableCallback<Arguments extends unknown[], Result>(
  callback: (...args: Arguments) => Result,
): (...args: Arguments) => Result {
  const latestCallback = useLatestRef(callback);
  return useCallback((...args) => latestCallback.current(...args), []);
}

/** `useStableCallback` for a record of functions, whose keys must be the same on every render. */
export function useStableCallbacks<Callbacks extends Record<string, (...args: never[]) => unknown>>(
  callbacks: Callbacks,
): Callbacks {
  const latest = useLatestRef(callbacks);
  return useLazyValue(() => {
    const entries = Object.keys(callbacks).map((key) => [
      key,
      (...args: never[]) => latest.current[key]!(...args),
    ]);
    return Object.fromEntries(entries) as Callbacks;
  });
}
