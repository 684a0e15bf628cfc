/**
 * Decides which frame may have the keyboard. A page in any frame can take it at any time, and would read what the user
 * types into an embedded view: so the view gets it back, unless the user has left it with the pointer or Tab. Views can
 * take it from a dialog, too, which also gets it back.
 */

/** What a frame tells the page above it, which doesn't hear when the keyboard passes from one frame to another. */
type FrameMessage =
  /** The user has pressed the pointer in it. */
  | 'pressed'
  /** The user has pressed Tab in it, and may leave it with that. */
  | 'tab'
  | 'focused'
  /** It got the focus while the user moved the pointer in it: some games take the keyboard then. */
  | 'focused by pointer'
  | 'blurred';

/** The answer of the page to a view that has lost the keyboard. */
const returnMessage = 'return';

/** A page that takes the keyboard so often within a second does so on purpose. */
const mostTakes = 3;
/** In milliseconds. */
const longestReaction = 200;

/** The frame of this page that shows the window, or has it further inside. */
function findFrame(source: MessageEventSource | null): HTMLIFrameElement | undefined {
  const frames = [...document.querySelectorAll('iframe')];
  for (let inner = source as Window | null; inner && inner !== inner.parent; inner = inner.parent) {
    const frame = frames.find(({ contentWindow }) => contentWindow === inner);
    if (frame) return frame;
  }
  return undefined;
}

/** Hears the messages that end with the secret, which only the watchers know, before the page does. */
function listenToMessages(secret: string, listener: (message: string, event: MessageEvent) => void): void {
  const onMessage = (event: MessageEvent): void => {
    if (typeof event.data !== 'string' || !event.data.endsWith(secret)) return;
    // The page would take it for a message of a game.
    event.stopImmediatePropagation();
    listener(event.data.slice(0, -secret.length), event);
  };
  window.addEventListener('message', onMessage, true);
}

/**
 * For the page that embeds the views. Returns a function that gives one of them the keyboard: once it has loaded, unless
 * the user goes on elsewhere until then.
 */
