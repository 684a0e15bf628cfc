import Drawer from '@mui/material/Drawer';
import type { ReactNode } from 'react';
import { useWindowSize } from '../window/useWindowSize';
import { Surface } from './Surface';

interface ResponsiveSideDrawerProps {
  open: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** A panel at the side, which slides over the page on small windows. */
export function ResponsiveSideDrawer({ open, onClose, children }: ResponsiveSideDrawerProps) {
  const { isMobile } = useWindowSize();
  if (isMobile)
    return (
      <Drawer
        open={open}
        onClose={onClose}
        anchor="right"
        keepMounted
        data-open={open || undefined}
        slotProps={{ paper: { style: { maxWidth: '80%' } } }}
      >
        {children}
      </Drawer>
    );
  // Closed, it is rendered already: opening it then takes no time.
  return (
    <Surface background="medium" style={{ display: open ? 'flex' : 'none', width: 250 }}>
      {children}
    </Surface>
  );
}
