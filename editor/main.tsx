/** What the editor page runs: the parts that make it up, handed to the foundation, which knows none of them. */
import { startEditorPage } from '@foundation/bootstrap/startEditorPage';
import { loadStoredThemeName } from '@foundation/preferences/storedPreferences';
import { getSavedThemeBackgroundColor } from '@ui/themes/getSavedThemeBackgroundColor';
import { Authentication } from './account/Authentication';

startEditorPage({
  createAuthentication: () => new Authentication(),
  loadDesktopRoot: () => import('./app-desktop/appRoot'),
  loadWebRoot: () => import('./app-web/appRoot'),
  // Who has chosen none gets a dark theme, and should see no bright window before it.
  getBackgroundColor: () => loadStoredThemeName() && getSavedThemeBackgroundColor(),
});
