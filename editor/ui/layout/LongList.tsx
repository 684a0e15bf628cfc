import type { ReactNode } from 'react';
import { Records } from '../errors/RecordBoundary';
import { RenderWhenNearViewport } from './RenderWhenNearViewport';

const rowsAtOnce = 50;

interface LongListProps<Item> {
  items: readonly Item[];
  /** About how high a row is, in pixels. */
  rowHeight: number;
  renderRow: (item: Item) => ReactNode;
}

/** Any number of rows: those further down are mounted once they are scrolled near the visible area. */
export function LongList<Item>({ items, rowHeight, renderRow }: LongListProps<Item>) {
  const starts = Array.from({ length: Math.ceil(items.length / rowsAtOnce) }, (_, part) => part * rowsAtOnce);
  return starts.map((start) => {
    const part = items.slice(start, start + rowsAtOnce);
    return start === 0 ? (
      <Records key={start}>{part.map(renderRow)}</Records>
    ) : (
      <RenderWhenNearViewport key={start} placeholderHeight={part.length * rowHeight}>
        <Records>{part.map(renderRow)}</Records>
      </RenderWhenNearViewport>
    );
  });
}
