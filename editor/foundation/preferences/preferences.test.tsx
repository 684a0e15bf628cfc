// @vitest-environment happy-dom
import { codeEditorPreferences } from '@editor/code-editor/preferences';
import { gamesDashboardPreferences } from '@editor/games-dashboard/preferences';
import { instructionPreferences } from '@editor/instructions/preferences';
import { scenePreferences } from '@editor/scene/preferences';
import { storagePreferences } from '@editor/storage/preferences';
import { act, cleanup, renderHook } from '@testing-library/react';
import { themePreferences } from '@ui/themes/preferences';
import { useEffect, useLayoutEffect } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PreferencesProvider } from './PreferencesProvider';
import { setShortcutForCommand, shortcutPreferences } from './shortcuts';
import { loadStoredPreferences } from './storedPreferences';
import { usePreference, usePreferences } from './usePreference';

const storageKey = 'vn-preferences';
const store = (values: unknown) => localStorage.setItem(storageKey, JSON.stringify(values));
const readStored = (): Record<string, unknown> => JSON.parse(localStorage.getItem(storageKey) ?? '{}');

const { themeName } = themePreferences;
const { userShortcutMap } = shortcutPreferences;
const zoomLevel = codeEditorPreferences.eventsSheetZoomLevel;

const openPage = () => renderHook(usePreferences, { wrapper: PreferencesProvider }).result.current;

beforeEach(() => localStorage.clear());
afterEach(cleanup);

describe('What was stored', () => {
  it('is migrated, and completed with the defaults', () => {
    store({ themeName: 'Dark', showDeprecatedInstructionWarning: true, language: 'fr_FR', unknownKey: 1 });
    const { get, set } = openPage();
    expect([get(themeName), get(themePreferences.language)]).toEqual(['Blue Dark', 'en']);
    expect(get(instructionPreferences.showDeprecatedInstructionWarning)).toBe('icon');
    expect(get(codeEditorPreferences.codeEditorThemeName)).toBe('vs-dark');
    // The page can't draw with WebGL here.
    expect(get(scenePreferences.use3DEditor)).toBe(false);
    set(zoomLevel, 20);
    expect(readStored()).toMatchObject({ unknownKey: 1, eventsSheetZoomLevel: 20 });
  });

  it('silently falls back to the defaults when it is not an object', () => {
    const warn = vi.spyOn(console, 'warn');
    for (const damaged of ['{"themeName": "Dark', '[]', 'null', '3']) {
      localStorage.setItem(storageKey, damaged);
      expect(loadStoredPreferences()).toBeNull();
      expect(openPage().get(themeName)).toBe('Vacuum');
    }
    expect(warn).not.toHaveBeenCalled();
  });

  it('keeps its valid values when others are damaged', () => {
    store({ themeName: 7, recentProjectFiles: null, userShortcutMap: [], eventsSheetZoomLevel: 20 });
    const { get } = openPage();
    const { recentProjectFiles } = storagePreferences;
    expect([get(themeName), get(recentProjectFiles), get(userShortcutMap)]).toEqual(['Vacuum', [], {}]);
    expect(get(zoomLevel)).toBe(20);
    store({ eventsSheetZoomLevel: 'large' });
    expect(openPage().get(zoomLevel)).toBe(14);
    store({ gamesDashboardOrderBy: 'of a newer version' });
    expect(openPage().get(gamesDashboardPreferences.gamesDashboardOrderBy)).toBe('lastModifiedAt');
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
    const { get } = openPage();
    expect(get(storagePreferences.recentProjectFiles)).toEqual([sound, dateless]);
    expect(get(userShortcutMap)).toEqual({ LAUNCH_NEW_PREVIEW: 'F2' });
  });

  it('only renders those again that read what changed', () => {
    let renders = 0;
    const { result } = renderHook(
      () => {
        renders++;
        return {
          zoom: usePreference(zoomLevel),
          shortcuts: usePreference(userShortcutMap),
          preferences: usePreferences(),
        };
      },
      { wrapper: PreferencesProvider },
    );
    const { preferences } = result.current;
    const shortcuts = { SAVE_PROJECT: 'F2' };
    act(() => preferences.setProjectOverrides({ values: {}, shortcuts }));
    expect([renders, result.current.shortcuts]).toEqual([2, shortcuts]);
    act(() => preferences.set(codeEditorPreferences.codeEditorThemeName, 'vs'));
    act(() => preferences.set(themeName, 'Nord'));
    expect([renders, preferences.get(themeName)]).toEqual([2, 'Nord']);
    act(() => preferences.set(zoomLevel, 30));
    expect([renders, result.current.zoom, readStored()]).toMatchObject([3, 30, { eventsSheetZoomLevel: 30 }]);
  });

  it('follows what another tab stores, which the next change here keeps', () => {
    const { get, set } = openPage();
    store({ themeName: 'Nord' });
    window.dispatchEvent(new StorageEvent('storage', { key: storageKey }));
    set(zoomLevel, 30);
    expect([get(themeName), readStored()]).toEqual(['Nord', expect.objectContaining({ themeName: 'Nord' })]);
  });

  it('may come from another tab while the page is being drawn', () => {
    renderHook(
      () => {
        const { set } = usePreferences();
        useLayoutEffect(() => store({ themeName: 'Nord' }), []);
        useEffect(() => set(zoomLevel, 30), [set]);
      },
      { wrapper: PreferencesProvider },
    );
    expect(readStored()).toEqual({ themeName: 'Nord', eventsSheetZoomLevel: 30 });
  });

  it('stays in the page when the storage is full', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const setItem = () => {
      throw new Error('full');
    };
    vi.stubGlobal('localStorage', { getItem: () => null, setItem });
    const { get, set } = openPage();
    set(themeName, 'Nord');
    expect(get(themeName)).toBe('Nord');
    expect(warn).toHaveBeenCalledWith('Unable to persist preferences', new Error('full'));
    vi.unstubAllGlobals();
    warn.mockRestore();
  });
});

it('of changed shortcuts, only the differences are stored', () => {
  const preferences = openPage();
  const save = { name: 'SAVE_PROJECT', shortcut: 'CmdOrCtrl+KeyS' };
  setShortcutForCommand(preferences, save, 'F2');
  setShortcutForCommand(preferences, { name: 'LAUNCH_NEW_PREVIEW', shortcut: 'F4' }, '');
  setShortcutForCommand(preferences, { name: 'OPEN_PROFILE' }, '');
  expect(loadStoredPreferences()).toEqual({
    userShortcutMap: { SAVE_PROJECT: 'F2', LAUNCH_NEW_PREVIEW: '' },
  });
  setShortcutForCommand(preferences, save, 'CmdOrCtrl+KeyS');
  expect(loadStoredPreferences()).toEqual({ userShortcutMap: { LAUNCH_NEW_PREVIEW: '' } });
});
