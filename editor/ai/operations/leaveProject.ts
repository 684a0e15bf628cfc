import type { Project } from '@core/library';
import type { AiRequest } from '@editor/services/generation';
import type { AiChats } from '../AiChats';
import { isOfAnotherProject } from '../gameVersions';
import { selectAiRequest } from './aiRequestStorage';
import { resolveEditApproval } from './editApprovals';
import { stopChatRequest } from './suspendAiRequest';

/** The open project was closed or replaced. Its chat must not go on with another one, nor may its edits wait for one. */
export function leaveProject(chats: AiChats): void {
  if (chats.store.getState().forkingState) return;
  // It is stopped while it is still selected.
  void stopChatRequest(chats);
  resolveEditApproval(chats, false);
  chats.store.update({ selectedAiRequestId: null });
}

/** Shows the chat again that the user has left with the project, if the one that is open now is a version of it. */
export function returnToChat(chats: AiChats, aiRequestId: string | null, project: Project): void {
  const { selectedAiRequestId, aiRequests } = chats.store.getState();
  const request = aiRequestId && aiRequests.get(aiRequestId);
  if (selectedAiRequestId === null && request && !isOfAnotherProject(chats, request, project))
    selectAiRequest(chats, aiRequestId);
}

/** A sub-agent works for its chat. */
const getChatId = ({ id, parentAiRequestId }: AiRequest): string => parentAiRequestId ?? id;

/** To be called with each message of the user. */
export function noteOpenProject(
  { withoutProject }: AiChats,
  request: AiRequest,
  project: Project | null,
): void {
  if (project) withoutProject.delete(getChatId(request));
  else withoutProject.add(getChatId(request));
}

/** The project that opens is the chat's own. Its other sub-agents wait for it. */
export async function makeOwnProject<Result extends { createdProject: Project | null }>(
  chats: AiChats,
  request: AiRequest,
  make: () => Promise<Result>,
): Promise<Result> {
  const chatId = getChatId(request);
  chats.makingProject.add(chatId);
  try {
    const made = await make();
    if (made.createdProject) noteOpenProject(chats, request, made.createdProject);
    return made;
  } finally {
    chats.makingProject.delete(chatId);
  }
}

export const isMakingProject = ({ makingProject }: AiChats, request: AiRequest): boolean =>
  makingProject.has(getChatId(request));

/** The AI makes a new game, and must not build it into one that the user has opened since. */
export const isOpenedMeanwhile = (
  { withoutProject }: AiChats,
  request: AiRequest,
  project: Project | null,
): boolean => project !== null && withoutProject.has(getChatId(request));
