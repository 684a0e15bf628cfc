import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { openTestShell } from '../testing/openTestShell';

test('pages of the development server get their bridge, pages of other servers none', async () => {
  const server = createServer((_request, response) => {
    response.setHeader('Content-Type', 'text/html');
    response.end('<!doctype html><title>Development</title>');
  }).listen(0);
  const { port } = server.address() as AddressInfo;
  const shell = await openTestShell(undefined, { developmentServer: `http://localhost:${port}/` });
  shell.channels.handle('add', (_event, a: number, b: number) => a + b);
  shell.channels.handleSync('name', () => shell.app.isPackaged);
  const bridge = { channels: ['add', 'name'] };

  const window = shell.windows.create({ bridge });
  await window.webContents.loadURL(shell.protocol.getPageUrl('/index.html'));
  expect(await window.webContents.executeJavaScript('desktopShell.invoke("add", 1, 2)')).toBe(3);
  expect(await window.webContents.executeJavaScript('desktopShell.sendSync("name")')).toBe(false);

  const other = shell.windows.create({ bridge });
  await other.webContents.loadURL(`http://127.0.0.1:${port}/index.html`);
  expect(await other.webContents.executeJavaScript('typeof desktopShell')).toBe('undefined');
  await shell.remove();
  server.close();
});
