import type { EditorTab } from '../EditorTabsState';
import { getAllEditorTabs } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { closeEditorTabsMatching } from '../tabs/closeEditorTabs';

/** Saves an editor's view state, such as its zoom, into the project. */
export function saveUiSettingsOfEditorTabs({ store }: Frame): void {
  for (const { editorRef } of getAllEditorTabs(store.getState().editorTabs))
    editorRef.current?.saveUiSettings?.();
}

/** Whether all the editors agree to close. */
export async function mayCloseTabs(tabs: readonly EditorTab[]): Promise<boolean> {
  for (const { editorRef } of tabs) if ((await editorRef.current?.requestClose?.()) === false) return false;
  return true;
}

/** Closes tabs without asking their editors. */
export function removeTabs(frame: Frame, tabs: readonly EditorTab[]): void {
  saveUiSettingsOfEditorTabs(frame);
  // By id: the tabs may have been renamed or moved meanwhile.
  const ids = new Set(tabs.map(({ id }) => id));
  frame.store.update(({ editorTabs }) => ({
    editorTabs: closeEditorTabsMatching(editorTabs, ({ id }) => !ids.has(id)),
  }));
}

/** Closes tabs at the user's request, unless one of their editors objects. */
export async function closeTabsAfterAsking(
  frame: Frame,
  tabs: readonly EditorTab[],
  /** Receives the function that removes the tabs, to do something else first. */
  beforeRemoving: (remove: () => void) => void = (remove) => remove(),
): Promise<void> {
  if (!(await mayCloseTabs(tabs))) return;
  beforeRemoving(() => removeTabs(frame, tabs));
}
