import type { ReactNode } from 'react';
import { Surface } from './Surface';

interface BackgroundSurfaceProps {
  children?: ReactNode;
  noFullHeight?: boolean;
  width?: number;
  noExpand?: boolean;
  maxWidth?: boolean;
}

/** The ground of a panel. */
export const BackgroundSurface = (props: BackgroundSurfaceProps) => (
  <Surface
    square
    background="dark"
    style={{
      display: 'flex',
      flexDirection: 'column',
      minWidth: 0,
      height: props.noFullHeight ? undefined : '100%',
      width: props.width,
      flex: props.noExpand ? undefined : 1,
      maxWidth: props.maxWidth ? '100%' : undefined,
    }}
  >
    {props.children}
  </Surface>
);
