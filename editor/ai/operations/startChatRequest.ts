import type { AiRequest } from '@editor/services/generation';
import { isRefused } from '@foundation/services/WebApiError';
import type { AiChats } from '../AiChats';
import { newChatKey } from '../AiChats';
import type { ChatService, NewAiRequest } from '../ChatService';
import { getUserRequestText } from '../model/aiRequest';
import { choosePreset, getAiConfigurationPresetsWithAvailability } from '../model/presets';
import {
  getSendingState,
  loadAiSettings,
  selectAiRequest,
  setDraft,
  setSendingState,
  storeAiRequest,
} from './aiRequestStorage';
import { noteOpenProject } from './leaveProject';
import { getPayment, refreshLimitsSoon } from './payment';

export interface StartedChatRequest {
  userRequest: string;
  attachmentIds?: string[];
  mode?: 'agent' | 'orchestrator';
  aiConfigurationPresetId?: string | null;
  /** The AI makes a project of its own. The caller selects the chat, and clears the input, once the open one is closed. */
  isNewGame?: boolean;
}

/**
 * A request whose answer was lost may have been created: starting it again would do, and bill, its work twice. It is the
 * one that wasn't there before. Its date doesn't tell: the clock of this computer may be wrong.
 */
async function createAiRequestOnce(service: ChatService, request: NewAiRequest): Promise<AiRequest> {
  const listLatest = () =>
    service
      .getAiRequestSummaries({ filter: 'active', gameId: null, nextPage: null })
      .then(({ items }) => items)
      .catch(() => null);
  const earlierIds = (await listLatest())?.map(({ id }) => id);
  try {
    return await service.createAiRequest(request);
  } catch (error) {
    if (isRefused(error)) throw error;
    const latest = earlierIds && (await listLatest());
    const created = latest?.find(
      ({ id, firstUserMessage }) =>
        !earlierIds?.includes(id) &&
        firstUserMessage &&
        getUserRequestText(firstUserMessage) === request.userRequest,
    );
    if (!created) throw error;
    return service.getAiRequest(created.id);
  }
}

/** Forgets what was sent. What the user has written since stays. */
export function clearInput(
  chats: AiChats,
  { userRequest, attachmentIds = [] }: Pick<StartedChatRequest, 'userRequest' | 'attachmentIds'>,
): void {
  if (chats.store.getState().drafts.get(newChatKey)?.trim() === userRequest) setDraft(chats, newChatKey, '');
  chats.attachments.clearSentDrafts(newChatKey, attachmentIds);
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
  const { store, authenticatedUser, getService, loadHost } = chats;
  const { access, userId } = store.getState();
  /** The next user must see nothing of this chat. */
  const isLoggedOut = (): boolean => store.getState().userId !== userId;
  if (access === 'signed out') authenticatedUser.onOpenCreateAccountDialog();
  const canAnswer = access === 'online service' || access === 'own provider';
  if (!canAnswer || getSendingState(store.getState(), newChatKey).isSending) return null;
  const { canSend, payWithCredits } = getPayment(chats);
  if (!canSend) return null;

  setSendingState(chats, newChatKey, { isSending: true, isUserMessage: true });
  try {
    const [service, host] = await Promise.all([getService(), loadHost()]);
    // The user may open another project while the settings load.
    const project = isNewGame ? null : host.getProject();
    const projectFile = { ...host.getProjectFile(), ...(isNewGame && { fileMetadata: null }) };
    const create = async () => {
      // The service says in its settings which preset is the default one.
      await loadAiSettings(chats);
      const presets = getAiConfigurationPresetsWithAvailability(
        store.getState().aiSettings,
        authenticatedUser.store.getState().limits,
        mode,
      );
      return createAiRequestOnce(service, {
        userRequest,
        attachmentIds,
        ...projectFile,
        project,
        mode,
        presetId: choosePreset(presets, aiConfigurationPresetId)?.id ?? 'default',
        payWithCredits,
      });
    };
    const creating = create();
    const request = await (project ? host.whileUsingProject(project, creating) : creating);
    if (isLoggedOut()) return null;
    noteOpenProject(chats, request, project);
    storeAiRequest(chats, request);
    setSendingState(chats, newChatKey);
    if (!isNewGame) clearInput(chats, { userRequest, attachmentIds });
    // The user may have opened another chat meanwhile.
    if (!isNewGame && store.getState().selectedAiRequestId === null) selectAiRequest(chats, request.id);
    return request.id;
  } catch (error) {
    console.error('Error starting a new AI request:', error);
    if (!isLoggedOut()) setSendingState(chats, newChatKey, { lastSendError: error });
    return null;
  } finally {
    void refreshLimitsSoon(chats);
  }
}
