/*
 * Runs a real server on a loopback port and talks to it over HTTP, while a recording shell
 * provides the editor windows. What the server sends to a page gathers in `window.sent`, and the
 * tests play the page by passing answers to `onWindowResponse`, either from a timer that empties
 * this list or by hand. Tests about pending requests first wait until the message shows up in that
 * list, because closing a window or stopping the server any earlier would find no request to
 * settle.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { ShellWindow } from '@shell/api';
import { expect, onTestFinished, test } from 'vitest';
import { createTestProcess, type RecordingWindow } from '../testing/RecordingShell';
import { LiveMcpServer } from './LiveMcpServer';

const token = 'x'.repeat(64);

/**
 * Each test gets its own shell, window and server. A window counts as loaded unless the test adds
 * it to `loading`.
 */
async function startServer() {
  const { shell, log } = createTestProcess();
  const window = shell.windows.create();
  const loading = new Set<ShellWindow>();
  const server = new LiveMcpServer(
    () => shell.windows.getAll()[0] ?? null,
    (each) => !loading.has(each),
    log,
  );
  onTestFinished(() => server.stop());
  // The server may move on to a higher port when the random one is taken, so the URL is built from
  // the port that `start` returns.
  const port = await server.start({ port: 45_000 + Math.floor(Math.random() * 10_000), token });
  const url = `http://127.0.0.1:${port}/mcp`;
  const post = (body: unknown, headers: Record<string, string> = {}, to = url) =>
    fetch(to, {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, ...headers },
      body: typeof body === 'string' ? body : JSON.stringify(body),
    });
  // Without an id this is a notification: the server answers 202 with the session header at once,
  // and no page has to respond. It still leaves one entry in `window.sent`, so later tests wait
  // for more than one.
  const initialize = async () =>
    (await post({ method: 'initialize' })).headers.get('mcp-session-id') ?? 'none';
  return { server, shell, window, loading, port, url, post, initialize };
}

/** Simulates the page: responds to every request with its method. */
const answerRequests = (server: LiveMcpServer, window: RecordingWindow) =>
  setInterval(() => {
    // Taking the entries out of the list ensures that no message is answered twice.
    for (const [channel, payload] of window.sent.splice(0)) {
      if (channel !== 'mcp-live-message') continue;
      const { sessionId, line } = payload as { sessionId: string; line: string };
      const { id, method } = JSON.parse(line);
      server.onWindowResponse({ sessionId, text: JSON.stringify({ id, result: method }) }, window.id);
    }
  }, 5).unref();

test('requests are validated before anything else', async () => {
  const { url, post, port } = await startServer();
  // The expected statuses follow the order of these calls. The fourth passes the token check
  // despite its lower-case scheme and extra spaces; it gets 400 because its message names no
  // session.
  const outcomes = await Promise.all([
    post({}, {}, url.replace('/mcp', '/other')),
    post({}, { Origin: 'https://example.test' }),
    post({}, { Authorization: 'Bearer wrong' }),
    post({}, { Authorization: `bearer   ${token} `, Origin: `http://localhost:${port}` }),
    fetch(url, { headers: { Authorization: `Bearer ${token}` } }),
    post('{'),
    post([]),
    post([null]),
    post({ method: 'ping', id: 1 }),
    post({ method: 'ping', id: 1 }, { 'Mcp-Session-Id': 'unknown' }),
  ]);
  expect(outcomes.map(({ status }) => status)).toEqual([404, 403, 401, 400, 405, 400, 400, 400, 400, 404]);
  expect(outcomes[4]?.headers.get('allow')).toBe('POST, DELETE');
});

test("a session's messages reach its window, and the window's answers their requests", async () => {
  const { server, window, post } = await startServer();
  // The callback reads `timer` only when the test has finished, so it can be registered before the
  // constant is set.
  onTestFinished(() => clearInterval(timer));
  const timer = answerRequests(server, window);
  // The batch holds one request and one notification: the reply is an array, as the body was, with
  // a single answer.
  const batch = await post([{ id: 'a', method: 'initialize' }, { method: 'initialized' }]);
  expect(await batch.json()).toEqual([{ id: 'a', result: 'initialize' }]);
  const session = { 'Mcp-Session-Id': batch.headers.get('mcp-session-id') ?? '' };
  expect(await (await post({ id: 1, method: 'tools/list' }, session)).json()).toEqual({
    id: 1,
    result: 'tools/list',
  });
  expect((await post({ method: 'note' }, session)).status).toBe(202);
});

