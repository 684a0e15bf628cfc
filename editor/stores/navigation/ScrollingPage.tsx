/*
 * Wraps a page in a scrolling element and ties its position to the navigator. After mounting, it
 * reads the position stored for the current page and applies it while the content grows; it also
 * registers a reader through which the navigator later saves the position. The stored position is
 * read once per mount, so another page needs a newly mounted component. A list replaced within the
 * same page only scrolls to the top.
 */
import { useStoreValue } from '@foundation/Store';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import { Records } from '@ui/errors/RecordBoundary';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { stores } from '../stores';

interface ScrollingPageProps {
  id?: string;
  /** Turned into data attributes. */
  data?: Record<string, string>;
  /**
   * Measured in heights of the visible area: with a content height of 3000, a visible height of
   * 1000 and a scroll offset of 1500, it receives 0.5.
   */
  onScroll?(remainingScreensToBottom: number): void;
  children: ReactNode;
}

/** What the store shows of its current page. When the user comes back to the page, it is where they had left it. */
export function ScrollingPage({ id, data, onScroll, children }: ScrollingPageProps) {
  const { navigator } = stores;
  const view = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const newListsCount = useStoreValue(navigator.store, (state) => state.newListsCount);
  // Starts equal to the count, so that mounting is not taken for a new list.
  const shownCount = useRef(newListsCount);
  useLayoutEffect(() => {
    if (shownCount.current !== newListsCount) view.current?.scrollTo({ top: 0 });
    shownCount.current = newListsCount;
  }, [newListsCount]);

  useLayoutEffect(() => {
    const [element, inside] = [view.current, content.current];
    if (!element || !inside) return;
    const { scrollPosition } = navigator.getCurrentPage();
    // Before its content has loaded, the page may be too short.
    const observer = new ResizeObserver(() => {
      element.scrollTop = scrollPosition;
      // The browser limits the offset to what the content allows. For a stored 300, a page that
      // only reaches 120 keeps the observer going, and 299 or more ends it; the one pixel allows
      // for rounding.
      if (element.scrollTop >= scrollPosition - 1) observer.disconnect();
    });
    if (scrollPosition > 0) observer.observe(inside);
    const stopFollowing = navigator.followScrolling(() => element.scrollTop);
    const stopRestoring = () => observer.disconnect();
    // Once the user scrolls, content that still grows must not pull the page back to the old
    // position.
    element.addEventListener('pointerdown', stopRestoring);
    element.addEventListener('wheel', stopRestoring, { passive: true });
    return () => {
      stopRestoring();
      stopFollowing();
    };
  }, [navigator]);

  return (
    <div
      ref={view}
      id={id}
      {...dataObjectToProps(data)}
      style={{ flex: 1, minWidth: 0, minHeight: 0, overflowY: 'auto', scrollbarGutter: 'stable' }}
      onScroll={
        onScroll &&
        (({ currentTarget: { scrollHeight, clientHeight, scrollTop } }) =>
          onScroll((scrollHeight - clientHeight - scrollTop) / clientHeight))
      }
    >
      <div ref={content}>
        <Records>{children}</Records>
      </div>
    </div>
  );
}