export function keepKeyboardInViews(
  views: ReadonlyMap<number, HTMLIFrameElement>,
  secret: string,
): (view: HTMLIFrameElement) => void {
  /** Those that had the keyboard since the user last moved it, with the pointer or Tab, and how they came to it. */
  const focusedFrames = new Map<HTMLIFrameElement, FrameMessage>();
  /** Frames' messages arrive in any order. Only once a frame has told this, it is known whether the user left it with Tab. */
  let blurredFrame: HTMLIFrameElement | undefined;
  const takes = new WeakMap<HTMLIFrameElement, number[]>();
  /** Where the user is in a dialog of this page, and may type a password. Only the pointer and Tab lead from there. */
  let dialogField: HTMLElement | undefined;
  const loadedFrames = new WeakSet<HTMLIFrameElement>();
  /** It gets the keyboard once it has loaded, because it couldn't keep it before. */
  let awaitedView: HTMLIFrameElement | undefined;
  const keepOnly = (view: HTMLIFrameElement): void => {
    focusedFrames.clear();
    focusedFrames.set(view, 'focused');
  };
  const countTake = (taker: HTMLIFrameElement): void => {
    if (focusedFrames.get(taker) === 'focused by pointer') return;
    const now = performance.now();
    const latest = [...(takes.get(taker) ?? []).filter((time) => now - time < 1000), now];
    takes.set(taker, latest);
    if (latest.length >= mostTakes) taker.src = 'about:blank';
  };

  listenToMessages(secret, (data, { source }) => {
    const message = data as FrameMessage;
    const frame = findFrame(source);
    if (frame !== awaitedView && (message === 'pressed' || message === 'tab')) awaitedView = undefined;
    if (message === 'pressed') {
      focusedFrames.clear();
      dialogField = undefined;
    }
    if (frame && message === 'tab') focusedFrames.delete(frame);
    else if (frame && message !== 'blurred') focusedFrames.set(frame, message);
    if (message === 'blurred') blurredFrame = frame;
    else if (frame === blurredFrame) blurredFrame = undefined;

    const isView = (each: HTMLIFrameElement): boolean => [...views.values()].includes(each);
    const isFocused = message === 'focused' || message === 'focused by pointer';
    // Some dialogs stay in the page while they are closed.
    if (isFocused && frame && isView(frame) && dialogField?.checkVisibility({ visibilityProperty: true })) {
      countTake(frame);
      dialogField.focus({ preventScroll: true });
      return;
    }
    const frames = [...focusedFrames.keys()].filter(({ isConnected }) => isConnected);
    const view = frames.find(isView);
    const taker = frames.findLast((each) => each !== view);
    if (!view || view !== blurredFrame || !taker) return;
    countTake(taker);
    keepOnly(view);
    view.contentWindow?.postMessage(returnMessage + secret, '*');
  });
  const forgetFrames = ({ target }: Event): void => {
    if (!(target instanceof HTMLIFrameElement)) focusedFrames.clear();
  };
  window.addEventListener('pointerdown', forgetFrames, true);
  window.addEventListener('focusin', forgetFrames);

  const followUser = (event: Event): void => {
    const { target } = event;
    if (!(target instanceof HTMLElement) || target instanceof HTMLIFrameElement) return;
    const mayLeave = event instanceof KeyboardEvent && event.key === 'Tab';
    dialogField = !mayLeave && target.closest('[aria-modal="true"]') ? target : undefined;
  };
  window.addEventListener('focusin', followUser);
  window.addEventListener('keydown', followUser, true);

  const forgetAwaited = (): void => {
    awaitedView = undefined;
  };
  window.addEventListener('pointerdown', forgetAwaited, true);
  window.addEventListener('keydown', forgetAwaited, true);
  const giveAwaited = (): void => {
    if (!awaitedView || !loadedFrames.has(awaitedView)) return;
    keepOnly(awaitedView);
    awaitedView.focus();
    awaitedView = undefined;
  };
  const onLoad = ({ target }: Event): void => {
    if (!(target instanceof HTMLIFrameElement)) return;
    loadedFrames.add(target);
    giveAwaited();
  };
  // These events never reach the window.
  document.addEventListener('load', onLoad, true);
  return (view) => {
    awaitedView = view;
    giveAwaited();
  };
}

/** For every frame: tells the page above what happens to the keyboard, and takes it back when that page says so. */
export function reportKeyboard(secret: string): void {
  const tellTop = (message: FrameMessage): void => window.top!.postMessage(message + secret, '*');
  /** Where the user types. Once another frame has taken the keyboard, it no longer has the focus in this one. */
  let field: HTMLElement | undefined;
  const onPointerDown = ({ isTrusted }: Event): void => {
    field = undefined;
    if (isTrusted) tellTop('pressed');
  };
  window.addEventListener('pointerdown', onPointerDown, true);
  window.addEventListener('focusin', ({ target }) => {
    if (target instanceof HTMLElement) field = target;
  });

  let pointer = { place: '', movedAt: -Infinity };
  const followPointer = ({ isTrusted, screenX, screenY }: PointerEvent): void => {
    // A page that moves its content, or a new frame, below a resting pointer causes such events, too.
    const place = `${screenX} ${screenY}`;
    if (!isTrusted || place === pointer.place) return;
    pointer = { place, movedAt: pointer.place ? performance.now() : -Infinity };
  };
  window.addEventListener('pointerover', followPointer, true);
  window.addEventListener('pointermove', followPointer, true);

  const tellFocus = (): void => {
    window.removeEventListener('focusin', tellFocus);
    const isReaction = performance.now() - pointer.movedAt < longestReaction;
    tellTop(isReaction ? 'focused by pointer' : 'focused');
  };
  window.addEventListener('focus', tellFocus);
  window.addEventListener('blur', () => tellTop('blurred'));
  const onTab = ({ key, isTrusted }: KeyboardEvent): void => {
    if (key !== 'Tab' || !isTrusted) return;
    tellTop('tab');
    // The next field may be in this frame.
    window.addEventListener('focusin', tellFocus);
  };
  window.addEventListener('keydown', onTab, true);
  listenToMessages(secret, () => {
    window.focus();
    field?.focus({ preventScroll: true });
  });
}
