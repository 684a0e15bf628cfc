/** Previews: the exported game in one to four windows, which belong to the editor window that asked for them. */
import type { Rectangle, ShellWindow, WindowOptions } from '@shell/api';
import type { PreviewWindows } from './channels';
import type { CreatorPanel } from './creatorPanel/registerCreatorPanel';
import { sendEvent } from './mainChannels';
import type { Feature, MainProcess } from './mainProcess';
import { keepSiteInWindow, openOutsideInstead } from './outsideLinks';

const mostWindows = 4;
/** In pixels: the title bar, and what is around a page. */
const windowFrame = { width: 4, height: 40 };

/**
 * The size of one of several windows, so that all are seen: it keeps its aspect ratio, and takes at most a quarter of
 * the screen.
 */
function fitIntoQuadrant(
  { width = 800, height = 600 }: Pick<WindowOptions, 'width' | 'height'>,
  workArea: Rectangle,
): Pick<Rectangle, 'width' | 'height'> {
  const scale = Math.min(
    1,
    (workArea.width / 2 - windowFrame.width) / width,
    (workArea.height / 2 - windowFrame.height) / height,
  );
  return { width: Math.floor(width * scale), height: Math.floor(height * scale) };
}

/** The position of the n-th of several windows: in a quarter of the screen. */
function getQuadrantPosition(index: number, { x, y, width, height }: Rectangle): { x: number; y: number } {
  const [column, row] = [index % 2, Math.floor(index / 2)];
  return { x: Math.round(x + (column * width) / 2), y: Math.round(y + (row * height) / 2) };
}

export function registerPreviewWindows(main: MainProcess, creatorPanel: CreatorPanel): Feature {
  const { shell, channels, log } = main;
  /** Each open preview with its editor window's id, in the order of opening. */
  const previews = new Map<ShellWindow, number>();
  /** The windows that were opened ahead, by their editor window. */
  const prepared = new WeakMap<ShellWindow, Promise<ShellWindow[] | null>>();
  let showsDevTools = false;

  /** They stay empty until `showGame`. */
  const openWindows = async (editorWindow: ShellWindow, request: PreviewWindows): Promise<ShellWindow[]> => {
    const { alwaysOnTop, hideMenuBar } = request;
    // A game gets no bridge, whatever else the page asks for.
    const { width, height, useContentSize, title, backgroundColor } = request.previewBrowserWindowOptions;
    const count = Math.min(request.numberOfWindows, mostWindows);
    const workArea = count > 1 ? await shell.screen.getWorkArea() : null;
    // Nobody would close them.
    if (editorWindow.isDestroyed()) return [];
    // There, a window's position is that of its content: the title bar is above it.
    const titleBarHeight = shell.platform === 'linux' ? windowFrame.height : 0;
    return Array.from({ length: count }, (_, index) => {
      const position = workArea && getQuadrantPosition(index, workArea);
      const preview = shell.windows.create({
        width,
        height,
        useContentSize,
        title,
        backgroundColor,
        parent: alwaysOnTop ? editorWindow : null,
        partition: editorWindow.partition,
        ...(workArea && fitIntoQuadrant({ width, height }, workArea)),
        ...(position && { x: position.x, y: position.y + titleBarHeight }),
      });
      const { webContents } = preview;
      previews.set(preview, editorWindow.id);
      preview.setMenuBarVisibility(hideMenuBar);
      webContents.on('devtools-opened', () => {
        showsDevTools = true;
      });
      webContents.on('devtools-closed', () => {
        // They also close with their window, and are then wanted again.
        if (!preview.isDestroyed()) showsDevTools = false;
      });
      if (showsDevTools) webContents.openDevTools();
      webContents.setWindowOpenHandler(({ url }) => openOutsideInstead(main, url));
      // The window has no address bar: a website there could pass for the game, or for the program.
      keepSiteInWindow(main, webContents);
      preview.on('closed', () => previews.delete(preview));
      return preview;
    });
  };

  /** Resolves when the game has loaded: until then it reads its files, which another preview would replace. */
  const showGame = async (preview: ShellWindow, editorWindow: ShellWindow, url: string): Promise<void> => {
    // The user doesn't want to see it any more.
    if (preview.isDestroyed()) return;
    preview.on('closed', () => sendEvent(editorWindow.webContents, 'preview-window-closed'));
    await preview.webContents.loadURL(url).catch((error) => {
      if (!preview.isDestroyed()) log.error(`Could not show the preview ${url}:`, error);
    });
  };

  const takePrepared = async (editorWindow: ShellWindow): Promise<ShellWindow[] | null> => {
    const windows = prepared.get(editorWindow);
    prepared.delete(editorWindow);
    return (await windows) ?? null;
  };
  const cancel = async (editorWindow: ShellWindow): Promise<void> => {
    for (const preview of (await takePrepared(editorWindow)) ?? []) preview.destroy();
  };

  const close = (isMeant: (preview: ShellWindow, editorWindowId: number) => boolean): void => {
    // A game can't hold this up: its page would get the files of the next one.
    for (const [preview, editorWindowId] of previews) if (isMeant(preview, editorWindowId)) preview.destroy();
  };

  channels.on('preview-prepare', ({ window }, request) => {
    if (creatorPanel.isWaitingForPreview(window)) return;
    void cancel(window);
    // After a failure, 'preview-open' tries again, and reports it.
    prepared.set(
      window,
      openWindows(window, request).catch(() => null),
    );
  });
  channels.on('preview-cancel', ({ window }) => void cancel(window));
  channels.handle('preview-open', async ({ window }, request) => {
    const { previewGameIndexHtmlPath: url } = request;
    if (creatorPanel.showInlinePreview(window, url)) return cancel(window);
    const windows = (await takePrepared(window)) ?? (await openWindows(window, request));
    await Promise.all(windows.map((preview) => showGame(preview, window, url)));
  });
  channels.handle('preview-close', (_event, { windowId }) => close(({ id }) => id === windowId));
  channels.handle('preview-close-all', ({ window }, { ofThisWindow = false } = {}) =>
    close((_preview, editorWindowId) => !ofThisWindow || editorWindowId === window.id),
  );

  return {
    releaseWindow: (windowId) => close((_preview, editorWindowId) => editorWindowId === windowId),
    stop: () => close(() => true),
  };
}
