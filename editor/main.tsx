/** The entry point of the editor page: passes its parts to the bootstrap, which knows none of them. */
import { startEditorPage } from '@foundation/bootstrap/startEditorPage';
import { loadStoredPreferences } from '@foundation/preferences/storedPreferences';
import { getSavedThemeBackgroundColor } from '@ui/themes/getSavedThemeBackgroundColor';
import { Authentication } from './account/Authentication';

startEditorPage({
  createAuthentication: () => new Authentication(),
  loadDesktopRoot: () => import('./app-desktop/appRoot'),
  loadWebRoot: () => import('./app-web/appRoot'),
  // The default theme is dark: avoid a bright flash before it loads.
  getBackgroundColor: () => loadStoredPreferences() && getSavedThemeBackgroundColor(),
});
