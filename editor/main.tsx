/** What the editor page runs: it names the application's two variants, and the foundation starts one. */
import { startEditorPage } from '@foundation/bootstrap/startEditorPage';

startEditorPage({
  desktop: () => import('./app-desktop/appRoot'),
  web: () => import('./app-web/appRoot'),
});
