// @vitest-environment happy-dom
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { instructionPreferences } from '@editor/instructions/preferences';
import { scenePreferences } from '@editor/scene/preferences';
import { act, cleanup, renderHook } from '@testing-library/react';
import { type ReactNode, useContext } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { LivePreferencesContext, PreferencesContext } from './PreferencesContext';
import { PreferencesProvider } from './PreferencesProvider';
import type { FileMetadataAndStorageProviderName, PreferencesValues } from './PreferencesValues';
import { loadStoredPreferences } from './storedPreferences';
import { usePreference, usePreferencesValue, useSetPreference } from './usePreference';

const storageKey = 'vn-preferences';
const store = (values: unknown) => localStorage.setItem(storageKey, JSON.stringify(values));
const readStored = (): Record<string, unknown> & Partial<PreferencesValues> =>
  JSON.parse(localStorage.getItem(storageKey) ?? '{}');

const version = vi.hoisted(() => ({ current: '5.6.1' }));
vi.mock('../version', () => ({ getAppVersion: () => version.current }));

const zoomLevel = codeEditorPreferences.eventsSheetZoomLevel;

const Page = ({ children }: { children: ReactNode }) => (
  <PreferencesProvider disableCheckForUpdates>{children}</PreferencesProvider>
);
const openPage = () => renderHook(() => useContext(PreferencesContext), { wrapper: Page }).result;

beforeEach(() => localStorage.clear());
afterEach(cleanup);

describe('What was stored', () => {
  it('is migrated, and completed with the defaults', () => {
    store({ themeName: 'Dark', showDeprecatedInstructionWarning: true, language: 'fr_FR', unknownKey: 1 });
    const preferences = openPage();
    expect(preferences.current.values).toMatchObject({
      themeName: 'Blue Dark',
      language: 'en',
      backdropClickBehavior: 'nothing',
    });
    expect(preferences.current.get(instructionPreferences.showDeprecatedInstructionWarning)).toBe('icon');
    expect(preferences.current.get(codeEditorPreferences.codeEditorThemeName)).toBe('vs-dark');
    // The page can't draw with WebGL here.
    expect(preferences.current.get(scenePreferences.use3DEditor)).toBe(false);
    act(() => preferences.current.set(zoomLevel, 20));
    expect(readStored()).toMatchObject({ unknownKey: 1, eventsSheetZoomLevel: 20, themeName: 'Blue Dark' });
  });

  it('silently falls back to the defaults when it is not an object', () => {
    const warn = vi.spyOn(console, 'warn');
    for (const damaged of ['{"themeName": "Dark', '[]', 'null', '3']) {
      localStorage.setItem(storageKey, damaged);
      expect(loadStoredPreferences()).toBeNull();
      expect(openPage().current.values.themeName).toBe('Vacuum');
    }
    expect(warn).not.toHaveBeenCalled();
  });

  it('keeps its valid values when others are damaged', () => {
    store({ themeName: 7, recentProjectFiles: null, userShortcutMap: [], eventsSheetZoomLevel: 20 });
    const preferences = openPage();
    expect(preferences.current.values).toMatchObject({
      themeName: 'Vacuum',
      recentProjectFiles: [],
      userShortcutMap: {},
    });
    expect(preferences.current.get(zoomLevel)).toBe(20);
    store({ eventsSheetZoomLevel: 'large' });
    expect(openPage().current.get(zoomLevel)).toBe(14);
  });

  it('loses no more than the damaged entries of its lists', () => {
    const fileMetadata = { fileIdentifier: '/a.json', name: 'A', lastModifiedDate: 1 };
    const sound = { fileMetadata, storageProviderName: 'LocalFile' };
    const dateless = { ...sound, fileMetadata: { fileIdentifier: '/b.json' } };
    const damagedDate = { ...sound, fileMetadata: { ...fileMetadata, lastModifiedDate: 'today' } };
    store({
      recentProjectFiles: [null, 5, {}, { fileMetadata: {} }, damagedDate, sound, dateless],
      userShortcutMap: { SAVE_PROJECT: 5, OPEN_PROJECT: null, LAUNCH_NEW_PREVIEW: 'F2' },
    });
    expect(loadStoredPreferences()).toMatchObject({
      recentProjectFiles: [sound, dateless],
      userShortcutMap: { LAUNCH_NEW_PREVIEW: 'F2' },
    });
    expect(Object.keys(loadStoredPreferences()!.userShortcutMap)).toHaveLength(1);
  });

  it('trusts the projects that were opened before there was a question, and no later ones', () => {
    const recent = (fileIdentifier: string) => ({
      fileMetadata: { fileIdentifier, gameId: 'id' },
      storageProviderName: 'LocalFile',
    });
    store({ recentProjectFiles: [recent('/old.json')] });
    const { current: preferences } = openPage();
    act(() => preferences.insertRecentProjectFile(recent('/new.json')));
    expect(loadStoredPreferences()!.trustedProjects).toEqual({ 'id /old.json': 'game' });
  });

  it('only renders those again that read what changed', () => {
    let renders = 0;
    const { result } = renderHook(
      () => {
        renders++;
        return {
          zoom: usePreference(zoomLevel),
          shortcuts: usePreferencesValue(({ userShortcutMap }) => userShortcutMap),
          preferences: useContext(LivePreferencesContext),
          set: useSetPreference(),
        };
      },
      { wrapper: Page },
    );
    const { preferences } = result.current;
    const shortcuts = { SAVE_PROJECT: 'F2' };
    act(() => preferences.setProjectOverrides({ values: {}, shortcuts }));
    expect([renders, result.current.shortcuts]).toEqual([2, shortcuts]);
    act(() => result.current.set(codeEditorPreferences.codeEditorThemeName, 'vs'));
    act(() => preferences.setThemeName('Nord'));
    expect([renders, preferences.values.themeName]).toEqual([2, 'Nord']);
    act(() => result.current.set(zoomLevel, 30));
    expect([renders, result.current.zoom, readStored()]).toMatchObject([3, 30, { eventsSheetZoomLevel: 30 }]);
  });

  it('stays in the page when the storage is full', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const setItem = () => {
      throw new Error('full');
    };
    vi.stubGlobal('localStorage', { getItem: () => null, setItem });
    const preferences = openPage();
    act(() => preferences.current.setThemeName('Nord'));
    expect(preferences.current.values.themeName).toBe('Nord');
    expect(warn).toHaveBeenCalledWith('Unable to persist preferences', new Error('full'));
    vi.unstubAllGlobals();
    warn.mockRestore();
  });
});

