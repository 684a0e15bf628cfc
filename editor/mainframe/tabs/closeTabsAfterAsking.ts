import type { EditorTab } from '../EditorTabsState';
import { getAllEditorTabs } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { closeEditorTabsMatching } from './closeEditorTabs';

/** What belongs to the view of an editor, as its zoom, goes into the project. */
export function saveUiSettingsOfEditorTabs({ store }: Frame): void {
  for (const { editorRef } of getAllEditorTabs(store.getState().editorTabs))
    editorRef.current?.saveUiSettings?.();
}

/** Whether none of the editors still has something to finish. */
export async function mayCloseTabs(tabs: readonly EditorTab[]): Promise<boolean> {
  for (const { editorRef } of tabs) if ((await editorRef.current?.requestClose?.()) === false) return false;
  return true;
}

/** Closes tabs that the person wants to be gone, unless one of their editors still has something to finish. */
export async function closeTabsAfterAsking(
  frame: Frame,
  tabs: readonly EditorTab[],
  /** Is given what removes the tabs, to do something else before. */
  beforeRemoving: (removeTabs: () => void) => void = (removeTabs) => removeTabs(),
): Promise<void> {
  if (!(await mayCloseTabs(tabs))) return;
  const ids = new Set(tabs.map(({ id }) => id));
  beforeRemoving(() => {
    saveUiSettingsOfEditorTabs(frame);
    // Others may have been opened, closed or renamed meanwhile.
    frame.store.update(({ editorTabs }) => ({
      editorTabs: closeEditorTabsMatching(editorTabs, ({ id }) => !ids.has(id)),
    }));
  });
}
