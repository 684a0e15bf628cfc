/**
 * Runs in every frame of every window, in an isolated world that the page can't reach: reports to the main process what
 * the debugging protocol doesn't.
 */
import type { KeyPress } from '../../api';
import { keepKeyboardInViews, reportKeyboard } from './keepKeyboardInViews';

/** What the watcher tells. */
export type WatcherMessage =
  | { type: 'ready' }
  | { type: 'focus' | 'blur' | 'resize' | 'hidden' }
  | { type: 'title'; title: string }
  | { type: 'shortcut'; shortcut: Shortcut }
  /** A key that the user pressed in a frame. */
  | { type: 'key'; key: KeyPress }
  | { type: 'navigate'; url: string }
  | { type: 'open'; url: string; frameName: string };

/** A shortcut of the application menu, as a key press reports it. */
export interface Shortcut {
  keyCode: number;
  ctrl: boolean;
  meta: boolean;
  alt: boolean;
  shift: boolean;
}

export interface EmbeddedView {
  url: string;
  title: string;
  left: number;
  top: number;
  width: number;
  height: number;
  hasFocus: boolean;
}

interface NavigateEvent extends Event {
  navigationType: string;
  destination: { url: string; sameDocument: boolean };
}

declare global {
  /** While a modal child window is open, the page takes no input. */
  var setShellInert: (isInert: boolean) => void;
  /** Embeds a page over this one, or changes its place; without one, removes it. */
  var setShellView: (id: number, view: EmbeddedView | null) => void;
  /** Shortcuts reach the page after it has loaded, and whenever the menu changes. */
  var setShellShortcuts: (shortcuts: Shortcut[]) => void;
}

/** The letters of text editing shortcuts, which the menu must not intercept. */
const editingKeys = 'ACVXYZ';

const [home, left, right] = [36, 37, 39];
const [f1, f3, f5, f7] = [112, 114, 116, 118];

/**
 * Whether a browser would handle these keys in a way that an app doesn't need: a new tab, its history, a list of
 * downloads, a reload. Pages and the menu come first, and editing and zooming stay as users know them.
 */
function isBrowserShortcut({ altKey, ctrlKey, metaKey, keyCode }: KeyboardEvent): boolean {
  const key = String.fromCharCode(keyCode);
  // There, Option with an arrow and Ctrl with a letter move the cursor, or delete.
  if (navigator.platform.startsWith('Mac') && (altKey || ctrlKey)) return false;
  if (altKey) return !ctrlKey && !metaKey && [left, right, home].includes(keyCode);
  if (metaKey) return 'DFGJLNOPRSTUW'.includes(key);
  return ctrlKey ? 'DEFGHJKLNOPQRSTUW'.includes(key) : [f1, f3, f5, f7].includes(keyCode);
}

/** F5, Ctrl+R and Ctrl+W. In a frame they would still reload or close the whole window. */
const isFatalInFrame = ({ ctrlKey, metaKey, keyCode }: KeyboardEvent): boolean =>
  ctrlKey || metaKey ? 'RW'.includes(String.fromCharCode(keyCode)) : keyCode === f5;

