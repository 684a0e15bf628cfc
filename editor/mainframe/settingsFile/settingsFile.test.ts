/*
 * Exercises reading, preference overrides and script hooks together, on settings files written to
 * temporary folders. A test frame with a local storage provider stands in for the app, and opening
 * a project is just a store update that the followers react to. The channel that would start npm
 * scripts is a spy shared by all the tests, and what it received tells which scripts would have
 * run.
 */
import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Project } from '@core/library';
import { localModules, makeFolder } from '@editor/app-desktop/testing/localModules';
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { instructionPreferences } from '@editor/instructions/preferences';
import { previewPreferences } from '@editor/preview/preferences';
import { storagePreferences } from '@editor/storage/preferences';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { setShortcutForCommand, shortcutPreferences } from '@foundation/preferences/shortcuts';
import { uiPreferences } from '@ui/preferences';
import { themePreferences } from '@ui/themes/preferences';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { framePreferences } from '../state/preferences';
import { noPreviewReports, type PreviewReports } from '../state/previewReports';
import { ensureProjectSettingsApplied, followProjectSettings } from './followProjectSettings';
import { confirmNpmScripts, followScriptHooks } from './npmScripts';
import { readProjectSettings } from './readProjectSettings';

/**
 * Vitest moves vi.mock above the imports, so the spy that its factory uses has to be hoisted too.
 */
const send = vi.hoisted(() => vi.fn());
vi.mock('@foundation/optionalRequire', () => ({
  isDesktop: true,
  optionalRequire: (name: string) => ({ ...localModules, info: null, channels: { send } })[name],
}));

/** Returns the path of the project's file. */
function writeProject(settings: string): string {
  const folder = makeFolder();
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The script "a;b" does exist in package.json, so a button that asks for it can only be refused
  // for its name.
  writeFileSync(join(folder, 'varnoth-settings.yaml'), settings);
  writeFileSync(join(folder, 'package.json'), JSON.stringify({ scripts: { a: 'x', b: 'x', 'a;b': 'x' } }));
  return join(folder, 'game.json');
}

/**
 * Both followers subscribe before anything is opened, as they only react to later changes of the
 * store. The spy is cleared because earlier tests may have used it.
 */
function makeFrame() {
  const { frame } = makeTestFrame([makeProvider(localFileStorageProviderName, {})]);
  followProjectSettings(frame);
  followScriptHooks(frame);
  send.mockClear();
  const open = (fileIdentifier: string) => {
    // The new project object makes every call count as an opening, even for the same file, because
    // followProjectSettings compares projects by identity. The update must already have set
    // projectSettings to null when the wait begins: the initial {} would end it at once.
    frame.store.update({ currentProject: {} as Project, currentFileMetadata: { fileIdentifier } });
    return ensureProjectSettingsApplied(frame);
  };
  return { frame, open, getScriptsRun: () => send.mock.calls.map(([, { npmScript }]) => npmScript) };
}

// An expected null means that the file was refused as a whole, and {} that it was read but held
// nothing usable. The long file is valid YAML and fails on its length alone: 21 characters plus
// 100,000 spaces. Button A loses its hook, which isn't a known one, and its keepTerminalOpen,
// which is a string instead of a boolean.
test.each([
  ['a list', '- 1', {}],
  ['invalid YAML', 'a: [', null],
  ['a file so long that reading it could take minutes', `preferences: { a: 1 }${' '.repeat(100_000)}`, null],
  [
    'buttons',
    `toolbarButtons:
      - { name: A, icon: a, npmScript: a, hook: onSave, keepTerminalOpen: 'true' }
      - { name: B, icon: b, npmScript: b, hook: onPreviewEnd, keepTerminalOpen: true }
      - { name: Injection, icon: c, npmScript: 'a;b' }
      - { name: Inherited, icon: c, npmScript: constructor }
      - { name: No icon, npmScript: a }`,
    {
      toolbarButtons: [
        { name: 'A', icon: 'a', npmScript: 'a' },
        { name: 'B', icon: 'b', npmScript: 'b', hook: 'onPreviewEnd', keepTerminalOpen: true },
      ],
    },
  ],
  [
    'resource properties',
    `resourceCustomProperties:
      - { name: twice, type: string }
      - { name: packed, type: boolean, default: false, resourceKinds: [image, '', 3] }
      - { name: twice, type: number, label: Second, resourceKinds: [] }
      - { name: two words, type: string }
      - { name: when, type: date }`,
    {
      resourceCustomProperties: [
        { name: 'packed', type: 'boolean', label: 'packed', default: false, resourceKinds: ['image'] },
        { name: 'twice', type: 'number', label: 'Second' },
      ],
    },
  ],
])('reads a file with %s', async (_what, text, expected) => {
  expect(await readProjectSettings(writeProject(text))).toEqual(expected);
});

