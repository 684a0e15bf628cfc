import type { CommandName } from '@foundation/preferences/CommandName';
import type { Preferences } from '@foundation/preferences/PreferencesContext';
import type { PreferencesValues } from '@foundation/preferences/PreferencesValues';
import type { ProjectSettings } from '../state/ProjectSettings';

/** What a project may override. The consent to run its scripts must never be among them. */
const projectSettingsPreferenceKeys: readonly (keyof PreferencesValues)[] = [
  'language',
  'autoDownloadUpdates',
  'themeName',
  'codeEditorThemeName',
  'autoDisplayChangelog',
  'lastLaunchedVersion',
  'eventsSheetShowObjectThumbnails',
  'autosaveOnPreview',
  'useVNRTDevelopmentWatcher',
  'eventsSheetUseAssignmentOperators',
  'eventsSheetIndentScale',
  'eventsSheetZoomLevel',
  'showEffectParameterNames',
  'autoOpenMostRecentProject',
  'hasProjectOpened',
  'newObjectDialogDefaultTab',
  'newEffectDialogDefaultTab',
  'shareDialogDefaultTab',
  'isMenuBarHiddenInPreview',
  'isAlwaysOnTopInPreview',
  'backdropClickBehavior',
  'eventsSheetCancelInlineParameter',
  'showExperimentalExtensions',
  'showCreateSectionByDefault',
  'showInAppTutorialDeveloperMode',
  'showDeprecatedInstructionWarning',
  'openDiagnosticReportAutomatically',
  'blockPreviewAndExportOnDiagnosticErrors',
  'use3DEditor',
  'showBasicProfilingCounters',
  'newProjectsDefaultFolder',
  'newProjectsDefaultStorageProviderName',
  'useShortcutToClosePreviewWindow',
  'watchProjectFolderFilesForLocalProjects',
  'fetchPlayerTokenForPreviewAutomatically',
  'previewCrashReportUploadLevel',
  'takeScreenshotOnPreview',
  'showAiAskButtonInTitleBar',
  'automaticallyUseCreditsForAiRequests',
  'canonicalEventSerialization',
];

function normalize(key: keyof PreferencesValues, value: unknown): unknown {
  // The interface is only available in English.
  if (key === 'language') return 'en';
  if (key !== 'showDeprecatedInstructionWarning') return value;
  if (value === true) return 'icon';
  return value === 'icon' || value === 'icon-and-deprecated-warning-text' ? value : 'no';
}

/** The overrides become the user's preferences: they stay when the project is closed. */
export function applyProjectSettings(
  { preferences: overrides, shortcuts = {} }: ProjectSettings,
  preferences: Pick<Preferences, 'values' | 'setMultipleValues' | 'setShortcutForCommand'>,
): void {
  if (overrides) {
    const entries = projectSettingsPreferenceKeys
      .filter((key) => key in overrides)
      .map((key) => [key, normalize(key, overrides[key])] as const)
      // A value of another type would crash its readers, in every project.
      .filter(([key, value]) => typeof value === typeof (preferences.values[key] ?? ''))
      // YAML has `.inf` and `.nan`.
      .filter(([, value]) => typeof value !== 'number' || Number.isFinite(value));
    preferences.setMultipleValues(Object.fromEntries(entries));
  }
  for (const [commandName, shortcut] of Object.entries(shortcuts))
    preferences.setShortcutForCommand(commandName as CommandName, shortcut);
}
