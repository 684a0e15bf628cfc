import { startTransition, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { treeRowHeight } from './TreeRow';

/** Overscan: rows rendered beyond the visible ones on both sides. */
const overscan = 20;
/** The rows are re-rendered when the view moved by so many of them. */
const step = 8;
/** Milliseconds after opening or a jump until the rows around the visible ones are rendered, too. */
const restDelay = 100;
const typingPause = 400;

interface DrawnRows {
  first: number;
  before: number;
  after: number;
}

const onlyFrom = (first: number): DrawnRows => ({ first, before: 0, after: 0 });
const around = (row: number): DrawnRows => ({
  first: row - (row % step),
  before: overscan,
  after: step + overscan,
});

/** Virtualization: which rows of a long list are rendered. All rows have the same height. */
export function useRenderedRows(rowCount: number, height: number, searchText: string) {
  const [drawn, setDrawn] = useState(onlyFrom(0));
  const visibleCount = Math.ceil(height / treeRowHeight) + 1;

  // Each key of a search can replace all rows, so the overscan waits until the typing pauses.
  const [settledText, setSettledText] = useState(searchText);
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setSettledText(searchText)), typingPause);
    return () => clearTimeout(timer);
  }, [searchText]);
  const { before, after } =
    settledText === searchText ? drawn : { before: 0, after: Math.min(step, drawn.after) };
  const start = Math.max(0, drawn.first - before);
  const end = Math.min(rowCount, drawn.first + visibleCount + after);

  const restTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const drawLater = useCallback((rows: DrawnRows) => {
    restTimer.current = setTimeout(() => startTransition(() => setDrawn(rows)), restDelay);
  }, []);
  useEffect(() => {
    drawLater(around(0));
    return () => clearTimeout(restTimer.current);
  }, [drawLater]);

  const showRowsAt = (scrollOffset: number) => {
    const firstVisible = Math.floor(scrollOffset / treeRowHeight);
    const wanted = around(firstVisible);
    if (wanted.first === drawn.first && wanted.before === drawn.before) return;
    clearTimeout(restTimer.current);
    const isInView = firstVisible >= start && Math.min(rowCount, firstVisible + visibleCount) <= end;
    if (isInView) return setDrawn(wanted);
    // A jump would show an empty view until React renders. Visible rows come first: there is no time for overscan while
    // the scrollbar is dragged.
    flushSync(() => setDrawn(onlyFrom(firstVisible)));
    drawLater(wanted);
  };

  // A list that got shorter is scrolled back by the browser.
  useLayoutEffect(() => {
    const last = Math.max(0, rowCount - visibleCount + 1);
    if (drawn.first > last) setDrawn(around(last));
  }, [rowCount, visibleCount, drawn]);

  return { start, end, showRowsAt };
}
