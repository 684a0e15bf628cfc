import { Surface } from '@ui/layout/Surface';
import type { ReactNode } from 'react';
import { ButtonRow } from '../PanelSection';

interface EconomyCardProps {
  id?: string;
  children: ReactNode;
  /** At the right; below the text where there is no room. */
  actions?: ReactNode;
}

/** One entry of the economy, with what can be done to it. */
export const EconomyCard = ({ id, children, actions }: EconomyCardProps) => (
  <Surface
    id={id}
    background="medium"
    variant="outlined"
    style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8, padding: '8px 12px' }}
  >
    <div style={{ flex: '1 1 240px', minWidth: 0, overflowWrap: 'anywhere' }}>{children}</div>
    {actions && <ButtonRow>{actions}</ButtonRow>}
  </Surface>
);
