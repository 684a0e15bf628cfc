import type { Project } from '@core/library';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { type PersistedEditorTabs, setEditorStateForProject } from '@editor/workbench/projectEditorState';
import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useEffect } from 'react';
import type { EditorTabsState } from '../EditorTabsState';
import { editorKindRegistry } from '../editorKindRegistry';
import type { Frame } from '../state/Frame';
import { closeProjectTabs } from '../tabs/closeEditorTabs';
import { changeCurrentTab, openEditorTab } from '../tabs/openEditorTab';

/** Remembers the tabs of the centre, unless only the home page is to be seen: then the former ones stay remembered. */
export function persistEditorTabs({ store, getServices }: Frame): void {
  const { currentProject, editorTabs } = store.getState();
  const { editors, currentTab } = editorTabs.panes.center;
  if (!currentProject || currentTab === 0) return;
  // Popped-out tabs come back in the main window.
  const remembered = [...editors, ...editorTabs.panes.external.editors]
    .filter(({ kind }) => kind !== 'start page')
    .map(({ projectItemName, kind }) => ({ projectItemName, editorKind: kind }));
  setEditorStateForProject(getServices().preferences, currentProject.getProjectUuid(), {
    editorTabs: remembered.length > 0 ? { currentTab, editors: remembered } : null,
  });
}

const isKind = (kind: string): kind is EditorKind => Object.hasOwn(editorKindRegistry, kind);

function canBeReopened(project: Project, kind: string, name: string): kind is EditorKind {
  if (!isKind(kind) || kind === 'ask-ai') return false;
  const { hasItem } = editorKindRegistry[kind];
  return !hasItem || hasItem(project, name);
}

/**
 * Opens the remembered tabs whose items are still there, in place of those that are open. The assistant's tab stays: the user
 * may have opened it, and may be writing in it, while the project was loading.
 */
export function restoreEditorTabs(
  state: EditorTabsState,
  { editors, currentTab }: PersistedEditorTabs,
  project: Project,
): EditorTabsState {
  let restored = openEditorTab(closeProjectTabs(state), { kind: 'start page' });
  const keptCount = restored.panes.center.editors.length - 1;
  let isComplete = true;
  for (const { editorKind, projectItemName } of editors)
    if (canBeReopened(project, editorKind, projectItemName ?? ''))
      restored = openEditorTab(restored, {
        kind: editorKind,
        projectItemName: projectItemName ?? '',
        dontFocusTab: true,
      });
    else isComplete = false;
  return changeCurrentTab(restored, 'center', keptCount + (isComplete ? currentTab : 1));
}

/** Persists the tabs, debounced. */
export function usePersistedEditorTabs(frame: Frame): void {
  const persistLater = useDebouncedCallback(() => persistEditorTabs(frame), 1000);
  useEffect(() => {
    let { editorTabs } = frame.store.getState();
    return frame.store.subscribe(() => {
      const latest = frame.store.getState().editorTabs;
      if (latest === editorTabs) return;
      editorTabs = latest;
      persistLater();
    });
  }, [frame, persistLater]);
}
