import { expect, test, vi } from 'vitest';
import { makeOfflineFiles } from './offlineFiles';

const folder = 'https://site.example/editor/';
const files = { page: 'index.html', others: ['libVN.js?cache-buster=2'], later: ['templates/game.json'] };
const signInPage = () => new Response('sign in', { headers: { 'content-type': 'text/html; charset=utf-8' } });

test.each([
  ['answers', () => new Response('site'), { page: 'site', template: 'site' }],
  ['fails', () => new Response('error', { status: 503 }), { page: 'kept', template: 'kept' }],
  ['is silent', () => new Promise<Response>(() => {}), { page: 'kept', template: 'kept' }],
  ["has ended the user's session", signInPage, { page: 'sign in', template: 'kept' }],
])('the editor starts and runs on when its site %s', async (_, answer, expected) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => answer());
  vi.stubGlobal('caches', { match: async () => new Response('kept') });
  const { answer: respond } = makeOfflineFiles({ versionWithHash: '2', ...files }, folder);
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
  await vi.runAllTimersAsync();
  expect(await loaded).toEqual([expected.page, expected.template, 'kept', 'kept']);
  vi.useRealTimers();
});
