import { t } from '@foundation/i18n';
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { RecordBoundary } from '../errors/RecordBoundary';
import { useElementSize } from '../layout/useElementSize';
import { NoResult, type ResultsProps, ResultsState } from './internal/ResultsState';

interface RowsProps<Item> {
  getSearchItemUniqueId: (item: Item) => string;
  /** A row that knows its height may say so; otherwise it is measured. */
  renderSearchItem: (item: Item, onHeightComputed: (height: number) => void) => ReactNode;
  disableAutoTranslate?: boolean;
}

/** Results as a virtualized list of rows with variable heights. */
export const ListSearchResults = <Item,>(props: ResultsProps<Item> & RowsProps<Item>) => (
  <ResultsState
    {...props}
    scope="list-search-result"
    noResultPlaceholder={
      <NoResult>
        {t('No results returned for your search. Try something else or typing at least 2 characters.')}
      </NoResult>
    }
    renderResults={(items) => <Rows {...props} items={items} />}
  />
);

function Rows<Item>(props: RowsProps<Item> & { items: Item[] }) {
  const { items, getSearchItemUniqueId, renderSearchItem } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const [measuredRef, size] = useElementSize();
  const virtualizer = useVirtualizer({
    count: items.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => 90,
    getItemKey: (index) => getSearchItemUniqueId(items[index]!),
    overscan: 25,
  });
  // Text wraps differently at a new width, so the cached heights are stale.
  useLayoutEffect(() => {
    virtualizer.measure();
    for (const row of virtualizer.elementsCache.values()) virtualizer.measureElement(row);
  }, [virtualizer, size?.width]);

  return (
    <div
      ref={scroller}
      className={props.disableAutoTranslate ? 'notranslate' : undefined}
      style={{ flex: 1, minHeight: 0, height: '100%', overflowY: 'auto' }}
    >
      <div ref={measuredRef} style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map((row) => (
          <div
            key={row.key}
            ref={virtualizer.measureElement}
            data-index={row.index}
            style={{ position: 'absolute', top: row.start, left: 0, width: '100%' }}
          >
            <RecordBoundary>
              {renderSearchItem(items[row.index]!, (height) => virtualizer.resizeItem(row.index, height))}
            </RecordBoundary>
          </div>
        ))}
      </div>
    </div>
  );
}
