/*
 * Computes which rows of a list are on screen when ancestors or the window do the scrolling. An
 * effect collects the clipping ancestors in a ref, measures once, and then measures again after
 * scrolling or resizing, at most once per frame. Both the measuring and scrollToRow read that ref,
 * so they depend on the effect having run.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { clamp } from '@foundation/numbers';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

function getScrollingAncestors(element: Element): Element[] {
  const ancestors: Element[] = [];
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { overflowY } = element.ownerDocument.defaultView?.getComputedStyle(parent) ?? {};
    // Any overflow other than visible counts, hidden too, because such an ancestor clips rows even
    // if the user can't scroll it.
    if (overflowY && overflowY !== 'visible') ancestors.push(parent);
  }
  return ancestors;
}

/** The part of the window that no ancestor clips, relative to the top of the element. */
function getVisibleBand(element: Element, ancestors: Element[]): { top: number; bottom: number } {
  const boxes = ancestors.map((ancestor) => ancestor.getBoundingClientRect());
  const origin = element.getBoundingClientRect().top;
  const windowHeight = element.ownerDocument.defaultView?.innerHeight ?? 0;
  // Both edges are relative to the element: once its top has scrolled 200 pixels above the visible
  // area, top is 200.
  return {
    top: Math.max(0, ...boxes.map(({ top }) => top)) - origin,
    bottom: Math.min(windowHeight, ...boxes.map(({ bottom }) => bottom)) - origin,
  };
}

/**
 * Virtualizes rows of equal height in a container that doesn't scroll itself, such as a section of a panel. Returns the
 * range of rows to render, `end` excluded.
 */
export function useVisibleRows(
  container: RefObject<HTMLElement | null>,
  count: number,
  rowHeight: number,
  overscan = 4,
) {
  const [range, setRange] = useState({ start: 0, end: 0 });
  const ancestors = useRef<Element[]>([]);

  const update = useStableCallback(() => {
    if (!container.current) return;
    const { top, bottom } = getVisibleBand(container.current, ancestors.current);
    // With rows of 20 pixels, a band from 200 to 500 and an overscan of 4, start is 10 - 4 = 6 and
    // end is 25 + 4 = 29, if count allows.
    const start = clamp(Math.floor(top / rowHeight) - overscan, 0, count);
    // Bounded below by start, so a list that is wholly out of view gives an empty range, not a
    // negative one.
    const end = clamp(Math.ceil(bottom / rowHeight) + overscan, start, count);
    // Returning the known object lets React skip the render while the same rows stay visible.
    setRange((known) => (known.start === start && known.end === end ? known : { start, end }));
  });

  useLayoutEffect(() => {
    const element = container.current;
    const view = element?.ownerDocument.defaultView;
    if (!element || !view) return;
    let frame = 0;
    const requestUpdate = () => {
      // A pending frame has a nonzero id, so further events before it runs request nothing.
      frame ||= view.requestAnimationFrame(() => {
        frame = 0;
        update();
      });
    };
    // Must come before update, which clips by these ancestors.
    ancestors.current = getScrollingAncestors(element);
    update();
    const scrolled = [element.ownerDocument, ...ancestors.current];
    const observer = new view.ResizeObserver(requestUpdate);
    for (const observed of [element, ...ancestors.current]) observer.observe(observed);
    for (const ancestor of scrolled) ancestor.addEventListener('scroll', requestUpdate);
    view.addEventListener('resize', requestUpdate);
    return () => {
      observer.disconnect();
      view.cancelAnimationFrame(frame);
      for (const ancestor of scrolled) ancestor.removeEventListener('scroll', requestUpdate);
      view.removeEventListener('resize', requestUpdate);
    };
  }, [container, count, update]);

  const scrollToRow = useStableCallback((index: number) => {
    // The nearest ancestor whose content overflows; one that merely clips can't be scrolled.
    const scroller = ancestors.current.find(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight);
    if (!container.current || !scroller) return;
    const { top, bottom } = getVisibleBand(container.current, ancestors.current);
    // A row above the band gives a negative distance and scrolls up; otherwise the part below the
    // band scrolls down. With rows of 20 and a band from 100 to 500, row 3 moves by 60 - 100 = -40
    // and row 30 by 620 - 500 = 120. A visible row gives 0.
    scroller.scrollTop +=
      Math.min(0, index * rowHeight - top) || Math.max(0, (index + 1) * rowHeight - bottom);
    update();
  });

  return { ...range, scrollToRow };
}