describe('The user', () => {
  it('changes shortcuts, of which only the differences are stored', () => {
    const preferences = openPage();
    const shortcuts = () => readStored().userShortcutMap;
    const save = { name: 'SAVE_PROJECT', shortcut: 'CmdOrCtrl+KeyS' };
    const launch = { name: 'LAUNCH_NEW_PREVIEW', shortcut: 'F4' };
    act(() => preferences.current.setShortcutForCommand(save, 'F2'));
    act(() => preferences.current.setShortcutForCommand(launch, ''));
    act(() => preferences.current.setShortcutForCommand({ name: 'OPEN_PROFILE' }, ''));
    expect(shortcuts()).toEqual({ SAVE_PROJECT: 'F2', LAUNCH_NEW_PREVIEW: '' });
    act(() => preferences.current.setShortcutForCommand(save, 'CmdOrCtrl+KeyS'));
    expect(shortcuts()).toEqual({ LAUNCH_NEW_PREVIEW: '' });
  });

  it('finds the projects opened last first', () => {
    const preferences = openPage();
    const file = (fileIdentifier: string, storageProviderName = 'LocalFile') => ({
      fileMetadata: { fileIdentifier },
      storageProviderName,
    });
    const insert = (entry: FileMetadataAndStorageProviderName) =>
      act(() => preferences.current.insertRecentProjectFile(entry));
    for (const name of ['a', 'b', 'a']) insert(file(name));
    insert(file('c', 'Cloud'));
    expect(preferences.current.getRecentProjectFiles()).toEqual([file('a'), file('b')]);
    expect(preferences.current.getRecentProjectFiles({ limit: 1 })).toEqual([file('a')]);
    act(() => preferences.current.removeRecentProjectFile(file('a')));
    expect(openPage().current.getRecentProjectFiles()).toEqual([file('b')]);
  });

  it('is notified once of a new version', () => {
    const preferences = openPage();
    const launch = (): boolean => {
      let isNew = false;
      act(() => {
        isNew = preferences.current.verifyIfIsNewVersion();
      });
      return isNew;
    };
    expect([launch(), launch()]).toEqual([false, false]);
    version.current = '5.6.2';
    expect([launch(), launch()]).toEqual([true, false]);
  });

  it('finds each project as it was left', () => {
    store({
      editorStateByProject: { old: { propertiesPanel: { object: { Player: { scrollPosition: 5 } } } } },
    });
    const preferences = openPage();
    expect(preferences.current.getEditorStateForProject('old')).toEqual({
      editorTabs: null,
      propertiesPanel: { object: { Player: { scrollPosition: 5, collapsedSections: {} } } },
    });
    const editorTabs = { currentTab: 0, editors: [] };
    act(() => preferences.current.setEditorStateForProject('new', { editorTabs }));
    expect(preferences.current.getEditorStateForProject('new')).toEqual({ editorTabs, propertiesPanel: {} });
    act(() => preferences.current.setEditorStateForProject('new', null));
    expect(preferences.current.getEditorStateForProject('new')).toBeNull();
  });

  it('opens a project also when what it remembers of it is damaged', () => {
    const panel = { scrollPosition: 5, collapsedSections: {} };
    store({
      editorStateByProject: {
        text: 'layout',
        noTabs: { editorTabs: { currentTab: 1 }, propertiesPanel: [] },
        someTabs: {
          editorTabs: {
            currentTab: '2',
            editors: [
              null,
              'layout',
              { projectItemName: 'A' },
              { editorKind: 'layout', projectItemName: 'B' },
            ],
          },
          propertiesPanel: { object: { Player: panel, Enemy: null }, instance: 3 },
        },
      },
    });
    const { getEditorStateForProject } = openPage().current;
    expect(getEditorStateForProject('text')).toBeNull();
    expect(getEditorStateForProject('noTabs')).toEqual({ editorTabs: null, propertiesPanel: {} });
    expect(getEditorStateForProject('someTabs')).toEqual({
      editorTabs: { currentTab: 1, editors: [{ editorKind: 'layout', projectItemName: 'B' }] },
      propertiesPanel: { object: { Player: panel } },
    });
  });
});
