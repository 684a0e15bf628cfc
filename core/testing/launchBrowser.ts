import { type Browser, chromium } from 'playwright-core';

/** In milliseconds, like the limits in `vitest.config.ts`: other work may keep the machine busy. */
export const patience = 120_000;

/**
 * Features of the browser that take more time than they save in tests: it would start a process for the next page ahead.
 * Benchmarks measure the program as users have it.
 */
export const wastefulFeatures = process.env['MODE'] === 'benchmark' ? [] : ['SpareRendererForSitePerProcess'];

const unwantedFeatures = [
  ...wastefulFeatures,
  // The browser would load the pages of its address bar with each window, which takes longer than many a tested page.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // This list replaces that of Playwright, which turns these off.
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'TcpPortRandomizationWin',
  'ThirdPartyStoragePartitioning',
  'msEdgeUpdateLaunchServicesPreferredVersion',
  'msForceBrowserSignIn',
];

/** Starts the browser that runs the pages of tests. */
export async function launchBrowser(): Promise<Browser> {
  const browser = await chromium.launch({
    executablePath: process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium',
    args: [
      '--enable-unsafe-swiftshader',
      `--disable-features=${unwantedFeatures.join()}`,
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
    timeout: patience,
  });
  browser.on('context', (context) => context.setDefaultTimeout(patience));
  return browser;
}
