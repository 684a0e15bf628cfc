import { useEffect } from 'react';
import { useLatestRef } from './useLatestRef';

/**
 * Calls the latest callback every `delay` milliseconds. Null stops it. While a promise that it returned is pending, calls are
 * skipped: requests that overtake each other on a slow connection would get no answer that counts.
 */
export function useInterval(callback: () => unknown, delay: number | null): void {
  const latestCallback = useLatestRef(callback);
  useEffect(() => {
    if (delay === null) return;
    let isRunning = false;
    const timer = setInterval(() => {
      if (isRunning) return;
      const result = latestCallback.current();
      if (!(result instanceof Promise)) return;
      isRunning = true;
      void result.finally(() => {
        isRunning = false;
      });
    }, delay);
    return () => clearInterval(timer);
  }, [delay]);
}
