import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { useEffect, useMemo } from 'react';
import { useDragDropManager } from 'react-dnd';
import { WindowTouchBackend } from './internal/WindowTouchBackend';

interface AutoScrollOptions {
  /** The depth, in pixels, of the zone along each edge that scrolls. */
  edgeSize?: number;
  /** In pixels a second, at full depth. */
  maxSpeed?: number;
}

/** How far outside the element the pointer still scrolls it, in pixels. */
const reach = 50;
const longestFrame = 0.1;

/** From -1, full speed towards the start, to 1. */
function getScrollFactor(position: number, start: number, end: number, edge: number): number {
  if (position < start + edge) return -Math.min(1, (start + edge - position) / edge);
  if (position > end - edge) return Math.min(1, (position - (end - edge)) / edge);
  return 0;
}

const isWithin = (position: number, start: number, end: number) =>
  position > start - reach && position < end + reach;

/** Returns the functions that scroll an element while a drag is near its edges. */
export function useDragAutoScroll(getElement: () => Element | null, options: AutoScrollOptions = {}) {
  const manager = useDragDropManager();
  const latest = useLatestRef({
    getElement,
    edgeSize: options.edgeSize || 50,
    maxSpeed: options.maxSpeed || 600,
  });

  const functions = useMemo(() => {
    const monitor = manager.getMonitor();
    // The window of the drag: the page's own has no frames while it is minimized.
    let view: Window = window;
    let frame = 0;
    let hasScrolled = false;
    let lastTime: number | null = null;
    // Elements scroll by whole pixels: the rest is kept for the next frame.
    let [restX, restY] = [0, 0];

    const scroll = (time: number) => {
      const elapsed = lastTime === null ? 1 / 60 : Math.min(longestFrame, (time - lastTime) / 1000);
      lastTime = time;
      // Something else is under the pointer now: a drop must land there.
      const backend = manager.getBackend();
      if (hasScrolled && backend instanceof WindowTouchBackend) backend.repeatLastMove();
      hasScrolled = false;
      const { getElement, edgeSize, maxSpeed } = latest.current;
      const element = getElement();
      const pointer = monitor.getClientOffset();
      if (element && pointer) {
        const { left, right, top, bottom } = element.getBoundingClientRect();
        if (isWithin(pointer.x, left, right) && isWithin(pointer.y, top, bottom)) {
          const distance = maxSpeed * elapsed;
          restX += distance * getScrollFactor(pointer.x, left, right, edgeSize);
          restY += distance * getScrollFactor(pointer.y, top, bottom, edgeSize);
          const [x, y] = [Math.trunc(restX), Math.trunc(restY)];
          const { scrollLeft, scrollTop } = element;
          if (x) element.scrollLeft += x;
          if (y) element.scrollTop += y;
          hasScrolled = element.scrollLeft !== scrollLeft || element.scrollTop !== scrollTop;
          restX -= x;
          restY -= y;
        }
      }
      frame = view.requestAnimationFrame(scroll);
    };

    const stopAutoScroll = () => view.cancelAnimationFrame(frame);
    const startAutoScroll = () => {
      stopAutoScroll();
      lastTime = null;
      [restX, restY] = [0, 0];
      view = getActiveWindow();
      frame = view.requestAnimationFrame(scroll);
    };
    return { startAutoScroll, stopAutoScroll };
  }, [manager]);

  useEffect(() => functions.stopAutoScroll, [functions]);
  return functions;
}

/** Scrolls the element near its edges during every drag. */
export function useAutoScrollWhileDragging(
  getElement: () => Element | null,
  options?: AutoScrollOptions,
): void {
  const monitor = useDragDropManager().getMonitor();
  const { startAutoScroll, stopAutoScroll } = useDragAutoScroll(getElement, options);
  useEffect(() => {
    let wasDragging = false;
    const follow = () => {
      const isDragging = monitor.isDragging();
      if (isDragging === wasDragging) return;
      wasDragging = isDragging;
      if (isDragging) startAutoScroll();
      else stopAutoScroll();
    };
    follow();
    const unsubscribe = monitor.subscribeToStateChange(follow);
    return () => {
      unsubscribe();
      stopAutoScroll();
    };
  }, [monitor, startAutoScroll, stopAutoScroll]);
}
