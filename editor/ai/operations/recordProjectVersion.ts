import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { type AiChats, getSelectedAiRequest } from '../AiChats';
import type { AiHost } from '../AiHost';
import { isOfAnotherProject } from '../gameVersions';
import { getActiveSubAgentIds, getFunctionCallsToProcess, isUserMessage } from '../model/aiRequest';
import { getSendingState, updateAiRequest } from './aiRequestStorage';
import { isOpenedMeanwhile } from './leaveProject';

/** Only projects in the cloud have versions. */
function getCloudVersion(host: AiHost): string | undefined {
  const { fileMetadata, storageProviderName } = host.getProjectFile();
  return storageProviderName === cloudStorageProviderName ? fileMetadata?.version : undefined;
}

/** The messages for which the project was saved, or could not be: a question or an alert comes once for each. */
const savedFor = new Set<string>();

/**
 * Notes with the last message of the chat which version of the project it began or ended with, so that the user can go back
 * there. What isn't saved yet is saved first.
 */
export async function recordProjectVersion(chats: AiChats): Promise<void> {
  const { store, getService, loadHost } = chats;
  const state = store.getState();
  const request = getSelectedAiRequest(state);
  const last = request?.output.at(-1);
  const messageId = last?.messageId;
  if (state.access !== 'online service' || !request || !last || !messageId || state.savingProjectForMessageId)
    return;
  const { id, mode, status } = request;
  if ((mode !== 'agent' && mode !== 'orchestrator') || getSendingState(state, id).isSending) return;

  const isBefore = isUserMessage(last);
  const isRecorded = isBefore ? last.projectVersionIdBeforeMessage : last.projectVersionIdAfterMessage;
  const isDone =
    isBefore ||
    (status === 'ready' &&
      getFunctionCallsToProcess(request, null).length === 0 &&
      getActiveSubAgentIds(request).length === 0);
  if (isRecorded || !isDone) return;
  const host = await loadHost();
  const project = host.getProject();
  if (isOfAnotherProject(chats, request, project) || isOpenedMeanwhile(chats, request, project)) return;
  if (!getCloudVersion(host) || store.getState().savingProjectForMessageId) return;

  try {
    if (host.hasUnsavedChanges()) {
      if (savedFor.has(messageId)) return;
      savedFor.add(messageId);
      console.info('Saving project as part of AI request...');
      store.update({ savingProjectForMessageId: messageId });
      if (await host.saveProject()) return;
    }
    const version = getCloudVersion(host);
    // Saving takes a while.
    if (!version || host.getProject() !== project) return;
    const field = isBefore ? 'projectVersionIdBeforeMessage' : 'projectVersionIdAfterMessage';
    await (await getService()).updateAiRequestMessage(id, messageId, { [field]: version });
    updateAiRequest(
      chats,
      id,
      (stored) =>
        stored && {
          ...stored,
          output: stored.output.map((item) =>
            item.messageId === messageId ? { ...item, [field]: version } : item,
          ),
        },
    );
  } catch (error) {
    console.error('Error saving cloud project version after AI message:', error);
  } finally {
    if (store.getState().savingProjectForMessageId === messageId)
      store.update({ savingProjectForMessageId: null });
  }
}
