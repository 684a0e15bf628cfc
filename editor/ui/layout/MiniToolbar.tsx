import type { CSSProperties, ReactNode } from 'react';
import { Text } from '../text/Text';

interface MiniToolbarProps {
  justifyContent?: CSSProperties['justifyContent'];
  noPadding?: boolean;
  children: ReactNode;
}

export const MiniToolbar = ({ justifyContent, noPadding, children }: MiniToolbarProps) => (
  <div
    style={{
      display: 'flex',
      alignItems: 'center',
      height: 32,
      padding: noPadding ? 0 : '0 8px',
      justifyContent,
    }}
  >
    {children}
  </div>
);

export const MiniToolbarText = ({ firstChild, children }: { firstChild?: boolean; children: ReactNode }) => (
  <Text noShrink style={{ marginRight: 4, marginLeft: firstChild ? undefined : 4 }}>
    {children}
  </Text>
);
