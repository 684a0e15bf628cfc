import type { EditorContainer } from '@editor/workbench/EditorContainer';
import type { ExtraEditorProps } from '@editor/workbench/EditorContainerProps';
import type { EditorKind, PaneIdentifier } from '@editor/workbench/EditorKind';
import type { GameEditorMode } from '@editor/workbench/usePreviews';
import type { RefObject } from 'react';

/** An open editor. Its label and icon come from `editorKindRegistry`. */
export interface EditorTab {
  /** "editor-tab-N": stays the same wherever the tab goes. */
  readonly id: string;
  /** What the tab edits: there is one tab for each key. */
  readonly key: string;
  readonly kind: EditorKind;
  /** Empty for kinds that exist once. */
  readonly projectItemName: string;
  readonly extraEditorProps?: ExtraEditorProps;
  /** Empty while the editor isn't mounted. */
  readonly editorRef: RefObject<EditorContainer | null>;
  /** Where a tab with a window of its own came from. */
  readonly originalPaneIdentifier?: PaneIdentifier;
}

export interface EditorPane {
  readonly editors: readonly EditorTab[];
  /** 0 in an empty pane. */
  readonly currentTab: number;
}

/** Every open tab. The home page, when it is open, is the first one of the centre. */
export interface EditorTabsState {
  readonly panes: Readonly<Record<PaneIdentifier, EditorPane>>;
}

export interface FoundEditorTab {
  editorTab: EditorTab;
  paneIdentifier: PaneIdentifier;
  tabIndex: number;
}

const paneIdentifiers: readonly PaneIdentifier[] = ['left', 'center', 'right', 'external'];

const emptyPane: EditorPane = { editors: [], currentTab: 0 };
export const noEditorTabs: EditorTabsState = {
  panes: { left: emptyPane, center: emptyPane, right: emptyPane, external: emptyPane },
};

export const mapPanes = (
  { panes }: EditorTabsState,
  change: (pane: EditorPane) => EditorPane,
): EditorTabsState => ({
  panes: {
    left: change(panes.left),
    center: change(panes.center),
    right: change(panes.right),
    external: change(panes.external),
  },
});

export const getCurrentTab = (state: EditorTabsState, pane: PaneIdentifier): EditorTab | null =>
  state.panes[pane].editors[state.panes[pane].currentTab] ?? null;

export const getAllEditorTabs = (state: EditorTabsState): EditorTab[] =>
  paneIdentifiers.flatMap((pane) => [...state.panes[pane].editors]);

export function getEditorTabOpenedWithKey(state: EditorTabsState, key: string): FoundEditorTab | null {
  for (const paneIdentifier of paneIdentifiers) {
    const { editors } = state.panes[paneIdentifier];
    const tabIndex = editors.findIndex((tab) => tab.key === key);
    if (tabIndex >= 0) return { editorTab: editors[tabIndex]!, paneIdentifier, tabIndex };
  }
  return null;
}

export const isClosable = (tab: EditorTab): boolean => tab.kind !== 'start page';

const sceneEditorKinds: readonly EditorKind[] = ['layout', 'external layout', 'custom object'];

/** Scene editors stay in the main window, with the game's iframe and the graphics contexts. */
export const canPopOut = (tab: EditorTab): boolean => isClosable(tab) && !sceneEditorKinds.includes(tab.kind);

/** The game's iframe is under these editors, and receives the pointer events. */
export const isEditedInEmbeddedGame = (kind: EditorKind, mode: GameEditorMode): boolean =>
  mode === 'embedded-game' && sceneEditorKinds.includes(kind);
