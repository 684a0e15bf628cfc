/*
 * Drives the pipe between the standard streams and an editor page with in-memory streams and a
 * simulated shell. Lines written to the input should reach the window as messages, and what the
 * page sends should appear on the output. The recorded shell calls show when the process exits,
 * which depends on the requests that are still unanswered.
 */
import { EventEmitter } from 'node:events';
import { PassThrough } from 'node:stream';
import { text } from 'node:stream/consumers';
import { expect, test } from 'vitest';
import { createTestProcess } from '../testing/RecordingShell';
import { setupMcpStdioPipe } from './setupMcpStdioPipe';

test('lines wait for the page, keep their order, and are answered before the process ends', async () => {
  const { shell, channels } = createTestProcess();
  const [input, output] = [new PassThrough(), new PassThrough()];
  setupMcpStdioPipe(channels, shell.app, input, output, new EventEmitter());
  const window = shell.windows.create();
  // Each sent message is a pair, of which the second item is the line.
  const getLines = () => window.sent.map(([, line]) => line);

  const requests = ['{"id":1,"method":"initialize"}', '{"method":"initialized"}'];
  const save = '{"id":2,"method":"tools/call"}';
  input.write(`${requests.join('\n')}\n  \n`);
  // Nothing can signal that a line was held back, so the test gives a premature one time to show
  // up.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(getLines()).toEqual([]);
  await shell.sendFromPage(window, 'mcp-ready');
  // The input ends while requests 1 and 2 are unanswered, so the exit has to wait for both. The
  // line without an id expects no answer.
  input.end(`${save}\n`);
  await expect.poll(getLines).toEqual([...requests, save]);

  await shell.sendFromPage(window, 'mcp-send', '{"id":1,"result":{}}');
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(shell.calls).toEqual([]);
  await shell.sendFromPage(window, 'mcp-send', '{"id":2,"result":{}}');
  await expect.poll(() => shell.calls).toEqual(['exit 0']);
  output.end();
  expect(await text(output)).toBe('{"id":1,"result":{}}\n{"id":2,"result":{}}\n');
});

test('a request without an id does not delay the exit', async () => {
  const { shell, channels } = createTestProcess();
  const input = new PassThrough();
  setupMcpStdioPipe(channels, shell.app, input, new PassThrough(), new EventEmitter());
  // No window exists here, so nobody could answer. An id of null must count like a missing one, or
  // the exit would never come.
  input.end('{"id":null,"method":"ping"}\n');
  await expect.poll(() => shell.calls).toEqual(['exit 0']);
});

test('SIGTERM waits for a save, and for nothing else', async () => {
  const { shell, channels } = createTestProcess();
  const [input, signals] = [new PassThrough(), new EventEmitter()];
  setupMcpStdioPipe(channels, shell.app, input, new PassThrough(), signals);
  const window = shell.windows.create();
  await shell.sendFromPage(window, 'mcp-ready');
  // The index serves as the id: 0 for the save and 1 for the test run. Zero is a valid id,
  // although it is falsy.
  for (const [id, name] of ['save_project', 'run_gameplay_test'].entries())
    input.write(`${JSON.stringify({ id, method: 'tools/call', params: { name } })}\n`);
  await expect.poll(() => window.sent).toHaveLength(2);

  signals.emit('SIGTERM');
  expect(shell.calls).toEqual([]);
  // Request 1 stays unanswered, yet the exit follows: after the signal only the save holds it
  // back.
  await shell.sendFromPage(window, 'mcp-send', '{"id":0,"result":{}}');
  await expect.poll(() => shell.calls).toEqual(['exit 0']);
});
