import { readPreference } from '@foundation/preferences/preference';
import { loadStoredPreferences } from '@foundation/preferences/storedPreferences';
import { builtInThemes, defaultTheme } from './builtInThemes';
import { themePreferences } from './preferences';

/**
 * The window's colour before anything is shown, so that the page doesn't flash in another one. This is part of the
 * entry script, so it must not import Material UI.
 */
export function getSavedThemeBackgroundColor(): string {
  const stored = loadStoredPreferences();
  if (!stored) return '#f0f0f0';
  const themeName = readPreference(stored, themePreferences.themeName);
  const { varnothTheme } = builtInThemes.get(themeName) ?? defaultTheme;
  return varnothTheme.surface.window.backgroundColor;
}
