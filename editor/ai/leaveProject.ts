import type { AiChats } from './AiChats';
import { resolveEditApproval } from './requests/editApprovals';

/** The open project was closed or replaced. Its chat must not go on with another one, nor may its edits wait for one. */
export function leaveProject(chats: AiChats): void {
  if (chats.store.getState().forkingState) return;
  resolveEditApproval(chats, false);
  chats.store.update({ selectedAiRequestId: null });
}
