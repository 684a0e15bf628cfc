import { t } from '@foundation/i18n';
import MuiLinearProgress from '@mui/material/LinearProgress';
import { type CSSProperties, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface LinearProgressProps {
  variant?: 'determinate' | 'indeterminate';
  /** From 0 to 100. */
  value?: number;
  color?: 'success';
  barColor?: string;
  trackColor?: string;
  style?: CSSProperties;
}

export function LinearProgress({
  color,
  barColor,
  trackColor,
  style,
  ...progressProps
}: LinearProgressProps) {
  const { paper, palette, statusIndicator } = useContext(UiThemeContext);
  const backgroundColor = barColor ?? (color === 'success' ? statusIndicator.success : palette.secondary);
  return (
    <MuiLinearProgress
      color="secondary"
      aria-label={t('Progress')}
      {...progressProps}
      // Fills a row. With a basis of 0, as in "flex: 1", it would have no height in a column.
      style={{ flex: '1 0 auto', backgroundColor: trackColor ?? paper.backgroundColor.light, ...style }}
      sx={{
        '& .MuiLinearProgress-bar': {
          backgroundColor,
          ...(progressProps.variant === 'determinate' && { transition: 'none' }),
        },
      }}
    />
  );
}
