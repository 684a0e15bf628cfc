import {
  markWindowClosed,
  tryStartWindowClosing,
  waitThenStartWindowClosing,
} from '@editor/storage/FileOperationsMutex';
import { trackPopOutActivity } from '@foundation/window/activeWindow';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { ignoreStrayTyping } from '@foundation/window/ignoreStrayTyping';
import { keepKeysInLists } from '@foundation/window/keepKeysInLists';
import {
  registerTitleBarOverlayTarget,
  unregisterTitleBarOverlayTarget,
} from '@foundation/window/windowBackground';
import { ignoreStrayClicks } from '@runtime/pages/strayClicks';
import { getSavedThemeBackgroundColor } from '@ui/themes/getSavedThemeBackgroundColor';
import { isDialogOpen } from '@ui/window/pageElements';
import { copyDocumentStyles } from './copyDocumentStyles';

export interface PopOutWindow {
  window: Window;
  /** Fills the window. */
  root: HTMLElement;
  /** Closes the window as soon as no file is being written. `onClosed` isn't called any more. */
  close(): void;
}

interface PopOutOptions {
  width: number;
  height: number;
  /** The user or the system closed the window. Called at most once. */
  onClosed(): void;
  /** The user tried to close the window while it shows a dialog, whose changes would be lost. */
  onCloseRefused(): void;
}

const closedCheckInterval = 250;
const resizeObserverWarning = 'ResizeObserver loop completed with undelivered notifications';

let nextWindowPortalNumber = 1;

/** Opens an empty window over this one, for this page to render into. Returns null when popups are blocked. */
export function openPopOutWindow({
  width,
  height,
  onClosed,
  onCloseRefused,
}: PopOutOptions): PopOutWindow | null {
  // The main process recognizes pop-outs by this prefix.
  const name = `VarnothWindowPortal${nextWindowPortalNumber++}`;
  const backgroundColor = getSavedThemeBackgroundColor();
  const features = Object.entries({
    width,
    height,
    left: window.screenX + (window.outerWidth - width) / 2,
    top: window.screenY + (window.outerHeight - height) / 2,
    resizable: 'yes',
    scrollbars: 'yes',
    themeBackgroundColor: encodeURIComponent(backgroundColor),
  });
  const popOut = window.open('', name, features.map((feature) => feature.join('=')).join(','));
  if (!popOut) return null;

  const lifetime = new AbortController();
  const { signal } = lifetime;
  const page = popOut.document;
  const root = buildDocument(page, backgroundColor);
  copyDocumentStyles(document, page, signal);
  registerTitleBarOverlayTarget(page, name);
  signal.addEventListener('abort', () => unregisterTitleBarOverlayTarget(page));
  silenceResizeObserverWarnings(popOut);
  EditorWindow.setUpContextMenu(popOut);
  ignoreStrayClicks(popOut);
  ignoreStrayTyping(popOut);
  keepKeysInLists(popOut);
  trackPopOutActivity(popOut, signal);

  const closeWhenSafe = async (reason: string) => {
    if (popOut.closed) return;
    await waitThenStartWindowClosing(name);
    console.info(`Triggering close of window "${name}" (${reason})...`);
    popOut.close();
  };
  const notifyClosed = () => {
    if (signal.aborted) return;
    lifetime.abort();
    onClosed();
  };

  // Outlives the portal: file operations wait until the window is marked as closed.
  const watch = setInterval(() => {
    if (!popOut.closed) return;
    clearInterval(watch);
    markWindowClosed(name);
    notifyClosed();
  }, closedCheckInterval);

  const onBeforeUnload = (event: BeforeUnloadEvent) => {
    // Fields commit what was typed when they lose the focus.
    (page.activeElement as HTMLElement | null)?.blur();
    if (isDialogOpen(page)) {
      event.preventDefault();
      return onCloseRefused();
    }
    if (tryStartWindowClosing(name)) return console.info(`Window "${name}" is unloaded.`);
    console.info(`Window "${name}" is prevented from closing (beforeunload event) as unsafe.`);
    event.preventDefault();
    event.returnValue = 'Waiting for the window to be closed...';
    void closeWhenSafe('after previously prevented unload');
  };
  popOut.addEventListener('beforeunload', onBeforeUnload, { signal });
  // A reload sends it, too, and would leave an empty window.
  popOut.addEventListener(
    'pagehide',
    () => {
      popOut.close();
      notifyClosed();
    },
    { signal },
  );
  // Not "beforeunload": the user can still cancel that to save the project.
  window.addEventListener(
    'pagehide',
    () => {
      lifetime.abort();
      popOut.close();
    },
    { signal },
  );

  return {
    window: popOut,
    root,
    close() {
      lifetime.abort();
      void closeWhenSafe('WindowPortal unmounted');
    },
  };
}

function buildDocument(page: Document, backgroundColor: string): HTMLElement {
  const create = <Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    properties: Partial<HTMLElementTagNameMap[Tag]>,
  ) => Object.assign(page.createElement(tag), properties);

  page.documentElement.lang = document.documentElement.lang;
  page.head.append(
    create('base', { href: window.location.href }),
    create('meta', { name: 'theme-color', content: '#000000' }),
  );
  page.body.className = document.body.className;
  Object.assign(page.body.style, { backgroundColor, margin: '0', overflow: 'hidden' });
  const root = create('div', { id: 'window-portal-root', className: 'popped-out-frame' });
  Object.assign(root.style, { display: 'flex', flexDirection: 'column', width: '100vw', height: '100vh' });
  return page.body.appendChild(root);
}

function silenceResizeObserverWarnings(popOut: Window): void {
  let lastLogTime = 0;
  popOut.addEventListener('error', (event) => {
    if (event.message !== `${resizeObserverWarning}.`) return;
    event.stopImmediatePropagation();
    event.preventDefault();
    if (Date.now() - lastLogTime < 1000) return;
    lastLogTime = Date.now();
    console.info(
      `Silenced benign "${resizeObserverWarning}" error. This is a non-fatal browser warning (W3C spec): undelivered observations are deferred to the next frame.`,
    );
  });
}
