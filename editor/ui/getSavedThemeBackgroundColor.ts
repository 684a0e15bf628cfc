import { loadStoredPreferences } from '@foundation/preferences/storedPreferences';
import { resolveTheme } from './resolveTheme';

/** The window's colour before anything is shown, so that the page doesn't flash in another one. */
export function getSavedThemeBackgroundColor(): string {
  try {
    const themeName = loadStoredPreferences()?.themeName;
    if (themeName)
      return resolveTheme({ themeName, language: 'en', isMobile: true }).varnothTheme.surface.window
        .backgroundColor;
  } catch (error) {
    console.warn('Unable to read the colour of the saved theme:', error);
  }
  return '#f0f0f0';
}
