import type { ReactNode } from 'react';
import { CircularProgress } from './CircularProgress';

interface InlineLoaderProps {
  isLoading?: boolean;
  /** Keeps the place of the circle while nothing loads, so that the children don't jump. */
  reserveSpace?: boolean;
  children: ReactNode;
}

export const InlineLoader = ({ isLoading, reserveSpace, children }: InlineLoaderProps) => (
  <span style={{ flexShrink: 0 }}>
    {(isLoading || reserveSpace) && (
      <CircularProgress
        size={18}
        variant={isLoading ? 'indeterminate' : 'determinate'}
        style={{ marginRight: 8, verticalAlign: 'middle' }}
      />
    )}
    {children}
  </span>
);
