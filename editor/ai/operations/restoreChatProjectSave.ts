import type { AiRequest } from '@editor/services/generation';
import { projectApi } from '@editor/services/project';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import type { AiChats } from '../AiChats';
import type { AiHost } from '../AiHost';
import { isUserMessage } from '../model/aiRequest';
import { selectAiRequest, storeAiRequest } from './aiRequestStorage';

interface SavePoint {
  versionId: string;
  /** The last message that a copy of the chat keeps. Null for the beginning. */
  forkPoint: string | null;
}

/** The save before a message of the user, or after any other. */
function findSavePoint({ output }: AiRequest, messageIndex: number): SavePoint | null {
  const message = output[messageIndex];
  if (!message) return null;
  const isOfUser = isUserMessage(message);
  const versionId = isOfUser ? message.projectVersionIdBeforeMessage : message.projectVersionIdAfterMessage;
  const forkPoint = (isOfUser ? output[messageIndex - 1]?.messageId : message.messageId) ?? null;
  return versionId ? { versionId, forkPoint } : null;
}

const getLatestSavedMessageId = ({ output }: AiRequest): string | null =>
  output.findLast((item) => !isUserMessage(item) && item.projectVersionIdAfterMessage)?.messageId ?? null;

type Problem = [title: MessageDescriptor, message: MessageDescriptor];

const noSave: Problem = [
  msg('No project save available'),
  msg('No project save is available for this request message.'),
];

function describeFailure(error: unknown): Problem {
  const { status, code } = extractWebApiError(error) ?? {};
  if (status === 404)
    return [
      msg('Project save not found'),
      msg(
        'The project save associated with this AI request message was not found. It may have been deleted.',
      ),
    ];
  return status === 403 && code === 'project-version/cannot-access-project'
    ? [
        msg('Cannot access project save'),
        msg('You do not have permission to access the project save associated with this AI request message.'),
      ]
    : [
        msg('Project save cannot be opened'),
        msg('An error occurred while fetching the project version, try again later.'),
      ];
}

/** Returns why the save can't be opened, if it can't. */
async function checkSave(
  { authenticatedUser }: AiChats,
  host: AiHost,
  { gameId }: AiRequest,
  savePoint: SavePoint | null,
): Promise<Problem | null> {
  const { session } = authenticatedUser.store.getState();
  const { fileMetadata, storageProviderName } = host.getProjectFile();
  const project = host.getProject();
  if (!project || !fileMetadata || storageProviderName !== cloudStorageProviderName || !session)
    return [
      msg('Cannot restore project'),
      msg('Open the project associated with this AI request to restore to this state.'),
    ];
  if (project.getProjectUuid() !== gameId)
    return [
      msg('Project mismatch'),
      msg(
        'The project associated with this AI request does not match the current project. Open the correct project to restore to this state.',
      ),
    ];
  if (!savePoint) return noSave;
  try {
    const path = { id: fileMetadata.fileIdentifier, versionId: savePoint.versionId };
    return (await projectApi('GET /project/:id/version/:versionId', { path, session })) ? null : noSave;
  } catch (error) {
    return describeFailure(error);
  }
}

/**
 * Opens the project as it was at a message of the chat, after asking, and saving what isn't yet. The chat goes on there as
 * a copy, unless nothing came after that save. Never rejects: the user is told of problems.
 */
export async function restoreChatProjectSave(
  chats: AiChats,
  request: AiRequest,
  messageIndex: number,
): Promise<void> {
  const { store, getService, loadHost } = chats;
  const host = await loadHost();
  const savePoint = findSavePoint(request, messageIndex);
  const problem = await checkSave(chats, host, request, savePoint);
  if (problem || !savePoint) {
    const [title, message] = problem ?? noSave;
    return host.dialogs.showAlert({ title, message });
  }
  const isConfirmed = await host.dialogs.showConfirmation({
    level: 'warning',
    title: msg('Restore project to this state?'),
    message: msg(
      'Are you sure you want to restore the project to the state saved at this point in the AI conversation? This will overwrite the current project state.',
    ),
    confirmButtonLabel: msg('Restore'),
    dismissButtonLabel: msg('Cancel'),
  });
  // The user may open another project while the question is open, or this one is saved.
  const isProjectOpen = () => host.getProject()?.getProjectUuid() === request.gameId;
  if (!isConfirmed || !isProjectOpen()) return;

  const { versionId, forkPoint } = savePoint;
  // The chat stays selected, though its project is replaced.
  store.update({ forkingState: { aiRequestId: request.id, messageId: forkPoint ?? '' } });
  try {
    // The version history keeps what the user has changed. Why it can't be saved is already shown.
    if (host.hasUnsavedChanges() && (await host.saveProject()) !== null) return;
    if (!isProjectOpen() || !(await host.restoreVersion(versionId))) return;
    if (forkPoint && forkPoint === getLatestSavedMessageId(request)) return;
    if (!forkPoint) return selectAiRequest(chats, null);
    const service = await getService();
    const fork = await retryIfFailed({ times: 2 }, () => service.forkAiRequest(request.id, forkPoint));
    storeAiRequest(chats, fork);
    // It was not stored if the user has logged out meanwhile.
    if (store.getState().aiRequests.has(fork.id)) selectAiRequest(chats, fork.id);
  } catch (error) {
    console.error('An error occurred while forking AI request:', error);
  } finally {
    store.update({ forkingState: null });
  }
}
