// @vitest-environment happy-dom
import { previewDatabase, setBrowserSWPreviewInstance } from '@editor/preview/storedPreviewFiles';
import {
  forgetCloudProjectResourceTokens,
  getCloudResourceAccess,
  setCloudProjectResourceToken,
} from '@foundation/files/projectResourcesUrls';
import { ProductConfig } from '@foundation/ProductConfig';
import { expect, it, onTestFinished, vi } from 'vitest';
import { browserPreviewDebuggerServer as server } from './BrowserPreviewDebuggerServer';
import { chooseInstance } from './BrowserSWIndexedDB';
import { connectGamePage, keepGame, makeSandboxedPage } from './gamePages';

// Makes this page the owner of instance 2: below, paths under `/2/` are its own and those under
// `/1/` belong to another tab.
setBrowserSWPreviewInstance('2');

const now = 1e12;
const fresh = { lastUsed: now - 1000 };
/**
 * Seven hours, one more than the lifetime of an instance, while `fresh` is a second old.
 */
const old = { lastUsed: now - 7 * 60 * 60_000 };

// Each row has the records, the chosen number, the expired keys and, in the last, the held locks.
// In the second row 1 and 3 have expired, so 1 is free to take again and is still listed for
// cleaning. A `lastUsed` that isn't a number counts as 0 and so as expired. In the last row the
// lock keeps the old instance 1 in use, so 2 is chosen.
it.each([
  [{ 1: fresh, 3: fresh }, '2', []],
  [{ 1: old, 2: fresh, 3: old }, '1', ['1', '3']],
  [{ 1: { lastUsed: 'now' }, other: fresh }, '1', ['1']],
  [{ 1: old, 2: old }, '2', ['2'], ['1']],
])('gives a tab the lowest free instance: %j', (records, instance, expired, held: string[] = []) => {
  expect(chooseInstance(Object.entries(records), now, new Set(held))).toEqual({ instance, expired });
});

/** What is fetched when a game asks for the file that its project has at a URL, and what the game gets. */
async function fetchForGame(
  url: string,
  access: Parameters<typeof keepGame>[4] = null,
  answer = async () => new Response('content'),
) {
  // The stubs must be in place before the game asks for its file, since the page's address is the
  // base for URLs and `fetch` is what gets counted.
  const fetch = vi.fn(answer);
  vi.stubGlobal('fetch', fetch);
  vi.stubGlobal('navigator', { serviceWorker: {} });
  vi.stubGlobal('location', new URL('https://site.example/editor/'));
  onTestFinished(() => void vi.unstubAllGlobals());
  // The folder and its slash are cut from the path, so `/2/preview/loot` is kept as `loot`, the
  // name that the game asks for below.
  const getAllUrlFilesIn = () => [{ filePath: '/2/preview/loot', url }];
  const exported = { clearedFolders: [], getAllTextFilesIn: () => [], getAllUrlFilesIn };
  keepGame('in-game-editor-preview', '/2/preview', exported as never, 'stranger', access);
  // Stands in for a MessagePort. Connecting replaces `onmessage` with an async handler, so
  // awaiting it waits until the file has been answered.
  const port = { postMessage: vi.fn(), onmessage: (_event: object) => {} };
  connectGamePage('in-game-editor-preview', port as never);
  await port.onmessage({ data: { kind: 'file', requestId: 1, path: 'loot' } });
  // The answers also hold the message with the saved items that follows connecting, so tests look
  // for theirs among them.
  return { requests: fetch.mock.calls as unknown[][], answers: port.postMessage.mock.calls.flat() };
}

// The second value is where the content comes from: the preview storage, or a fetch with these
// credentials. Null means that the game gets nothing and no request is made. The fourth path
// starts like one of instance 2, but its ".." leads to instance 1.
it.each([
  ['browser_sw_preview/2/extensions-code/a.js', 'stored'],
  ['VNRT/sound.js', 'same-origin'],
  ['browser_sw_preview/1/preview/index.html', null],
  ['browser_sw_preview/2/../1/preview/index.html', null],
  ['account.json', 'omit'],
  ['../other/site.json', 'omit'],
])('reads nothing of other tabs for a game, and elsewhere nothing of the user: %s', async (path, access) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const stored = { bytes: new ArrayBuffer(1), contentType: '' };
  // Every read of the database would succeed, so a null answer for instance 1 can't come from a
  // record that is merely absent.
  vi.spyOn(previewDatabase, 'run').mockResolvedValue(stored);
  const url = `https://site.example/editor/${path}`;
  const { requests, answers } = await fetchForGame(url);
  expect(answers).toContainEqual({ kind: 'file', requestId: 1, content: access && expect.any(Blob) });
  const isFetched = access && access !== 'stored';
  expect(requests).toEqual(
    isFetched ? [[new URL(url).href, expect.objectContaining({ credentials: access })]] : [],
  );
});

// The second path begins with the folder of `own`, but resolves to one of `other`. Comparing the
// unresolved text would take it for the game's own.
it.each([
  ['own/resources/a.png', '?vn_resource_token=token-of-own'],
  ['own/../other/resources/a.png', ''],
])('fetches with a token what belongs to the cloud project of the game: %s', async (path, query) => {
  ProductConfig.servicesUrl = 'https://cloud.example';
  // The services URL and the tokens are module state, which would otherwise reach the tests that
  // follow.
  onTestFinished(() => {
    ProductConfig.servicesUrl = '';
    forgetCloudProjectResourceTokens();
  });
  // Both projects have a token, so the missing one in the second row shows a refusal and not a
  // lack of tokens.
  for (const id of ['own', 'other']) setCloudProjectResourceToken(id, `token-of-${id}`);
  const url = `https://cloud.example/files/project-resources/${path}`;
  const { requests } = await fetchForGame(url, getCloudResourceAccess('own'));
  expect(requests).toEqual([[new URL(url + query).href, expect.objectContaining({ credentials: 'omit' })]]);
});

