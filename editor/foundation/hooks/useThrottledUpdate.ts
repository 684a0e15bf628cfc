import { startTransition, useLayoutEffect, useRef } from 'react';
import { useRevision } from './useRevision';
import { useStableCallback } from './useStableCallback';

/**
 * Returns a function that re-renders the component within `delay` milliseconds, however often it is called. A render
 * for another reason makes that one needless, and urgent ones go first.
 */
export function useThrottledUpdate(delay: number): () => void {
  const [, update] = useRevision();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const cancel = useStableCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
  });
  useLayoutEffect(() => cancel);
  return useStableCallback(() => {
    timer.current ??= setTimeout(() => startTransition(update), delay);
  });
}
