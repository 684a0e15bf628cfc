import type { PreviewRequest, PreviewWindows } from '@app/channels';
import { setEmbeddedGameFramePreviewLocation } from '@editor/preview/gameFrames';
import {
  getGameplayTestProcessNumber,
  loadGameplayTestFrame,
} from '@editor/preview/gameplayTests/frameState';
import type {
  PreviewLauncher,
  PreviewLauncherProps,
  PreviewLaunchOptions,
} from '@editor/preview/PreviewLauncher';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { showErrorBox } from '@foundation/messageBoxes';
import { optionalRequire } from '@foundation/optionalRequire';
import { type Ref, Suspense, useImperativeHandle, useRef, useState } from 'react';
import { exportPreview, forgetWrittenTexts } from './exportPreview';
import { localPreviewDebuggerServer } from './LocalPreviewDebuggerServer';

const NetworkPreviewDialog = loadLater(
  async () => (await import('./NetworkPreviewDialog')).NetworkPreviewDialog,
);

const logPrefix = '[LocalPreviewLauncher]';
let previewsCount = 0;

const getChannels = () => optionalRequire('channels')!;

const getResolution = ({ project }: PreviewLaunchOptions) => ({
  width: project.getGameResolutionWidth(),
  height: project.getGameResolutionHeight(),
});

/** The URL of a game's page for the windows of previews. */
const toFileUrl = (path: string): string =>
  `file://${path.startsWith('/') ? '' : '/'}${path.split('/').map(encodeURIComponent).join('/')}`;

const describeWindows = (options: PreviewLaunchOptions): PreviewWindows => ({
  previewBrowserWindowOptions: {
    ...getResolution(options),
    useContentSize: true,
    title: `Preview of ${options.project.getName()}`,
    backgroundColor: '#000000',
  },
  alwaysOnTop: !!options.getIsAlwaysOnTopInPreview?.(),
  // The main process takes it as the visibility of the menu bar.
  hideMenuBar: !options.getIsMenuBarHiddenInPreview?.(),
  numberOfWindows: options.numberOfWindows,
  captureOptions: options.captureOptions ?? undefined,
});

interface NetworkPreview {
  /** What opens the game on this computer instead. */
  windowsRequest: PreviewRequest;
  error: Error | null;
  port: number | null;
}

