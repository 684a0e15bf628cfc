import type { Command } from '@editor/commands/Command';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { isValidShortcut, type ShortcutMap, shortcutPreferences } from '@foundation/preferences/shortcuts';
import { builtInThemes } from '@ui/themes/builtInThemes';
import { declaredPreferences } from '../state/declaredPreferences';
import type { ProjectSettings } from '../state/ProjectSettings';

/**
 * What a project may override. Nothing that decides about the user's money, account, files or updates may be among them,
 * nor the consent to run its scripts.
 */
const projectSettingsPreferenceKeys: readonly string[] = [
  'language',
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
  'useShortcutToClosePreviewWindow',
  'watchProjectFolderFilesForLocalProjects',
  'previewCrashReportUploadLevel',
  'takeScreenshotOnPreview',
  'showAiAskButtonInTitleBar',
  'canonicalEventSerialization',
];

type Check = (value: unknown) => boolean;

const oneOf =
  (...choices: unknown[]): Check =>
  (value) =>
    choices.includes(value);

/** The checks of the values whose type alone doesn't make them usable. */
const checks: Readonly<Record<string, Check>> = {
  themeName: (value) => builtInThemes.has(String(value)),
  // Texts of other sizes can't be read.
  eventsSheetZoomLevel: (value) => typeof value === 'number' && value >= 8 && value <= 50,
  // Otherwise a click beside the question whether this project may run would agree to it.
  backdropClickBehavior: oneOf('cancel', 'nothing'),
};

/** Returns undefined for a value that can't be used: one of another type would crash its readers. */
function readOverride(name: string, value: unknown): unknown {
  if (checks[name]?.(value) === false) return undefined;
  const preference = declaredPreferences.find((declared) => declared.name === name);
  if (!preference) return undefined;
  const { read, control } = preference;
  const usable = control?.choices?.map(([choice]) => choice) ?? control?.toggledValues;
  const result = read(value);
  return !usable || usable.includes(result) ? result : undefined;
}

type Commands = Readonly<Record<string, Pick<Command, 'shortcut'>>>;

/** An empty shortcut removes the one of a command. */
const isShortcutOfCommand = (commands: Commands, commandName: string, shortcut: string): boolean =>
  Object.hasOwn(commands, commandName) &&
  (!shortcut || isValidShortcut(shortcut) || shortcut === commands[commandName]?.shortcut);

/** Shows the game to everybody in the user's network: only keys that the user chose do that. */
const sharingCommand = 'LAUNCH_NETWORK_PREVIEW';

/** The keys with which the user saves keep doing that: otherwise work that seems to be saved would be lost. */
function getUsableShortcuts(
  commands: Commands,
  shortcuts: Record<string, string>,
  userShortcuts: ShortcutMap,
) {
  const savingKeys = userShortcuts['SAVE_PROJECT'] ?? commands['SAVE_PROJECT']?.shortcut;
  return Object.entries(shortcuts)
    .filter((entry) => isShortcutOfCommand(commands, ...entry))
    .filter(([name]) => name !== 'SAVE_PROJECT' && name !== sharingCommand)
    .filter(([, keys]) => !keys || keys !== savingKeys);
}

/** The overrides last as long as the project is open. Those that the editor can't use are left out. */
export function applyProjectSettings(
  { preferences: overrides = {}, shortcuts = {} }: ProjectSettings,
  commands: Commands,
  preferences: Pick<Preferences, 'get' | 'setProjectOverrides'>,
): void {
  const given = projectSettingsPreferenceKeys
    .filter((key) => Object.hasOwn(overrides, key))
    .map((key) => [key, readOverride(key, overrides[key])] as const);
  const values = given.filter(([, value]) => value !== undefined);
  const usedShortcuts = getUsableShortcuts(
    commands,
    shortcuts,
    preferences.get(shortcutPreferences.userShortcutMap),
  );
  const used = new Set([...values, ...usedShortcuts].map(([name]) => name));
  const ignored = [...given.map(([key]) => key), ...Object.keys(shortcuts)].filter((name) => !used.has(name));
  if (ignored.length > 0)
    console.warn(`[ProjectSettings] These values can't be used, and are ignored: ${ignored.join(', ')}`);
  preferences.setProjectOverrides({
    values: Object.fromEntries(values),
    shortcuts: Object.fromEntries(usedShortcuts),
  });
}
