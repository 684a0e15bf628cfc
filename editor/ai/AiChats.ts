import { type AuthenticatedUser, signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { AiAttachmentDrafts } from '@editor/generation-api/attachments';
import type { AiRequest, AiRequestSummary, AiSettings } from '@editor/services/generation';
import { type Preferences, PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { Store, useStoreValue } from '@foundation/Store';
import { createContext, useContext } from 'react';
import type { AiHost } from './AiHost';
import type { AiRequestFilter, ChatService } from './ChatService';
import { type EditorFunctionCallResult, hasAiRequestPendingWork } from './model/aiRequest';

/**
 * Who answers the chats:
 * - nobody: this build has no service, and can't connect to a provider
 * - signed out: the online service, once the user has logged in
 * - not connected: the user's own AI provider, once one is connected
 * - connection lost: the same, after the program was started again without the user's key
 */
export type AiAccess =
  'nobody' | 'signed out' | 'not connected' | 'connection lost' | 'online service' | 'own provider';

/** Calls that would change the project, and wait for the user to allow them. */
export interface PendingEditApproval {
  aiRequestId: string;
  callIds: string[];
  /** What the calls do, in short. */
  label: string;
}

export interface AiRequestLoadingState {
  isLoading: boolean;
  error: unknown;
}

export interface AiRequestSendingState {
  isSending: boolean;
  /** Whether it is a message of the user, and not only results of calls. */
  isUserMessage: boolean;
  /** Whether the user has stopped the request since. */
  isStopped: boolean;
  lastSendError: unknown;
}

/** The key of a chat that isn't started yet, where others have the id of their request. */
export const newChatKey = '';

/** Changes are made by the functions in `requests/`, `functionCalls/` and `operations/`. */
export interface AiChatsState {
  access: AiAccess;
  /** Whose chats these are. Null while nobody answers. */
  userId: string | null;

  /** The request that the chat shows. Null for a new chat. */
  selectedAiRequestId: string | null;
  /** The requests that were opened or changed in this window, also those of sub-agents. */
  aiRequests: ReadonlyMap<string, AiRequest>;
  aiRequestLoadingStates: ReadonlyMap<string, AiRequestLoadingState>;
  /** What the editor has done for a request, and not sent back yet. */
  editorFunctionCallResults: ReadonlyMap<string, readonly EditorFunctionCallResult[]>;
  sendingStates: ReadonlyMap<string, AiRequestSendingState>;
  /** What the user has typed and not sent, by chat. */
  drafts: ReadonlyMap<string, string>;

  /** The history: all that was listed so far. */
  aiRequestSummaries: ReadonlyMap<string, AiRequestSummary>;
  aiRequestSummariesFilter: AiRequestFilter;
  /** The project whose requests are listed beside the recent ones. */
  aiRequestSummariesGameId: string | null;
  /** Null at the end of the list. */
  nextPage: string | null;
  gameNextPage: string | null;
  isLoadingSummaries: boolean;
  summariesError: unknown;

  /** What the user may still ask is being looked up. */
  isRefreshingLimits: boolean;

  /** The one that is shown. Others may wait behind it. */
  pendingEditApproval: PendingEditApproval | null;
  isFetchingSuggestions: boolean;
  /** The message for which the project is being saved. */
  savingProjectForMessageId: string | null;
  /** While a chat goes on as a copy, from an earlier message. */
  forkingState: { aiRequestId: string; messageId: string } | null;
  aiSettings: AiSettings | null;
  /** How much the AI thinks in the next new chat. Null for the service's default. */
  chosenPresetId: string | null;
}

const emptyState: Omit<AiChatsState, 'access' | 'userId' | 'aiSettings'> = {
  selectedAiRequestId: null,
  aiRequests: new Map(),
  aiRequestLoadingStates: new Map(),
  editorFunctionCallResults: new Map(),
  sendingStates: new Map(),
  drafts: new Map(),
  aiRequestSummaries: new Map(),
  aiRequestSummariesFilter: 'active',
  aiRequestSummariesGameId: null,
  nextPage: null,
  gameNextPage: null,
  isLoadingSummaries: false,
  summariesError: null,
  isRefreshingLimits: false,
  pendingEditApproval: null,
  isFetchingSuggestions: false,
  savingProjectForMessageId: null,
  forkingState: null,
  chosenPresetId: null,
};

/** What the chats need of the window. */
export interface AiChatsServices {
  authenticatedUser: AuthenticatedUser;
  preferences: Preferences;
  /** It brings all the tools, so it is loaded when the assistant is first used. */
  loadHost(): Promise<AiHost>;
}

/**
 * The assistant's chats in a window. They belong to the window and not to the tab that shows them: work goes on while that
 * is hidden, popped out or closed. Operations are functions that take this object.
 */
export interface AiChats extends AiChatsServices {
  readonly store: Store<AiChatsState>;
  readonly attachments: AiAttachmentDrafts;
  /** The ids of those that got their latest message while no project was open. */
  readonly withoutProject: Set<string>;
  /** The ids of those for which the AI is making a project right now. */
  readonly makingProject: Set<string>;
  /** Rejects while nobody answers. Who that is can change, so don't keep it. */
  getService(): Promise<ChatService>;
}

/** Makes the chats of a window. `access.ts` finds out who answers them. */
export function makeAiChats(services: AiChatsServices, getService: AiChats['getService']): AiChats {
  const store = new Store<AiChatsState>({ ...emptyState, access: 'nobody', userId: null, aiSettings: null });
  return {
    ...services,
    store,
    getService,
    withoutProject: new Set(),
    makingProject: new Set(),
    attachments: new AiAttachmentDrafts(() =>
      store.getState().userId === null ? null : async (file) => (await getService()).uploadAiAttachment(file),
    ),
  };
}

/** Forgets the chats of the former user. What somebody has typed before logging in stays. */
export function setAccess({ store, attachments }: AiChats, access: AiAccess, userId: string | null): void {
  const { userId: formerUserId } = store.getState();
  if (formerUserId !== null && formerUserId !== userId) attachments.clear();
  store.update((state) => ({
    ...(state.userId !== userId && emptyState),
    ...(state.userId === null && { drafts: state.drafts }),
    access,
    userId,
  }));
}

/** Whether buttons and menus lead to the assistant. They don't before somebody can answer. */
export const isAssistantOffered = ({ access }: AiChatsState): boolean =>
  access !== 'nobody' && access !== 'not connected';

export const getSelectedAiRequest = ({ selectedAiRequestId, aiRequests }: AiChatsState): AiRequest | null =>
  (selectedAiRequestId && aiRequests.get(selectedAiRequestId)) || null;

const refuse = (): Promise<never> => Promise.reject(new Error('There is no assistant here.'));

/** The selected request, if anything is left to do for it. */
export function getWorkingAiRequest(state: AiChatsState): AiRequest | null {
  const request = getSelectedAiRequest(state);
  if (!request) return null;
  const results = state.editorFunctionCallResults.get(request.id) ?? null;
  const hasSendingFailed = !!state.sendingStates.get(request.id)?.lastSendError;
  return hasAiRequestPendingWork(request, results, hasSendingFailed) ? request : null;
}

/** Outside of an editor window nobody answers. */
export const AiChatsContext = createContext<AiChats>(
  makeAiChats(
    { authenticatedUser: signedOutUser, preferences: new PreferencesStore(), loadHost: refuse },
    refuse,
  ),
);

/** It is the same object for as long as the window lives. */
export const useAiChats = (): AiChats => useContext(AiChatsContext);

/** Renders the component only when the selected value changes: `useAiChatsState(({ access }) => access)`. */
export const useAiChatsState = <Value>(select: (state: AiChatsState) => Value): Value =>
  useStoreValue(useAiChats().store, select);
