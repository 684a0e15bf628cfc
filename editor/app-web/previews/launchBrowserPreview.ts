/*
 * Exports a project through BrowserFileSystem, puts its page where a browser can load it, and then
 * either sends a reload to running games or loads the page in a frame or in popups. The popups are
 * opened beforehand by immediatelyPreparePreviewWindows, and launchBrowserPreview takes them as
 * previewWindows. Both ask the shared debugger server which games run, and the answer can change
 * with each await, so it is asked for again at each step that depends on it.
 */
import { BrowserFileSystem } from '@editor/export/browser/BrowserFileSystem';
import { fetchRuntimeText, findBrowserVNRT } from '@editor/preview/findBrowserVNRT';
import { setEmbeddedGameFramePreviewLocation } from '@editor/preview/gameFrames';
import { loadGameplayTestFrame } from '@editor/preview/gameplayTests/frameState';
import type {
  PreviewLauncher,
  PreviewLauncherProps,
  PreviewLaunchOptions,
} from '@editor/preview/PreviewLauncher';
import { getPreviewFolderName, runPreviewExport } from '@editor/preview/runPreviewExport';
import {
  getBrowserSWPreviewInstancePath,
  getBrowserSWPreviewRootUrl,
} from '@editor/preview/storedPreviewFiles';
import { hashFile } from '@editor/storage/cloud/hashFile';
import { delay } from '@foundation/async/delay';
import { isServiceWorkerSupported } from '@foundation/bootstrap/registerServiceWorker';
import { sha256 } from '@foundation/files/hashes';
import { t } from '@foundation/i18n';
import { openBrowserPopup } from '../openBrowserPopup';
import { browserPreviewDebuggerServer as server } from './BrowserPreviewDebuggerServer';
import { putBrowserSWPreviewFile } from './BrowserSWIndexedDB';
import { keepGame, makeSandboxedPage } from './gamePages';
import { areGamePagesUploaded, uploadGamePage } from './uploadGamePage';

/** In milliseconds. On a first visit, the worker fetches the editor's files before it starts. */
const serviceWorkerTimeout = 60_000;

/**
 * Goes into the window names, VarnothPreview0, VarnothPreview1 and so on across launches, because
 * a browser reuses a window whose name is already taken.
 */
let windowsCount = 0;
let previewsCount = 0;

/**
 * A gameplay test outside in-game edition gets the ids of preview windows here, so isHotReload
 * below has to rule it out itself.
 */
const getRunningGames = ({ isForInGameEdition }: Pick<PreviewLaunchOptions, 'isForInGameEdition'>) =>
  isForInGameEdition
    ? server.getExistingEmbeddedGameFrameDebuggerIds()
    : server.getExistingPreviewDebuggerIds();

export const immediatelyPreparePreviewWindows: NonNullable<
  PreviewLauncher['immediatelyPreparePreviewWindows']
> = (options) => {
  // A window that was closed since the last poll must not swallow the reload.
  server.forgetClosedWindows();
  // An empty list is no failure here: the preview that runs gets a reload message instead of a new
  // window.
  if (options.hotReload && server.getExistingPreviewDebuggerIds().length > 0) return [];
  const width = options.project.getGameResolutionWidth();
  const height = options.project.getGameResolutionHeight();
  // A refused popup adds nothing: with three windows wanted and one refused, two are returned.
  return Array.from({ length: options.numberOfWindows }).flatMap(
    () => openBrowserPopup(`VarnothPreview${windowsCount++}`, width, height) ?? [],
  );
};

async function waitForServiceWorker(): Promise<void> {
  if (areGamePagesUploaded()) return;
  // The support check comes first because navigator.serviceWorker may not exist. The ready promise
  // never rejects and can stay pending forever, hence the race: a registration is truthy, while
  // the delay has to resolve to something falsy for the error to appear.
  if (
    !isServiceWorkerSupported() ||
    !(await Promise.race([navigator.serviceWorker.ready, delay(serviceWorkerTimeout)]))
  )
    throw new Error(
      t(
        'previews need the editor to be opened over HTTPS (or on localhost), so that the browser can run its service worker',
      ),
    );
}

