import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type DesktopShell, openDesktopShell } from '../api';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-shell-'));
let shell: DesktopShell;
let ended: Promise<number>;

beforeEach(async () => {
  process.env['KELVARO_USER_DATA'] = join(folder, 'data');
  writeFileSync(join(folder, 'index.html'), '<title>Editor</title><body>Hello');
  let end: (code: number) => void;
  ended = new Promise((resolve) => {
    end = resolve;
  });
  shell = await openDesktopShell({
    name: 'Kelvaro',
    scripts: 'dist/app',
    launchCommand: ['kelvaro'],
    isHeadless: true,
    dialogs: 'windows',
    reportError: (...values) => console.error(...values),
    endProcess: (code) => end(code),
  });
  shell.protocol.servePages(folder);
});

afterEach(async () => {
  shell.app.quit();
  await ended;
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

test('a page with a bridge talks with the main process', async () => {
  shell.channels.handle('add', (_event, a: number, b: number) => a + b);
  shell.channels.provide('files', { read: async (_event, name: string) => new TextEncoder().encode(name) });
  const window = shell.windows.create({ bridge: { channels: ['add'], services: ['files'] } });
  await window.webContents.loadURL(shell.protocol.getPageUrl('/index.html'));
  console.log(await window.webContents.executeJavaScript('location.href'));
  expect(await window.webContents.executeJavaScript('desktopShell.invoke("add", 1, 2)')).toBe(3);
  expect(
    await window.webContents.executeJavaScript('Array.from(desktopShell.services.files.read("ab"))'),
  ).toEqual([97, 98]);
});
