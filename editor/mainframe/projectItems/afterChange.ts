import type { Project } from '@core/library';
import { gameFrames } from '@editor/preview/gameFrames';
import { type HotReloadRequest, noHotReloadRequest } from '@editor/preview/HotReloadRequest';
import { type EditOptions, edit } from '@editor/project/edits/edit';
import { getCurrentTab } from '../EditorTabsState';
import type { Frame } from '../state/Frame';

/** Reports that items of the project were added, renamed, moved or deleted. */
export const markProjectChanged = (project: Project, options?: EditOptions): void =>
  edit({ kind: 'projectItems', place: { project } }, undefined, options);

/** An editor that shows the in-game editor reloads it at once; otherwise the request waits for the next one that does. */
export function notifyInGameEditor({ store }: Frame, request: Partial<HotReloadRequest>): void {
  const shownTab = getCurrentTab(store.getState().editorTabs, 'center');
  const editor = shownTab?.editorRef.current;
  if (editor?.notifyChangesToInGameEditor)
    editor.notifyChangesToInGameEditor({ ...noHotReloadRequest, ...request });
  else gameFrames.embeddedGameFrame?.notifyChanges(request);
}
