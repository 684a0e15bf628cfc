import type { ProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg } from '@foundation/i18n';
import type { AiChats } from '../AiChats';
import { selectAiRequest } from '../operations/aiRequestStorage';
import { startOrOpenChat } from '../operations/openChat';
import { clearInput, type StartedChatRequest, startChatRequest } from '../operations/startChatRequest';
import { suspendAiRequest } from '../operations/suspendAiRequest';

/**
 * Lets the AI make a game from the user's words. Returns whether it has begun. The open project is closed only then, so that
 * nothing is lost if the AI can't be reached.
 */
export async function startNewGame(
  chats: AiChats,
  message: Pick<StartedChatRequest, 'userRequest' | 'attachmentIds'>,
  { askToCloseProject }: Pick<ProjectFiles, 'askToCloseProject'>,
): Promise<boolean> {
  if (chats.store.getState().access === 'signed out') {
    chats.authenticatedUser.onOpenCreateAccountDialog();
    return false;
  }
  const { dialogs, getProject } = await chats.loadHost();
  const project = getProject();
  const isConfirmed =
    !project ||
    (await dialogs.showConfirmation({
      title: msg('Start a new game?'),
      message: msg('This will close your current project.'),
      confirmButtonLabel: msg('Continue'),
    }));
  if (!isConfirmed || !(await startOrOpenChat(chats, null))) return false;

  const id = await startChatRequest(chats, { ...message, isNewGame: true });
  if (!id) return false;
  if (await askToCloseProject(project)) {
    clearInput(chats, message);
    selectAiRequest(chats, id);
    return true;
  }
  await suspendAiRequest(chats, id).catch((error) =>
    console.error('The AI could not be told that no game is wanted:', error),
  );
  return false;
}
