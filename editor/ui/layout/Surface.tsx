/*
 * A Material UI Paper whose background is a named shade of the current theme.
 */
import Paper from '@mui/material/Paper';
import { type CSSProperties, type ReactNode, type Ref, useContext } from 'react';
import { UiThemeContext, type VarnothTheme } from '../themes/UiThemeContext';

export type SurfaceBackground = 'dark' | 'medium' | 'light';

/**
 * A theme without the requested shade falls back to its light one, so light is the shade that a
 * theme has to define.
 */
export const getSurfaceBackgroundColor = ({ paper }: VarnothTheme, background: SurfaceBackground): string =>
  paper.backgroundColor[background] ?? paper.backgroundColor.light;

interface SurfaceProps {
  id?: string;
  ref?: Ref<HTMLDivElement>;
  children?: ReactNode;
  background: SurfaceBackground;
  elevation?: number;
  variant?: 'elevation' | 'outlined';
  style?: CSSProperties;
  square?: boolean;
}

/**
 * An outlined surface passes no elevation on. The caller's style is spread last, so a
 * backgroundColor in it wins over the theme's.
 */
export function Surface({
  background,
  elevation = 0,
  variant,
  square = false,
  style,
  ...paperProps
}: SurfaceProps) {
  const backgroundColor = getSurfaceBackgroundColor(useContext(UiThemeContext), background);
  return (
    <Paper
      {...paperProps}
      square={square}
      variant={variant}
      elevation={variant === 'outlined' ? undefined : elevation}
      style={{ backgroundColor, ...style }}
    />
  );
}
