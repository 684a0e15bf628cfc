import { t } from '@foundation/i18n';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { type ElementSize, useElementSize } from '../layout/useElementSize';
import { NoResult, type ResultsProps, ResultsState } from './internal/ResultsState';

export interface BoxSearchResultsHandle {
  getScrollPosition: () => number;
  scrollToPosition: (position: number) => void;
}

interface GridProps<Item> {
  renderSearchItem: (item: Item, size: number, index: number) => ReactNode;
  /** Between boxes, in pixels. */
  spacing: number;
  /** The preferred width of a box. */
  baseSize: number;
  /** As high as all its rows: something around it scrolls. */
  noScroll?: boolean;
  ref?: Ref<BoxSearchResultsHandle>;
}

interface BoxSearchResultsProps<Item> extends ResultsProps<Item>, GridProps<Item> {
  noResultPlaceholder?: ReactNode;
}

/** The most that it takes of the boxes' room, in pixels. */
const scrollbarWidth = 12;

/** How boxes fill a width. */
function layOutBoxes(width: number, baseSize: number, count: number) {
  const columns = Math.max(Math.floor((width - 5) / baseSize), 1);
  const cellSize = Math.max(Math.floor(width / columns), 30);
  return { columns, cellSize, rows: Math.max(1, Math.ceil(count / columns)) };
}

/** Results as a virtualized grid of square boxes. */
export function BoxSearchResults<Item>({ noResultPlaceholder, ...props }: BoxSearchResultsProps<Item>) {
  const [measuredRef, size] = useElementSize();
  return (
    <ResultsState
      {...props}
      scope="box-search-result"
      noResultPlaceholder={
        noResultPlaceholder ?? (
          <NoResult>
            {t(
              'No results returned for your search. Try something else, browse the categories or create your object from scratch!',
            )}
          </NoResult>
        )
      }
      renderResults={(items) => (
        <div
          ref={measuredRef}
          style={{ flex: 1, minHeight: 0, minWidth: 0, height: props.noScroll ? undefined : '100%' }}
        >
          {size && <Grid {...props} items={items} size={size} />}
        </div>
      )}
    />
  );
}

function Grid<Item>({ items, size, ...props }: GridProps<Item> & { items: Item[]; size: ElementSize }) {
  const { spacing, noScroll, renderSearchItem } = props;
  const { columns, cellSize, rows } = layOutBoxes(
    noScroll ? size.width : size.width - scrollbarWidth,
    props.baseSize,
    items.length,
  );
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: rows,
    getScrollElement: () => scroller.current,
    estimateSize: () => cellSize,
    overscan: 2,
  });
  useLayoutEffect(() => virtualizer.measure(), [virtualizer, cellSize]);
  useImperativeHandle(props.ref, () => ({
    getScrollPosition: () => scroller.current?.scrollTop ?? 0,
    scrollToPosition: (position) => scroller.current?.scrollTo({ top: position }),
  }));

  return (
    <div
      ref={scroller}
      style={{
        height: noScroll ? rows * cellSize : size.height,
        overflowX: 'hidden',
        overflowY: noScroll ? 'hidden' : 'auto',
      }}
    >
      <div style={{ position: 'relative', height: rows * cellSize }}>
        {virtualizer.getVirtualItems().flatMap((row) =>
          items.slice(row.index * columns, (row.index + 1) * columns).map((item, column) => {
            const index = row.index * columns + column;
            return (
              <div
                key={index}
                style={{
                  position: 'absolute',
                  boxSizing: 'border-box',
                  top: row.start,
                  left: column * cellSize,
                  width: cellSize,
                  height: cellSize,
                  padding: spacing / 2,
                }}
              >
                {renderSearchItem(item, cellSize - spacing, index)}
              </div>
            );
          }),
        )}
      </div>
    </div>
  );
}
