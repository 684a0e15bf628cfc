import { type TouchEvent, useEffect, useMemo } from 'react';
import { vibrate, vibrationPatterns } from '../browser/vibrate';
import { useLatestRef } from './useLatestRef';

export interface LongTouch {
  clientX: number;
  clientY: number;
  currentTarget: EventTarget | null;
}

interface LongTouchOptions {
  /** Only one of the components that share a context waits for a long touch at a time. */
  context?: string;
  /** In milliseconds. */
  delay?: number;
  doNotCancelOnScroll?: boolean;
}

const pendingContexts = new Set<string>();
/** How far a finger may move, in pixels. */
const tolerance = 10;

/** Opens context menus on touch screens: returns the handlers to put on an element. */
export function useLongTouch(
  callback: (touch: LongTouch) => void,
  { context, delay = 600, doNotCancelOnScroll = false }: LongTouchOptions = {},
) {
  const latestCallback = useLatestRef(callback);

  const { cancel, contextMenuProps } = useMemo(() => {
    let start: LongTouch = { clientX: 0, clientY: 0, currentTarget: null };
    let hasFired = false;
    let timer: ReturnType<typeof setTimeout> | undefined;
    /** The element whose scrolling cancels the long touch. */
    let scrolledDocument: Document | null = null;

    const cancel = () => {
      // Another component may be the one that waits in this context.
      if (timer !== undefined && context) pendingContexts.delete(context);
      clearTimeout(timer);
      timer = undefined;
      scrolledDocument?.removeEventListener('scroll', cancel, { capture: true });
      scrolledDocument = null;
    };

    const onTouchStart = (event: TouchEvent) => {
      cancel();
      hasFired = false;
      if (context && pendingContexts.has(context)) return;
      if (context) pendingContexts.add(context);
      const touch = event.touches[0];
      start = {
        clientX: touch?.clientX ?? 0,
        clientY: touch?.clientY ?? 0,
        currentTarget: event.currentTarget,
      };
      if (!doNotCancelOnScroll) {
        scrolledDocument = (event.currentTarget as Element).ownerDocument;
        scrolledDocument.addEventListener('scroll', cancel, { capture: true });
      }
      timer = setTimeout(() => {
        cancel();
        hasFired = true;
        vibrate?.({ pattern: vibrationPatterns.longPress });
        latestCallback.current(start);
      }, delay);
    };

    const onTouchMove = (event: TouchEvent) => {
      const touch = event.touches[0];
      const hasMoved =
        event.touches.length !== 1 ||
        !touch ||
        Math.abs(touch.clientX - start.clientX) > tolerance ||
        Math.abs(touch.clientY - start.clientY) > tolerance;
      if (hasMoved) cancel();
    };

    const onTouchEnd = (event: TouchEvent) => {
      // The browser would send a click now.
      if (hasFired && event.cancelable) event.preventDefault();
      hasFired = false;
      cancel();
    };

    return {
      cancel,
      contextMenuProps: { onTouchStart, onTouchMove, onTouchEnd, onTouchCancel: onTouchEnd },
    };
  }, [context, delay, doNotCancelOnScroll]);

  useEffect(() => cancel, [cancel]);

  return { contextMenuProps };
}
