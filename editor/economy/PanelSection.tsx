import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

interface StackProps {
  id?: string;
  /** Between the parts of a panel. */
  isLoose?: boolean;
  children: ReactNode;
}

/** A column whose spacing also reaches what is inside of fragments. */
export const Stack = ({ id, isLoose, children }: StackProps) => (
  <div
    id={id}
    style={{ display: 'flex', flexDirection: 'column', alignItems: 'stretch', gap: isLoose ? 24 : 8 }}
  >
    {children}
  </div>
);

/** Buttons side by side, in as many rows as they need. */
export const ButtonRow = ({ children }: { children: ReactNode }) => (
  <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>{children}</div>
);

/** A part of a panel, with its title. */
export const PanelSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <Stack>
    <Text noMargin size="block-title">
      {title}
    </Text>
    {children}
  </Stack>
);
