/*
 * Renders a scrolling list box whose rows are placed by a virtualizer, with the look of each row
 * left to the caller. The focus stays on the list itself, and clicks and arrow keys report a url
 * to the parent. When the new selection comes back through the props, an effect scrolls it into
 * view.
 */
import type { StoreResource } from '@editor/services/asset';
import { styled } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { type ReactNode, useEffect, useRef } from 'react';
import type { ResourcesProps } from './ResourceStore';

/**
 * Rows are positioned absolutely, at the offsets that the virtualizer computes. The gap between
 * them is the bottom padding inside the row's height: a row of 66 pixels holds a card of 60.
 */
const Scroller = styled('div')({
  flex: 1,
  minWidth: 0,
  minHeight: 0,
  overflowY: 'auto',
  scrollbarGutter: 'stable',
  '& .row': {
    boxSizing: 'border-box',
    position: 'absolute',
    left: 0,
    width: '100%',
    padding: '0 0 6px',
  },
  '& .row > div': {
    boxSizing: 'border-box',
    height: '100%',
    overflow: 'hidden',
    borderRadius: 6,
    border: '1px solid transparent',
    backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
  },
  '& .row[aria-selected="true"] > div': { borderColor: 'var(--theme-secondary-color)' },
  '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: -2 },
});

interface ResourceRowsProps extends ResourcesProps {
  label: string;
  /**
   * In pixels, with the gap included. Rows aren't measured, so content that needs more is cut off.
   */
  rowHeight: number;
  /** In place of an empty list. */
  empty: ReactNode;
  renderRow(resource: StoreResource): ReactNode;
}

/** A list of resources, of which only the rows near the view are rendered. The selected row stays in view. */
export function ResourceRows({ resources, selectedUrl, onSelect, rowHeight, ...props }: ResourceRowsProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: resources.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => rowHeight,
    overscan: 10,
  });
  const selectedIndex = resources.findIndex(({ url }) => url === selectedUrl);
  useEffect(() => {
    // With "auto" the list moves only if the row is out of view, so a click on a visible row
    // doesn't make it jump.
    if (selectedIndex >= 0) virtualizer.scrollToIndex(selectedIndex, { align: 'auto' });
  }, [selectedIndex, virtualizer]);

  // Has to stay below the hooks, which React needs in the same order at every render.
  if (resources.length === 0) return <CenteredEmptyMessage>{props.empty}</CenteredEmptyMessage>;
  return (
    <Scroller
      ref={scroller}
      role="listbox"
      aria-label={props.label}
      tabIndex={0}
      onKeyDown={(event) => {
        const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
        // Without a selection the index is -1, and both arrows give 0, the first row. Past the
        // last row there is no resource, and other keys have no step, so neither does anything.
        const next = step && resources[Math.max(0, selectedIndex + step)];
        if (!next) return;
        // Otherwise the browser would scroll the list as well.
        event.preventDefault();
        onSelect(next.url);
      }}
    >
      <div style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ index, start }) => {
          const resource = resources[index]!;
          return (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the list has the focus, and the arrow keys select
            // biome-ignore lint/a11y/useFocusableInteractive: the same
            <div
              key={resource.url}
              className="row"
              role="option"
              aria-selected={index === selectedIndex}
              style={{ top: start, height: rowHeight }}
              onClick={() => onSelect(resource.url)}
            >
              <div>{props.renderRow(resource)}</div>
            </div>
          );
        })}
      </div>
    </Scroller>
  );
}
