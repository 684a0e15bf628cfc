/*
 * A dense Material UI list that renders as a div, so its rows needn't be li elements.
 */
import MuiList from '@mui/material/List';
import type { CSSProperties, ReactNode } from 'react';

interface ListProps {
  /** Keeps the rows apart. */
  useGap?: boolean;
  style?: CSSProperties;
  children: ReactNode;
}

/**
 * style is spread last, so it can override the flex column that useGap sets up.
 */
export const List = ({ useGap, style, children }: ListProps) => (
  <MuiList
    component="div"
    dense
    style={{
      ...(useGap && { display: 'flex', flexDirection: 'column', alignItems: 'flex-start', gap: 10 }),
      ...style,
    }}
  >
    {children}
  </MuiList>
);
