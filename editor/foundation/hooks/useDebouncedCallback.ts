import { useEffect, useMemo } from 'react';
import { useLatestRef } from './useLatestRef';

/**
 * Gives a function that waits until it hasn't been called for `delay` milliseconds, and then calls the latest
 * callback with the last arguments.
 */
export function useDebouncedCallback<Arguments extends unknown[]>(
  callback: (...args: Arguments) => unknown,
  delay: number,
): (...args: Arguments) => void {
  const latestCallback = useLatestRef(callback);
  const { call, cancel } = useMemo(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const cancel = () => clearTimeout(timer);
    const call = (...args: Arguments) => {
      cancel();
      timer = setTimeout(() => latestCallback.current(...args), delay);
    };
    return { call, cancel };
  }, [delay]);
  useEffect(() => cancel, [cancel]);
  return call;
}
