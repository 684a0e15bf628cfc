import type { PaneIdentifier } from '@editor/workbench/EditorKind';
import {
  type EditorTab,
  type EditorTabsState,
  getCurrentTab,
  getEditorTabOpenedWithKey,
  mapPanes,
} from '../EditorTabsState';
import { closeEditorTabsMatching } from './closeEditorTabs';
import { getEditorTabKey } from './openEditorTab';

/** The tab that was shown stays the shown one. */
export function moveEditorTabInPane(
  state: EditorTabsState,
  paneIdentifier: PaneIdentifier,
  fromIndex: number,
  toIndex: number,
): EditorTabsState {
  const shownTab = getCurrentTab(state, paneIdentifier);
  const editors = [...state.panes[paneIdentifier].editors];
  editors.splice(toIndex, 0, ...editors.splice(fromIndex, 1));
  const currentTab = shownTab ? editors.indexOf(shownTab) : 0;
  return { panes: { ...state.panes, [paneIdentifier]: { editors, currentTab } } };
}

function moveToPane(
  state: EditorTabsState,
  tab: EditorTab,
  paneIdentifier: PaneIdentifier,
  originalPaneIdentifier?: PaneIdentifier,
): EditorTabsState {
  const { panes } = closeEditorTabsMatching(state, (other) => other !== tab);
  const pane = panes[paneIdentifier];
  const editors = [...pane.editors, { ...tab, originalPaneIdentifier }];
  return { panes: { ...panes, [paneIdentifier]: { ...pane, editors } } };
}

/** Pops the tab out into its own window. */
export function moveEditorTabToExternalPane(state: EditorTabsState, key: string): EditorTabsState {
  const opened = getEditorTabOpenedWithKey(state, key);
  if (!opened || opened.paneIdentifier === 'external') return state;
  return moveToPane(state, opened.editorTab, 'external', opened.paneIdentifier);
}

/** The tab comes back to where it was, and is shown. */
export function moveEditorTabBackFromExternalPane(state: EditorTabsState, key: string): EditorTabsState {
  const opened = getEditorTabOpenedWithKey(state, key);
  if (opened?.paneIdentifier !== 'external') return state;
  const target = opened.editorTab.originalPaneIdentifier ?? 'center';
  const { panes } = moveToPane(state, opened.editorTab, target);
  const { editors } = panes[target];
  return { panes: { ...panes, [target]: { editors, currentTab: editors.length - 1 } } };
}

/** Updates tabs after what they edit was renamed. Null leaves a tab as is. */
export function renameEditorTabs(
  state: EditorTabsState,
  getNewName: (tab: EditorTab) => string | null,
): EditorTabsState {
  const rename = (tab: EditorTab): EditorTab => {
    const projectItemName = getNewName(tab);
    return projectItemName === null
      ? tab
      : { ...tab, projectItemName, key: getEditorTabKey(tab.kind, projectItemName) };
  };
  return mapPanes(state, (pane) => ({ ...pane, editors: pane.editors.map(rename) }));
}
