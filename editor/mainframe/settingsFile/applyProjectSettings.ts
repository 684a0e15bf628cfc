import { codeEditorThemes } from '@editor/code-editor/codeEditorThemes';
import type { Command } from '@editor/commands/Command';
import { isWebGL2Supported } from '@foundation/browser/isWebGL2Supported';
import type { Preferences } from '@foundation/preferences/PreferencesContext';
import type { PreferencesValues, ShortcutMap } from '@foundation/preferences/PreferencesValues';
import { isValidShortcut } from '@foundation/preferences/shortcuts';
import { builtInThemes } from '@ui/themes/builtInThemes';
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

type Check = (value: unknown) => boolean;

const oneOf =
  (...choices: unknown[]): Check =>
  (value) =>
    choices.includes(value);
const within =
  (smallest: number, largest: number): Check =>
  (value) =>
    typeof value === 'number' && value >= smallest && value <= largest;

/** Of the values whose type alone doesn't make them usable. */
const checks: { readonly [Key in keyof PreferencesValues]?: Check } = {
  themeName: (value) => builtInThemes.has(String(value)),
  codeEditorThemeName: (value) => codeEditorThemes.some(({ themeName }) => themeName === value),
  // Texts of other sizes can't be read.
  eventsSheetZoomLevel: within(8, 50),
  eventsSheetIndentScale: within(1, 8),
  newObjectDialogDefaultTab: oneOf('asset-store', 'new-object'),
  shareDialogDefaultTab: oneOf('publish', 'invite'),
  backdropClickBehavior: oneOf('cancel', 'apply', 'nothing'),
  eventsSheetCancelInlineParameter: oneOf('cancel', 'apply'),
  previewCrashReportUploadLevel: oneOf('exclude-javascript-code-events', 'none'),
  use3DEditor: (value) => !value || isWebGL2Supported(),
};

function normalize(key: keyof PreferencesValues, value: unknown): unknown {
  // The interface is only available in English.
  if (key === 'language') return 'en';
  if (key !== 'showDeprecatedInstructionWarning') return value;
  if (value === true) return 'icon';
  return value === 'icon' || value === 'icon-and-deprecated-warning-text' ? value : 'no';
}

function isUsable(key: keyof PreferencesValues, value: unknown, current: unknown): boolean {
  // A value of another type would crash its readers.
  return typeof value === typeof (current ?? '') && (checks[key]?.(value) ?? true);
}

type Commands = Readonly<Record<string, Pick<Command, 'shortcut'>>>;

/** An empty shortcut removes the one of a command. */
const isShortcutOfCommand = (commands: Commands, commandName: string, shortcut: string): boolean =>
  Object.hasOwn(commands, commandName) &&
  (!shortcut || isValidShortcut(shortcut) || shortcut === commands[commandName]?.shortcut);

/** The project can choose other keys for saving, but not leave the user without any. */
function getUsableShortcuts(
  commands: Commands,
  shortcuts: Record<string, string>,
  userShortcuts: ShortcutMap,
) {
  const valid = Object.entries(shortcuts).filter((entry) => isShortcutOfCommand(commands, ...entry));
  const ownKeys = userShortcuts['SAVE_PROJECT'] ?? commands['SAVE_PROJECT']?.shortcut;
  const savingKeys = Object.fromEntries(valid)['SAVE_PROJECT'] || ownKeys;
  return valid.filter(([name, keys]) => (name === 'SAVE_PROJECT' ? keys : !keys || keys !== savingKeys));
}

/** The overrides last as long as the project is open. Those that the editor can't use are left out. */
export function applyProjectSettings(
  { preferences: overrides = {}, shortcuts = {} }: ProjectSettings,
  commands: Commands,
  preferences: Pick<Preferences, 'values' | 'setProjectOverrides'>,
): void {
  const given = projectSettingsPreferenceKeys
    .filter((key) => Object.hasOwn(overrides, key))
    .map((key) => [key, normalize(key, overrides[key])] as const);
  const values = given.filter(([key, value]) => isUsable(key, value, preferences.values[key]));
  const usedShortcuts = getUsableShortcuts(commands, shortcuts, preferences.values.userShortcutMap);
  const used = new Set([...values, ...usedShortcuts].map(([name]) => name));
  const ignored = [...given.map(([key]) => key), ...Object.keys(shortcuts)].filter((name) => !used.has(name));
  if (ignored.length > 0)
    console.warn(`[ProjectSettings] These values can't be used, and are ignored: ${ignored.join(', ')}`);
  preferences.setProjectOverrides({
    values: Object.fromEntries(values),
    shortcuts: Object.fromEntries(usedShortcuts),
  });
}
