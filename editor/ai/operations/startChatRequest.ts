import type { AiChats } from '../AiChats';
import { newChatKey } from '../AiChats';
import { choosePreset, getAiConfigurationPresetsWithAvailability } from '../model/presets';
import {
  getSendingState,
  selectAiRequest,
  setDraft,
  setSendingState,
  storeAiRequest,
} from '../requests/aiRequestStorage';
import { getPayment } from './payment';
import { refreshLimitsSoon } from './sendChatMessage';

export interface StartedChatRequest {
  userRequest: string;
  attachmentIds?: string[];
  mode?: 'agent' | 'orchestrator';
  aiConfigurationPresetId?: string | null;
  /** The AI makes a project of its own. The caller selects the chat once the open one is closed. */
  isNewGame?: boolean;
}

/**
 * Starts a chat with its first message, and selects it. Returns its id, or null when it could not start: the sending state
 * of `newChatKey` has the error then, and what the user has typed stays.
 */
export async function startChatRequest(
  chats: AiChats,
  {
    userRequest,
    attachmentIds = [],
    mode = 'orchestrator',
    aiConfigurationPresetId = null,
    isNewGame = false,
  }: StartedChatRequest,
): Promise<string | null> {
  const { store, attachments, authenticatedUser, getService, loadHost } = chats;
  const { access } = store.getState();
  if (access === 'signed out') authenticatedUser.onOpenCreateAccountDialog();
  const canAnswer = access === 'online service' || access === 'own provider';
  if (!canAnswer || getSendingState(store.getState(), newChatKey).isSending) return null;
  const { canSend, payWithCredits } = getPayment(chats);
  if (!canSend) return null;

  const presets = getAiConfigurationPresetsWithAvailability(
    store.getState().aiSettings,
    authenticatedUser.store.getState().limits,
    mode,
  );
  setSendingState(chats, newChatKey, { isSending: true, isUserMessage: true });
  try {
    const [service, host] = await Promise.all([getService(), loadHost()]);
    const request = await service.createAiRequest({
      userRequest,
      attachmentIds,
      ...host.getProjectFile(),
      ...(isNewGame ? { project: null, fileMetadata: null } : { project: host.getProject() }),
      mode,
      presetId: choosePreset(presets, aiConfigurationPresetId)?.id ?? 'default',
      payWithCredits,
    });
    storeAiRequest(chats, request);
    setSendingState(chats, newChatKey);
    if (store.getState().drafts.get(newChatKey)?.trim() === userRequest) setDraft(chats, newChatKey, '');
    attachments.clearSentDrafts(newChatKey, attachmentIds);
    // The user may have opened another chat meanwhile.
    if (!isNewGame && store.getState().selectedAiRequestId === null) selectAiRequest(chats, request.id);
    return request.id;
  } catch (error) {
    console.error('Error starting a new AI request:', error);
    setSendingState(chats, newChatKey, { lastSendError: error });
    return null;
  } finally {
    void refreshLimitsSoon(chats);
  }
}
