import type { AiFeedback } from '@editor/services/generation';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import type { AiChats } from '../AiChats';

/** Tells the service what the user thinks of an answer. Never rejects: the user has nothing to do about a failure. */
export async function sendChatFeedback(
  { getService }: AiChats,
  aiRequestId: string,
  feedback: AiFeedback,
): Promise<void> {
  try {
    const service = await getService();
    await retryIfFailed({ times: 2 }, () => service.sendAiRequestFeedback(aiRequestId, feedback));
  } catch (error) {
    console.error('Error sending feedback: ', error);
  }
}
