import { createCoreLibrary } from '@core/initialize';
import type { EditorKind, PaneIdentifier } from '@editor/workbench/EditorKind';
import { getEditorStateForProject } from '@editor/workbench/projectEditorState';
import { beforeAll, describe, expect, it } from 'vitest';
import {
  type EditorTabsState,
  getAllEditorTabs,
  getEditorTabOpenedWithKey,
  noEditorTabs,
} from '../EditorTabsState';
import { persistEditorTabs, restoreEditorTabs } from '../navigation/persistedEditorTabs';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import {
  closeCustomObjectTab,
  closeEditorTabsMatching,
  closeEventsFunctionsExtensionTabs,
  closeItemTabs,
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

  it('closes everything but the home page and the assistant', () => {
    let state = openEditorTab(open(['A', 'B']), { kind: 'ask-ai', paneIdentifier: 'right' });
    state = closeProjectTabs(moveEditorTabToExternalPane(state, 'layout B'));
    expect([show(state), show(state, 'right')]).toEqual([['[start page]'], ['[ask-ai]']]);
    expect(getAllEditorTabs(state)).toHaveLength(2);
  });

  it('closes what is deleted, and nothing of the same name', () => {
    const tabs: [EditorKind, string][] = [
      ['layout', 'Sea'],
      ['layout events', 'Sea'],
      ['external layout', 'Sea'],
      ['external events', 'Storm'],
      ['events functions extension', 'Sea'],
      ['custom object', 'Sea::Boat'],
      ['custom object', 'Sea::Boat::Red'],
      ['custom object', 'Lake::Boat::Red'],
    ];
    const state = tabs.reduce(
      (opened, [kind, projectItemName]) => openEditorTab(opened, { kind, projectItemName }),
      noEditorTabs,
    );
    const keys = (opened: EditorTabsState) => getAllEditorTabs(opened).map(({ key }) => key);
    const closedBy = (left: EditorTabsState) => keys(state).filter((key) => !keys(left).includes(key));

    const scene = new vn.Project().insertNewLayout('Sea', 0);
    // These events are shown with the objects of the scene.
    const storm = getEditorTabOpenedWithKey(state, 'external events Storm')!;
    storm.editorTab.editorRef.current = { getLayout: () => scene };
    expect(closedBy(closeLayoutTabs(state, scene))).toEqual([
      'layout Sea',
      'layout events Sea',
      'external events Storm',
    ]);
    expect(closedBy(closeItemTabs(state, ['external layout'], 'Sea'))).toEqual(['external layout Sea']);
    expect(closedBy(closeEventsFunctionsExtensionTabs(state, 'Sea'))).toEqual([
      'events functions extension Sea',
      'custom object Sea::Boat',
      'custom object Sea::Boat::Red',
    ]);
    expect(closedBy(closeCustomObjectTab(state, 'Sea', 'Boat'))).toEqual([
      'custom object Sea::Boat',
      'custom object Sea::Boat::Red',
    ]);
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

describe('The tabs of a project', () => {
  const makeProject = () => {
    const project = new vn.Project();
    for (const name of ['A', 'B']) project.insertNewLayout(name, 0);
    return project;
  };

  it.each<[string, number, [EditorKind, string][], string[]]>([
    [
      'with the shown one',
      2,
      [
        ['layout', 'A'],
        ['layout events', 'A'],
        ['debugger', ''],
      ],
      ['start page', 'layout A', '[layout events A]', 'debugger'],
    ],
    [
      'but for what was deleted',
      3,
      [
        ['layout', 'Gone'],
        ['custom object', 'Gone::Boat'],
        ['layout', 'A'],
        ['layout', 'B'],
      ],
      ['start page', '[layout A]', 'layout B'],
    ],
    [
      'but for chats and tests',
      3,
      [
        ['ask-ai', ''],
        ['gameplay-test', 'Jump'],
        ['layout', 'B'],
      ],
      ['start page', '[layout B]'],
    ],
    ['or only the home page', 1, [['external events', 'Gone']], ['[start page]']],
  ])('come back %s', (_, currentTab, tabs, restored) => {
    const editors = tabs.map(([editorKind, projectItemName]) => ({ editorKind, projectItemName }));
    expect(show(restoreEditorTabs(open(['Other']), { currentTab, editors }, makeProject()))).toEqual(
      restored,
    );
  });

  it.each<[PaneIdentifier, string[]]>([
    ['right', ['start page', 'layout A', '[layout B]']],
    ['center', ['start page', 'ask-ai', 'layout A', '[layout B]']],
  ])('leave the assistant open in its pane: %s', (paneIdentifier, shown) => {
    const state = openEditorTab(open([]), { kind: 'ask-ai', paneIdentifier });
    const [chat] = state.panes[paneIdentifier].editors.slice(-1);
    const editors = ['A', 'B'].map((projectItemName) => ({ editorKind: 'layout', projectItemName }));
    const restored = restoreEditorTabs(state, { currentTab: 2, editors }, makeProject());
    expect(show(restored)).toEqual(shown);
    expect(restored.panes[paneIdentifier].editors).toContain(chat);
  });

  it('stay remembered while the home page is shown', () => {
    const { frame } = makeTestFrame([]);
    const currentProject = makeProject();
    const remember = (editorTabs: EditorTabsState) => {
      frame.store.update({ currentProject, editorTabs });
      persistEditorTabs(frame);
      return getEditorStateForProject(frame.getServices().preferences, currentProject.getProjectUuid())
        ?.editorTabs;
    };
    const remembered = { currentTab: 1, editors: [{ editorKind: 'layout', projectItemName: 'A' }] };
    expect(remember(open(['A']))).toEqual(remembered);
    expect(remember(open([]))).toEqual(remembered);
  });
});
