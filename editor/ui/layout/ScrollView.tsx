/*
 * A scrolling div that its parent steers through a handle instead of props. Positions in the
 * handle count from the top of the viewport, not of the view, so a value from getScrollPosition
 * can be handed back to scrollToPosition. The scroll offset lives in the DOM alone, so scrolling
 * causes no render here.
 */
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import { type CSSProperties, type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';

export interface ScrollViewHandle {
  getDomElement: () => HTMLDivElement | null;
  getScrollPosition: () => number;
  scrollTo: (element: Element | null | undefined) => void;
  scrollBy: (distance: number) => void;
  scrollToPosition: (position: number) => void;
  scrollToBottom: (options?: { behavior?: ScrollBehavior }) => void;
}

interface ScrollViewProps {
  id?: string;
  /** Turned into data attributes. */
  data?: Record<string, string>;
  children: ReactNode;
  autoHideScrollbar?: boolean;
  style?: CSSProperties;
  /** Called with the number of view heights left below, to load more in time. */
  onScroll?: (state: { remainingScreensToBottom: number }) => void;
  ref?: Ref<ScrollViewHandle>;
}

/**
 * For onScroll, a content of 3000 pixels in a view of 600, scrolled to 1200, reports (3000 - 1800)
 * / 600 = 2 screens.
 */
export function ScrollView({ id, data, children, autoHideScrollbar, style, onScroll, ref }: ScrollViewProps) {
  const view = useRef<HTMLDivElement>(null);
  const getTop = () => view.current?.getBoundingClientRect().top ?? 0;
  // The browser clamps scrollTop, so an offset out of range ends at the nearest edge.
  const scrollToOffset = (offset: number) => {
    if (view.current) view.current.scrollTop = offset;
  };

  useImperativeHandle(ref, () => ({
    getDomElement: () => view.current,
    // With scrollTop 300 and the view 50 pixels below the viewport's top, this gives 350;
    // scrollToPosition(350) leads back to 300.
    getScrollPosition: () => (view.current ? view.current.scrollTop + getTop() : 0),
    scrollTo: (element) => {
      if (!view.current || !element || !('getBoundingClientRect' in element))
        return console.error('Tried to scroll to something that is not a HTMLElement');
      // Both tops are relative to the viewport: an element at 450 in a view at 50 scrolls 400
      // further.
      view.current.scrollTop += element.getBoundingClientRect().top - getTop();
    },
    scrollBy: (distance) => scrollToOffset((view.current?.scrollTop ?? 0) + distance),
    scrollToPosition: (position) => scrollToOffset(position - getTop()),
    scrollToBottom: (options) =>
      view.current?.scrollTo({ top: view.current.scrollHeight, behavior: options?.behavior }),
  }));

  return (
    <div
      ref={view}
      id={id}
      {...dataObjectToProps(data)}
      style={{ flex: 1, minHeight: 0, overflowY: autoHideScrollbar ? 'auto' : 'scroll', ...style }}
      onScroll={
        onScroll &&
        (({ currentTarget: { scrollHeight, clientHeight, scrollTop } }) =>
          onScroll({ remainingScreensToBottom: (scrollHeight - (clientHeight + scrollTop)) / clientHeight }))
      }
    >
      {children}
    </div>
  );
}
