import { once } from 'node:events';
import { mkdtempSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { makeToolProject } from '@editor/editor-functions/testing/callTool';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import { expect, onTestFinished, test } from 'vitest';
import { connectAgent, connectOverStdio, writeProjectFile } from './testing/connectAgent';
import { openDesktopEditor } from './testing/openDesktopEditor';

const makeFolder = () => mkdtempSync(join(tmpdir(), 'kelvaro-mcp-'));
const scope = { type: 'project' };

test('over standard input and output, an agent tests a game and saves it', async () => {
  const folder = makeFolder();
  const file = writeProjectFile(folder, makeToolProject());
  const { client, call, protocolErrors } = await connectOverStdio(folder, file);
  onTestFinished(() => client.close());
  const source = `await harness.playFrames(2); harness.assert(harness.getSceneName() === 'Menu', 'Starts in the menu');`;
  const failed = await call('run_gameplay_test', { scope, test_name: 'Starts', source });
  expect(failed).toMatchObject({ status: 'failed', images: [{ mimeType: 'image/jpeg' }] });
  await call('save_project');
  expect(readFileSync(file, 'utf8')).toContain('Starts in the menu');
  expect(protocolErrors).toEqual([]);
});

test('a script reaches neither the network nor the page, and an endless one is stopped', async () => {
  const requests: unknown[] = [];
  const server = createServer((request, response) => {
    requests.push(request.url);
    response.end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => void server.close());
  const folder = makeFolder();
  const { client, tryCall } = await connectOverStdio(
    folder,
    writeProjectFile(folder, makeToolProject()),
    '--read-only',
  );
  onTestFinished(() => client.close());
  const run = (js_code: string) => tryCall('run_script', { js_code });

  const escaped = await run(`
    const realGlobal = Function('return this')();
    const imported = await import('http://127.0.0.1:${(server.address() as AddressInfo).port}/x.js').catch(() => 'refused');
    return [imported, ['fetch', 'indexedDB', 'caches', 'desktopShell', 'vn', 'postMessage'].filter((name) => realGlobal[name])];`);
  expect([escaped.returnValue, requests]).toEqual([['refused', []], []]);
  expect((await run('const a = 1;\nconst b = ;\nreturn a;')).error).toMatchObject({ lineNumber: 2 });
  expect((await run('for (;;);')).error.message).toContain('it was stopped');
  expect((await run('return 1 + 1;')).returnValue).toBe(2);
});

test('over HTTP, an agent that the user has let in creates a project in the open editor', async () => {
  const { page, close } = await openDesktopEditor(makeFolder());
  onTestFinished(close);
  await page.locator('.main-frame').waitFor();
  await expect
    .poll(async () => {
      await page.keyboard.press('Control+P');
      return page.getByRole('dialog').count();
    })
    .toBe(1);
  await page.getByRole('dialog').locator('input').fill('Connect an AI agent');
  await page.keyboard.press('Enter');
  await page.getByText('Let AI agents connect').click();
  const [, url, authorization] = /(http:\S+) --header "Authorization: (.*)"/.exec(
    await page.locator('pre').innerText(),
  )!;
  const requestInit = { headers: { Authorization: authorization! } };
  const { client, call } = await connectAgent(
    new StreamableHTTPClientTransport(new URL(url!), { requestInit }),
  );
  onTestFinished(() => client.close());
  await page.getByText('Connected to this window: Claude Code').waitFor();
  await page.getByRole('button', { name: 'Close' }).last().click();

  expect(client.getInstructions()).toContain('No project is opened');
  await call('create_project', { project_name: 'Hopper', template_slug: 'cloud-hopper' });
  await expect.poll(() => page.title()).toContain('Hopper');
  const source = `await harness.playSeconds(0.5); harness.assert(harness.getSceneName() !== '', 'Runs');`;
  expect(await call('run_gameplay_test', { scope, test_name: 'Runs', source })).toMatchObject({
    status: 'passed',
  });
  await call('save_project');
});