/** Plays the game in windows of its own, in frames of the editor, or on other devices. */
export function LocalPreviewLauncher({
  ref,
  onExport,
  ...services
}: PreviewLauncherProps & { ref: Ref<PreviewLauncher> }) {
  const [networkPreview, setNetworkPreview] = useState<NetworkPreview | null>(null);
  /** Whether other devices may be connected to the debugger, which they are until all previews are closed. */
  const isOnNetwork = useRef(false);
  /** Null when the computer is in no network, undefined until that is known. */
  const [networkAddress, setNetworkAddress] = useState<string | null>();

  const openWindows = async (windowsRequest: PreviewRequest, onWindowClosed?: () => void) => {
    const channels = getChannels();
    channels.removeAllListeners('preview-window-closed');
    if (onWindowClosed) channels.on('preview-window-closed', onWindowClosed);
    await channels.invoke('preview-open', windowsRequest);
  };

  const serveOnNetwork = (folder: string, windowsRequest: PreviewRequest) => {
    const channels = getChannels();
    channels.removeAllListeners('serve-folder-done');
    channels.removeAllListeners('local-network-ip');
    const preview = { windowsRequest, error: null, port: null };
    setNetworkPreview(preview);
    channels.on('serve-folder-done', (error, parameters) =>
      // Its dialog may be closed by now.
      setNetworkPreview((shown) => shown && { ...preview, error, port: parameters?.port ?? null }),
    );
    channels.on('local-network-ip', setNetworkAddress);
    channels.send('serve-folder', { root: folder });
    channels.send('get-local-network-ip');
  };

  const launchPreview = useStableCallback(async (options: PreviewLaunchOptions): Promise<boolean> => {
    const number = ++previewsCount;
    // Before anything is awaited: another project may open meanwhile.
    const storagePlace = services.getStoragePlace(options.project);
    const startTime = performance.now();
    // Other options hold what gives access to the player's account, for example.
    const { sceneName, hotReload, numberOfWindows, isForInGameEdition, isForGameplayTest } = options;
    console.info(`${logPrefix} Launching preview #${number} with options:`, {
      sceneName,
      hotReload,
      numberOfWindows,
      isForInGameEdition,
      isForGameplayTest,
    });
    const getRunningGames = () =>
      options.isForInGameEdition
        ? localPreviewDebuggerServer.getExistingEmbeddedGameFrameDebuggerIds()
        : localPreviewDebuggerServer.getExistingPreviewDebuggerIds();
    const isHotReload = !!options.hotReload && !options.isForGameplayTest && getRunningGames().length > 0;
    const replacesGame = !isHotReload && !options.isForInGameEdition && !options.isForGameplayTest;
    // Other devices may play what was made for them, but not what is written in its place.
    if (replacesGame && !options.networkPreview) getChannels().send('stop-server');
    if (options.networkPreview) isOnNetwork.current = true;
    // A hot reload reaches them, too: nothing in it may give access to the user's account or files.
    const reachesNetwork = isOnNetwork.current && isHotReload && !options.isForInGameEdition;
    // They open while the game is being written.
    const opensWindows = replacesGame && !options.networkPreview && numberOfWindows > 0;
    if (opensWindows) getChannels().send('preview-prepare', describeWindows(options));
    try {
      const { folder, reloadMessage } = await exportPreview(
        reachesNetwork ? { ...options, networkPreview: true, authenticatedPlayer: null } : options,
        services,
        isHotReload,
      );
      if (reloadMessage) {
        const kind = options.shouldHardReload ? 'hard' : 'hot';
        console.info(`${logPrefix} Triggering ${kind} reload for preview #${number}...`);
        // Some may have closed during the export.
        for (const id of getRunningGames()) localPreviewDebuggerServer.sendMessage(id, reloadMessage);
      } else await showGame(options, folder, storagePlace, number);
    } catch (error) {
      if (opensWindows) getChannels().send('preview-cancel');
      throw error;
    }
    console.info(`${logPrefix} Preview #${number} took ${Math.round(performance.now() - startTime)}ms`);
    return true;
  });

  const showGame = async (
    options: PreviewLaunchOptions,
    folder: string,
    storagePlace: string,
    number: number,
  ) => {
    // The script of a test may never return: that must not freeze previews or the in-game editor.
    const processNumber = options.isForGameplayTest ? getGameplayTestProcessNumber() : 0;
    // Windows and other devices show the folder later: it gets its owner here.
    const gameUrl = await optionalRequire('system')!.promises.getGameUrl(folder, storagePlace, processNumber);
    if (options.isForInGameEdition)
      setEmbeddedGameFramePreviewLocation({ previewIndexHtmlLocation: `${gameUrl}/index.html` });
    if (options.isForGameplayTest)
      return loadGameplayTestFrame({
        previewIndexHtmlLocation: `${gameUrl}/index.html?previewId=${number}`,
        gameResolution: getResolution(options),
      });
    if (options.numberOfWindows < 1) return;
    const windowsRequest = {
      ...describeWindows(options),
      previewGameIndexHtmlPath: toFileUrl(`${folder}/index.html`),
    };
    const { captureOptions, onCaptureFinished } = options;
    if (options.networkPreview) serveOnNetwork(folder, windowsRequest);
    else await openWindows(windowsRequest, () => captureOptions && void onCaptureFinished?.(captureOptions));
  };

  useImperativeHandle(
    ref,
    (): PreviewLauncher => ({
      launchPreview,
      canDoNetworkPreview: () => true,
      closePreview: (windowId) =>
        void getChannels()
          .invoke('preview-close', { windowId })
          .catch((error) => console.error('Unable to close the preview:', error)),
      closeAllPreviews(options) {
        getChannels()
          .invoke('preview-close-all', options)
          .catch((error) => console.error('Unable to close all preview windows - ignoring.', error));
        getChannels().send('stop-server');
        setNetworkPreview(null);
        isOnNetwork.current = false;
        localPreviewDebuggerServer.closeAllConnections();
        forgetWrittenTexts();
      },
      getPreviewDebuggerServer: () => localPreviewDebuggerServer,
    }),
    [],
  );

  if (!networkPreview) return null;
  const { error, port, windowsRequest } = networkPreview;
  return (
    <Suspense>
      <NetworkPreviewDialog
        error={error}
        isInNetwork={networkAddress !== null}
        url={networkAddress && port ? `http://${networkAddress}:${port}` : null}
        onExport={onExport}
        onClose={() => setNetworkPreview(null)}
        onRunPreviewLocally={() =>
          openWindows(windowsRequest).catch((rawError) =>
            showErrorBox({
              message: t('Unable to start the preview'),
              rawError,
              errorId: 'preview-open-error',
            }),
          )
        }
      />
    </Suspense>
  );
}