test('a closed window and a duplicate id leave no request pending', async () => {
  const { server, shell, window, post, initialize } = await startServer();
  const session = { 'Mcp-Session-Id': await initialize() };
  const waiting = post({ id: 1, method: 'tools/call' }, session);
  // The first entry is the initialization, the second the call. Once both are there, the call is
  // pending.
  await expect.poll(() => window.sent.length).toBeGreaterThan(1);
  const twice = await post({ id: 1, method: 'tools/call' }, session);
  expect(await twice.json()).toMatchObject({ id: 1, error: { code: -32600 } });

  // Only responses from the session's window are accepted.
  const other = shell.windows.create();
  // Session and id match, but the window doesn't, so this answer is dropped and the call goes on
  // waiting for the error below.
  server.onWindowResponse(
    { sessionId: session['Mcp-Session-Id'], text: '{"id":1,"result":"false"}' },
    other.id,
  );
  server.onWindowClosed(window.id);
  expect(await (await waiting).json()).toMatchObject({
    id: 1,
    error: { code: -32000, message: 'The Kelvaro window of this session was closed.' },
  });
  // Closing the window removed its session too, hence a 404 instead of an error inside a 200.
  expect((await post({ id: 2, method: 'tools/call' }, session)).status).toBe(404);
});

test('a session outlives the page, and none of its requests waits for one that is gone', async () => {
  const { server, window, loading, post, initialize } = await startServer();
  const session = { 'Mcp-Session-Id': await initialize() };
  const waiting = post({ id: 1, method: 'tools/call' }, session);
  await expect.poll(() => window.sent.length).toBeGreaterThan(1);
  // The window stops being ready before the server hears that the page is gone, the same order as
  // in `registerLiveMcpServer`.
  loading.add(window);
  server.onPageGone(window.id);
  expect(await (await waiting).json()).toMatchObject({ id: 1, error: { code: -32000 } });
  const early = await post({ id: 2, method: 'tools/call' }, session);
  expect(await early.json()).toMatchObject({ id: 2, error: { code: -32000 } });
  loading.clear();
  // The timer also answers the old entries in the list. Their requests are no longer pending, so
  // these answers have no effect.
  const timer = answerRequests(server, window);
  onTestFinished(() => clearInterval(timer));
  expect(await (await post({ id: 3, method: 'ping' }, session)).json()).toEqual({ id: 3, result: 'ping' });
});

test('a port that is taken is skipped, and a restart ends the sessions', async () => {
  const { server, window, initialize } = await startServer();
  const other = createServer().listen(0, '127.0.0.1');
  await new Promise((resolve) => other.once('listening', resolve));
  onTestFinished(() => void other.close());
  await initialize();
  expect(server.getSessionsCount()).toBe(1);
  const taken = (other.address() as AddressInfo).port;
  // The restart stops the running server first, then fails on the taken port and goes on to the
  // next.
  expect(await server.start({ port: taken, token })).toBeGreaterThan(taken);
  expect(server.getSessionsCount()).toBe(0);
  expect(window.sent.at(-1)?.[0]).toBe('mcp-live-session-closed');
});

test('progress of a request is sent ahead of its answer, to clients that take events', async () => {
  const { server, window, post, initialize } = await startServer();
  const headers = { 'Mcp-Session-Id': await initialize() };
  const ask = (id: number, accept: string) =>
    post(
      { id, method: 'tools/call', params: { _meta: { progressToken: id } } },
      { ...headers, Accept: `application/json${accept}` },
    );
  const respond = (message: object) =>
    server.onWindowResponse(
      { sessionId: headers['Mcp-Session-Id'], text: JSON.stringify(message) },
      window.id,
    );
  const answers = [ask(1, ', text/event-stream'), ask(2, '')];
  // One initialization and two calls make three entries.
  await expect.poll(() => window.sent.length).toBeGreaterThan(2);
  for (const id of [1, 2]) {
    // The id serves as progress token too, so both calls are sent the same kind of news. Only the
    // first accepts events; for the second the news is dropped.
    respond({ method: 'notifications/progress', params: { progressToken: id, progress: 5 } });
    respond({ id, result: 'done' });
  }
  const [events, plain] = await Promise.all(answers);
  // Each event keeps its JSON on one line, so the text after "data: " up to the line's end is a
  // whole message.
  expect((await events!.text()).match(/(?<=data: ).*/g)?.map((data) => JSON.parse(data))).toEqual([
    { method: 'notifications/progress', params: { progressToken: 1, progress: 5 } },
    { id: 1, result: 'done' },
  ]);
  expect(await plain!.json()).toEqual({ id: 2, result: 'done' });
});

test('an agent whose call is running learns that the server was stopped', async () => {
  const { server, window, post, initialize } = await startServer();
  const timer = answerRequests(server, window);
  const session = { 'Mcp-Session-Id': await initialize() };
  // From here on nobody answers for the page, and the call stays pending until the server stops.
  clearInterval(timer);
  const call = post({ id: 7, method: 'tools/call' }, session);
  await expect.poll(() => JSON.stringify(window.sent)).toContain('tools/call');
  await server.stop();
  expect((await (await call).json()).error.message).toMatch(/MCP server was stopped/);
});
