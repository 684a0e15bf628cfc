import type { BrowserContext, Page } from 'playwright-core';

const stopPreloading = (): void => {
  globalThis.kelvaroPreloads = false;
};

/**
 * Lets editor pages load the code of a screen only when they show it. Tests see few screens, and to load all others ahead
 * takes nearly as much of the processor as the rest of a start. Benchmarks measure the editor as users have it.
 */
export async function withoutPreloading<Pages extends Page | BrowserContext>(pages: Pages): Promise<Pages> {
  if (process.env['MODE'] === 'benchmark') return pages;
  await pages.addInitScript(stopPreloading);
  // It may have started already.
  if ('evaluate' in pages) await pages.evaluate(stopPreloading);
  return pages;
}
