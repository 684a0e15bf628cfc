import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { clamp } from '@foundation/numbers';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { RevealRequest } from '../model/SheetState';
import { RowsLayout } from './RowsLayout';
import type { EventsTreeNode } from './rows';

/** Rows this close to the viewport are rendered too, in pixels: the compositor scrolls ahead of the page. */
const overscan = 300;
const revealMargin = 32;

/** The size of the sheet that was laid out last. A new one starts with it, which usually saves a second render and layout. */
let lastSize = { clientWidth: 0, clientHeight: 0 };

/** As style variables, so that resizing the sheet renders nothing. */
function getSizeStyle({ clientWidth, clientHeight }: typeof lastSize): Record<`--${string}`, string> {
  const conditionsShare = clamp(0.35 + (0.15 * (1600 - clientWidth)) / 800, 0.35, 0.5);
  return {
    '--conditions-width': `${Math.round(conditionsShare * clientWidth)}px`,
    '--sheet-height': `${clientHeight}px`,
  };
}

/** Only what changed: each write computes the styles of all rows again. */
function publishSize({ style }: HTMLElement, size: typeof lastSize): void {
  for (const [name, value] of Object.entries(getSizeStyle(size)))
    if (style.getPropertyValue(name) !== value) style.setProperty(name, value);
}

/** Scrolls as little as possible. Of an element that doesn't fit, it shows the top. */
function scrollIntoView(scroller: HTMLElement, element: Element): void {
  const [view, box] = [scroller.getBoundingClientRect(), element.getBoundingClientRect()];
  if (box.top >= view.top && box.bottom <= view.bottom) return;
  scroller.scrollTop += Math.min(
    box.top - view.top - revealMargin,
    Math.max(0, box.bottom - view.bottom + revealMargin),
  );
}

/**
 * Renders only the rows near the viewport. They are in normal flow, in `list`, and the `spacer` around it stands in
 * for the others: they can never overlap, whatever changes their height.
 */
export function useVirtualRows(rows: readonly EventsTreeNode[], revealRequest: RevealRequest | null) {
  const scroller = useRef<HTMLDivElement>(null);
  const spacer = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const layout = useLazyValue(() =>
    Object.assign(new RowsLayout<EventsTreeNode>(), { viewportHeight: lastSize.clientHeight }),
  );
  /** The scroll position when `layout.top` was last in step with it. */
  const knownTop = useRef(0);
  const lastRevealed = useRef<RevealRequest | null>(null);
  const toFocus = useRef<HTMLElement | null>(null);
  const render = useForceUpdate();
  const initialStyle = useLazyValue(() => getSizeStyle(lastSize));

  layout.setRows(rows);
  const { start, end } = layout.getRange(overscan);

  const isRangeOutdated = () => {
    const wanted = layout.getRange(overscan);
    return wanted.start !== start || wanted.end !== end;
  };
  /** A drag preview stays among them once its row has scrolled away. */
  const getRowElements = () =>
    Array.from(list.current?.children ?? []).filter((element) => element.classList.contains('tree-row'));
  const readScrollPosition = (element: HTMLElement) => {
    layout.top = knownTop.current = element.scrollTop;
  };

  /** A row that isn't rendered takes two passes: one to get near it, one to bring it into view. */
  const reveal = (element: HTMLElement, request: RevealRequest) => {
    const index = rows.findIndex(({ event }) => event === request.event);
    if (index >= 0 && (index < start || index >= end)) {
      element.scrollTop = layout.getOffset(index) - layout.viewportHeight / 3;
      return readScrollPosition(element);
    }
    lastRevealed.current = request;
    const selector = request.instruction?.isAlive ? `[data-ptr="${request.instruction.ptr}"]` : '.event-row';
    const target = getRowElements()[index - start]?.querySelector<HTMLElement>(selector);
    if (!target) return;
    scrollIntoView(element, target);
    readScrollPosition(element);
    if (request.shouldFocus) toFocus.current = target;
  };

  /** Measures the rendered rows and corrects the scroll position. Returns whether it has to render again. */
  const layOut = useStableCallback((): boolean => {
    const element = scroller.current;
    // A hidden tab has no size, and keeps its position.
    if (!element?.clientHeight || !list.current || !spacer.current) return false;
    layout.viewportHeight = element.clientHeight;
    lastSize = { clientWidth: element.clientWidth, clientHeight: element.clientHeight };
    publishSize(element, lastSize);
    layout.top += element.scrollTop - knownTop.current;
    layout.measure(
      start,
      getRowElements().map((row) => row.getBoundingClientRect().height),
    );
    // Unset for rows that aren't left out, which saves a second layout of most sheets.
    spacer.current.style.paddingTop = start > 0 ? `${layout.getOffset(start)}px` : '';
    spacer.current.style.height = end < rows.length ? `${layout.getOffset(rows.length)}px` : '';
    if (Math.abs(element.scrollTop - layout.top) >= 0.5) element.scrollTop = layout.top;
    readScrollPosition(element);
    if (revealRequest && revealRequest !== lastRevealed.current) reveal(element, revealRequest);
    return isRangeOutdated();
  });

  useLayoutEffect(() => {
    if (layOut()) render();
  });

  // Not in the layout effect: the menu or palette that asked for it gives the focus back when it closes.
  useEffect(() => {
    toFocus.current?.focus({ preventScroll: true });
    toFocus.current = null;
  });

  useLayoutEffect(() => {
    const view = scroller.current?.ownerDocument.defaultView;
    if (!view || !scroller.current || !list.current) return;
    // Not flushed: that would resize the observed list within the callback.
    const observer = new view.ResizeObserver(() => layOut() && render());
    observer.observe(scroller.current);
    observer.observe(list.current);
    return () => observer.disconnect();
  }, [render]);

  const onScroll = () => {
    if (!scroller.current?.clientHeight) return;
    readScrollPosition(scroller.current);
    if (isRangeOutdated()) flushSync(render);
  };

  return { scroller, initialStyle, spacer, list, layout, start, end, onScroll };
}
