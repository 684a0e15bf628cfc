import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** The caption of a part of a list. */
export const Subheader = ({ children }: { children?: ReactNode }) =>
  children ? (
    <Typography variant="overline" component="div" style={{ paddingLeft: 8 }}>
      {children}
    </Typography>
  ) : null;
