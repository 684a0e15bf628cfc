import type { Project } from '@core/library';
import { type HotReloadRequest, noHotReloadRequest } from '@editor/preview/HotReloadRequest';
import { getCurrentTab } from '../EditorTabsState';
import type { Frame } from '../state/Frame';

/** For changes that other screens show too. The project may have been closed meanwhile. */
export function markProjectChanged({ store, getServices }: Frame, project: Project): void {
  if (store.getState().currentProject !== project) return;
  getServices().unsavedChanges.triggerUnsavedChanges();
  store.update(({ projectRevision }) => ({ projectRevision: projectRevision + 1 }));
}

/** The active editor forwards the request to the in-game editor. */
export function notifyInGameEditor({ store }: Frame, request: Partial<HotReloadRequest>): void {
  const shownTab = getCurrentTab(store.getState().editorTabs, 'center');
  shownTab?.editorRef.current?.notifyChangesToInGameEditor?.({ ...noHotReloadRequest, ...request });
}
