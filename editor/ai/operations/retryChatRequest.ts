import type { AiChats } from '../AiChats';
import { setSendingState, storeAiRequest } from './aiRequestStorage';

/** Lets the AI try its last turn again. Never rejects: the sending state of the request has the error. */
export async function retryChatRequest(chats: AiChats, aiRequestId: string): Promise<void> {
  try {
    storeAiRequest(chats, await (await chats.getService()).retryAiRequest(aiRequestId));
  } catch (error) {
    console.error('Error while retrying the AI request:', error);
    setSendingState(chats, aiRequestId, { lastSendError: error });
  }
}
