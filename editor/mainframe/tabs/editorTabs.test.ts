import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { beforeAll, describe, expect, it } from 'vitest';
import type { EditorContainer } from '../EditorContainer';
import {
  type EditorTabsState,
  getAllEditorTabs,
  getEditorTabOpenedWithKey,
  noEditorTabs,
} from '../EditorTabsState';
import {
  closeAllEditorTabs,
  closeCustomObjectTab,
  closeCustomObjectVariantTab,
  closeEditorTabsMatching,
  closeEventsFunctionsExtensionTabs,
  closeLayoutTabs,
  closeProjectTabs,
} from './closeEditorTabs';
import {
  moveEditorTabBackFromExternalPane,
  moveEditorTabInPane,
  moveEditorTabToExternalPane,
  renameEditorTabs,
} from './moveEditorTabs';
import { changeCurrentTab, openEditorTab } from './openEditorTab';

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});

const open = (
  names: string[],
  state = openEditorTab(noEditorTabs, { kind: 'start page' }),
): EditorTabsState =>
  names.reduce((tabs, projectItemName) => openEditorTab(tabs, { kind: 'layout', projectItemName }), state);

/** "start page", "layout A"...: the shown tab of the pane in brackets. */
const show = ({ panes }: EditorTabsState, pane: keyof typeof panes = 'center'): string[] =>
  panes[pane].editors.map(({ key }, index) => (index === panes[pane].currentTab ? `[${key}]` : key));

describe('Opening', () => {
  it('gives each thing one tab, and shows it wherever it is', () => {
    const state = openEditorTab(open(['A', 'B']), { kind: 'ask-ai', paneIdentifier: 'right' });
    expect(show(openEditorTab(state, { kind: 'layout', projectItemName: 'A' }))).toEqual([
      'start page',
      '[layout A]',
      'layout B',
    ]);
    const again = openEditorTab(state, { kind: 'ask-ai', paneIdentifier: 'left' });
    expect([show(again, 'left'), show(again, 'right')]).toEqual([[], ['[ask-ai]']]);
    expect(openEditorTab(state, { kind: 'layout', projectItemName: 'A', dontFocusTab: true })).toBe(state);
  });

  it('puts the home page first', () => {
    const state = openEditorTab(open(['A', 'B'], noEditorTabs), { kind: 'start page' });
    expect(show(state)).toEqual(['[start page]', 'layout A', 'layout B']);
    expect(show(openEditorTab(state, { kind: 'debugger', dontFocusTab: true }))).toEqual([
      '[start page]',
      'layout A',
      'layout B',
      'debugger',
    ]);
  });
});

describe('Closing', () => {
  it.each([
    ['another tab than the shown one', 2, 'layout A', ['start page', '[layout B]', 'layout C']],
    ['the shown tab: the next one is shown', 1, 'layout A', ['start page', '[layout B]', 'layout C']],
    [
      'the shown and last tab: the new last one is shown',
      3,
      'layout C',
      ['start page', 'layout A', '[layout B]'],
    ],
  ])('%s', (_, shown, closed, left) => {
    const state = changeCurrentTab(open(['A', 'B', 'C']), 'center', shown);
    expect(show(closeEditorTabsMatching(state, ({ key }) => key !== closed))).toEqual(left);
  });

  it('closes everything but the home page', () => {
    let state = openEditorTab(open(['A', 'B']), { kind: 'ask-ai', paneIdentifier: 'right' });
    state = closeAllEditorTabs(moveEditorTabToExternalPane(state, 'layout B'));
    expect(show(state)).toEqual(['[start page]']);
    expect(getAllEditorTabs(state)).toHaveLength(1);
  });

  describe('what is deleted', () => {
    /** Opens a tab whose editor is mounted. */
    const mount = (state: EditorTabsState, name: string, editor: Partial<EditorContainer>) => {
      const newState = openEditorTab(state, { kind: 'layout', projectItemName: name });
      getEditorTabOpenedWithKey(newState, `layout ${name}`)!.editorTab.editorRef.current = {
        getProject: () => null,
        ...editor,
      };
      return newState;
    };
    const customObject = (extension: string, object: string, variant = ''): Partial<EditorContainer> => ({
      getEventsFunctionsExtensionName: () => extension,
      getEventsBasedObjectName: () => object,
      getVariantName: () => variant,
    });

    it('asks each editor what it edits', () => {
      const project = buildRichProject();
      const scene = project.getLayout('Menu');
      let state = mount(open(['not mounted']), 'scene', {
        getProject: () => project,
        getLayout: () => scene,
      });
      state = mount(state, 'other scene', { getLayout: () => project.getLayout('Shore') });
      const names = (tabs: EditorTabsState) => getAllEditorTabs(tabs).map((tab) => tab.projectItemName);
      expect(names(closeLayoutTabs(state, scene))).toEqual(['', 'not mounted', 'other scene']);
      expect(names(closeProjectTabs(state, project))).toEqual(['', 'not mounted', 'other scene']);
    });

    it('tells extensions, custom objects and variants apart', () => {
      let state = mount(noEditorTabs, 'extension', { getEventsFunctionsExtensionName: () => 'Sea' });
      state = mount(state, 'boat', customObject('Sea', 'Boat'));
      state = mount(state, 'red boat', customObject('Sea', 'Boat', 'Red'));
      state = mount(state, 'other boat', customObject('Lake', 'Boat', 'Red'));
      const names = (tabs: EditorTabsState) => getAllEditorTabs(tabs).map((tab) => tab.projectItemName);
      expect(names(closeEventsFunctionsExtensionTabs(state, 'Sea'))).toEqual(['other boat']);
      expect(names(closeCustomObjectTab(state, 'Sea', 'Boat'))).toEqual(['extension', 'other boat']);
      expect(names(closeCustomObjectVariantTab(state, 'Sea', 'Boat', 'Red'))).toEqual([
        'extension',
        'boat',
        'other boat',
      ]);
      expect(names(closeCustomObjectVariantTab(state, 'Sea', 'Boat', ''))).not.toContain('boat');
    });
  });
});

describe('Moving', () => {
  it('keeps the shown tab', () => {
    const state = changeCurrentTab(open(['A', 'B', 'C']), 'center', 2);
    expect(show(moveEditorTabInPane(state, 'center', 3, 1))).toEqual([
      'start page',
      'layout C',
      'layout A',
      '[layout B]',
    ]);
    expect(show(moveEditorTabInPane(state, 'center', 2, 3))).toEqual([
      'start page',
      'layout A',
      'layout C',
      '[layout B]',
    ]);
  });

  it('gives a tab a window of its own, and takes it back to its pane', () => {
    const before = changeCurrentTab(open(['A', 'B', 'C']), 'center', 2);
    const out = moveEditorTabToExternalPane(before, 'layout B');
    expect([show(out), show(out, 'external')]).toEqual([
      ['start page', 'layout A', '[layout C]'],
      ['[layout B]'],
    ]);
    const back = moveEditorTabBackFromExternalPane(out, 'layout B');
    expect([show(back), show(back, 'external')]).toEqual([
      ['start page', 'layout A', 'layout C', '[layout B]'],
      [],
    ]);
    expect(moveEditorTabBackFromExternalPane(back, 'layout B')).toBe(back);
    expect(moveEditorTabToExternalPane(back, 'layout X')).toBe(back);
  });

  it('follows new names', () => {
    const state = renameEditorTabs(open(['A', 'B']), (tab) => (tab.projectItemName === 'A' ? 'Alpha' : null));
    expect(show(state)).toEqual(['start page', 'layout Alpha', '[layout B]']);
  });
});
