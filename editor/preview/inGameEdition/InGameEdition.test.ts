import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BasePreviewDebuggerServer } from '../BasePreviewDebuggerServer';
import type { PreviewDebuggerServer, PreviewDebuggerServerCallbacks } from '../PreviewDebuggerServer';
import { InGameEdition, type InGameEditionHost } from './InGameEdition';

const scene = (sceneName: string) => ({
  editorId: sceneName,
  sceneName,
  externalLayoutName: null,
  eventsBasedObjectType: null,
  eventsBasedObjectVariantName: null,
});

function setUp() {
  let callbacks: PreviewDebuggerServerCallbacks = {};
  const sendMessage = vi.fn();
  const server: Partial<PreviewDebuggerServer> = {
    sendMessage,
    setEmbeddedGameFrameReady() {},
    registerCallbacks(registered) {
      callbacks = registered;
      return () => {};
    },
  };
  const launch = vi.fn<InGameEditionHost['launch']>(async () => {
    edition.setPreviewLocation('game.html');
    return true;
  });
  const edition = new InGameEdition({
    server: server as PreviewDebuggerServer,
    onEnable() {},
    isEnabled: () => true,
    launch,
  });
  edition.connect();
  async function reportStatus(
    gameFrameLoadId: string,
    id = 'embedded-game-frame',
    messageId?: string,
    editorId?: string,
  ) {
    await vi.advanceTimersByTimeAsync(0);
    callbacks.onHandleParsedMessage?.({
      id,
      parsedMessage: { command: 'status', messageId, editorId, payload: { gameFrameLoadId } },
    });
    await vi.advanceTimersByTimeAsync(0);
  }
  const loseGraphicsContext = () =>
    callbacks.onHandleParsedMessage?.({
      id: 'embedded-game-frame',
      parsedMessage: { command: 'notifyGraphicsContextLost' },
    });
  const getStatus = () => {
    const { status, isSwitching } = edition.store.getState();
    return status === 'running' && isSwitching ? 'switching' : status;
  };
  const reportShown = async (editorId: string, messageId?: string) => {
    await reportStatus('1', undefined, messageId, editorId);
    return getStatus();
  };
  const switchTo = (name: string) => {
    edition.switchTo(scene(name));
    return getStatus();
  };
  return {
    edition,
    launch,
    sendMessage,
    reportStatus,
    getStatus,
    reportShown,
    switchTo,
    loseGraphicsContext,
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('what is asked during a launch leads to one more launch; after that, switching needs none', async () => {
  const { edition, launch, sendMessage, reportStatus } = setUp();
  edition.switchTo(scene('Menu'));
  edition.notifyChanges({ shouldReload: true, reasons: ['a'] });
  edition.switchTo(scene('Level'), { shouldReloadResources: true, reasons: ['b'] });
  await reportStatus('0');
  await reportStatus('1', 'preview-ws-0');
  expect(launch).toHaveBeenCalledOnce();

  await reportStatus('1');
  expect(launch.mock.lastCall?.[0]).toMatchObject({
    sceneName: 'Level',
    shouldReload: true,
    shouldReloadResources: true,
    reasons: ['a', 'b', 'post-launch-preview'],
  });

  edition.switchTo(scene('Menu'));
  expect(launch).toHaveBeenCalledTimes(2);
  expect(sendMessage.mock.lastCall?.[1]).toMatchObject({
    command: 'switchForInGameEdition',
    sceneName: 'Menu',
  });
});

test('a game that lost its graphics starts anew, whichever editor is shown', async () => {
  const { edition, launch, reportStatus, loseGraphicsContext } = setUp();
  edition.switchTo(scene('Menu'));
  await reportStatus('1');
  loseGraphicsContext();
  expect(launch.mock.lastCall?.[0]).toMatchObject({ sceneName: 'Menu', shouldHardReload: true });
});

test('what is edited after an export, but before the game shows it, leads to one more launch', async () => {
  const { edition, launch, reportStatus } = setUp();
  edition.switchTo(scene('Menu'));
  await reportStatus('1');
  launch.mockResolvedValue(true);
  edition.switchTo(scene('Menu'), { shouldReload: true });
  await vi.advanceTimersByTimeAsync(0);
  edition.notifyChanges({ shouldReload: true, reasons: ['moved'] });
  await reportStatus('1', undefined, 'check');
  expect(launch).toHaveBeenCalledTimes(2);
  await reportStatus('1');
  expect(launch.mock.lastCall?.[0]).toMatchObject({ reasons: ['moved', 'post-launch-preview'] });
  await reportStatus('1');
  expect(launch).toHaveBeenCalledTimes(3);
});

test('the scene of another editor cannot be changed until the game shows the new one, however long that takes', async () => {
  const { edition, launch, getStatus, reportShown, switchTo } = setUp();
  switchTo('Menu');
  expect(await reportShown('Menu')).toBe('running');
  edition.notifyChanges({ shouldReload: true });
  let finish = (_isLaunched: boolean) => {};
  launch.mockImplementation(() => new Promise((resolve) => (finish = resolve)));
  expect(['Level', 'Menu', 'Level'].map(switchTo)).toEqual(['switching', 'running', 'switching']);
  finish(true);
  // A hot reload reports the former scene once more.
  expect(await reportShown('Menu')).toBe('switching');
  expect(await reportShown('Level')).toBe('running');
  finish(true);
  await reportShown('Level');

  edition.notifyChanges({ shouldReload: true });
  expect(switchTo('Menu')).toBe('switching');
  finish(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(getStatus()).toBe('failed');
});

test('a game that gets stuck while it loads the scene of another editor can be reloaded', async () => {
  const { launch, getStatus, reportShown, switchTo } = setUp();
  switchTo('Menu');
  await reportShown('Menu');
  expect(switchTo('Level')).toBe('switching');
  expect(launch).toHaveBeenCalledOnce();
  for (let seconds = 0; seconds < 60; seconds += 2) {
    await vi.advanceTimersByTimeAsync(2000);
    expect(await reportShown('Menu', 'check')).toBe('switching');
  }
  await vi.advanceTimersByTimeAsync(20_000);
  expect(getStatus()).toBe('failed');
  expect(await reportShown('Level')).toBe('running');
});

test('what a failed launch should have reloaded comes with the next one, which does not start by itself', async () => {
  const { edition, launch, reportStatus } = setUp();
  edition.switchTo(scene('Menu'));
  await reportStatus('1');
  launch.mockResolvedValue(false);
  edition.switchTo(scene('Menu'), { shouldReloadResources: true });
  edition.notifyChanges({ shouldReload: true });
  await vi.advanceTimersByTimeAsync(0);
  // Agents ask for it again and again.
  expect(edition.update()).toBe('up-to-date');
  expect(launch).toHaveBeenCalledTimes(3);
  edition.switchTo(scene('Level'));
  expect(launch).toHaveBeenCalledTimes(4);
  expect(launch.mock.lastCall?.[0]).toMatchObject({
    shouldReloadResources: true,
    shouldReload: true,
  });
});

test('a game that did not start can be reloaded, also after a launch that failed', async () => {
  const { edition, launch, reportStatus } = setUp();
  edition.switchTo(scene('Menu'));
  await vi.advanceTimersByTimeAsync(15_000);
  expect(edition.store.getState().status).toBe('failed');

  launch.mockResolvedValueOnce(false);
  edition.reload();
  await vi.advanceTimersByTimeAsync(0);
  expect(edition.store.getState().status).toBe('failed');

  edition.reload();
  await reportStatus('2');
  expect(edition.store.getState()).toMatchObject({ url: 'game.html?gameFrameLoadId=2', status: 'running' });
});

test('a game that hangs may recover, is unloaded after a while, and can be reloaded', async () => {
  const { edition, launch, sendMessage, reportStatus } = setUp();
  edition.switchTo(scene('Menu'));
  await reportStatus('1');
  edition.send({ command: 'addInstances' });
  await vi.advanceTimersByTimeAsync(2000);
  expect(sendMessage.mock.lastCall?.[1]).toMatchObject({ command: 'getStatus' });
  await reportStatus('1');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(edition.store.getState().status).toBe('running');

  edition.send({ command: 'addInstances' });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(edition.store.getState().status).toBe('failed');
  await reportStatus('1');
  expect(edition.store.getState().status).toBe('running');

  edition.send({ command: 'addInstances' });
  await vi.advanceTimersByTimeAsync(80_000);
  expect(edition.store.getState()).toMatchObject({ url: 'about:blank', status: 'failed' });
  edition.reload();
  await reportStatus('2');
  expect(edition.store.getState()).toMatchObject({ url: 'game.html?gameFrameLoadId=2', status: 'running' });

  edition.send({ command: 'addInstances' });
  await vi.advanceTimersByTimeAsync(20_000);
  launch.mockResolvedValueOnce(false);
  edition.reload();
  await vi.advanceTimersByTimeAsync(0);
  expect(edition.store.getState().status).toBe('failed');
});

class Server extends BasePreviewDebuggerServer {
  override async startServer() {}
  protected override sendToPreview() {}
  protected override disconnectPreviews() {}
  hear(gameWindow: Window, message: object) {
    const id = this.findIdOfWindow(gameWindow);
    if (id) this.handleText(id, JSON.stringify(message), '');
  }
}

test('a game that loads or reloads when all previews are closed stays connected', async () => {
  const server = new Server();
  const launch = async () => {
    edition.setPreviewLocation('game.html');
    return true;
  };
  const edition = new InGameEdition({ server, onEnable() {}, isEnabled: () => true, launch });
  const contentWindow = { postMessage() {} } as unknown as Window;
  edition.element = { contentWindow } as HTMLIFrameElement;
  edition.connect();
  edition.switchTo(scene('Level'));
  await vi.advanceTimersByTimeAsync(0);
  server.closeAllConnections();
  await vi.advanceTimersByTimeAsync(0);
  server.hear(contentWindow, { command: 'status', payload: { gameFrameLoadId: '1' } });
  expect(edition.store.getState().status).toBe('running');

  edition.switchTo(scene('Level'), { shouldReload: true });
  server.closeAllConnections();
  await vi.advanceTimersByTimeAsync(0);
  // What is being exported is only sent to games that are ready.
  expect(server.getExistingEmbeddedGameFrameDebuggerIds()).toHaveLength(1);
  expect(edition.store.getState().status).toBe('running');
});