/** Whose saved games a preview gets. A link can hold secrets, so it isn't stored itself. */
function makeSavesOwner(storagePlace: string): Promise<string> {
  // Only secure pages have the browser's own.
  return crypto.subtle ? sha256(storagePlace) : hashFile(new Blob([storagePlace]));
}

/** Stores the game for the service worker, then shows it or reloads the games that run. */
export async function launchBrowserPreview(
  options: PreviewLaunchOptions,
  services: PreviewLauncherProps,
): Promise<void> {
  const { project, isForInGameEdition, isForGameplayTest, previewWindows, captureOptions } = options;
  // Taken before the first await, so that a preview closed during the launch can later be told
  // from one that never ran.
  const wasRunning = getRunningGames(options).length > 0;
  // Before anything is awaited: another project may open meanwhile.
  const storagePlace = services.getStoragePlace(project);
  await server.startServer();
  // The result of the third wait isn't used, but its rejection ends the launch before anything is
  // exported.
  const [{ vnrtRoot, filesContent }, sandboxScript] = await Promise.all([
    findBrowserVNRT('preview'),
    fetchRuntimeText('/Runtime/vnrt-sandbox.js'),
    waitForServiceWorker(),
  ]);
  const savesOwner = await makeSavesOwner(storagePlace);
  // Asked again after the awaits: if the last game has closed by now, a full export is made.
  const isHotReload = !!options.hotReload && !isForGameplayTest && getRunningGames(options).length > 0;

  const files = new BrowserFileSystem({ textFiles: filesContent });
  const folderName = getPreviewFolderName(options);
  const folder = getBrowserSWPreviewInstancePath(folderName);
  await files.prepareResources(options.project);
  // A message means that running games update themselves. Without one, the page has to be loaded
  // anew by one of the branches below.
  const reloadMessage = await runPreviewExport(options, services, {
    files,
    vnrtRoot,
    folder,
    isHotReload,
    debuggerConnection: 'window messages',
  });
  const gameResolution = {
    width: project.getGameResolutionWidth(),
    height: project.getGameResolutionHeight(),
  };
  const page = keepGame(folderName, folder, files, savesOwner, services.getResourceAccess(project));
  const pagePath = `${folder}/index.html`;
  let previewIndexHtmlLocation = getBrowserSWPreviewRootUrl() + pagePath;
  // Without a page from keepGame, nothing more is stored and the address above stays as it is.
  if (page !== undefined) {
    const ownPage = makeSandboxedPage(page, sandboxScript);
    // An uploaded page has an address of its own. Otherwise the page is stored under the path that
    // the address already names, so it must be there before a window or frame loads it.
    if (areGamePagesUploaded()) previewIndexHtmlLocation = await uploadGamePage(ownPage);
    else await putBrowserSWPreviewFile(pagePath, ownPage);
  }
  if (reloadMessage) {
    // Some may have closed during the export.
    for (const id of getRunningGames(options)) {
      server.sendMessage(id, reloadMessage);
      server.focusPreviewWindow(id);
    }
  } else if (isForInGameEdition) setEmbeddedGameFramePreviewLocation({ previewIndexHtmlLocation });
  else if (isForGameplayTest)
    loadGameplayTestFrame({
      previewIndexHtmlLocation: `${previewIndexHtmlLocation}?previewId=${++previewsCount}`,
      gameResolution,
    });
  else if (options.hotReload && wasRunning)
    // Its window was closed during the export. Its player wants no other one.
    console.info('The preview was closed before it was updated.');
  else if (!previewWindows?.length)
    throw new Error(t("Can't open the preview window because of browser restrictions."));
  else
    for (const previewWindow of previewWindows.filter(({ closed }) => !closed)) {
      previewWindow.location.href = previewIndexHtmlLocation;
      previewWindow.focus();
      // Each window gets its own id and, for a capture, its own callbacks, so onCaptureFinished
      // runs for each window that closes.
      const ownId = server.registerPreviewWindow(previewWindow);
      if (!captureOptions) continue;
      // The callback hears of other connections too, so it compares ids. It unregisters before it
      // reports, so one window can't report twice.
      const unregister = server.registerCallbacks({
        onConnectionClosed({ id }) {
          if (id !== ownId) return;
          unregister();
          void options.onCaptureFinished?.(captureOptions);
        },
      });
    }
}
