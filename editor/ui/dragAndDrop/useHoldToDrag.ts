/*
 * Turns a resting finger into readiness to drag. Touching the element starts a timer of
 * `touchHoldDelay` milliseconds, and when it runs out `isReadyToDrag` becomes true, unless the
 * touch has turned into a scroll. Moving too far, adding a finger or ending the touch leads to
 * `cancelHold`, which undoes whichever stage was reached.
 */
import { vibrate, vibrationPatterns } from '@foundation/browser/vibrate';
import { type TouchEvent, useCallback, useEffect, useRef, useState } from 'react';
import { isFartherThanTolerance, isTouchScrolling, touchHoldDelay } from './touchDrag';

/** Detects a touch that is held long enough to start a drag. */
export function useHoldToDrag() {
  const [isReadyToDrag, setIsReadyToDrag] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const start = useRef({ x: 0, y: 0 });
  const stopListening = useRef<(() => void) | null>(null);

  const cancelHold = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
    stopListening.current?.();
    stopListening.current = null;
    setIsReadyToDrag(false);
  }, []);
  useEffect(() => cancelHold, [cancelHold]);

  const onTouchStart = ({ touches, currentTarget }: TouchEvent<HTMLElement>) => {
    cancelHold();
    const finger = touches[0];
    // A second finger on the element also arrives here: the hold is already cancelled above, and
    // no new one begins.
    if (touches.length !== 1 || !finger) return;
    start.current = { x: finger.clientX, y: finger.clientY };
    const { ownerDocument } = currentTarget;
    timer.current = setTimeout(() => {
      // An undefined timer tells `onTouchMove` that the wait is over, so later movement, which is
      // the drag itself, doesn't cancel it.
      timer.current = undefined;
      // Depends on the listeners of `installTouchDragListeners`: without them this is always
      // false.
      if (isTouchScrolling()) return;
      vibrate?.({ pattern: vibrationPatterns.itemReadyToDrag });
      setIsReadyToDrag(true);
      // The element may be re-rendered before the touch ends.
      ownerDocument.addEventListener('touchend', cancelHold);
      ownerDocument.addEventListener('touchcancel', cancelHold);
      stopListening.current = () => {
        ownerDocument.removeEventListener('touchend', cancelHold);
        ownerDocument.removeEventListener('touchcancel', cancelHold);
      };
    }, touchHoldDelay);
  };
  const onTouchMove = ({ touches }: TouchEvent<HTMLElement>) => {
    const finger = touches[0];
    if (timer.current === undefined || !finger) return;
    if (touches.length > 1 || isFartherThanTolerance(finger, start.current)) cancelHold();
  };
  const holdProps = { onTouchStart, onTouchMove, onTouchEnd: cancelHold, onTouchCancel: cancelHold };
  return { isReadyToDrag, cancelHold, holdProps };
}
