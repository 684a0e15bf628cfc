import type { ReactNode } from 'react';
import { Text } from '../text/Text';

/** A named part of a section of the gallery. */
export const Example = ({ title, children }: { title: string; children: ReactNode }) => (
  <section style={{ marginBottom: 20 }}>
    <Text size="body-small" color="secondary">
      {title}
    </Text>
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 12, alignItems: 'center' }}>{children}</div>
  </section>
);
