/** The assistant's work in the background: it goes on whatever the window shows. */
import { isDesktop } from '@foundation/optionalRequire';
import { type AiChats, getSelectedAiRequest, getWorkingAiRequest } from './AiChats';
import { askForSuggestions } from './operations/askForSuggestions';
import { keepPageActive, letPageSleep } from './operations/keepPageActive';
import { processWaitingFunctionCalls } from './operations/processFunctionCalls';
import { recordProjectVersion } from './operations/recordProjectVersion';
import { watchAiRequests } from './operations/watchAiRequests';

/** In milliseconds: answers arrive in several steps. */
const settlingTime = 300;

/**
 * Follows the store until the returned function is called. That function drops a pending timer, so
 * suggestions and versions that were still waiting for it are not asked for or recorded.
 */
export function followChats(chats: AiChats): () => void {
  const { store, loadHost } = chats;
  // The empty map differs from the one in the store, so the first update() looks for waiting calls
  // even if nothing has changed yet.
  let former = {
    ...store.getState(),
    aiRequests: new Map() as ReturnType<typeof store.getState>['aiRequests'],
  };
  let timer: ReturnType<typeof setTimeout> | undefined;

  const update = (): void => {
    const state = store.getState();
    const { aiRequests, selectedAiRequestId, editorFunctionCallResults, sendingStates } = state;
    const hasChanged =
      getSelectedAiRequest(state) !== getSelectedAiRequest(former) ||
      editorFunctionCallResults !== former.editorFunctionCallResults ||
      sendingStates !== former.sendingStates ||
      state.isFetchingSuggestions !== former.isFetchingSuggestions;
    const mayHaveCalls =
      aiRequests !== former.aiRequests || selectedAiRequestId !== former.selectedAiRequestId;
    const wasWorking = getWorkingAiRequest(former) !== null;
    const isWorking = getWorkingAiRequest(state) !== null;
    // Replaced before the work below starts: if that work changes the store and brings update()
    // back, the same change is not found a second time.
    former = state;
    if (!isDesktop) void (isWorking ? keepPageActive() : letPageSleep());
    // The chat shows as done what it has changed.
    if (wasWorking && !isWorking)
      loadHost()
        .then((host) => host.autoSaveProject())
        .catch((error) => console.error('Error while auto-saving the project:', error));
    if (mayHaveCalls)
      processWaitingFunctionCalls(chats).catch((error) =>
        console.error('Unable to run the calls of the AI:', error),
      );
    if (!hasChanged) return;
    // Each change starts the wait anew. Three changes at 0, 100 and 200 ms lead to one run at 500
    // ms.
    clearTimeout(timer);
    timer = setTimeout(() => {
      void askForSuggestions(chats);
      void recordProjectVersion(chats);
    }, settlingTime);
  };

  const stops = [watchAiRequests(chats), store.subscribe(update)];
  // Run once by hand, so that calls already waiting are handled without a change in the store.
  update();
  return () => {
    clearTimeout(timer);
    letPageSleep();
    for (const stop of stops) stop();
  };
}
