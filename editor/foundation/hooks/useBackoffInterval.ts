/*
 * Keeps a polling interval in state: the caller reports after each tick whether anything happened,
 * which resets the interval or lengthens it.
 */
import { useCallback, useMemo, useState } from 'react';

/**
 * With a maximum of 3000, 1000 grows to 1500, 2250 and then 3000, as 3375 is cut off.
 */
export const nextBackoffInterval = (current: number, max: number): number =>
  Math.min(Math.round(current * 1.5), max);

/** An interval for polling that grows while nothing happens. */
export function useBackoffInterval({
  baseIntervalInMs,
  maxIntervalInMs,
}: {
  baseIntervalInMs: number;
  maxIntervalInMs: number;
}) {
  // Only the first render uses this value: a later base takes effect at the next reset.
  const [intervalInMs, setIntervalInMs] = useState(baseIntervalInMs);
  const resetToBase = useCallback(() => setIntervalInMs(baseIntervalInMs), [baseIntervalInMs]);
  const reportTick = useCallback(
    (hadActivity: boolean) => {
      if (hadActivity) resetToBase();
      else setIntervalInMs((current) => nextBackoffInterval(current, maxIntervalInMs));
    },
    [resetToBase, maxIntervalInMs],
  );
  return useMemo(() => ({ intervalInMs, reportTick, resetToBase }), [intervalInMs, reportTick, resetToBase]);
}
