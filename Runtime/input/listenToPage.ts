import type { RuntimeGame } from '../game/RuntimeGame';
import { tryAgain } from './gestures';

/** Keys that would scroll the page or leave it, unless a field of the page has the focus. */
const keptFromPage = new Set([
  'ArrowLeft',
  'ArrowRight',
  'ArrowUp',
  'ArrowDown',
  'Space',
  'Tab',
  'Backspace',
]);

const isInField = (event: Event): boolean =>
  event.target instanceof Element &&
  event.target.closest('input, textarea, select, [contenteditable]') !== null;

/** Whether the page shows more than the game: players reach text inputs, lobbies and wallets with Tab. */
const hasControls = (): boolean =>
  [...document.querySelectorAll('input, textarea, select, button, a[href]')].some(
    (control) => control.getClientRects().length > 0,
  );

/** Forwards the page's input events to the game. Returns a function that removes the listeners. */
export function listenToPage(game: RuntimeGame, canvas: HTMLElement): () => void {
  const { input } = game;
  const end = new AbortController();
  const on = <Type extends keyof WindowEventMap>(
    type: Type,
    listener: (event: WindowEventMap[Type]) => void,
    target: EventTarget = window,
  ) =>
    target.addEventListener(type, listener as (event: Event) => void, { signal: end.signal, passive: false });

  /** From the page to the game, which is stretched over the canvas. */
  const toGame = (clientX: number, clientY: number): [x: number, y: number] => {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    return [
      ((clientX - left) / (width || 1)) * game.getResolutionWidth(),
      ((clientY - top) / (height || 1)) * game.getResolutionHeight(),
    ];
  };

  // Also on what lies over the game and keeps its events to itself.
  for (const type of ['keydown', 'mousedown', 'click', 'touchstart', 'touchend'])
    window.addEventListener(
      type,
      (event) => {
        // Browsers don't count it: it leaves what they granted.
        if ((event as KeyboardEvent).key !== 'Escape') tryAgain(event);
      },
      { signal: end.signal, capture: true },
    );

  on('keydown', (event) => {
    if (isInField(event)) return;
    if (keptFromPage.has(event.code) && !(event.code === 'Tab' && hasControls())) event.preventDefault();
    input.onKeyPressed(event.keyCode, event.code);
    input.onKeyTyped(event.key);
  });
  on('keyup', (event) => {
    input.onKeyReleased(event.keyCode, event.code);
    // macOS doesn't report the keys that were released while Command was held.
    if (event.key === 'Meta') input.releaseKeys();
  });
  on('blur', () => input.releaseAll());

  // The whole window counts: a drag may leave the canvas.
  on('mousemove', (event) =>
    input.onMouseMove(...toGame(event.clientX, event.clientY), event.movementX, event.movementY),
  );
  on('mousedown', (event) => {
    if (isInField(event)) return;
    input.onMouseMove(...toGame(event.clientX, event.clientY));
    input.onMouseButtonPressed(event.button);
  });
  on('mouseup', (event) => input.onMouseButtonReleased(event.button));
  on('mouseleave', () => input.onMouseLeave(), canvas);
  on('mouseenter', () => input.onMouseEnter(), canvas);
  on('contextmenu', (event) => event.preventDefault(), canvas);
  on(
    'wheel',
    (event) => {
      event.preventDefault();
      input.onMouseWheel(-event.deltaY);
    },
    canvas,
  );

  const onTouches = (event: TouchEvent, report: (id: number, x: number, y: number) => void) => {
    // Thumbs may be beside the canvas, but what lies over it gets its own touches.
    if (!(event.target as Node).contains(canvas)) return;
    // Otherwise the browser repeats the touch as mouse events, and zooms.
    event.preventDefault();
    for (const touch of event.changedTouches)
      report(touch.identifier, ...toGame(touch.clientX, touch.clientY));
  };
  on('touchstart', (event) =>
    onTouches(event, (id, x, y) => {
      // As a click does, of which `onTouches` keeps the browser.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      input.onTouchStart(id, x, y);
    }),
  );
  on('touchmove', (event) => onTouches(event, (id, x, y) => input.onTouchMove(id, x, y)));
  for (const type of ['touchend', 'touchcancel'] as const)
    on(type, (event) => onTouches(event, (id) => input.onTouchEnd(id)));

  return () => end.abort();
}
