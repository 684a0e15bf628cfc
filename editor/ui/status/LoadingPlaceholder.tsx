import type { CSSProperties } from 'react';
import { CircularProgress } from './CircularProgress';

/** Fills its place while the content loads. */
export const LoadingPlaceholder = ({ size = 40, style }: { size?: number; style?: CSSProperties }) => (
  <div
    style={{
      display: 'flex',
      flex: 1,
      justifyContent: 'center',
      alignItems: 'center',
      padding: 10,
      ...style,
    }}
  >
    <CircularProgress size={size} />
  </div>
);
