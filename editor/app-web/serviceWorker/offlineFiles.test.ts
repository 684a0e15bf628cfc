/*
 * Checks what the offline cache answers, accepts and stores when the site fails, is silent or has
 * other content. The first and last tests stub the globals and use fake timers, so that time
 * limits and retries pass at once. The middle one fetches from a local server, because a real
 * fetch compares the hashes. In the shared list of files the library has a hash, while the page is
 * recognised by the version in its text.
 */
import { createHash } from 'node:crypto';
import { createServer } from 'node:http';
import { listen } from '@foundation/testing/openRefusingProxy';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeOfflineFiles } from './offlineFiles';

const folder = 'https://site.example/editor/';
const library = 'libVN.js?cache-buster=2';
const files = {
  versionWithHash: '2',
  page: 'index.html',
  others: [library],
  later: ['templates/game.json'],
  integrity: { [library]: `sha256-${createHash('sha256').update('library 2').digest('base64')}` },
};
/**
 * The status is 200, so only the HTML type gives it away when a template was asked for. A
 * navigation has to show it.
 */
const signInPage = () => new Response('sign in', { headers: { 'content-type': 'text/html; charset=utf-8' } });

test.each([
  ['answers', () => new Response('site'), { page: 'site', template: 'site' }],
  ['fails', () => new Response('error', { status: 503 }), { page: 'kept', template: 'kept' }],
  ['is silent', () => new Promise<Response>(() => {}), { page: 'kept', template: 'kept' }],
  ["has ended the user's session", signInPage, { page: 'sign in', template: 'kept' }],
])('the editor starts and runs on when its site %s', async (_, answer, expected) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => answer());
  // Each lookup finds this, whatever the address: "kept" in a result means that the cache
  // answered.
  vi.stubGlobal('caches', { match: async () => new Response('kept') });
  const { answer: respond } = makeOfflineFiles(files, folder);
  const load = async (url: string, mode = 'cors') => {
    const request = { method: 'GET', url: folder + url, mode } as Request;
    return (await respond(request, () => {}))?.text();
  };
  const loaded = Promise.all([
    load('', 'navigate'),
    load('templates/game.json'),
    // The core library of a page that was open before an update, and a part of the editor.
    load('libVN.js?cache-buster=1'),
    load('assets/part-1.js'),
  ]);
  // A silent site is given up after five seconds. Without these timers the loads would never end.
  await vi.runAllTimersAsync();
  // The last two have versioned addresses and are looked up in the cache first, so they are the
  // same for each site.
  expect(await loaded).toEqual([expected.page, expected.template, 'kept', 'kept']);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  ['is up to date', 'library 2', 'page 2', true],
  ['has yet to get the core library', 'library 1', 'page 2', false],
  ["has ended the user's session", 'library 2', 'sign in', false],
])('a version is only kept as it was built, when its site %s', async (_, library, page, isKept) => {
  const server = createServer(
    ({ url }, response) => void response.end(url === '/index.html' ? page : library),
  );
  const site = await listen(server);
  onTestFinished(() => void server.close());
  const cache = {
    // Passes on the integrity of each request: "library 1" doesn't have the hash of "library 2",
    // so the whole call rejects.
    addAll: (requests: Request[]) => Promise.all(requests.map((each) => fetch(each))),
    put() {},
  };
  vi.stubGlobal('caches', { open: async () => cache });
  const keeping = makeOfflineFiles(files, `${site}/`).fetchStartFiles();
  expect(await keeping.then(() => true).catch(() => false)).toBe(isKept);
});

test.each([
  ['without those that the site lacks', true, ['c', 'd', 'e', 'f']],
  ['later, once there is a network', false, []],
])('missing files are stored %s', async (_, onLine, expected) => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });
  const stored: string[] = [];
  const cache = {
    // The page counts as cached, which leaves just the six later files to fetch.
    keys: async () => [{ url: `${folder}index.html` }],
    async add({ url }: Request) {
      const name = url.slice(folder.length);
      // Online, "a" and "b" fail, far fewer than ten in a row, so the other four are still stored.
      // Offline, the first file that runs out of tries ends the run.
      if (!onLine || 'ab'.includes(name)) throw new TypeError('Failed to fetch');
      await new Promise((resolve) => setTimeout(resolve, 1000));
      stored.push(name);
    },
  };
  vi.stubGlobal('caches', { open: async () => cache });
  vi.stubGlobal('navigator', { onLine });
  const later = ['a', 'b', 'c', 'd', 'e', 'f'];
  const fetching = makeOfflineFiles({ ...files, others: [], later }, folder).fetchMissingFiles();
  // Attached before the timers run, as a rejection that nobody handles by then would fail the test
  // run.
  const isDone = fetching.then(() => true).catch(() => false);
  await vi.runAllTimersAsync();
  expect([await isDone, stored]).toEqual([onLine, expected]);
});
