import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import type { ReactNode } from 'react';
import { Surface } from '../layout/Surface';

interface BlockingOverlayProps {
  /** Turned into data attributes. */
  data?: Record<string, string>;
  showOnTop?: boolean;
  children: ReactNode;
}

/** Covers its positioned parent, so that nothing beneath can be clicked. */
export const BlockingOverlay = ({ data, showOnTop, children }: BlockingOverlayProps) => (
  <div
    {...dataObjectToProps(data)}
    style={{
      position: 'absolute',
      inset: 0,
      display: 'flex',
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: 'rgba(0,0,0,0.5)',
      pointerEvents: 'all',
      zIndex: showOnTop ? 9999 : undefined,
    }}
  >
    <Surface
      background="dark"
      elevation={3}
      style={{
        boxSizing: 'border-box',
        padding: 10,
        width: '100%',
        maxWidth: 600,
        // The parent may be a low panel.
        maxHeight: '100%',
        overflowY: 'auto',
      }}
    >
      {children}
    </Surface>
  </div>
);
