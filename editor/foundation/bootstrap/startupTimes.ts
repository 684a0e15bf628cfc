/** Marks of the page's start, in order: the page's first script begins the list. */
declare global {
  var VN_STARTUP_TIMES: [label: string, time: number][] | undefined;
}

const startupTimes = globalThis.VN_STARTUP_TIMES ?? [];

export function markStartupTime(label: string): void {
  startupTimes.push([label, performance.now()]);
}