/** The secret is known to the watchers of the page and of its frames only. */
export function installWatcher(
  tell: (message: WatcherMessage) => void,
  guardsNavigation: boolean,
  secret: string,
): void {
  let shortcuts: Shortcut[] = [];
  globalThis.setShellShortcuts = (given) => {
    shortcuts = given;
  };

  const views = new Map<number, HTMLIFrameElement>();
  const isFrame = window.top !== window;
  const giveKeyboard = isFrame ? null : keepKeyboardInViews(views, secret);
  if (isFrame) reportKeyboard(secret);
  /** The last one outside of frames. */
  let focusedElement: HTMLElement | undefined;
  window.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement && !(target instanceof HTMLIFrameElement)) focusedElement = target;
  });
  globalThis.setShellView = (id, view) => {
    if (!view) {
      const frame = views.get(id);
      const hadKeyboard = document.activeElement === frame;
      frame?.remove();
      views.delete(id);
      // A menu that is still open would no longer hear Escape.
      if (hadKeyboard) focusedElement?.focus({ preventScroll: true });
      return;
    }
    const frame = views.get(id) ?? document.createElement('iframe');
    const { url, title, left, top, width, height, hasFocus } = view;
    Object.assign(frame.style, {
      // Above everything that the page shows.
      ...{ position: 'fixed', zIndex: 2 ** 31 - 1, border: 0 },
      ...{ left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` },
      // Without a size it goes on running.
      visibility: width > 0 && height > 0 ? 'visible' : 'hidden',
    });
    if (!views.has(id)) {
      views.set(id, frame);
      frame.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms allow-pointer-lock');
      frame.allow = 'autoplay; gamepad; fullscreen';
      frame.title = title;
      frame.src = url;
      document.documentElement.append(frame);
    }
    // The user may have begun to type since they asked for the view.
    if (hasFocus && !isEditing(document.activeElement)) giveKeyboard?.(frame);
  };

  let blocker: HTMLDialogElement | null = null;
  globalThis.setShellInert = (isInert) => {
    blocker?.close();
    blocker?.remove();
    blocker = null;
    if (!isInert) return;
    // Whatever is open in the page, and whatever frames it has: the topmost modal dialog makes everything else inert.
    blocker = document.createElement('dialog');
    blocker.setAttribute('closedby', 'none');
    blocker.style.opacity = '0';
    document.documentElement.append(blocker);
    blocker.showModal();
  };

  const isEditing = (target: EventTarget | null): boolean =>
    target instanceof HTMLElement && (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName));
  let stoppedHere: KeyboardEvent | null = null;
  const onKeyDown = (event: KeyboardEvent): void => {
    if ((event.defaultPrevented && event !== stoppedHere) || event.isComposing) return;
    const isEditingKey =
      (event.ctrlKey || event.metaKey) &&
      !event.altKey &&
      editingKeys.includes(String.fromCharCode(event.keyCode));
    if (isEditingKey && isEditing(event.target)) return;
    const pressed = shortcuts.find(
      (shortcut) =>
        shortcut.keyCode === event.keyCode &&
        shortcut.ctrl === event.ctrlKey &&
        shortcut.meta === event.metaKey &&
        shortcut.alt === event.altKey &&
        shortcut.shift === event.shiftKey,
    );
    // Games can dispatch key events of their own, which must not reach the menu.
    if (pressed && event.isTrusted) tell({ type: 'shortcut', shortcut: pressed });
    if (pressed || isBrowserShortcut(event)) event.preventDefault();
    const { keyCode, ctrlKey, metaKey, altKey, shiftKey } = event;
    if (isFrame && event.isTrusted && !isEditing(event.target))
      tell({ type: 'key', key: { keyCode, ctrlKey, metaKey, altKey, shiftKey } });
  };
  window.addEventListener(
    'keydown',
    (event) => {
      // The system's own dialogs leave the focus to this window if the user wants that.
      if (blocker) {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
      // The page inside may stop the event before it arrives below.
      if (isFrame && isFatalInFrame(event)) {
        stoppedHere = event;
        event.preventDefault();
      }
      // The page's own listeners come first: this one moves behind them.
      window.removeEventListener('keydown', onKeyDown);
      window.addEventListener('keydown', onKeyDown);
    },
    true,
  );
  // The browser's context menu is only useful for text.
  window.addEventListener('contextmenu', (event) => {
    if (!isEditing(event.target) && !getSelection()?.toString()) event.preventDefault();
  });

  // A file that is dropped where nothing takes it would be shown in place of the app.
  const refuseFiles = (event: DragEvent): void => {
    const takesFiles = event.target instanceof HTMLInputElement && event.target.type === 'file';
    if (!takesFiles && event.dataTransfer?.types.includes('Files')) event.preventDefault();
  };
  window.addEventListener('dragover', refuseFiles);
  window.addEventListener('drop', refuseFiles);

  // Like a browser's pop-up blocker: scripts can click links too.
  const tellOpen = (url: string, frameName: string): void => {
    if (navigator.userActivation.isActive) tell({ type: 'open', url, frameName });
  };
  // A link that opens a window would show one for a moment before the shell could refuse it.
  window.addEventListener('click', (event) => {
    const link = event.composedPath().find((element) => element instanceof HTMLAnchorElement);
    if (!link?.href || event.defaultPrevented) return;
    const frameName = link.target || document.querySelector('base')?.target || '';
    const opensWindow =
      event.ctrlKey ||
      event.metaKey ||
      event.shiftKey ||
      !['', '_self', '_top', '_parent'].includes(frameName);
    if (!opensWindow || link.hasAttribute('download')) return;
    event.preventDefault();
    tellOpen(link.href, frameName);
  });
  window.addEventListener('auxclick', (event) => {
    const link = event.composedPath().find((element) => element instanceof HTMLAnchorElement);
    if (event.button !== 1 || !link?.href) return;
    event.preventDefault();
    tellOpen(link.href, '');
  });
  // The page's own world refuses `window.open`, and says so with an event that this world hears.
  // Any script of the page can dispatch it: the main process checks what arrives.
  window.addEventListener('desktop-shell-open', (event) => {
    const { url, frameName } = JSON.parse((event as CustomEvent<string>).detail);
    tellOpen(url, frameName);
  });

  if (isFrame) return;
  tell({ type: 'ready' });

  // A frame inside the page takes the focus from this window object, but not from the window on the screen.
  let hasFocus = false;
  const checkFocus = (): void => {
    if (document.hasFocus() !== hasFocus) {
      hasFocus = !hasFocus;
      tell({ type: hasFocus ? 'focus' : 'blur' });
    }
    if (hasFocus && document.activeElement instanceof HTMLIFrameElement) setTimeout(checkFocus, 300);
  };
  window.addEventListener('focus', checkFocus);
  window.addEventListener('blur', () => setTimeout(checkFocus));
  checkFocus();

  window.addEventListener('resize', () => tell({ type: 'resize' }));
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) tell({ type: 'hidden' });
    // The browser hides some pop-outs for a moment while it opens them, and gives them the focus without an event.
    checkFocus();
  });

  let { title } = document;
  const tellTitle = (): void => {
    if (document.title === title) return;
    title = document.title;
    tell({ type: 'title', title });
  };
  window.addEventListener('DOMContentLoaded', () => {
    tellTitle();
    new MutationObserver(tellTitle).observe(document.head, {
      childList: true,
      subtree: true,
      characterData: true,
    });
  });

  if (guardsNavigation && 'navigation' in window)
    (window.navigation as EventTarget).addEventListener('navigate', (event) => {
      const { destination, navigationType } = event as NavigateEvent;
      const staysHere = destination.sameDocument || destination.url === location.href;
      if (!event.cancelable || staysHere || navigationType === 'traverse') return;
      event.preventDefault();
      tell({ type: 'navigate', url: destination.url });
    });
}
