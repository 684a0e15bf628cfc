/*
 * Opens the editor's site in a real browser to check its previews, its start without a network and
 * the removal of old caches. The setup plants caches of three earlier versions, then lets the
 * editor register its worker. The tests share one browser context with its storage, and their
 * order matters: the last one closes the earlier page, which until then keeps old versions from
 * being removed.
 */
import { type EditorSite, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';

let site: EditorSite;
let page: Page;
/** Stands for one that was opened before the site was updated. */
let earlierPage: Page;
/**
 * Collected from the start, so a message that comes before the offline test begins isn't missed.
 */
const messages: string[] = [];

beforeAll(async () => {
  site = await openEditorSite();
  // A new context has neither a worker nor caches, which makes this a first visit.
  const context = await site.context.browser()!.newContext();
  page = await context.newPage();
  page.on('console', (message) => messages.push(message.text()));
  // An image has the origin of the site but doesn't start the editor, so the caches are there
  // before its worker is.
  await page.goto(new URL('icon.svg', site.url).href);
  await page.evaluate(async () => {
    await caches.open('images');
    for (const version of [1, 2, 3]) {
      const files = await caches.open(`editor-${version}`);
      for (const url of [`assets/part-${version}.js`, `VNRT/${version}/Runtime/part.js`])
        await files.put(url, new Response(`part ${version}`));
    }
  });
  earlierPage = await context.newPage();
  await earlierPage.goto(new URL('icon.svg', site.url).href);
  await page.goto(site.url);
  // Activation has ended then, and with it the first removal. Of four version caches the current
  // one is at index 3, and two before it are kept, so only the first is deleted.
  await page.waitForFunction(() => navigator.serviceWorker.controller?.state === 'activated');
});
afterAll(() => site.close());

test('a preview is played from the files that the page has stored', async () => {
  await page.evaluate(async () => {
    const request = indexedDB.open('varnoth-browser-sw-preview', 2);
    request.onupgradeneeded = () => {
      for (const store of ['files', 'instances']) request.result.createObjectStore(store);
    };
    await new Promise((resolve) => (request.onsuccess = resolve));
    const files = request.result.transaction('files', 'readwrite').objectStore('files');
    const bytes = new TextEncoder().encode('<title>My game</title>').buffer;
    // The key is what the worker looks up: the path after the folder of the previews, without the
    // query.
    files.put({ bytes, contentType: 'text/html' }, '/2/preview/index.html');
    // The worker reads through its own connection, which sees the file only once this transaction
    // is complete.
    await new Promise((resolve) => (files.transaction.oncomplete = resolve));
    request.result.close();
  });
  const game = await page.context().newPage();
  const open = async (path: string) => {
    const response = await game.goto(new URL(path, site.url).href);
    return { status: response?.status(), text: await response?.text() };
  };
  expect(await open('/browser_sw_preview/2/preview/index.html?previewId=7')).toEqual({
    status: 200,
    text: '<title>My game</title>',
  });
  // There is a title only if the stored content type made the browser parse the bytes as HTML.
  expect(await game.title()).toBe('My game');
  expect(await open('/browser_sw_preview/20/preview')).toEqual({
    status: 404,
    text: 'File not found in browser SW preview storage',
  });
  await game.close();
});

test('after a first visit the editor starts without a network', async () => {
  await expect.poll(() => messages).toContain('Content is cached for offline use.');
  await page.context().setOffline(true);
  for (const address of [site.url, new URL('/', site.url).href]) {
    await page.goto(address);
    await page.waitForSelector('#root > *');
  }
  // Shows that the network is really off, and that the worker leaves files it doesn't know to the
  // browser.
  expect(await page.evaluate(() => fetch('/unknown.txt').catch(() => 'no network'))).toBe('no network');
  await page.context().setOffline(false);
});

test('caches of earlier versions are removed once no page needs them', async () => {
  const countVersions = async () => {
    const names = await page.evaluate(() => caches.keys());
    expect(names).not.toContain('images');
    return names.filter((name) => name.startsWith('editor-')).length;
  };
  // Only the planted cache has these texts. The worker finds them because it searches the caches
  // of all versions for such addresses.
  for (const url of ['assets/part-2.js', 'VNRT/2/Runtime/part.js'])
    expect(await earlierPage.evaluate(async (url) => (await fetch(url)).text(), url)).toBe('part 2');
  expect(await countVersions()).toBe(3);
  await earlierPage.close();
  // This page is now the only one, so the message about its start lets the worker remove each
  // version before its own.
  await page.goto(site.url);
  await expect.poll(countVersions).toBe(1);
});
