import { type MessageDescriptor, msg } from '@foundation/i18n';
import { type AiChats, getWorkingAiRequest } from '../AiChats';
import { selectAiRequest } from './aiRequestStorage';
import { resolveEditApproval } from './editApprovals';
import { stopChatRequest } from './suspendAiRequest';

/** Stops the AI if the user agrees. Returns whether it is idle now. An edit that waits for the user is declined. */
async function stopAfterAsking(
  chats: AiChats,
  question: { title: MessageDescriptor; message: MessageDescriptor },
): Promise<boolean> {
  if (chats.store.getState().pendingEditApproval) {
    resolveEditApproval(chats, false);
    return true;
  }
  if (!getWorkingAiRequest(chats.store.getState())) return true;
  const { dialogs } = await chats.loadHost();
  const isConfirmed = await dialogs.showConfirmation({
    ...question,
    confirmButtonLabel: msg('Stop working'),
    dismissButtonLabel: msg('Cancel'),
  });
  if (isConfirmed) await stopChatRequest(chats);
  return isConfirmed;
}

/** Shows another chat, or a new one for null. Returns false if the user stays with the one that is at work. */
export async function startOrOpenChat(chats: AiChats, aiRequestId: string | null): Promise<boolean> {
  const { selectedAiRequestId } = chats.store.getState();
  if (selectedAiRequestId === aiRequestId) return true;
  const isIdle =
    selectedAiRequestId === null ||
    (await stopAfterAsking(chats, {
      title: msg('Open another chat?'),
      message: msg(
        'The AI is currently working on your project. Opening another chat will stop it. Do you want to continue?',
      ),
    }));
  if (isIdle) selectAiRequest(chats, aiRequestId);
  return isIdle;
}

/** Asks what becomes of the work when the tab closes. Returns whether it may close. */
export async function mayCloseChat(chats: AiChats): Promise<boolean> {
  if (chats.store.getState().pendingEditApproval) {
    resolveEditApproval(chats, false);
    return true;
  }
  if (!getWorkingAiRequest(chats.store.getState())) return true;
  const { dialogs } = await chats.loadHost();
  const answer = await dialogs.showYesNoCancel({
    title: msg('Close the AI chat?'),
    message: msg(
      'The AI is currently working on your project. Should it continue working while the tab is closed?',
    ),
    yesButtonLabel: msg('Continue working'),
    noButtonLabel: msg('Stop working'),
    cancelButtonLabel: msg('Cancel'),
  });
  if (answer === 1) await stopChatRequest(chats);
  return answer !== 2;
}
