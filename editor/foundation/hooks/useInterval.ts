import { useEffect } from 'react';
import { useLatestRef } from './useLatestRef';

/** Calls the latest callback every `delay` milliseconds. Null stops it. */
export function useInterval(callback: () => unknown, delay: number | null): void {
  const latestCallback = useLatestRef(callback);
  useEffect(() => {
    if (delay === null) return;
    const timer = setInterval(() => latestCallback.current(), delay);
    return () => clearInterval(timer);
  }, [delay]);
}
