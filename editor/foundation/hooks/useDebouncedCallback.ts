import { useEffect, useMemo } from 'react';
import { useIsMounted } from './useIsMounted';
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
  const isMounted = useIsMounted();
  const { call, cancel } = useMemo(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const cancel = () => clearTimeout(timer);
    const call = (...args: Arguments) => {
      cancel();
      timer = setTimeout(() => {
        // Whoever kept the function may call it when the component is gone.
        if (isMounted.current) latestCallback.current(...args);
      }, delay);
    };
    return { call, cancel };
  }, [delay]);
  useEffect(() => cancel, [cancel]);
  return call;
}
