/** Calls back once the browser has nothing else to do. Safari has no idle callbacks. */
export const whenIdle: (callback: () => void) => unknown =
  globalThis.requestIdleCallback ?? ((callback: () => void) => setTimeout(callback, 200));
