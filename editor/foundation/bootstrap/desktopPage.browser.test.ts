import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { makeProxiedBrowser, openRefusingProxy, type RefusingProxy } from '../testing/openRefusingProxy';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-page-'));
let proxy: RefusingProxy;
let editor: DesktopEditor;

beforeAll(async () => {
  proxy = await openRefusingProxy();
  vi.stubEnv('KELVARO_BROWSER', makeProxiedBrowser(folder, proxy));
  editor = await openDesktopEditor(folder);
});
afterAll(async () => {
  await editor.close();
  proxy.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

test('the page starts in the desktop application', async () => {
  await editor.page.waitForSelector('#start-choose-2d');
  expect(await editor.page.evaluate(() => typeof vn.Project)).toBe('function');
  const marks = await editor.page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
  expect(marks.length).toBeGreaterThanOrEqual(5);
});

test('neither it nor its browser contacts outside hosts, even when idle', async () => {
  const { page } = editor;
  await page.clock.install();
  await page.reload();
  await page.waitForSelector('#start-choose-2d');
  // Timers of the next two hours: catalogues that are fetched late, checks for updates.
  await page.clock.runFor('02:00:00');
  // The browser has timers of its own, whose first ones end within seconds.
  await new Promise((resolve) => setTimeout(resolve, 10_000));
  expect(proxy.hosts).toEqual([]);

  await page.evaluate(() => fetch('https://elsewhere.example/').catch(() => {}));
  expect(proxy.hosts).toEqual(['elsewhere.example:443']);
});
