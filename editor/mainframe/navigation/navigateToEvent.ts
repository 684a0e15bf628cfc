/*
 * Brings the user to one event of a scene, external events or an extension. The tab is opened
 * first, then polled until its editor is mounted, which then receives either search highlights or
 * a scroll request. A token for each frame in latestNavigations tells a waiting call whether it is
 * still the current one.
 */
import type { EventsHighlights, EventsLocation } from '@editor/workbench/useNavigation';
import { delay } from '@foundation/async/delay';
import { getAllEditorTabs, getEditorTabOpenedWithKey } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { getEditorTabKey } from '../tabs/openEditorTab';
import { openEventsFunctionsExtension, openTab } from './openProjectItems';

const editorKinds = {
  layout: 'layout events',
  'external-events': 'external events',
  extension: 'events functions extension',
} as const;

/**
 * Keyed weakly, so an entry doesn't keep its frame alive.
 */
const latestNavigations = new WeakMap<Frame, object>();

export function clearGlobalSearchHighlights(frame: Frame): void {
  latestNavigations.delete(frame);
  for (const { editorRef } of getAllEditorTabs(frame.store.getState().editorTabs))
    editorRef.current?.clearGlobalSearchResults?.();
}

/** Opens the sheet and scrolls to the event, once its editor has loaded. A later navigation cancels this one. */
export async function navigateToEvent(
  frame: Frame,
  location: EventsLocation,
  eventPath: number[],
  highlights?: EventsHighlights,
): Promise<void> {
  // Must precede the set below, because clearing also deletes the token. That deletion is how
  // clearing the highlights cancels a waiting navigation.
  clearGlobalSearchHighlights(frame);
  const navigation = {};
  latestNavigations.set(frame, navigation);
  const kind = editorKinds[location.locationType];
  if (location.locationType === 'extension') openEventsFunctionsExtension(frame, location.name, location);
  else openTab(frame, { kind, projectItemName: location.name });

  const key = getEditorTabKey(kind, location.name);
  // Waits up to 100 times 100 ms, about ten seconds, then gives up silently. Closing the tab
  // meanwhile ends it too.
  for (let attempt = 0; attempt < 100; attempt++) {
    await delay(100);
    const tab = getEditorTabOpenedWithKey(frame.store.getState().editorTabs, key)?.editorTab;
    if (!tab || latestNavigations.get(frame) !== navigation) return;
    const editor = tab.editorRef.current;
    if (!editor) continue;
    if (highlights)
      editor.setGlobalSearchResults?.(
        highlights.highlightedEventPaths,
        eventPath,
        highlights.searchText,
        highlights.searchFilterParams,
      );
    else editor.scrollToEventPath?.(eventPath);
    return;
  }
}
