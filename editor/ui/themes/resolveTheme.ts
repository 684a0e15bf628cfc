import { memoizeLatest } from '@foundation/memoizeLatest';
import { createTheme, type Theme } from '@mui/material/styles';
import { builtInThemes, defaultTheme, defaultThemeName } from './builtInThemes';
import type { FullTheme } from './internal/buildTheme';
import {
  mobileTypographyOverrides,
  rightToLeftLanguages,
  rightToLeftOverrides,
} from './internal/controlsOverrides';
import type { ThemePalette } from './internal/makePalette';
import type { VarnothTheme } from './internal/makeVarnothTheme';

interface ThemeChoice {
  themeName: string;
  /** A locale code, such as "en". */
  language: string;
  isMobile: boolean;
}

export interface ResolvedTheme {
  varnothTheme: VarnothTheme;
  controlsTheme: Theme;
  styles: ThemePalette;
}

/** The window and its panes share the theme. Material UI merges everything after the first argument into the finished one. */
const makeControlsTheme = memoizeLatest((theme: FullTheme, isMobile: boolean, isRightToLeft: boolean) =>
  createTheme(
    theme.controlsThemeOptions,
    isMobile ? mobileTypographyOverrides : {},
    isRightToLeft ? rightToLeftOverrides : {},
  ),
);

export function resolveTheme({ themeName, language, isMobile }: ThemeChoice): ResolvedTheme {
  const chosen = builtInThemes.get(themeName);
  if (!chosen) console.warn(`Theme '${themeName}' is unavailable; '${defaultThemeName}' is used`);
  const theme = chosen ?? defaultTheme;
  const controlsTheme = makeControlsTheme(theme, isMobile, rightToLeftLanguages.includes(language));
  return { varnothTheme: theme.varnothTheme, controlsTheme, styles: theme.styles };
}
