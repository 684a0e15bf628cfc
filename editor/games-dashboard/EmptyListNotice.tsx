import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

/** In place of a list without entries. */
export const EmptyListNotice = ({ children }: { children: ReactNode }) => (
  <Surface background="dark" variant="outlined" style={{ padding: 16, textAlign: 'center' }}>
    <Text noMargin>{children}</Text>
  </Surface>
);
