/*
 * Tests the server of the bundled templates with real HTTP requests on the loopback address. The
 * hooks write a small templates folder with a private file beside it, start the server and keep
 * its port, which all requests use. Paths are sent unchanged, so attempts to leave the folder
 * reach the server as written.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startBundledTemplatesServer } from './startBundledTemplatesServer';

const folder = mkdtempSync(join(tmpdir(), 'templates-'));
let port: number;

beforeAll(async () => {
  mkdirSync(join(folder, 'templates/racer/assets'), { recursive: true });
  writeFileSync(join(folder, 'templates/racer/racer.json'), '{"name":"Racer"}');
  writeFileSync(join(folder, 'templates/racer/assets/Car 1.PNG'), 'picture');
  writeFileSync(join(folder, 'templates/racer/index.html'), 'game');
  // Its path begins with that of the served folder, "templates", so a comparison without the
  // separator at the end would let it through.
  writeFileSync(join(folder, 'templates-private.txt'), 'private');
  const address = await startBundledTemplatesServer(join(folder, 'templates'), () => {});
  // The second call names another folder and still gets the first address, as there is one server
  // per process.
  expect(await startBundledTemplatesServer(folder, () => {})).toBe(address);
  port = Number(new URL(address!).port);
});
afterAll(() => rmSync(folder, { recursive: true }));

/** Sends the path as is: `fetch` would resolve ".." before sending it. */
const ask = (path: string, method = 'GET') =>
  new Promise<{ status?: number; type?: string; length?: string; body: string }>((resolve, reject) => {
    request({ port, path, method, host: '127.0.0.1' }, async (response) => {
      let body = '';
      for await (const chunk of response) body += chunk;
      const { 'content-type': type, 'content-length': length } = response.headers;
      resolve({ status: response.statusCode, type, length, body });
    })
      .on('error', reject)
      .end();
  });

test('templates and their resources are served with their types', async () => {
  expect(await ask('/racer/racer.json?v=2')).toEqual({
    status: 200,
    type: 'application/json',
    length: '16',
    body: '{"name":"Racer"}',
  });
  // "%20" is decoded, and the type is found although the extension is in capitals. HEAD reports
  // the length of 7 without sending the content.
  expect(await ask('/racer/assets/Car%201.PNG', 'HEAD')).toEqual({
    status: 200,
    type: 'image/png',
    length: '7',
    body: '',
  });
  // Browsers only render pages that have this content type.
  expect(await ask('/racer/index.html')).toMatchObject({ type: 'text/html; charset=utf-8', body: 'game' });
});

// The folder itself gets 403 since its path lacks the separator at the end. The malformed escape
// makes `decodeURIComponent` throw, hence 400.
test.each([
  ['a way out of the folder', '/../templates-private.txt', 403],
  ['an encoded way out', '/racer/%2e%2e/%2E%2E%2ftemplates-private.txt', 403],
  ['the folder itself', '/', 403],
  ['a NUL character', '/racer/racer.json%00.png', 403],
  ['a malformed escape', '/racer/%E0%A4%A', 400],
  ['a folder', '/racer', 404],
  ['a missing file', '/racer/nothing.png', 404],
])('%s is refused', async (_, path, status) => {
  expect(await ask(path)).toMatchObject({ status, body: '' });
});

test('only reading is allowed', async () => {
  expect(await ask('/racer/racer.json', 'POST')).toMatchObject({ status: 405 });
});
