import { isDesktop } from '../optionalRequire';
import { hasService } from '../services/serviceUrls';
import type { PreferencesValues } from './PreferencesValues';
import { getDefaultProjectsFolder } from './projectsFolder';

/** What the user starts with. */
export const makeDefaultPreferences = (): PreferencesValues => ({
  language: 'en',
  autoDownloadUpdates: true,
  themeName: 'Vacuum',
  hiddenAlertMessages: {},
  hiddenTutorialHints: {},
  hiddenAnnouncements: {},
  hiddenAskAiStandAloneForms: {},
  autoDisplayChangelog: true,
  projectLastUsedPaths: {},
  defaultEditorMosaicNodes: {},
  recentProjectFiles: [],
  hasProjectOpened: false,
  userShortcutMap: {},
  newObjectDialogDefaultTab: isDesktop ? 'new-object' : 'asset-store',
  newEffectDialogDefaultTab: 'asset-store',
  shareDialogDefaultTab: 'publish',
  backdropClickBehavior: 'nothing',
  inAppTutorialsProgress: {},
  newProjectsDefaultFolder: getDefaultProjectsFolder(),
  newProjectsDefaultStorageProviderName: hasService('project') ? 'Cloud' : 'BrowserIndexedDB',
  newFeaturesAcknowledgements: {},
  editorStateByProject: {},
  gamesDashboardOrderBy: 'lastModifiedAt',
  automaticallyUseCreditsForAiRequests: false,
  automaticallyApplyAiRequestEditsByProjectId: {},
  trustedProjects: {},
});
