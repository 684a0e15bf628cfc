import { t } from '@foundation/i18n';
import MuiCircularProgress from '@mui/material/CircularProgress';
import type { CSSProperties } from 'react';

interface CircularProgressProps {
  size?: number;
  style?: CSSProperties;
  variant?: 'determinate' | 'indeterminate';
  value?: number;
  disableShrink?: boolean;
}

/** A circle that fills up without animation, or spins. */
export const CircularProgress = ({ variant = 'indeterminate', ...progressProps }: CircularProgressProps) => (
  <MuiCircularProgress
    color="secondary"
    aria-label={t('Progress')}
    variant={variant}
    {...progressProps}
    {...(variant === 'determinate' && { disableShrink: undefined })}
  />
);
