import { gameFrames } from '@editor/preview/gameFrames';
import { type HotReloadRequest, noHotReloadRequest } from '@editor/preview/HotReloadRequest';
import { getCurrentTab } from '../EditorTabsState';
import type { Frame } from '../state/Frame';

/** An editor that shows the in-game editor reloads it at once; otherwise the request waits for the next one that does. */
export function notifyInGameEditor({ store }: Frame, request: Partial<HotReloadRequest>): void {
  const shownTab = getCurrentTab(store.getState().editorTabs, 'center');
  const editor = shownTab?.editorRef.current;
  if (editor?.notifyChangesToInGameEditor)
    editor.notifyChangesToInGameEditor({ ...noHotReloadRequest, ...request });
  else gameFrames.embeddedGameFrame?.notifyChanges(request);
}
