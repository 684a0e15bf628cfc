import Badge from '@mui/material/Badge';
import { type ReactNode, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface DotBadgeProps {
  children: ReactNode;
  invisible?: boolean;
  overlap?: 'circle' | 'rectangle';
  color?: 'secondary' | 'success' | 'neutral' | 'error';
}

/** Puts a dot on the top right corner of its child. */
export function DotBadge({ children, invisible, overlap, color = 'secondary' }: DotBadgeProps) {
  const { palette, message, text } = useContext(UiThemeContext);
  const colors = {
    secondary: palette.secondary,
    success: message.valid,
    neutral: text.color.primary,
    error: message.error,
  };
  return (
    <Badge
      variant="dot"
      overlap={overlap === 'circle' ? 'circular' : 'rectangular'}
      invisible={invisible}
      slotProps={{ badge: { style: { backgroundColor: colors[color] } } }}
    >
      {children}
    </Badge>
  );
}
