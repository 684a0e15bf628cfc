import { Fragment, type ReactNode } from 'react';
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
    const rows = part.map(renderRow);
    return start === 0 ? (
      <Fragment key={start}>{rows}</Fragment>
    ) : (
      <RenderWhenNearViewport key={start} placeholderHeight={part.length * rowHeight}>
        {rows}
      </RenderWhenNearViewport>
    );
  });
}
