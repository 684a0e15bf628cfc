import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parseVarnothArgs } from '@app/commandLine/parseVarnothArgs';
import { openLog } from '@app/log';
import { startApplication } from '@app/startApplication';
import { openDesktopShell } from '@shell/api';
import { afterAll, expect, test, vi } from 'vitest';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-page-'));
process.env['KELVARO_USER_DATA'] = folder;
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));

test('the page starts in the desktop application', async () => {
  const endProcess = vi.fn();
  const shell = await openDesktopShell({
    name: 'Kelvaro',
    scripts: join(process.cwd(), 'dist/app'),
    launchCommand: ['kelvaro'],
    isHeadless: true,
    dialogs: 'windows',
    reportError: (...values) => console.error(...values),
    endProcess,
  });
  const log = openLog(join(folder, 'main.log'));
  await startApplication(shell, log, parseVarnothArgs([]), join(process.cwd(), 'dist/www'));
  const [window] = shell.windows.getAll();
  const read = (expression: string) => window!.webContents.executeJavaScript(expression);
  await vi.waitFor(
    async () => expect(await read('!!document.querySelector("#root > *")')).toBe(true),
    10_000,
  );
  expect(await read('typeof vn.Project')).toBe('function');
  expect(await read('VN_STARTUP_TIMES.length')).toBeGreaterThanOrEqual(5);
  shell.app.quit();
  await vi.waitFor(() => expect(endProcess).toHaveBeenCalled(), 10_000);
});
