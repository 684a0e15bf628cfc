import { t } from '@foundation/i18n';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { findScrollingAncestor } from '../layout/findScrollingAncestor';
import { type ElementSize, useElementSize } from '../layout/useElementSize';
import { NoResult, type ResultsProps, ResultsState } from './internal/ResultsState';

interface GridProps<Item> {
  renderSearchItem: (item: Item, size: number, index: number) => ReactNode;
  /** Between boxes, in pixels. */
  spacing: number;
  /** The preferred width of a box. */
  baseSize: number;
  /** As high as all its rows: something around it scrolls. */
  noScroll?: boolean;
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
  const { spacing, noScroll = false, renderSearchItem } = props;
  const { columns, cellSize, rows } = layOutBoxes(
    noScroll ? size.width : size.width - scrollbarWidth,
    props.baseSize,
    items.length,
  );
  const grid = useRef<HTMLDivElement>(null);
  const scroller = useRef<Element>(null);
  const getScroller = () => {
    if (grid.current) scroller.current ??= noScroll ? findScrollingAncestor(grid.current) : grid.current;
    return scroller.current;
  };
  /** How much of what scrolls is above the grid. */
  const [scrollMargin, setScrollMargin] = useState(0);
  useLayoutEffect(() => {
    const element = getScroller();
    if (!noScroll || !element || !grid.current) return;
    const distance = grid.current.getBoundingClientRect().top - element.getBoundingClientRect().top;
    setScrollMargin(Math.round(distance + element.scrollTop));
  });
  const virtualizer = useVirtualizer({
    count: rows,
    getScrollElement: getScroller,
    estimateSize: () => cellSize,
    overscan: 2,
    scrollMargin,
  });
  useLayoutEffect(() => virtualizer.measure(), [virtualizer, cellSize]);

  return (
    <div ref={grid} style={noScroll ? undefined : { height: size.height, overflow: 'hidden auto' }}>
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
                  top: row.start - scrollMargin,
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
