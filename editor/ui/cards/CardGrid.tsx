import type { ReactNode } from 'react';
import { Records } from '../errors/RecordBoundary';
import { cardWidgetMaxWidth } from '../layout/CardWidget';
import { useWindowSize } from '../window/useWindowSize';
import { cardGap, getColumnsFromWindowSize } from './cardColumns';

/** Cards in as many columns as the window has room for. */
export function CardGrid({ columns, children }: { columns?: number; children: ReactNode }) {
  const windowSize = useWindowSize();
  return (
    <div
      style={{
        display: 'grid',
        gridTemplateColumns: `repeat(${columns ?? getColumnsFromWindowSize(windowSize)}, minmax(0, ${cardWidgetMaxWidth}px))`,
        gap: cardGap,
        alignItems: 'stretch',
      }}
    >
      <Records>{children}</Records>
    </div>
  );
}
