/*
 * Runs real servers on the loopback address and reads from them over HTTP and HTTPS. Before each
 * test, a new temporary folder gets two small games whose index page holds the game's name, so
 * that an answer tells which folder it came from. `serve` starts a game for a window id, and
 * `read` fetches from the port that this returns. After each test the servers stop before their
 * folder is deleted.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get as getPlain } from 'node:http';
import { get } from 'node:https';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { getPreviewCertificate } from './getPreviewCertificate';
import { PreviewFolderServers } from './PreviewFolderServers';

let folder: string;
let servers: PreviewFolderServers;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'preview-'));
  for (const game of ['first', 'second']) {
    mkdirSync(join(folder, game));
    writeFileSync(join(folder, game, 'index.html'), game);
    writeFileSync(join(folder, game, 'a #1.js'), 'code');
    writeFileSync(join(folder, game, '.hero.txt'), 'picture');
  }
  servers = new PreviewFolderServers(() => getPreviewCertificate(folder));
});
afterEach(async () => {
  await servers.stopAllServers();
  rmSync(folder, { recursive: true });
});

const serve = (windowId: number, game: string) => servers.serveFolder({ windowId, root: join(folder, game) });
const read = async (port: number, path: string) => {
  const response = await fetch(`http://127.0.0.1:${port}${path}`, { headers: { connection: 'close' } });
  return { status: response.status, text: await response.text(), headers: response.headers };
};

test('a game opens from its URL, with a query too, and nothing is cached', async () => {
  const { port } = await serve(1, 'first');
  expect((await read(port, '/?i=123')).text).toBe('first');
  expect((await read(port, '/a%20%231.js')).text).toBe('code');
  expect((await read(port, '/.hero.txt')).text).toBe('picture');
  const missing = await read(port, '/missing.js');
  expect(missing.status).toBe(404);
  expect(Object.fromEntries(missing.headers)).toMatchObject({
    'surrogate-control': 'no-store',
    'cache-control': 'no-store, no-cache, must-revalidate, proxy-revalidate',
    expires: '0',
  });
  // The encoded slash gets past the URL clean-up of `fetch`, so the server itself sees the step up
  // to the neighbouring game.
  expect((await read(port, '/..%2fsecond/index.html')).status).toBe(403);
});

test.each([
  [{ host: '192.168.1.20:2929' }, 200],
  [{ host: '192.168.1.20:2929', origin: 'http://192.168.1.20:2929' }, 200],
  [{ host: 'localhost:2929' }, 200],
  [{ host: 'example.com:2929' }, 403],
  [{ host: 'localhost.example.com' }, 403],
  [{ origin: 'https://example.com' }, 403],
  [{ origin: 'null' }, 403],
])('devices play the game, websites do not read it: %o', async (headers, status) => {
  const { port } = await serve(1, 'first');
  // A row without a host gets the local one that Node fills in, so there the origin alone decides.
  // `once` resolves with the list of the event's arguments, here just the response.
  const [response] = await once(getPlain({ port, host: '127.0.0.1', headers, agent: false }), 'response');
  expect(response.resume().statusCode).toBe(status);
  expect(response.headers['cross-origin-resource-policy']).toBe('same-origin');
});

test('each window has one server, even when it asks twice at once', async () => {
  // The first call stores its entry before it waits for anything, so the second finds the same
  // folder there and shares its start.
  const [first, again, other] = await Promise.all([serve(1, 'first'), serve(1, 'first'), serve(2, 'first')]);
  expect(again).toEqual(first);
  expect(other.port).not.toBe(first.port);

  // Another folder for the same window replaces its server; window 2 keeps its own through this
  // and the stop below.
  const next = await serve(1, 'second');
  expect((await read(next.port, '/')).text).toBe('second');
  await servers.stopServer(1);
  await expect(read(next.port, '/')).rejects.toThrow();
  expect((await read(other.port, '/')).text).toBe('first');
});

test('HTTPS uses a certificate that is made once for this computer', async () => {
  const { port } = await servers.serveFolder({ windowId: 1, root: join(folder, 'first'), useHttps: true });
  // By now the files exist, so this reads the pair that the server got. As the only `ca`, it lets
  // the handshake succeed just when the server shows this certificate.
  const { cert } = await getPreviewCertificate(folder);
  const status = await new Promise((resolve, reject) => {
    // The certificate names no host; what counts is that it is the stored one.
    get({ port, host: '127.0.0.1', ca: cert, checkServerIdentity: () => undefined }, (response) =>
      resolve(response.resume().statusCode),
    ).on('error', reject);
  });
  expect(status).toBe(200);
});
