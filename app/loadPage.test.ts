/*
 * Calls the registered handler of the scheme directly, once for a packaged app that reads from the
 * page folder and once for a development run that passes requests on to a local server.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { registerVnideProtocol } from './loadPage';
import { createTestProcess } from './testing/RecordingShell';

test("the app's scheme serves scripts of the page folder, and nothing from outside it", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-pages-'));
  const pageFolder = join(folder, 'www');
  mkdirSync(join(pageFolder, 'external'), { recursive: true });
  // The space in the name shows that the path is decoded, and the query in the request that it is
  // cut off.
  writeFileSync(join(pageFolder, 'external', 'a b.js'), 'script');
  writeFileSync(join(folder, 'secret.js'), 'secret');
  const { shell, log, logged } = createTestProcess();
  registerVnideProtocol({ shell, log, pageFolder });
  const read = async (rest: string) => {
    const answer = await shell.schemes.get('vnide')!(rest, { method: 'GET', referrer: '' });
    expect(answer.headers.get('content-type')).toBe('text/javascript');
    return answer.text();
  };
  expect(await read('external/a%20b.js?version=1')).toBe('script');
  // The paths with ".." lead out of the folder, "/etc/passwd" is looked up inside it and isn't
  // found, and a lone "%" can't be decoded. Each gives an empty script and one log entry, five in
  // all.
  for (const outside of ['../secret.js', '..%2Fsecret.js', '/etc/passwd', 'external/../../secret.js', '%'])
    expect(await read(outside)).toBe('');
  expect(logged).toHaveLength(5);
});

test('while the app is developed, the development server answers for the scheme', async () => {
  // Echoes what arrives, so that the test can see method, path and referrer.
  const server = createServer(({ method, url, headers }, response) =>
    response.end([method, url, headers.referer].join(' ')),
  ).listen(0);
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  // The slash at the end is removed before the path is added; otherwise the echoed path would
  // begin with two.
  vi.stubEnv('VARNOTH_DEV_SERVER_URL', `http://localhost:${(server.address() as AddressInfo).port}/`);
  onTestFinished(() => void vi.unstubAllEnvs());

  const { shell, log } = createTestProcess();
  Object.assign(shell.app, { isPackaged: false });
  registerVnideProtocol({ shell, log, pageFolder: '/nowhere' });
  const referrer = 'http://kelvaro.localhost/index.html';
  const answer = await shell.schemes.get('vnide')!('external/a.js?v=1', { method: 'GET', referrer });
  // The query is kept here, and the referrer arrives with its full path although the origin
  // differs.
  expect(await answer.text()).toBe(`GET /external/a.js?v=1 ${referrer}`);
});