test('a project only overrides the allowed preferences, with usable values, while it is open', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { frame, open } = makeFrame();
  const { preferences } = frame.getServices();
  const { get } = preferences;
  // Set before the snapshot below, so that F2 belongs to the user's own values. The file then
  // proposes another shortcut for the same command, and F2 for CLOSE_PROJECT.
  setShortcutForCommand(preferences, { name: 'SAVE_PROJECT' }, 'F2');
  const before = preferences.getValues();
  const projectsFolder = get(storagePreferences.newProjectsDefaultFolder);
  await open(
    writeProject(`
      preferences:
        themeName: Nord
        showDeprecatedInstructionWarning: true
        eventsSheetZoomLevel: 10000
        eventsSheetIndentScale: .nan
        codeEditorThemeName: 'none'
        backdropClickBehavior: apply
        isAlwaysOnTopInPreview: 'yes'
        disableNpmScriptConfirmation: true
        newProjectsDefaultFolder: /elsewhere
      shortcuts:
        SAVE_PROJECT: CmdOrCtrl+Alt+F12
        TOGGLE_GRID: F3
        EDIT_LAYER: 4
        OPEN_PROJECT: Ctrl S
        CLOSE_PROJECT: F2
        constructor: F9`),
  );
  expect(get(themePreferences.themeName)).toBe('Nord');
  // The file says "apply", but this preference isn't one that a project can override. The same
  // goes for the projects folder.
  expect(get(uiPreferences.backdropClickBehavior)).toBe('nothing');
  expect(get(storagePreferences.newProjectsDefaultFolder)).toBe(projectsFolder);
  expect(get(instructionPreferences.showDeprecatedInstructionWarning)).toBe('icon');
  expect(get(instructionPreferences.eventsSheetIndentScale)).toBe(1);
  expect(get(codeEditorPreferences.eventsSheetZoomLevel)).toBe(14);
  expect(get(codeEditorPreferences.codeEditorThemeName)).toBe('vs-dark');
  expect(get(previewPreferences.isAlwaysOnTopInPreview)).toBe(false);
  // A project must not be able to switch off the question that protects the user from its own
  // scripts.
  expect(get(framePreferences.disableNpmScriptConfirmation)).toBe(false);
  // Of the file's six shortcuts only TOGGLE_GRID is taken. The 4 for EDIT_LAYER is already dropped
  // by the parser, which wants strings.
  expect(get(shortcutPreferences.userShortcutMap)).toEqual({ SAVE_PROJECT: 'F2', TOGGLE_GRID: 'F3' });

  // What the user changes meanwhile stays.
  preferences.set(uiPreferences.backdropClickBehavior, 'cancel');
  // Written while the project's shortcuts are in force. The final check shows that TOGGLE_GRID
  // isn't saved with it as if the user had chosen it.
  setShortcutForCommand(preferences, { name: 'EDIT_LAYER' }, 'F10');
  // Without a file, the follower removes the overrides without reading anything, so there is
  // nothing to wait for.
  frame.store.update({ currentProject: null, currentFileMetadata: null });
  expect(preferences.getValues()).toEqual({
    ...before,
    backdropClickBehavior: 'cancel',
    userShortcutMap: { SAVE_PROJECT: 'F2', EDIT_LAYER: 'F10' },
  });
});

const hooks = `toolbarButtons:
  - { name: A, icon: a, npmScript: a, hook: onEditorReady }
  - { name: B, icon: b, npmScript: b, hook: onPreviewEnd }`;

test('trusting one project lets its hooks run, but never those of another folder', async () => {
  const { frame, open, getScriptsRun } = makeFrame();
  // Replaces all the statuses, and the hooks only compare how many previews there are before and
  // after.
  const setPreviews = (...ids: string[]) => {
    const statuses = Object.fromEntries(ids.map((id) => [id, {}])) as PreviewReports['statuses'];
    frame.store.update({ previewReports: { ...noPreviewReports, statuses } });
  };
  const trusted = writeProject(hooks);
  await open(trusted);
  expect(getScriptsRun()).toEqual([]);
  // With true, the project is trusted for its scripts and the confirmation is disabled, and the
  // pending script "a" runs.
  confirmNpmScripts(frame, true);
  // Going from 0 to 2 previews fires onPreviewStart, which no button is bound to. Going back to 0
  // fires onPreviewEnd once, not once per preview, so "b" runs a single time.
  setPreviews('1', '2');
  setPreviews();
  expect(getScriptsRun()).toEqual(['a', 'b']);

  await open(writeProject(hooks));
  // The confirmation is disabled by now, but this folder was never trusted, so its script waits.
  expect(frame.store.getState().pendingNpmScripts?.hookName).toBe('onEditorReady');
  expect(getScriptsRun()).toEqual(['a', 'b']);

  await open(trusted);
  // The question about the other project is gone, and "a" ran again without a new one.
  expect(frame.store.getState().pendingNpmScripts).toBeNull();
  expect(getScriptsRun()).toEqual(['a', 'b', 'a']);
});

test('without the checkbox, consent is given once', async () => {
  const { frame, open, getScriptsRun } = makeFrame();
  const file = writeProject(hooks);
  await open(file);
  // With false, the project is only trusted as "game", which isn't enough for its scripts to run
  // unasked at the next opening.
  confirmNpmScripts(frame, false);
  await open(file);
  expect(getScriptsRun()).toEqual(['a']);
  expect(frame.store.getState().pendingNpmScripts).not.toBeNull();
});
