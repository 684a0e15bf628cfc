import { useState } from 'react';

/** What the user waits for, and may cancel until it changes something. */
export function useCancelableWork(): {
  /** Resolves to null when it was cancelled. */
  run<Result>(work: (signal: AbortSignal) => Promise<Result>): Promise<Result | null>;
  isRunning: boolean;
  cancel(): void;
} {
  const [running, setRunning] = useState<AbortController | null>(null);
  return {
    async run(work) {
      const controller = new AbortController();
      setRunning(controller);
      try {
        return await work(controller.signal);
      } catch (error) {
        if (controller.signal.aborted) return null;
        throw error;
      } finally {
        setRunning(null);
      }
    },
    isRunning: running !== null,
    cancel: () => running?.abort(),
  };
}
