import { useEffect, useMemo } from 'react';
import { useIsMounted } from './useIsMounted';
import { useLatestRef } from './useLatestRef';

/**
 * Debounces a callback: calls the latest one with the last arguments, once there was no call for `delay` milliseconds.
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
        // The function may still be called after the component has unmounted.
        if (isMounted.current) latestCallback.current(...args);
      }, delay);
    };
    return { call, cancel };
  }, [delay]);
  useEffect(() => cancel, [cancel]);
  return call;
}
