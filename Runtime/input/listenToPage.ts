import type { RuntimeGame } from '../game/RuntimeGame';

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

  on('keydown', (event) => {
    game.sounds.unlock();
    if (isInField(event)) return;
    if (keptFromPage.has(event.code)) event.preventDefault();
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
    game.sounds.unlock();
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
    if (isInField(event)) return;
    // Otherwise the browser repeats the touch as mouse events, and zooms.
    event.preventDefault();
    for (const touch of event.changedTouches)
      report(touch.identifier, ...toGame(touch.clientX, touch.clientY));
  };
  on(
    'touchstart',
    (event) => {
      game.sounds.unlock();
      // As a click does, of which `onTouches` keeps the browser.
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
      onTouches(event, (id, x, y) => input.onTouchStart(id, x, y));
    },
    canvas,
  );
  on('touchmove', (event) => onTouches(event, (id, x, y) => input.onTouchMove(id, x, y)), canvas);
  on(
    'touchend',
    (event) => {
      game.sounds.unlock();
      onTouches(event, (id) => input.onTouchEnd(id));
    },
    canvas,
  );
  on('touchcancel', (event) => onTouches(event, (id) => input.onTouchEnd(id)), canvas);

  return () => end.abort();
}
