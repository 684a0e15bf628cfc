/*
 * Checks that the editor state of each project survives storing and reading, and that reading
 * repairs or drops what is malformed.
 */
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it } from 'vitest';
import { getEditorStateForProject, setEditorStateForProject } from './projectEditorState';

it('each project is found as it was left', () => {
  const panel = { scrollPosition: 5 };
  // Stored without tabs and without `collapsedSections`, which reading fills in as null and an
  // empty object.
  const preferences = new PreferencesStore({
    editorStateByProject: { old: { propertiesPanel: { object: { Player: panel } } } },
  });
  const propertiesPanel = { object: { Player: { ...panel, collapsedSections: {} } } };
  expect(getEditorStateForProject(preferences, 'old')).toEqual({ editorTabs: null, propertiesPanel });
  const editorTabs = { currentTab: 0, editors: [] };
  // Only the tabs are given, so the panels stored earlier for this project must remain, and the
  // other project must not receive them.
  setEditorStateForProject(preferences, 'old', { editorTabs });
  setEditorStateForProject(preferences, 'new', { editorTabs });
  expect(getEditorStateForProject(preferences, 'old')).toEqual({ editorTabs, propertiesPanel });
  expect(getEditorStateForProject(preferences, 'new')).toEqual({ editorTabs, propertiesPanel: {} });
});

it('damaged parts are left out, so that the project still opens', () => {
  const panel = { scrollPosition: 5, collapsedSections: {} };
  const tab = { editorKind: 'layout', projectItemName: 'B' };
  const preferences = new PreferencesStore({
    editorStateByProject: {
      text: 'layout',
      noTabs: { editorTabs: { currentTab: 1 }, propertiesPanel: [] },
      someTabs: {
        editorTabs: { currentTab: '2', editors: [null, 'layout', { projectItemName: 'A' }, tab] },
        propertiesPanel: { object: { Player: panel, Enemy: null }, instance: 3 },
      },
    },
  });
  // Text in place of the whole state gives null, whereas an object with unusable parts still gives
  // a state with empty ones.
  expect(getEditorStateForProject(preferences, 'text')).toBeNull();
  expect(getEditorStateForProject(preferences, 'noTabs')).toEqual({ editorTabs: null, propertiesPanel: {} });
  // The text '2' is no number, so the current tab falls back to 1. Of the four tabs only the one
  // with an `editorKind` is kept.
  expect(getEditorStateForProject(preferences, 'someTabs')).toEqual({
    editorTabs: { currentTab: 1, editors: [tab] },
    propertiesPanel: { object: { Player: panel } },
  });
});
