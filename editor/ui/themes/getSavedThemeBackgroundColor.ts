import { loadStoredThemeName } from '@foundation/preferences/storedPreferences';
import { builtInThemes, defaultTheme } from './builtInThemes';

/**
 * The window's colour before anything is shown, so that the page doesn't flash in another one. This is part of the
 * entry script, so it must not import Material UI.
 */
export function getSavedThemeBackgroundColor(): string {
  const themeName = loadStoredThemeName();
  if (!themeName) return '#f0f0f0';
  const { varnothTheme } = builtInThemes.get(themeName) ?? defaultTheme;
  return varnothTheme.surface.window.backgroundColor;
}
