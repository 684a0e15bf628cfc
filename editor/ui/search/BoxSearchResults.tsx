import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { RecordBoundary } from '../errors/RecordBoundary';
import { type ElementSize, useElementSize } from '../layout/useElementSize';
import { NoResult, type ResultsProps, ResultsState } from './internal/ResultsState';

interface GridProps<Item> {
  renderSearchItem: (item: Item, size: number, index: number) => ReactNode;
  /** Between boxes, in pixels. */
  spacing: number;
  /** The preferred width of a box. */
  baseSize: number;
}

interface BoxSearchResultsProps<Item> extends ResultsProps<Item>, GridProps<Item> {
  noResultPlaceholder?: ReactNode;
  /**
   * As high as all its rows: something around it scrolls. Only for a page of results, as all are rendered: that is faster
   * than to find out which of them are in view.
   */
  noScroll?: boolean;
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
export function BoxSearchResults<Item>({
  noResultPlaceholder,
  noScroll,
  ...props
}: BoxSearchResultsProps<Item>) {
  const Results = noScroll ? PlainGrid : MeasuredGrid;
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
      renderResults={(items) => <Results {...props} items={items} />}
    />
  );
}

interface GridOfItemsProps<Item> extends GridProps<Item> {
  items: Item[];
}

const Squares = styled('div')({ display: 'grid', '& > div': { minWidth: 0, aspectRatio: 1 } });

const PlainGrid = <Item,>({ items, spacing, baseSize, renderSearchItem }: GridOfItemsProps<Item>) => (
  <Squares
    style={{
      gridTemplateColumns: `repeat(auto-fill, minmax(${baseSize - spacing}px, 1fr))`,
      gap: spacing,
      padding: spacing / 2,
    }}
  >
    {items.map((item, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a new search changes what the boxes show, rather than to make others
      <div key={index}>
        <RecordBoundary>{renderSearchItem(item, baseSize - spacing, index)}</RecordBoundary>
      </div>
    ))}
  </Squares>
);

function MeasuredGrid<Item>(props: GridOfItemsProps<Item>) {
  const [measuredRef, size] = useElementSize();
  return (
    <div ref={measuredRef} style={{ flex: 1, minHeight: 0, minWidth: 0, height: '100%' }}>
      {size && <VirtualizedGrid {...props} size={size} />}
    </div>
  );
}

function VirtualizedGrid<Item>({
  items,
  size,
  spacing,
  baseSize,
  renderSearchItem,
}: GridOfItemsProps<Item> & { size: ElementSize }) {
  const { columns, cellSize, rows } = layOutBoxes(size.width - scrollbarWidth, baseSize, items.length);
  const grid = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: rows,
    getScrollElement: () => grid.current,
    estimateSize: () => cellSize,
    overscan: 2,
  });
  useLayoutEffect(() => virtualizer.measure(), [virtualizer, cellSize]);

  return (
    <div ref={grid} style={{ height: size.height, overflow: 'hidden auto' }}>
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
                <RecordBoundary>{renderSearchItem(item, cellSize - spacing, index)}</RecordBoundary>
              </div>
            );
          }),
        )}
      </div>
    </div>
  );
}
