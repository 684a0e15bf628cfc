import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingHttpHeaders, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Cookie } from '@shell/api';
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestProcess, type RecordingWindow } from '../testing/RecordingShell';
import { getLoginHeaders } from './downloadLocalFile';
import { isOutsideAddress } from './isOutsideAddress';
import { registerFileTransfers } from './registerFileTransfers';
import { uploadLocalFile } from './uploadLocalFile';

let folder: string;
let server: Server;
let address: string;
/**
 * Filled by `/upload` only.
 */
let received: { method?: string; headers: IncomingHttpHeaders; body: Buffer }[];
let main: ReturnType<typeof createTestProcess>;
let window: RecordingWindow;

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'transfers-'));
  received = [];
  server = createServer(async (request, response) => {
    switch (request.url) {
      case '/missing':
        return response.writeHead(404).end();
      case '/cut':
        response.writeHead(200, { 'Content-Length': 100 });
        // Promises 100 bytes and breaks off after 4, once these are written.
        return response.write('half', () => response.destroy());
      case '/elsewhere':
        // The same server under another name has another origin, so `request` no longer takes it
        // for an own server.
        return response.writeHead(302, { Location: address.replace('127.0.0.1', 'localhost') }).end();
      case '/moved':
        // A relative location stays on the same origin, and so is followed as an own server.
        return response.writeHead(302, { Location: '/picture' }).end();
      case '/loop':
        return response.writeHead(302, { Location: '/loop' }).end();
      case '/slow':
        // The response begins, so the download waits in the loop that reads the body. With
        // `/silent` it still waits for `fetch`.
        return response.write('a');
      case '/silent':
        return;
      case '/upload': {
        const chunks = [];
        for await (const chunk of request) chunks.push(chunk);
        received.push({ method: request.method, headers: request.headers, body: Buffer.concat(chunks) });
        return response.end();
      }
      default:
        response.end('content');
    }
  });
  // Port 0 lets the system choose a free one.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  main = createTestProcess();
  registerFileTransfers(main);
  window = main.shell.windows.create();
});
afterEach(() => {
  server.close();
  // `close` only stops new connections, while `/slow` and `/silent` leave theirs open.
  server.closeAllConnections();
  rmSync(folder, { recursive: true });
});

const ask = (channel: string, ...args: unknown[]) => main.shell.sendFromPage(window, channel, ...args);
const output = () => join(folder, 'output.png');

test('a download only appears once it is complete', async () => {
  expect(await ask('local-file-download', `${address}/picture`, output(), true)).toBe(true);
  expect(readFileSync(output(), 'utf8')).toBe('content');
});

test.each([
  ['a missing file', '/missing', /404/],
  ['a connection that breaks', '/cut', /closed/],
  ['a server that leads to itself', '/loop', /without end/],
])('%s leaves nothing behind, and what was there before stays', async (_, path, problem) => {
  writeFileSync(output(), 'before');
  await expect(ask('local-file-download', address + path, output(), true)).rejects.toThrow(problem);
  // The listing would also show a partial file that was left over.
  expect(readdirSync(folder)).toEqual(['output.png']);
  expect(readFileSync(output(), 'utf8')).toBe('before');
});

test("the program's own servers may move a file, but not lead to others on this computer", async () => {
  await ask('local-file-download', `${address}/moved`, output(), true);
  expect(readFileSync(output(), 'utf8')).toBe('content');
  await expect(ask('local-file-download', `${address}/elsewhere`, output(), true)).rejects.toThrow(
    'is on this computer or in its network',
  );
});

test.each(['/slow', '/silent'])(
  'nobody waits for good for a server that sends next to nothing: %s',
  async (path) => {
    // Only the interval that checks the speed is faked: `setTimeout` stays real.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    // The expectation is attached before the time moves, so that the rejection doesn't go
    // unhandled.
    const download = expect(ask('local-file-download', address + path, output(), true)).rejects.toThrow(
      'too slow',
    );
    // The handler first imports the download module, so the interval starts a little later. Time
    // that moves before that would not count for it.
    await expect.poll(() => vi.getTimerCount()).toBe(1);
    // In this minute came one byte or none, where 64 * 1024 = 65,536 are needed.
    vi.advanceTimersByTime(60_000);
    await download;
    vi.useRealTimers();
  },
);

test('an unreachable server is named as the reason', async () => {
  // Nothing listens on the port any more. `fetch` puts this in the cause of its error, from which
  // `reasonOf` takes the message.
  server.close();
  await expect(ask('local-file-download', address, output(), true)).rejects.toThrow('ECONNREFUSED');
});

// These take two ways: `localhost` is looked up first, the addresses are checked as they stand.
// 2130706433 is 127 * 2^24 + 1, which `URL` turns into 127.0.0.1.
test.each([
  '127.0.0.1',
  'localhost',
  '[::ffff:127.0.0.1]',
  '2130706433',
  '0.0.0.0',
  '[::1]',
  '10.0.0.1',
  '169.254.169.254',
  '192.168.1.1',
  '[fd00::1]',
])('a project gets nothing from %s', async (host) => {
  const { port } = new URL(address);
  await expect(ask('local-file-download', `http://${host}:${port}/picture`, output(), false)).rejects.toThrow(
    'is on this computer or in its network',
  );
});

