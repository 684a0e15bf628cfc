import type { AiChats } from './AiChats';
import { stopChatRequest } from './operations/suspendAiRequest';
import { resolveEditApproval } from './requests/editApprovals';

/** The open project was closed or replaced. Its chat must not go on with another one, nor may its edits wait for one. */
export function leaveProject(chats: AiChats): void {
  if (chats.store.getState().forkingState) return;
  // It is stopped while it is still selected.
  void stopChatRequest(chats);
  resolveEditApproval(chats, false);
  chats.store.update({ selectedAiRequestId: null });
}
