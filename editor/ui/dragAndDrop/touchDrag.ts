/** Tells a touch that drags from one that scrolls. One touch at a time is followed, whichever window it is in. */

/** "afterHold" leaves a finger that moves at once to scroll the page. */
export type TouchDragStartMode = 'immediate' | 'afterHold';

/** Milliseconds for which the finger rests before an "afterHold" drag. */
export const touchHoldDelay = 300;
/** How far, in pixels, it may move meanwhile. */
const touchMoveTolerance = 20;
/** Milliseconds of the long press that opens a row's context menu. */
export const longTouchMenuDelay = 1200;
/** On every element that can be dragged, with its `TouchDragStartMode`. */
export const touchDragStartAttribute = 'data-touch-drag-start';

interface CurrentTouch {
  startTime: number;
  startX: number;
  startY: number;
  target: Node | null;
  touchDragStart: TouchDragStartMode | null;
  hasMoved: boolean;
  isScroll: boolean;
}

let currentTouch: CurrentTouch | null = null;

function findTouchDragStart(target: Node | null): TouchDragStartMode | null {
  const element = target && 'closest' in target ? (target as Element) : target?.parentElement;
  const value = element
    ?.closest(`[${touchDragStartAttribute}="immediate"], [${touchDragStartAttribute}="afterHold"]`)
    ?.getAttribute(touchDragStartAttribute);
  return (value as TouchDragStartMode | undefined) ?? null;
}

const isInHoldPhase = ({ startTime }: CurrentTouch) => Date.now() - startTime < touchHoldDelay;

const isHolding = (touch: CurrentTouch) => touch.touchDragStart === 'afterHold' && isInHoldPhase(touch);

export const getTouchStartPosition = () => currentTouch && { x: currentTouch.startX, y: currentTouch.startY };

export const isTouchScrolling = (): boolean => currentTouch?.isScroll ?? false;

/** Returns true for a mouse, which has no touch to wait for. */
export const canStartTouchDrag = (): boolean =>
  !currentTouch || (!isInHoldPhase(currentTouch) && !currentTouch.isScroll);

/** How far a pointer moves before it drags. */
export const getTouchSlop = (): number => (currentTouch && isHolding(currentTouch) ? 20 : 10);

export const isFartherThanTolerance = (
  touch: Pick<Touch, 'clientX' | 'clientY'>,
  start: { x: number; y: number },
) => Math.hypot(touch.clientX - start.x, touch.clientY - start.y) > touchMoveTolerance;

function onTouchStart({ touches, target }: TouchEvent) {
  const finger = touches[0];
  currentTouch = {
    startTime: Date.now(),
    startX: finger?.clientX ?? 0,
    startY: finger?.clientY ?? 0,
    target: target as Node | null,
    touchDragStart: findTouchDragStart(target as Node | null),
    hasMoved: false,
    isScroll: false,
  };
}

function onTouchMove(event: TouchEvent) {
  const touch = currentTouch;
  if (!touch) return;
  touch.hasMoved = true;
  const [finger, otherFinger] = event.touches;
  if (!finger || otherFinger || !touch.touchDragStart) return;
  if (isHolding(touch) && isFartherThanTolerance(finger, { x: touch.startX, y: touch.startY }))
    touch.isScroll = true;
  // The page must not scroll under a drag. Lists that scroll by themselves meanwhile don't end an immediate one.
  const mayDrag = touch.touchDragStart === 'immediate' || !touch.isScroll;
  if (mayDrag && event.cancelable) event.preventDefault();
}

function onScroll({ target }: Event) {
  if (currentTouch?.hasMoved && (target as Node).contains?.(currentTouch.target))
    currentTouch.isScroll = true;
}

function onContextMenu(event: Event) {
  if (!currentTouch) return;
  // The system's own menu of a long press.
  event.preventDefault();
  event.stopPropagation();
}

function onTouchEnd() {
  currentTouch = null;
}

/** Returns a function that removes the listeners. */
export function installTouchDragListeners(targetDocument: Document): () => void {
  const capture = { capture: true };
  const listeners = [
    ['touchstart', onTouchStart, capture],
    ['touchmove', onTouchMove, { capture: true, passive: false }],
    ['touchend', onTouchEnd, capture],
    ['touchcancel', onTouchEnd, capture],
    ['scroll', onScroll, capture],
    ['contextmenu', onContextMenu, capture],
  ] as const;
  for (const [type, listener, options] of listeners)
    targetDocument.addEventListener(type, listener as EventListener, options);
  return () => {
    for (const [type, listener, options] of listeners)
      targetDocument.removeEventListener(type, listener as EventListener, options);
  };
}
