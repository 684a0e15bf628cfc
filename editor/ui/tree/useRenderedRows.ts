import { useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { treeRowHeight } from './TreeRow';

/** Rows drawn beyond the visible ones on both sides. */
const overscan = 20;
/** The rows are drawn anew when the view moved by so many of them. */
const step = 8;

/** Which rows of a long list are drawn. All have the same height, so that a division finds them. */
export function useRenderedRows(rowCount: number, height: number) {
  const [firstVisible, setFirstVisible] = useState(0);
  const visibleCount = Math.ceil(height / treeRowHeight) + 1;

  const showRowsAt = (scrollOffset: number) => {
    const first = Math.floor(scrollOffset / treeRowHeight);
    const stepped = first - (first % step);
    if (stepped === firstVisible) return;
    // A jump would show an empty view until React finds the time.
    const isJump = Math.abs(stepped - firstVisible) > overscan;
    if (isJump) flushSync(() => setFirstVisible(stepped));
    else setFirstVisible(stepped);
  };

  // A list that got shorter is scrolled back by the browser.
  useLayoutEffect(() => {
    const last = Math.max(0, rowCount - visibleCount);
    if (firstVisible > last) setFirstVisible(last - (last % step));
  }, [rowCount, visibleCount, firstVisible]);

  return {
    start: Math.max(0, firstVisible - overscan),
    end: Math.min(rowCount, firstVisible + step + visibleCount + overscan),
    showRowsAt,
  };
}
