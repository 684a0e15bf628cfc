import type { ExtraEditorProps } from '@editor/workbench/EditorContainerProps';
import type { EditorKind, PaneIdentifier } from '@editor/workbench/EditorKind';
import {
  type EditorTab,
  type EditorTabsState,
  type FoundEditorTab,
  getEditorTabOpenedWithKey,
  mapPanes,
} from '../EditorTabsState';

interface Options<Kind extends EditorKind> {
  kind: Kind;
  /** What the tab edits, for the kinds that edit an item of the project. */
  projectItemName?: string;
  extraEditorProps?: ExtraEditorProps<Kind>;
  /** Defaults to the centre. */
  paneIdentifier?: PaneIdentifier;
  dontFocusTab?: boolean;
}

export type OpenEditorTabOptions = { [Kind in EditorKind]: Options<Kind> }[EditorKind];

let nextEditorTabNumber = 0;

export const getEditorTabKey = (kind: EditorKind, projectItemName: string): string =>
  projectItemName ? `${kind} ${projectItemName}` : kind;

/** Shows a tab. One that is open already is shown where it is. */
export function openEditorTab(
  state: EditorTabsState,
  {
    kind,
    projectItemName = '',
    extraEditorProps,
    paneIdentifier = 'center',
    dontFocusTab = false,
  }: OpenEditorTabOptions,
): EditorTabsState {
  const key = getEditorTabKey(kind, projectItemName);
  const opened = getEditorTabOpenedWithKey(state, key);
  if (opened) return dontFocusTab ? state : showOpenedTab(state, opened, extraEditorProps);

  const tab: EditorTab = {
    id: `editor-tab-${nextEditorTabNumber++}`,
    key,
    kind,
    projectItemName,
    extraEditorProps,
    editorRef: { current: null },
  };
  const { editors, currentTab } = state.panes[paneIdentifier];
  const isHomePage = kind === 'start page';
  const pane = { editors: isHomePage ? [tab, ...editors] : [...editors, tab], currentTab };
  const newState = { panes: { ...state.panes, [paneIdentifier]: pane } };
  return dontFocusTab
    ? newState
    : changeCurrentTab(newState, paneIdentifier, isHomePage ? 0 : editors.length);
}

function showOpenedTab(
  state: EditorTabsState,
  { editorTab, paneIdentifier, tabIndex }: FoundEditorTab,
  extraEditorProps: ExtraEditorProps | undefined,
): EditorTabsState {
  const replace = (tab: EditorTab) => (tab === editorTab ? { ...tab, extraEditorProps } : tab);
  const changed = extraEditorProps
    ? mapPanes(state, (pane) => ({ ...pane, editors: pane.editors.map(replace) }))
    : state;
  return changeCurrentTab(changed, paneIdentifier, tabIndex);
}

/** The index is clamped to the pane's range. */
export function changeCurrentTab(
  state: EditorTabsState,
  paneIdentifier: PaneIdentifier,
  index: number,
): EditorTabsState {
  const pane = state.panes[paneIdentifier];
  const currentTab = clampTabIndex(index, pane.editors.length);
  if (currentTab === pane.currentTab) return state;
  return { panes: { ...state.panes, [paneIdentifier]: { ...pane, currentTab } } };
}

export const clampTabIndex = (index: number, tabsCount: number): number =>
  Math.max(0, Math.min(index, tabsCount - 1));