// A rejected request and a 503 may pass, so the game is told "lost" and can ask again. A 404 is
// final and gives null.
it.each([
  ['lost', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['lost', async () => new Response('', { status: 503 })],
  [null, async () => new Response('', { status: 404 })],
])('tells a game whether a file may arrive the next time: %s', async (content, answer) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { answers } = await fetchForGame('https://elsewhere.example/a.png', null, answer);
  expect(answers).toContainEqual({ kind: 'file', requestId: 1, content });
});

it('gives each window of a running game what a hot reload changes, but no files of another game', async () => {
  // Clearing no folders models a hot reload, which adds to the files that are there. Another owner
  // gets a new map.
  const keep = (texts: Record<string, string>, clearedFolders: string[] = [], owner = 'maker') => {
    const getAllTextFilesIn = () =>
      Object.entries(texts).map(([path, text]) => ({ filePath: `/2/preview/${path}`, text }));
    const exported = { clearedFolders, getAllTextFilesIn, getAllUrlFilesIn: () => [] };
    keepGame('gameplay-test-preview', '/2/preview', exported as never, owner, null);
  };
  const port = { postMessage: vi.fn(), onmessage: (_event: object) => {} };
  const read = async (path: string): Promise<string | undefined> => {
    await port.onmessage({ data: { kind: 'file', requestId: 1, path } });
    // The saved items are posted right after connecting, ahead of any file, so the last call is
    // the answer to this request.
    return port.postMessage.mock.lastCall?.[0].content?.text();
  };
  keep({ 'level.json': 'old' }, ['/2/preview']);
  // The port holds on to the game as it is now. Later exports reach it only because they change
  // the same map of files.
  connectGamePage('gameplay-test-preview', port as never);
  // A second window.
  keep({ 'level.json': 'old' }, ['/2/preview']);
  keep({ 'bee.svg': 'bee', 'level.json': 'new' });
  expect(await read('bee.svg')).toBe('bee');
  expect(await read('level.json')).toBe('new');
  // This export puts its files in a map of its own, so the window that is already connected still
  // reads the first game's `bee.svg`.
  keep({ 'bee.svg': 'of another game' }, ['/2/preview'], 'another maker');
  expect(await read('bee.svg')).toBe('bee');
});

it('only hears its own previews, talks to their pages alone, and notices when they close', async () => {
  // Must come before a window is registered, as that starts the polling interval.
  vi.useFakeTimers();
  const callbacks = {
    onConnectionOpened: vi.fn(),
    onConnectionClosed: vi.fn(),
    onHandleParsedMessage: vi.fn(),
  };
  const preview = { closed: false, postMessage: vi.fn() };
  server.registerCallbacks(callbacks);
  await server.startServer();
  const id = server.registerPreviewWindow(preview as never);
  // Registering a window again returns its known id and opens no second connection.
  expect(server.registerPreviewWindow(preview as never)).toBe(id);
  expect(callbacks.onConnectionOpened).toHaveBeenCalledOnce();

  const receive = (source: object, origin: string, data: unknown, ports: object[] = []) =>
    window.dispatchEvent(Object.assign(new Event('message'), { source, origin, data, ports }));
  const [port, otherPort] = [{ postMessage: vi.fn() }, { postMessage: vi.fn() }];
  // The key is made when the module loads and isn't exported, so it is read from the script of a
  // generated page. That page has no scripts of its own, so the call holds `[]` followed by the
  // key.
  const [, key] = /\], "(.+)"\)/.exec(makeSandboxedPage('<p>Game</p>', ''))!;
  const request = { command: 'connectSandbox', key };
  // Only this request passes. The next three each fail one check: an unknown window, a foreign
  // origin, a wrong key. If the last two were accepted, `otherPort` would replace the port of the
  // preview.
  receive(preview, 'null', request, [port]);
  receive({}, 'null', request, [otherPort]);
  receive(preview, 'https://elsewhere.example', request, [otherPort]);
  receive(preview, 'null', { ...request, key: 'guessed' }, [otherPort]);

  const answer = server.sendMessageWithResponse({ command: 'ping' });
  expect(port.postMessage).toHaveBeenCalledWith({
    kind: 'debugger',
    message: { command: 'ping', messageId: 1 },
  });
  expect(otherPort.postMessage).not.toHaveBeenCalled();
  const makeText = (command: string) => JSON.stringify({ command, messageId: 1 });
  // All three texts carry the message id that the request waits for, so only the checks of window
  // and origin keep the first two from answering it.
  receive({}, 'null', makeText('from another window'));
  receive(preview, 'https://elsewhere.example', makeText('from another site'));
  receive(preview, 'null', makeText('pong'));
  expect(await answer).toMatchObject({ command: 'pong' });
  expect(callbacks.onHandleParsedMessage).toHaveBeenCalledOnce();

  preview.closed = true;
  // One polling interval. Closing raises no event, so the server notices only at its next look.
  vi.advanceTimersByTime(1000);
  expect(callbacks.onConnectionClosed).toHaveBeenCalledWith({ id, debuggerIds: [] });
  // With its last window gone, the server has stopped polling too.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
