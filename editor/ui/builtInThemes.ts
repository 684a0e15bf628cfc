/*
 * Builds the full themes from their tones and offers them by name. Each entry joins a set of tones
 * with an identity, then passes through one of two builders: one leaves the controls as they are,
 * the other adds overrides for rounded ones. All themes are built once, when the module loads, and
 * the default is one of the same objects.
 */
import { blueDark } from './themes/blueDark';
import { buildTheme, type FullTheme } from './themes/buildTheme';
import { classicDark } from './themes/classicDark';
import { classicLight } from './themes/classicLight';
import { roundedControlsOverrides } from './themes/controlsOverrides';
import { deepBlue } from './themes/deepBlue';
import { makePalette } from './themes/makePalette';
import type { ThemeIdentity } from './themes/makeVarnothTheme';
import { moonDust } from './themes/moonDust';
import { nord } from './themes/nord';
import { oneDark } from './themes/oneDark';
import { rosePine } from './themes/rosePine';
import { solarizedDark } from './themes/solarizedDark';
import type { ThemeTones } from './themes/ThemeTones';
import { vacuum } from './themes/vacuum';

/**
 * The filter is a CSS value for icons; 'none' leaves them unchanged.
 */
const identity = (
  rootClassNameIdentifier: string,
  paletteType: ThemeIdentity['paletteType'],
  varnothIconsCSSFilter = 'none',
): ThemeIdentity => ({ rootClassNameIdentifier, paletteType, varnothIconsCSSFilter });

const angular = (tones: ThemeTones, names: ThemeIdentity) =>
  buildTheme({ styles: makePalette(tones), ...names });

/**
 * The palette type chooses which tones the controls get, so it has to agree with the tones: a
 * light palette marked 'dark' would get `surface.raised` for its buttons instead of `line.soft`.
 */
const rounded = (tones: ThemeTones, names: ThemeIdentity) =>
  buildTheme({
    styles: makePalette(tones),
    ...names,
    controlsOverrides: roundedControlsOverrides({
      // On light grounds, a button stands out by being darker.
      raised: names.paletteType === 'dark' ? tones.surface.raised : tones.line.soft,
      hover: names.paletteType === 'dark' ? tones.surface.overlay : tones.surface.selected,
      hairline: tones.line.soft,
      ink: tones.text.main,
    }),
  });

/** In the order in which the preferences offer them. */
const themes = {
  Vacuum: rounded(vacuum, identity('VacuumTheme', 'dark', 'saturate(70%)')),
  'Moon dust': rounded(moonDust, identity('MoonDustTheme', 'light', 'saturate(80%)')),
  'Classic Dark': angular(classicDark, identity('ClassicDarkTheme', 'dark')),
  'Classic Light': angular(classicLight, identity('ClassicLightTheme', 'light')),
  'Blue Dark': rounded(blueDark, identity('BlueDarkTheme', 'dark')),
  Nord: rounded(nord, identity('NordTheme', 'dark', 'saturate(70%)')),
  'Solarized Dark': rounded(solarizedDark, identity('SolarizedDarkTheme', 'dark', 'saturate(80%)')),
  'One Dark': rounded(oneDark, identity('OneDarkTheme', 'dark')),
  'Rosé Pine': rounded(rosePine, identity('RosePineTheme', 'dark', 'hue-rotate(20deg) saturate(70%)')),
  'Deep Blue': angular(deepBlue, identity('DeepBlueTheme', 'dark', 'hue-rotate(-10deg) saturate(50%)')),
};

/**
 * A Map keeps the order of insertion, so the order of the entries above is also the order of
 * iteration.
 */
export const builtInThemes: ReadonlyMap<string, FullTheme> = new Map(Object.entries(themes));

export const defaultThemeName = 'Vacuum';
/**
 * The name has the literal type 'Vacuum', so renaming that entry without this constant fails to
 * compile.
 */
export const defaultTheme: FullTheme = themes[defaultThemeName];
