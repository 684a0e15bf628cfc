import { getWindowOf } from '@foundation/window/activeWindow';
import type { ScrollViewHandle } from '@ui/layout/ScrollView';
import { useEffect, useRef } from 'react';

/** Stays at the end of the conversation while that gets longer, unless the user has scrolled up. */
export function useStickToBottom(chatId: string) {
  const view = useRef<ScrollViewHandle>(null);
  const content = useRef<HTMLDivElement>(null);
  const isAtBottom = useRef(true);
  /** The height of the conversation when it was last measured. */
  const knownHeight = useRef(0);
  useEffect(() => {
    const scroller = view.current?.getDomElement();
    if (!scroller || !content.current) return undefined;
    isAtBottom.current = true;
    const observer = new (getWindowOf(scroller).ResizeObserver)(() => {
      if (isAtBottom.current) view.current?.scrollToBottom();
      knownHeight.current = scroller.scrollHeight;
    });
    observer.observe(content.current);
    // The field below it grows with its text.
    observer.observe(scroller);
    return () => observer.disconnect();
  }, [chatId]);
  const onScroll = ({ remainingScreensToBottom }: { remainingScreensToBottom: number }) => {
    const scroller = view.current?.getDomElement();
    if (!scroller) return;
    const { scrollTop, clientHeight } = scroller;
    if (remainingScreensToBottom < 0.1) isAtBottom.current = true;
    // The event comes a frame late: what was added since doesn't mean that the user has scrolled up.
    else if (knownHeight.current - scrollTop - clientHeight > clientHeight * 0.1) isAtBottom.current = false;
  };
  const stick = () => {
    isAtBottom.current = true;
    view.current?.scrollToBottom();
  };
  return { view, content, onScroll, stick };
}
