/*
 * Gets follow-up suggestions for the last answer of the selected request and merges the service's
 * reply into the stored request. Checks on the chat's state come first, then the host has to
 * supply a project that belongs to the request. Only then is the answer marked as asked and
 * `isFetchingSuggestions` raised, which also holds back further calls. The flag stays up while the
 * service is still working on its reply.
 */
import { extractWebApiError } from '@foundation/services/WebApiError';
import { type AiChats, getSelectedAiRequest } from '../AiChats';
import { isOfAnotherProject } from '../gameVersions';
import {
  getActiveOrchestratorPlan,
  getActiveSubAgentIds,
  getFunctionCallName,
  getFunctionCallsToProcess,
  isFunctionCallOutput,
  isUserMessage,
} from '../model/aiRequest';
import { getSendingState, updateAiRequest } from './aiRequestStorage';

const asked = new Set<string>();

/** Asks once for each answer what the user could do next. */
export async function askForSuggestions(chats: AiChats): Promise<void> {
  const { store, getService, loadHost } = chats;
  const state = store.getState();
  const request = getSelectedAiRequest(state);
  const last = request?.output.at(-1);
  if (!request || !last || isUserMessage(last) || last.suggestions || request.status !== 'ready') return;
  const { id, mode, output } = request;
  const results = state.editorFunctionCallResults.get(id) ?? [];
  const isDone =
    !getSendingState(state, id).isSending &&
    !state.isFetchingSuggestions &&
    results.length === 0 &&
    getFunctionCallsToProcess(request, null).length === 0 &&
    getActiveSubAgentIds(request).length === 0;
  const hasNewProject =
    isFunctionCallOutput(last) && getFunctionCallName(request, last.call_id) === 'initialize_project';
  const isWanted =
    mode === 'agent' || (mode === 'orchestrator' && !hasNewProject && !getActiveOrchestratorPlan(request));
  // Without a message id the output length stands in: request "r1" with 4 entries gives
  // "r1:index-4", and a fifth entry makes a new key.
  const key = `${id}:${last.messageId ?? `index-${output.length}`}`;
  if (!isDone || !isWanted || asked.has(key)) return;
  const project = (await loadHost()).getProject();
  // `asked` is checked again because another call may have passed the first check while the host
  // was loading. Nothing is awaited between here and `add`, so only one of them goes on.
  if (!project || isOfAnotherProject(chats, request, project) || asked.has(key)) return;

  asked.add(key);
  store.update({ isFetchingSuggestions: true });
  const stop = (): void => {
    // The user may have switched chats during the wait, and the flag then no longer concerns this
    // request.
    if (store.getState().selectedAiRequestId === id) store.update({ isFetchingSuggestions: false });
  };
  try {
    const service = await getService();
    const type = hasNewProject ? 'list-with-explanations' : 'simple-list';
    const answer = await service.getAiRequestSuggestions(id, type, project);
    updateAiRequest(chats, id, (stored) => {
      // A reply that is older or newer than the stored output would overwrite messages, so it is
      // dropped if the lengths differ. That also covers a request that is no longer stored.
      const hasGoneOn =
        getSendingState(store.getState(), id).isSending || stored?.output.length !== answer.output.length;
      return hasGoneOn ? stored : { ...stored, ...answer };
    });
    if (answer.status === 'ready') stop();
  } catch (error) {
    // The request is watched then, and will bring them.
    if (extractWebApiError(error)?.code === 'ai-request/request-still-working') return;
    stop();
    console.error('Error getting AI request suggestions:', error);
  }
}
