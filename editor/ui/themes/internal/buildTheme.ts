import type { ThemeOptions } from '@mui/material/styles';
import deepmerge from '@mui/utils/deepmerge';
import { buildBaseControlsOverrides, type ControlsOverrides } from './baseControlsOverrides';
import { darken, lighten } from './color';
import type { ThemePalette } from './makePalette';
import { makeVarnothTheme, type ThemeIdentity, type VarnothTheme } from './makeVarnothTheme';

interface ThemeDescription extends ThemeIdentity {
  styles: ThemePalette;
  controlsOverrides?: ControlsOverrides;
}

/** The two halves of a theme, and the palette that both were made from. */
export interface FullTheme {
  varnothTheme: VarnothTheme;
  readonly controlsThemeOptions: ThemeOptions;
  styles: ThemePalette;
}

declare module '@mui/material/styles' {
  interface TypeBackground {
    alternate: string;
  }
  interface TypeText {
    hint: string;
  }
}

const groups = ['Primary', 'Secondary', 'Success', 'Info', 'Warning', 'Error'] as const;

/** A palette without shades of its own gives only the first two groups: the kit has defaults for the others. */
function colorGroups(styles: ThemePalette) {
  const withShades = Boolean(styles.ThemePrimaryDark);
  return Object.fromEntries(
    (withShades ? groups : groups.slice(0, 2)).map((group) => {
      const main = styles[`Theme${group}Color`];
      const light = withShades ? styles[`Theme${group}Light`] : lighten(main, 0.05);
      const dark = withShades ? styles[`Theme${group}Dark`] : darken(main, 0.05);
      return [
        group.toLowerCase(),
        { light, main, dark, contrastText: styles[`Theme${group}TextContrastColor`] },
      ];
    }),
  );
}

/** The options of the controls are only made for the theme in use: merging them takes longer than all the rest. */
export function buildTheme({ styles, controlsOverrides = {}, ...identity }: ThemeDescription): FullTheme {
  return {
    varnothTheme: makeVarnothTheme(styles, identity),
    get controlsThemeOptions() {
      return deepmerge(
        deepmerge(makePaletteOptions(styles, identity), buildBaseControlsOverrides(styles)),
        controlsOverrides,
      );
    },
    styles,
  };
}

const makePaletteOptions = (styles: ThemePalette, { paletteType }: ThemeIdentity): ThemeOptions => ({
  typography: { fontFamily: styles.VarnothModernFontFamily },
  palette: {
    mode: paletteType,
    common: { black: styles.ThemePaletteBlack, white: styles.ThemePaletteWhite },
    background: {
      paper: styles.ThemeSurfaceCanvasBackgroundColor,
      default: styles.ThemeSurfaceWindowBackgroundColor,
      alternate: styles.ThemeSurfaceAlternateCanvasBackgroundColor,
    },
    text: {
      primary: styles.ThemeTextDefaultColor,
      secondary: styles.ThemeTextSecondaryColor,
      disabled: styles.ThemeTextDisabledColor,
      hint: styles.ThemeTextSecondaryColor,
    },
    divider: styles.ThemeToolbarSeparatorColor,
    ...colorGroups(styles),
  },
  focusVisible: { outlineColor: styles.ThemeSecondaryColor },
});
