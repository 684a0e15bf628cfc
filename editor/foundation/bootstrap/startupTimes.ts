/** Startup timing marks, in order. The page's first script creates the list. */
declare global {
  var VN_STARTUP_TIMES: [label: string, time: number][] | undefined;
}

const startupTimes = globalThis.VN_STARTUP_TIMES ?? [];

export function markStartupTime(label: string): void {
  startupTimes.push([label, performance.now()]);
}
