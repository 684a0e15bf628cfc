import { createTheme, type Theme } from '@mui/material/styles';
import { builtInThemes, defaultTheme, defaultThemeName } from './builtInThemes';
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

export function resolveTheme({ themeName, language, isMobile }: ThemeChoice): ResolvedTheme {
  const chosen = builtInThemes.get(themeName);
  if (!chosen) console.warn(`Theme '${themeName}' is unavailable; '${defaultThemeName}' is used`);
  const { varnothTheme, controlsThemeOptions, styles } = chosen ?? defaultTheme;
  // Material UI merges everything after the first argument into the finished theme.
  const controlsTheme = createTheme(
    controlsThemeOptions,
    isMobile ? mobileTypographyOverrides : {},
    rightToLeftLanguages.includes(language) ? rightToLeftOverrides : {},
  );
  return { varnothTheme, controlsTheme, styles };
}
