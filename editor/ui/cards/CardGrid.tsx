import type { ReactNode } from 'react';
import { useWindowSize } from '../window/useWindowSize';
import { cardGap, getColumnsFromWindowSize, widestCardGrid } from './cardColumns';

/** Cards in as many columns as the window has room for. */
export function CardGrid({ columns, children }: { columns?: number; children: ReactNode }) {
  const windowSize = useWindowSize();
  return (
    <div
      style={{
        display: 'grid',
        gridTemplateColumns: `repeat(${columns ?? getColumnsFromWindowSize(windowSize)}, minmax(0, 1fr))`,
        gap: cardGap,
        alignItems: 'stretch',
        maxWidth: widestCardGrid,
      }}
    >
      {children}
    </div>
  );
}
