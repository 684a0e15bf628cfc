import type { ControlsOverrides } from './internal/baseControlsOverrides';
import { blueDark } from './internal/blueDark';
import { buildTheme, type FullTheme } from './internal/buildTheme';
import { classicDark } from './internal/classicDark';
import { classicLight } from './internal/classicLight';
import { roundedControlsOverrides } from './internal/controlsOverrides';
import { deepBlue } from './internal/deepBlue';
import { makePalette } from './internal/makePalette';
import type { ThemeIdentity } from './internal/makeVarnothTheme';
import { moonDust } from './internal/moonDust';
import { nord } from './internal/nord';
import { oneDark } from './internal/oneDark';
import { rosePine } from './internal/rosePine';
import { solarizedDark } from './internal/solarizedDark';
import type { ThemeTones } from './internal/ThemeTones';
import { vacuum } from './internal/vacuum';

const identity = (
  rootClassNameIdentifier: string,
  paletteType: ThemeIdentity['paletteType'],
  varnothIconsCSSFilter = 'none',
): ThemeIdentity => ({ rootClassNameIdentifier, paletteType, varnothIconsCSSFilter });

const angular = (tones: ThemeTones, names: ThemeIdentity, controlsOverrides?: ControlsOverrides) =>
  buildTheme({ styles: makePalette(tones), ...names, controlsOverrides });

/** Outlines in the color of the text are too loud on white. */
const greyOutlines = ({ line }: ThemeTones): ControlsOverrides => ({
  components: {
    MuiButton: {
      styleOverrides: { root: { '&.MuiButton-outlined:not(.Mui-disabled)': { borderColor: line.strong } } },
    },
  },
});

const rounded = (tones: ThemeTones, names: ThemeIdentity) =>
  buildTheme({
    styles: makePalette(tones),
    ...names,
    controlsOverrides: roundedControlsOverrides({
      // On light backgrounds, a button stands out by being darker.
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
  'Classic Light': angular(classicLight, identity('ClassicLightTheme', 'light'), greyOutlines(classicLight)),
  'Blue Dark': rounded(blueDark, identity('BlueDarkTheme', 'dark')),
  Nord: rounded(nord, identity('NordTheme', 'dark', 'saturate(70%)')),
  'Solarized Dark': rounded(solarizedDark, identity('SolarizedDarkTheme', 'dark', 'saturate(80%)')),
  'One Dark': rounded(oneDark, identity('OneDarkTheme', 'dark')),
  'Rosé Pine': rounded(rosePine, identity('RosePineTheme', 'dark', 'hue-rotate(20deg) saturate(70%)')),
  'Deep Blue': angular(deepBlue, identity('DeepBlueTheme', 'dark', 'hue-rotate(-10deg) saturate(50%)')),
};

export const builtInThemes: ReadonlyMap<string, FullTheme> = new Map(Object.entries(themes));

export const defaultThemeName = 'Vacuum';
export const defaultTheme: FullTheme = themes[defaultThemeName];
