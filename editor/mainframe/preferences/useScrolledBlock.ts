import { type UIEvent, useLayoutEffect, useRef, useState } from 'react';

/** In pixels below the pane's top edge: where a block is scrolled to, and where it starts to count as the one in view. */
const blockMargin = 16;
const inViewMargin = 24;

function getDistanceFromTop(pane: HTMLElement, id: string): number | null {
  const block = pane.ownerDocument.getElementById(id);
  return block && block.getBoundingClientRect().top - pane.getBoundingClientRect().top;
}

/** Tracks which block of a scrolling pane is in view, and scrolls to one on request. */
export function useScrolledBlock(blockIds: string[]) {
  const paneRef = useRef<HTMLDivElement>(null);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  // An object, so that a repeated request scrolls again.
  const [request, setRequest] = useState<{ id: string | null }>({ id: null });
  const requestedPosition = useRef<number | null>(null);

  // After the render: the block may be hidden by a search until then.
  useLayoutEffect(() => {
    const pane = paneRef.current;
    if (!pane) return;
    const distance = request.id === null ? null : getDistanceFromTop(pane, request.id);
    pane.scrollTop = distance === null ? 0 : pane.scrollTop + distance - blockMargin;
    requestedPosition.current = pane.scrollTop;
  }, [request]);

  return {
    paneRef,
    selectedId: selectedId && blockIds.includes(selectedId) ? selectedId : blockIds[0],
    /** Null is the top of the pane. */
    scrollTo(id: string | null) {
      setSelectedId(id);
      setRequest({ id });
    },
    onScroll({ currentTarget: pane }: UIEvent<HTMLElement>) {
      // The last blocks can't reach the top: the one that was asked for stays selected.
      if (pane.scrollTop === requestedPosition.current) return;
      requestedPosition.current = null;
      const isAtEnd = pane.scrollTop + pane.clientHeight >= pane.scrollHeight - 1;
      const isReached = (id: string) => isAtEnd || (getDistanceFromTop(pane, id) ?? Infinity) <= inViewMargin;
      setSelectedId(blockIds.findLast(isReached) ?? null);
    },
  };
}
