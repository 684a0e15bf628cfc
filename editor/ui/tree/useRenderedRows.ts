import { startTransition, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { treeRowHeight } from './TreeRow';

/** Rows drawn beyond the visible ones on both sides. */
const overscan = 20;
/** The rows are drawn anew when the view moved by so many of them. */
const step = 8;

/** Which rows of a long list are drawn. All have the same height, so that a division finds them. */
export function useRenderedRows(rowCount: number, height: number) {
  const [drawn, setDrawn] = useState({ first: 0, beyond: overscan });
  const visibleCount = Math.ceil(height / treeRowHeight) + 1;
  const start = Math.max(0, drawn.first - drawn.beyond);
  const end = Math.min(rowCount, drawn.first + step + visibleCount + drawn.beyond);

  const showRowsAt = (scrollOffset: number) => {
    const firstVisible = Math.floor(scrollOffset / treeRowHeight);
    const first = firstVisible - (firstVisible % step);
    if (first === drawn.first) return;
    const isInView = firstVisible >= start && Math.min(rowCount, firstVisible + visibleCount) <= end;
    if (isInView) return setDrawn({ first, beyond: overscan });
    // A jump would show an empty view until React finds the time. What is in view comes first.
    flushSync(() => setDrawn({ first, beyond: 0 }));
    startTransition(() => setDrawn({ first, beyond: overscan }));
  };

  // A list that got shorter is scrolled back by the browser.
  useLayoutEffect(() => {
    const last = Math.max(0, rowCount - visibleCount);
    if (drawn.first > last) setDrawn({ first: last - (last % step), beyond: overscan });
  }, [rowCount, visibleCount, drawn]);

  return { start, end, showRowsAt };
}
