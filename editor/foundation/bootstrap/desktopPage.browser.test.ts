/*
 * Starts the desktop editor on a temporary folder, and checks that its page comes up and that its
 * processes reach no outside hosts. The network is watched from before the editor opens until
 * after it has closed. Both tests share this one editor, and the second reloads its page on a
 * faked clock.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type WatchedNetwork, watchNetwork } from '../testing/watchNetwork';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-page-'));
let network: WatchedNetwork;
let editor: DesktopEditor;

beforeAll(async () => {
  network = await watchNetwork(folder);
  editor = await openDesktopEditor(folder);
});
afterAll(async () => {
  await editor.close();
  vi.unstubAllEnvs();
  network.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

test('the page starts in the desktop application', async () => {
  await editor.page.waitForSelector('#start-choose-2d');
  expect(await editor.page.evaluate(() => typeof vn.Project)).toBe('function');
  const marks = await editor.page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
  expect(marks.length).toBeGreaterThanOrEqual(5);
});

test('none of its processes contacts outside hosts, even when idle', async () => {
  const { page } = editor;
  // Installed before the reload, so that the page's timers start on the faked clock and two hours
  // can pass at once.
  await page.clock.install();
  await page.reload();
  await page.waitForSelector('#start-choose-2d');
  // Timers of the next two hours: catalogues that are fetched late, checks for updates.
  await page.clock.runFor('02:00:00');
  // The browser has timers of its own, whose first ones end within seconds.
  await new Promise((resolve) => setTimeout(resolve, 10_000));
  expect(network.getOutsideHosts()).toEqual([]);

  // Whoever does is noticed.
  const send = (host: string) => `fetch('https://${host}/').catch(() => {})`;
  // One request leaves from the page and one from a child process, so the empty list above can't
  // come from a watch that sees nothing.
  await page.evaluate(send('page.example'));
  execFileSync(process.execPath, ['--eval', send('program.example')]);
  expect(network.getOutsideHosts()).toEqual(['page.example:443', 'program.example:443']);
});
