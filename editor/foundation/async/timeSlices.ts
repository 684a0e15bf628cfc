/** In milliseconds: how long the page may be busy at once. It has 16 for each picture that it draws. */
const longestSlice = 6;

/** Lets the page draw and answer. A timer would take longer, and in hidden windows a second. */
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
 * Gives what long work awaits before each of its steps, so that nothing stutters meanwhile. People may have changed
 * anything by then.
 */
export function makePauses(): () => Promise<void> {
  let end = performance.now() + longestSlice;
  return async () => {
    if (performance.now() < end) return;
    await letPageGoOn();
    end = performance.now() + longestSlice;
  };
}
