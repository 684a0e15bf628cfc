/**
 * The AI creator panel, docked in an editor window. Its page is sandboxed: what it wants goes through `Panel.answer`.
 * The editor page lends it its project and its previews (`editor/mainframe/background/useCreatorPanel.ts`).
 */
import { randomUUID } from 'node:crypto';
import type { ShellWindow, WebContents } from '@shell/api';
import type { ProjectSnapshot } from '../channels';
import { onPageGone, sendEvent } from '../mainChannels';
import type { MainProcess } from '../mainProcess';
import type { StoredProject } from './games/Games';
import { Panel, type PanelServices, type RememberedConversation, type Snapshot } from './Panel';
import { ProjectVersions } from './ProjectVersions';
import { getPanelBounds } from './panelBounds';

export interface CreatorPanel {
  /** Whether the panel of an editor window will show the next preview. */
  isWaitingForPreview(editorWindow: ShellWindow): boolean;
  /** Shows a game inside the panel of an editor window. False when no panel waits for one. */
  showInlinePreview(editorWindow: ShellWindow, gameUrl: string): boolean;
}

const snapshotTimeout = 12_000;
const bridge = { name: 'creator', request: 'kelvaro-design', event: 'kelvaro-progress' };

export function registerCreatorPanel(main: MainProcess, services: PanelServices): CreatorPanel {
  const { shell, channels, mainWindows, log } = main;
  /** By editor window, with the function that closes each. */
  const panels = new Map<ShellWindow, { panel: Panel; close: () => void }>();
  const versions = new ProjectVersions();
  /** What was said and designed in a window, for when its panel opens again. */
  const remembered = new WeakMap<ShellWindow, RememberedConversation>();
  const waiting = new Map<string, { page: WebContents; answer(snapshot: ProjectSnapshot | null): void }>();

  const requestSnapshot = (page: WebContents, knownId: string | null): Promise<Snapshot> =>
    new Promise((resolve, reject) => {
      const id = randomUUID();
      const timer = setTimeout(() => {
        waiting.delete(id);
        reject(new Error('Wait for the editor to finish opening the project.'));
      }, snapshotTimeout);
      waiting.set(id, {
        page,
        answer(snapshot) {
          waiting.delete(id);
          clearTimeout(timer);
          if (!snapshot) return reject(new Error('Apply or cancel the open dialog first.'));
          const { project, file: source = null, hasUnsavedChanges = false, isKnown = false } = snapshot;
          const stored: StoredProject | null = project && JSON.parse(new TextDecoder().decode(project));
          resolve({ id, project: stored, isKnown, source, hasUnsavedChanges });
        },
      });
      sendEvent(page, 'kelvaro-chat-request', id, knownId);
    });

  const dock = async (window: ShellWindow, panel: Panel): Promise<void> => {
    const page = await window.webContents.executeJavaScript('({ width: innerWidth, height: innerHeight })');
    if (panels.get(window)?.panel !== panel) return;
    panel.bounds = getPanelBounds(page as { width: number; height: number }, shell.platform);
    panel.view?.setBounds(panel.bounds);
    panel.preview.place();
    sendEvent(window.webContents, 'kelvaro-chat-width', panel.bounds.width);
  };

  const open = async (window: ShellWindow): Promise<void> => {
    const { webContents } = window;
    let hasSnapshot = false;
    const close = (): void => {
      if (panels.get(window)?.panel !== panel) return;
      panels.delete(window);
      for (const stop of stops) stop();
      panel.cancel();
      panel.preview.stop();
      // Until then it is another panel's conversation that is remembered.
      if (hasSnapshot) remembered.set(window, panel.remember());
      panel.view?.destroy();
      if (!window.isDestroyed()) sendEvent(webContents, 'kelvaro-chat-width', 0);
    };
    const request = (knownId: string | null) => requestSnapshot(webContents, knownId);
    const former = remembered.get(window);
    const panel = new Panel(window, main, services, versions, request, close, former?.snapshot);
    panels.set(window, { panel, close });
    const stops = [
      window.on(
        'resize',
        () => void dock(window, panel).catch((error) => log.warn('Could not place a panel:', error)),
      ),
      window.on('closed', close),
      onPageGone(webContents, close),
    ];
    try {
      await dock(window, panel);
      await panel.refresh();
      if (former) panel.resume(former);
      hasSnapshot = true;
      // It may have been closed meanwhile.
      if (panels.get(window)?.panel !== panel) return;
      const closed = new Promise<void>((resolve) => void stops.push(resolve));
      await Promise.race([showPage(window, panel), closed]);
    } catch (error) {
      log.warn('The creator panel could not be opened:', error);
      close();
    }
  };

  const showPage = (window: ShellWindow, panel: Panel): Promise<void> =>
    new Promise((resolve, reject) => {
      const view = window.addView({ title: 'Connect your AI', path: '/creator/index.html', bridge });
      panel.view = view;
      view.on('did-finish-load', resolve);
      view.on('failed', (reason) => {
        reject(new Error(reason));
        log.warn(`The page of the creator panel has ended: ${reason}`);
        panels.get(window)?.close();
      });
      view.setBounds(panel.bounds);
      view.focus();
    });

  channels.handle('ai-create-game', async ({ window }) => {
    if (!mainWindows.has(window)) return;
    const opened = panels.get(window);
    if (opened) opened.close();
    else await open(window);
  });
  channels.handle('kelvaro-design', ({ window, view }, action, data) => {
    const panel = panels.get(window)?.panel;
    return panel && view && panel.view === view ? panel.answer(action, data) : null;
  });
  channels.on('kelvaro-chat-theme', ({ window, view }, theme) => {
    if (!view) panels.get(window)?.panel.setTheme(theme);
  });
  channels.on('kelvaro-chat-project', ({ window, view }) => {
    if (view) return;
    panels.get(window)?.panel.progress({ projectChanged: true });
    const former = remembered.get(window);
    if (former) former.snapshot = null;
  });
  channels.handle('kelvaro-chat-snapshot', ({ sender, view }, id, snapshot) => {
    const request = waiting.get(id);
    if (request && !view && request.page === sender) request.answer(snapshot);
  });
  return {
    isWaitingForPreview: (window) => panels.get(window)?.panel.preview.isWaiting() ?? false,
    showInlinePreview: (window, gameUrl) => panels.get(window)?.panel.preview.show(gameUrl) ?? false,
  };
}
