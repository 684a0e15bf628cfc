import type { Project } from '@core/library';
import { type HotReloadRequest, noHotReloadRequest } from '@editor/preview/HotReloadRequest';
import { type EditOptions, edit } from '@editor/project/edits/edit';
import { getCurrentTab } from '../EditorTabsState';
import type { Frame } from '../state/Frame';

/** Reports that items of the project were added, renamed, moved or deleted. */
export const markProjectChanged = (project: Project, options?: EditOptions): void =>
  edit({ kind: 'projectItems', place: { project } }, undefined, options);

/** The active editor forwards the request to the in-game editor. */
export function notifyInGameEditor({ store }: Frame, request: Partial<HotReloadRequest>): void {
  const shownTab = getCurrentTab(store.getState().editorTabs, 'center');
  shownTab?.editorRef.current?.notifyChangesToInGameEditor?.({ ...noHotReloadRequest, ...request });
}
