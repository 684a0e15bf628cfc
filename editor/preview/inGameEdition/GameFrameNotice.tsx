import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

/** A text over the game, above its own notices. */
export const GameFrameNotice = ({ children }: { children: ReactNode }) => (
  <div
    style={{
      position: 'absolute',
      inset: 'auto 0 100px',
      display: 'flex',
      justifyContent: 'center',
      pointerEvents: 'none',
    }}
  >
    <Surface background="dark" style={{ padding: '0 12px' }}>
      <Text>{children}</Text>
    </Surface>
  </div>
);
