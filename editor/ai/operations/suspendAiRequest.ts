import { type AiChats, getSelectedAiRequest } from '../AiChats';
import { hasAiRequestPendingWork } from '../model/aiRequest';
import { getSendingState, setSendingState, updateAiRequest, withoutEntry } from './aiRequestStorage';
import { resolveEditApproval } from './editApprovals';

/** Stops a request at once, here and on the service. Rejects when that can't be reached: it stays stopped here. */
export async function suspendAiRequest(chats: AiChats, id: string): Promise<void> {
  const { store, getService } = chats;
  if (store.getState().userId === null) return;
  updateAiRequest(chats, id, (stored) => stored && { ...stored, status: 'suspended' });
  store.update(({ editorFunctionCallResults }) => ({
    editorFunctionCallResults: withoutEntry(editorFunctionCallResults, id),
  }));
  const sendingState = getSendingState(store.getState(), id);
  if (sendingState.isSending) setSendingState(chats, id, { ...sendingState, isStopped: true });
  resolveEditApproval(chats, false);
  const answer = await (await getService()).suspendAiRequestOnServer(id);
  // The chat may have gone on meanwhile, or be deleted.
  updateAiRequest(chats, id, (stored) => stored && (stored.updatedAt > answer.updatedAt ? stored : answer));
}

/** Stops the selected request if anything is left to do for it, or on its way to it. */
export async function stopChatRequest(chats: AiChats): Promise<void> {
  const state = chats.store.getState();
  const request = getSelectedAiRequest(state);
  if (!request) return;
  const results = state.editorFunctionCallResults.get(request.id) ?? null;
  if (getSendingState(state, request.id).isSending || hasAiRequestPendingWork(request, results))
    await suspendAiRequest(chats, request.id).catch((error) =>
      console.error('The AI request was only stopped in this window:', error),
    );
}
