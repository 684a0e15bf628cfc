import type { AiChats } from '../AiChats';
import { ChatInUse } from '../ChatService';
import { getSendingState, setSendingState, storeAiRequest } from './aiRequestStorage';

/** Lets the AI try its last turn again. Never rejects: the sending state of the request has the error. */
export async function retryChatRequest(chats: AiChats, aiRequestId: string): Promise<void> {
  try {
    const service = await chats.getService();
    const answer = await service.retryAiRequest(aiRequestId).catch(async (error) => {
      if (error instanceof ChatInUse) throw error;
      const present = await service.getAiRequest(aiRequestId).catch(() => {
        throw error;
      });
      // It goes on: only the answer was lost, perhaps that to an earlier try.
      if (present.status !== 'error') return present;
      throw error;
    });
    storeAiRequest(chats, answer);
    if (getSendingState(chats.store.getState(), aiRequestId).lastSendError)
      setSendingState(chats, aiRequestId);
  } catch (error) {
    console.error('Error while retrying the AI request:', error);
    setSendingState(chats, aiRequestId, { lastSendError: error });
  }
}
