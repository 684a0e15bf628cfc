import { type Browser, chromium } from 'playwright-core';

/** In milliseconds, like the limits in `vitest.config.ts`: other work may keep the machine busy. */
export const patience = 120_000;

/** Starts the browser that runs the pages of tests. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium',
    args: ['--enable-unsafe-swiftshader', ...(process.getuid?.() === 0 ? ['--no-sandbox'] : [])],
    timeout: patience,
  });
  browser.on('context', (context) => context.setDefaultTimeout(patience));
  return browser;
}
