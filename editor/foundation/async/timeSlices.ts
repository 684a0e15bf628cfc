/** In milliseconds: how long the page may be blocked at a time. A frame lasts 16. */
const longestSlice = 6;

/** Yields to the event loop. A timer would take longer: a second in hidden windows. */
const letPageGoOn = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

/**
 * Returns a function that long-running work awaits before each step, to keep the page responsive. The user may have
 * changed anything by then.
 */
export function makePauses(): () => Promise<void> {
  let end = performance.now() + longestSlice;
  return async () => {
    if (performance.now() < end) return;
    await letPageGoOn();
    end = performance.now() + longestSlice;
  };
}

/** Runs the steps of long work, and lets the page go on between them. */
export async function runInSlices<Result>(
  steps: Generator<unknown, Result>,
  signal?: AbortSignal,
): Promise<Result> {
  const pause = makePauses();
  for (;;) {
    signal?.throwIfAborted();
    const { done, value } = steps.next();
    if (done) return value;
    await pause();
  }
}
