// @vitest-environment happy-dom
import type { PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import { beforeEach, expect, it, vi } from 'vitest';

/** Simulates messages from the main process. */
const main = vi.hoisted(() => {
  const listeners = new Map<string, Set<(...args: unknown[]) => void>>();
  return {
    listeners,
    say: (event: string, ...args: unknown[]) => {
      for (const listener of listeners.get(event) ?? []) listener(...args);
    },
    on(event: string, listener: (...args: unknown[]) => void) {
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
    },
    removeAllListeners: (event: string) => void listeners.delete(event),
    send: vi.fn(),
  };
});
vi.mock('@foundation/optionalRequire', () => ({ optionalRequire: () => main }));

const address = { address: '127.0.0.1', port: 3030, token: 'secret' };
let server: typeof import('./LocalPreviewDebuggerServer')['localPreviewDebuggerServer'];

beforeEach(async () => {
  vi.resetModules();
  main.listeners.clear();
  main.send.mockReset().mockImplementation((channel: string) => {
    if (channel === 'debugger-start-server') main.say('debugger-start-server-done', { address });
  });
  for (const level of ['info', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  server = (await import('./LocalPreviewDebuggerServer')).localPreviewDebuggerServer;
  return () => vi.restoreAllMocks();
});

const sentMessages = (): { id: string; message: PreviewDebuggerMessage }[] =>
  main.send.mock.calls
    .filter(([channel]) => channel === 'debugger-send-message')
    .map(([, { id, message }]) => ({ id, message: JSON.parse(message) }));

it('resolves with the first response of several games, and notifies listeners of all', async () => {
  await server.startServer();
  const onHandleParsedMessage = vi.fn();
  server.registerCallbacks({ onHandleParsedMessage });
  for (const id of ['one', 'two']) main.say('debugger-connection-opened', { id });
  const answer = server.sendMessageWithResponse({ command: 'dump' });
  expect(sentMessages().map(({ id }) => id)).toEqual(['one', 'two']);
  const { messageId } = sentMessages()[0]!.message;
  for (const id of ['two', 'one'])
    main.say('debugger-message-received', { id, message: JSON.stringify({ command: id, messageId }) });
  expect((await answer).command).toBe('two');
  expect(console.warn).toHaveBeenCalledOnce();
  expect(onHandleParsedMessage).toHaveBeenCalledTimes(2);
});

it('times out when no game responds, and can restart', async () => {
  vi.useFakeTimers();
  main.send.mockReset();
  const starting = server.startServer().catch((error: Error) => error.message);
  expect(server.getServerState()).toBe('starting');
  await vi.advanceTimersByTimeAsync(5000);
  expect(await starting).toContain('not started or errored after 5s');
  expect(server.getServerState()).toBe('stopped');

  main.send.mockImplementation(() => main.say('debugger-start-server-done', { address }));
  await server.startServer();
  const question = server.sendMessageWithResponse({ command: 'dump' }).catch((error: Error) => error.message);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await question).toContain('Timeout');
  vi.useRealTimers();
});

it('knows the game in the editor from when it is ready, until it starts again', async () => {
  await server.startServer();
  const frame = { postMessage: vi.fn() } as Partial<Window> as Window;
  server.registerEmbeddedGameFrame(frame);
  expect(server.getExistingDebuggerIds()).toEqual([]);
  server.setEmbeddedGameFrameReady(true);
  main.say('debugger-connection-opened', { id: 'preview' });
  expect(server.getExistingDebuggerIds()).toEqual(['embedded-game-frame', 'preview']);

  server.sendMessage('embedded-game-frame', { command: 'hardReload' });
  expect(frame.postMessage).toHaveBeenCalledWith({ command: 'hardReload' }, '*');
  expect(server.getExistingDebuggerIds()).toEqual(['preview']);

  // The computer has changed networks.
  const elsewhere = { ...address, address: '192.168.1.2' };
  main.send.mockImplementationOnce(() => main.say('debugger-start-server-done', { address: elsewhere }));
  await server.startServer();
  expect(server.getServerAddress()).toEqual(elsewhere);

  const onConnectionClosed = vi.fn();
  server.registerCallbacks({ onConnectionClosed });
  server.closeAllConnections();
  expect(onConnectionClosed).toHaveBeenCalledWith({ id: 'preview', debuggerIds: [] });
  expect(main.send).toHaveBeenCalledWith('debugger-close-all-connections');
  // The token ends with the server.
  expect(server.getServerAddress()).toBeNull();
  await server.startServer();
  expect(server.getServerAddress()).toEqual(address);
});
