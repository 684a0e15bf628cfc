// @vitest-environment happy-dom
import { gameplayTestFrameStore } from '@editor/preview/gameplayTests/frameState';
import type { PreviewLauncher, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { createRef } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { LocalPreviewLauncher } from './LocalPreviewLauncher';

const main = vi.hoisted(() => ({
  listeners: new Map<string, (...args: unknown[]) => void>(),
  runningGames: [] as string[],
  /** What else happens during an export. */
  whileExporting: (_options: PreviewLaunchOptions) => {},
  invoke: vi.fn(async () => {}),
  sendMessage: vi.fn(),
  send: vi.fn(),
  forgetWrittenTexts: vi.fn(),
}));
vi.mock('@foundation/optionalRequire', () => {
  const { listeners, invoke, send } = main;
  const modules = {
    system: { promises: { getGameUrl: async (folder: string) => `http://play.localhost${folder}` } },
    channels: {
      invoke,
      send,
      on: (event: string, listener: () => void) => void listeners.set(event, listener),
      removeAllListeners: (event: string) => void listeners.delete(event),
    },
  };
  return { isDesktop: true, optionalRequire: (name: keyof typeof modules) => modules[name] ?? null };
});
vi.mock('./LocalPreviewDebuggerServer', () => ({
  localPreviewDebuggerServer: {
    startServer: async () => {},
    getExistingPreviewDebuggerIds: () => main.runningGames,
    sendMessage: main.sendMessage,
    closeAllConnections() {},
  },
}));
vi.mock('./exportPreview', () => ({
  forgetWrittenTexts: main.forgetWrittenTexts,
  exportPreview: async (options: PreviewLaunchOptions, _services: object, isHotReload: boolean) => {
    main.whileExporting(options);
    return {
      folder: '/tmp/my games/preview',
      reloadMessage: isHotReload ? { command: 'hotReload' } : null,
    };
  },
}));

const onExport = vi.fn();
const launcher = createRef<PreviewLauncher>();
const hear = (event: string, ...args: unknown[]) => act(async () => main.listeners.get(event)!(...args));
let launch: (options: Partial<PreviewLaunchOptions>) => Promise<boolean>;

beforeEach(() => {
  main.runningGames = [];
  main.whileExporting = () => {};
  for (const mock of [main.invoke, main.sendMessage, main.send]) mock.mockClear();
  vi.spyOn(console, 'info').mockImplementation(() => {});
  renderWidget(
    <LocalPreviewLauncher
      ref={launcher}
      crashReportUploadLevel="none"
      updateCode={async () => {}}
      getIncludeFileHashs={() => ({})}
      getStoragePlace={() => 'file:game.json'}
      getResourceAccess={() => null}
      onExport={onExport}
    />,
  );
  const project = {
    getName: () => 'Moon',
    getGameResolutionWidth: () => 800,
    getGameResolutionHeight: () => 600,
  };
  launch = (options) =>
    act(() =>
      launcher.current!.launchPreview({
        project,
        numberOfWindows: 1,
        captureOptions: null,
        getIsMenuBarHiddenInPreview: () => true,
        getIsAlwaysOnTopInPreview: () => true,
        ...options,
      } as PreviewLaunchOptions),
    );
});

it('opens windows, unless a running game hot-reloads the changes', async () => {
  await launch({ hotReload: true, numberOfWindows: 2 });
  expect(main.invoke).toHaveBeenCalledExactlyOnceWith(
    'preview-open',
    expect.objectContaining({
      previewGameIndexHtmlPath: 'file:///tmp/my%20games/preview/index.html',
      numberOfWindows: 2,
      hideMenuBar: false,
    }),
  );
  main.runningGames = ['one', 'closed meanwhile', 'two'];
  main.whileExporting = () => (main.runningGames = ['one', 'two']);
  await launch({ hotReload: true });
  expect(main.sendMessage.mock.calls).toEqual([
    ['one', { command: 'hotReload' }],
    ['two', { command: 'hotReload' }],
  ]);
  expect(main.invoke).toHaveBeenCalledOnce();
  await launch({ hotReload: false });
  expect(main.invoke).toHaveBeenCalledTimes(2);
});

it('opens windows ahead, and closes them when the game cannot be written', async () => {
  const getMessages = () => main.send.mock.calls.map(([channel]) => channel);
  main.whileExporting = () => {
    expect(getMessages()).toEqual(['stop-server', 'preview-prepare']);
    throw new Error('The disk is full.');
  };
  await expect(launch({})).rejects.toThrow('full');
  expect(getMessages()).toEqual(['stop-server', 'preview-prepare', 'preview-cancel']);
});

it('plays gameplay tests in their own frame, whatever else runs', async () => {
  main.runningGames = ['one'];
  gameplayTestFrameStore.update({ isMounted: true });
  await launch({ hotReload: true, isForGameplayTest: true });
  expect(gameplayTestFrameStore.getState().game).toEqual({
    previewIndexHtmlLocation: expect.stringMatching(/preview\/index\.html\?previewId=\d+$/),
    gameResolution: { width: 800, height: 600 },
  });
  expect(main.invoke).not.toHaveBeenCalled();
});

it('shows the URL for other devices, or why they cannot reach the game', async () => {
  await launch({ networkPreview: true });
  await hear('serve-folder-done', null, { port: 2929 });
  expect(screen.queryByText(/Your preview is ready/)).toBeNull();
  await hear('local-network-ip', '192.168.1.7');
  expect(screen.getByText('http://192.168.1.7:2929')).toBeTruthy();
  await hear('local-network-ip', null);
  expect(screen.getByText(/in no local network/)).toBeTruthy();
  await hear('serve-folder-done', new Error('Forbidden'));
  expect(screen.getByText(/Unable to start the server/)).toBeTruthy();

  // Hot reloads reach the other devices, which must not get the player's token.
  main.whileExporting = vi.fn();
  main.runningGames = ['on a phone'];
  const authenticatedPlayer = { playerId: 'ada', playerUsername: 'Ada', playerToken: 'secret' };
  await launch({ hotReload: true, authenticatedPlayer });
  const forOthers = { networkPreview: true, authenticatedPlayer: null };
  expect(main.whileExporting).toHaveBeenLastCalledWith(expect.objectContaining(forOthers));

  // The next game is for this computer alone.
  expect(main.send).not.toHaveBeenCalledWith('stop-server');
  await launch({ authenticatedPlayer });
  expect(main.send).toHaveBeenCalledWith('stop-server');
  expect(main.whileExporting).toHaveBeenLastCalledWith(expect.objectContaining({ authenticatedPlayer }));
  // The others are still connected.
  await launch({ hotReload: true, authenticatedPlayer });
  expect(main.whileExporting).toHaveBeenLastCalledWith(expect.objectContaining(forOthers));
});

it('shows no URL any more when its project was closed meanwhile, and keeps none of its texts', async () => {
  await launch({ networkPreview: true });
  await hear('local-network-ip', '192.168.1.7');
  expect(screen.getByRole('dialog')).toBeTruthy();
  act(() => launcher.current!.closeAllPreviews!({ ofThisWindow: true }));
  expect(main.forgetWrittenTexts).toHaveBeenCalledOnce();
  await hear('serve-folder-done', null, { port: 2929 });
  expect(screen.queryByRole('dialog')).toBeNull();
});
