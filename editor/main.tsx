/** What the editor page runs: the parts that make it up, handed to the foundation, which knows none of them. */
import { startEditorPage } from '@foundation/bootstrap/startEditorPage';
import { getSavedThemeBackgroundColor } from '@ui/getSavedThemeBackgroundColor';
import { Authentication } from './account/Authentication';

startEditorPage({
  createAuthentication: () => new Authentication(),
  loadDesktopRoot: () => import('./app-desktop/appRoot'),
  loadWebRoot: () => import('./app-web/appRoot'),
  getBackgroundColor: getSavedThemeBackgroundColor,
});