test.each([
  ['93.184.215.14', true],
  ['172.15.255.255', true],
  ['172.31.0.1', false],
  ['2606:2800:21f:cb07:6820:80da:af6b:8b2c', true],
  ['fe80::1', false],
])('%s is on the internet: %s', (ip, isOutside) => expect(isOutsideAddress(ip)).toBe(isOutside));

// The last two only look like the domain: one goes on after it, the other ends with it but has no
// dot before it.
test.each([
  ['https://project.varnoth-resources.example/a.png', true],
  ['https://varnoth-resources.example/a.png', true],
  ['http://varnoth-resources.example/a.png', false],
  ['https://varnoth-resources.example.org/a.png', false],
  ['https://notvarnoth-resources.example/a.png', false],
])('%s gets the login cookie: %s', async (url, isSent) => {
  const cookie: Cookie = { name: 'vn_resource', value: 'secret', domain: '', secure: true };
  // Another cookie comes first, so the right one has to be found by its name.
  const headers = await getLoginHeaders(url, async () => [{ ...cookie, name: 'other' }, cookie]);
  expect(headers).toEqual(isSent ? { Cookie: 'vn_resource=secret' } : {});
});

test('a download is logged without its token', async () => {
  await ask('local-file-download', `${address}/picture?token=secret#part`, output(), true);
  expect(main.logged.join()).toMatch(/picture to/);
  expect(main.logged.join()).not.toContain('secret');
});

test('an upload ends when the server says nothing any more', async () => {
  writeFileSync(output(), 'content');
  const upload = { signedUrl: `${address}/silent`, contentType: 'text/plain' };
  // 50 milliseconds of silence replace the usual minute. The file needs some content, as an empty
  // one is refused before any request.
  await expect(uploadLocalFile(output(), upload, () => {}, 50)).rejects.toThrow('stopped answering');
});

test('a file is uploaded with its size, and the page is notified of it', async () => {
  // Far more than a file stream reads at once, so the content passes the counter in many chunks.
  const content = Buffer.alloc(3_000_000, 'x');
  writeFileSync(output(), content);
  await ask('local-file-upload', output(), {
    signedUrl: `${address}/upload`,
    contentType: 'application/zip',
  });
  expect(received).toHaveLength(1);
  expect(received[0]).toMatchObject({
    method: 'PUT',
    headers: { 'content-type': 'application/zip', 'content-length': '3000000' },
  });
  expect(received[0]?.body.equals(content)).toBe(true);
  // How many progress events follow depends on the time the upload takes, so only the first and
  // the last event are checked.
  expect(window.sent[0]).toEqual(['local-file-upload-progress', expect.any(Number), 3_000_000]);
  expect(window.sent.at(-1)).toEqual(['local-file-upload-done', null]);
});

test.each([
  ['an empty file', '', '/upload', 'Unable to find the size - or empty size - for '],
  ['a refused file', 'content', '/missing', 'The server answered 404'],
])('%s is reported as failed', async (_, content, path, problem) => {
  writeFileSync(output(), content);
  // This doesn't reject when the upload fails: the error comes as an event. The empty file fails
  // before a request is made, the other one by the server's status.
  await ask('local-file-upload', output(), { signedUrl: address + path, contentType: 'text/plain' });
  expect(window.sent.at(-1)).toEqual([
    'local-file-upload-done',
    expect.objectContaining({ message: expect.stringContaining(problem) }),
  ]);
});

test('an archive holds what is in the folder, not the folder itself', async () => {
  const game = join(folder, 'game');
  // `empty` has no files that could imply it, so it is only in the archive if folders get entries
  // of their own.
  mkdirSync(join(game, 'assets/empty'), { recursive: true });
  writeFileSync(join(game, 'index.html'), 'page');
  writeFileSync(join(game, 'assets/é.txt'), 'text');
  const size = await ask('local-folder-archive', game, join(folder, 'game.zip'));
  const archive = readFileSync(join(folder, 'game.zip'));
  expect(archive.length).toBe(size);
  const files = Object.entries(unzipSync(archive)).map(([name, content]) => [name, strFromU8(content)]);
  expect(Object.fromEntries(files)).toEqual({
    'assets/': '',
    'assets/empty/': '',
    'assets/é.txt': 'text',
    'index.html': 'page',
  });
  // Reading the folder fails inside the callback of `replaceFile`, and the error gets through to
  // the page.
  await expect(ask('local-folder-archive', join(folder, 'none'), output())).rejects.toThrow('ENOENT');
});

test('an archive can be in the folder, and holds neither itself nor the one that it replaces', async () => {
  writeFileSync(join(folder, 'index.html'), 'page');
  // The second round finds the `game.zip` of the first in the folder, and has to leave it out
  // while replacing it.
  for (const _time of ['first', 'second'])
    await ask('local-folder-archive', folder, join(folder, 'game.zip'));
  expect(Object.keys(unzipSync(readFileSync(join(folder, 'game.zip'))))).toEqual(['index.html']);
});
