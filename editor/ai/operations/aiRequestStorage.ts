/** Changes the requests that a window knows, there and on the service. */
import type { AiRequest, AiRequestSummary } from '@editor/services/generation';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import type { AiChats, AiChatsState, AiRequestSendingState } from '../AiChats';
import { getAiRequestSummary, hasAiRequestPendingWork } from '../model/aiRequest';

/**
 * Leaves the given map as it was, since others may still hold it. A known key keeps its place in
 * the order; a new one goes last.
 */
export const withEntry = <Value>(
  map: ReadonlyMap<string, Value>,
  key: string,
  value: Value,
): ReadonlyMap<string, Value> => new Map(map).set(key, value);

export function withoutEntry<Value>(
  map: ReadonlyMap<string, Value>,
  key: string,
): ReadonlyMap<string, Value> {
  // Copies even if the key is missing, so the result is a new map in either case.
  const copy = new Map(map);
  copy.delete(key);
  return copy;
}

/** Sub-agents have no place in the history. */
const withSummary = (
  summaries: AiChatsState['aiRequestSummaries'],
  request: AiRequest,
): AiChatsState['aiRequestSummaries'] =>
  request.parentAiRequestId ? summaries : withEntry(summaries, request.id, getAiRequestSummary(request));

/** Stores a request, unless it is of somebody who has logged out meanwhile. */
export const updateAiRequest = (
  { store }: AiChats,
  id: string,
  update: (stored: AiRequest | null) => AiRequest | null,
): void =>
  store.update(({ userId, aiRequests, aiRequestSummaries }) => {
    // The callback gets null for an unknown request, and may return null to change nothing.
    const request = update(aiRequests.get(id) ?? null);
    // The empty change leaves both maps as they are. It covers a callback that gave up, an answer
    // that arrives after the user has changed, and a callback that returned the stored object
    // itself.
    if (!request || request.userId !== userId || request === aiRequests.get(id)) return {};
    return {
      aiRequests: withEntry(aiRequests, id, request),
      aiRequestSummaries: withSummary(aiRequestSummaries, request),
    };
  });

/**
 * Replaces the stored request entirely: an output that begins at a later message must be merged
 * first, or the earlier messages are lost here.
 */
export const storeAiRequest = (chats: AiChats, request: AiRequest): void =>
  updateAiRequest(chats, request.id, () => request);

export function selectAiRequest(chats: AiChats, id: string | null): void {
  const { selectedAiRequestId, aiRequests, aiRequestLoadingStates } = chats.store.getState();
  // Choosing the selected chat again must not reset its fetching of suggestions.
  if (id !== selectedAiRequestId)
    chats.store.update({ selectedAiRequestId: id, isFetchingSuggestions: false });
  // A failed load keeps its entry in aiRequestLoadingStates, so selecting the chat again doesn't
  // repeat it; that takes a direct call of loadAiRequest. Nobody awaits the promise, which is fine
  // as loadAiRequest catches its errors.
  if (id && !aiRequests.has(id) && !aiRequestLoadingStates.has(id)) void loadAiRequest(chats, id);
}

/**
 * Without an error argument, the error of an earlier attempt is cleared.
 */
const setLoadingState = ({ store }: AiChats, id: string, isLoading: boolean, error: unknown = null): void =>
  store.update(({ aiRequestLoadingStates }) => ({
    aiRequestLoadingStates: withEntry(aiRequestLoadingStates, id, { isLoading, error }),
  }));

/** Loads a request of the history. What an earlier run of the editor had in progress never goes on by itself. */
export async function loadAiRequest(chats: AiChats, id: string): Promise<void> {
  const { store, getService } = chats;
  // Remembered because the user may change during the waits below.
  const { userId } = store.getState();
  setLoadingState(chats, id, true);
  try {
    const service = await getService();
    let request = await service.getAiRequest(id);
    // No results are passed, so a call without an output counts as pending, whatever an earlier
    // run did with it.
    if (hasAiRequestPendingWork(request, null))
      request = await service.suspendAiRequestOnServer(id).catch((error) => {
        console.error(
          'Failed to suspend the AI request opened with work in progress - opening it as is:',
          error,
        );
        // Without this, the editor would go on with the calls.
        return { ...request, status: 'suspended' as const };
      });
    // Stored before the loading state goes: in between, the chat would otherwise be neither known
    // nor loading, and selecting it would load it again.
    storeAiRequest(chats, request);
    store.update(({ aiRequestLoadingStates }) => ({
      aiRequestLoadingStates: withoutEntry(aiRequestLoadingStates, id),
    }));
  } catch (error) {
    console.error('Error while loading AI request:', error);
    // The next user must not see this failure. The successful path is covered by the check of the
    // user in updateAiRequest.
    if (store.getState().userId === userId) setLoadingState(chats, id, false, error);
  }
}

/**
 * Reads a chat again that the user may have continued in another window, or on another computer. One that is at work, here
 * or there, is left alone: only one window may run its calls. Never rejects.
 */
export async function rereadAiRequest(chats: AiChats, id: string): Promise<void> {
  const { store, getService } = chats;
  // Gives the stored request only while nothing is being sent, run or awaited. It is asked before
  // and after the fetch, and comparing the two objects reveals a change in between.
  const getIdle = (): AiRequest | null => {
    const state = store.getState();
    const stored = state.aiRequests.get(id);
    const results = state.editorFunctionCallResults.get(id) ?? null;
    const isIdle =
      !getSendingState(state, id).isSending && stored && !hasAiRequestPendingWork(stored, results);
    return isIdle ? stored : null;
  };
  const stored = getIdle();
  if (!stored) return;
  try {
    const service = await getService();
    const request = await retryIfFailed({ times: 2 }, () => service.getAiRequest(id));
    // Status and number of messages decide: 4 messages and ready on both sides count as the same,
    // and the stored object keeps its identity.
    const isSame = request.status === stored.status && request.output.length === stored.output.length;
    // If the user sends something during the fetch, getIdle returns null or another object, and
    // the older answer is dropped.
    if (!isSame && !hasAiRequestPendingWork(request, null) && getIdle() === stored)
      storeAiRequest(chats, request);
  } catch (error) {
    console.warn('Error fetching AI request on tab open:', error);
  }
}

/** Loads what another agent did for a request. Never rejects. */
export async function loadSubAgent(chats: AiChats, id: string): Promise<void> {
  try {
    const service = await chats.getService();
    // The request has a parent, so withSummary keeps it out of the history.
    storeAiRequest(chats, await service.getAiRequest(id));
  } catch (error) {
    console.error('Unable to load what a sub-agent has done:', error);
  }
}

/** Shows the changes at once, and takes them back if the service refuses them. */
async function changeOnServer(
  chats: AiChats,
  id: string,
  { title, archivedAt }: Partial<Pick<AiRequestSummary, 'title' | 'archivedAt'>>,
  failureText: string,
): Promise<void> {
  const { store, getService } = chats;
  // The request, its summary, both or neither may be known; the change goes to whichever is there.
  const write = (changes: Partial<Pick<AiRequestSummary, 'title' | 'archivedAt'>>): void =>
    store.update(({ aiRequests, aiRequestSummaries }) => {
      const request = aiRequests.get(id);
      const summary = aiRequestSummaries.get(id);
      return {
        ...(request && { aiRequests: withEntry(aiRequests, id, { ...request, ...changes }) }),
        ...(summary && { aiRequestSummaries: withEntry(aiRequestSummaries, id, { ...summary, ...changes }) }),
      };
    });
  // Has to be read before the write below, which replaces the values to return to.
  const before = store.getState().aiRequestSummaries.get(id);
  // A title of null is a rename too, one that removes the title; only undefined means that the
  // archiving changes. A call changes one of the two.
  const isRename = title !== undefined;
  write(isRename ? { title } : { archivedAt });
  try {
    const service = await getService();
    const answer = await retryIfFailed({ times: 2 }, () =>
      service.updateAiRequestOnServer(id, isRename ? { title } : { archived: !!archivedAt }),
    );
    // The date from the service replaces the local one that was shown in the meantime.
    if (!isRename) write({ archivedAt: answer.archivedAt ?? null });
  } catch (error) {
    console.error(failureText, error);
    // Takes back only the field that this call changed, so a change to the other one survives.
    write(isRename ? { title: before?.title ?? null } : { archivedAt: before?.archivedAt ?? null });
  }
}

export async function renameAiRequest(chats: AiChats, id: string, newTitle: string): Promise<void> {
  // Blank input removes the title: "  " becomes null, while " Boss " becomes "Boss".
  const title = newTitle.trim() || null;
  if (title === (chats.store.getState().aiRequestSummaries.get(id)?.title ?? null)) return;
  await changeOnServer(chats, id, { title }, 'Error while renaming the AI request - reverting:');
}

export async function setAiRequestArchived(chats: AiChats, id: string, isArchived: boolean): Promise<void> {
  // A date counts as archived, null or an unknown summary as not archived.
  if (isArchived === !!chats.store.getState().aiRequestSummaries.get(id)?.archivedAt) return;
  await changeOnServer(
    chats,
    id,
    { archivedAt: isArchived ? new Date().toISOString() : null },
    'Error while archiving or restoring the AI request - reverting:',
  );
}

export async function deleteAiRequest(chats: AiChats, id: string): Promise<void> {
  const { store, getService } = chats;
  // The chat disappears before the service is asked. The selection is cleared only if it was this
  // chat.
  store.update(({ selectedAiRequestId, aiRequests, aiRequestSummaries }) => ({
    ...(selectedAiRequestId === id && { selectedAiRequestId: null }),
    aiRequests: withoutEntry(aiRequests, id),
    aiRequestSummaries: withoutEntry(aiRequestSummaries, id),
  }));
  try {
    const service = await getService();
    await retryIfFailed({ times: 2 }, () => service.deleteAiRequestOnServer(id));
  } catch (error) {
    console.error('Error while deleting the AI request - refreshing the history:', error);
    // Nothing was kept to put back, so the history is read again and shows the chat if the service
    // still has it.
    await fetchAiRequestSummaries(chats);
  }
}

/**
 * Pairs for a Map, without sub-agents, as in withSummary.
 */
const toEntries = (summaries: readonly AiRequestSummary[]): [string, AiRequestSummary][] =>
  summaries.filter(({ parentAiRequestId }) => !parentAiRequestId).map((summary) => [summary.id, summary]);

/**
 * Both lists share one map of summaries, but each has its own mark for the next page: nextPage for
 * recents, gameNextPage for the game.
 */
type List = 'recents' | 'game';

/** Loads the first pages of both lists, or the next page of one of them. */
async function fetchSummaries(chats: AiChats, next?: { list: List; page: string | null }): Promise<void> {
  const { store, getService } = chats;
  const { userId, aiRequestSummariesFilter: filter, aiRequestSummariesGameId: gameId } = store.getState();
  if (userId === null) return;
  store.update({ isLoadingSummaries: true, summariesError: null });
  // Tells whether an answer still fits the user and the filter. The game is left out because
  // recents stay valid when another project opens; isSameGame deals with that below.
  const isCurrent = (): boolean => {
    const state = store.getState();
    return state.userId === userId && state.aiRequestSummariesFilter === filter;
  };
  try {
    const service = await getService();
    // Without next, both lists are read from their first page. With it, the other list yields null
    // and keeps its mark.
    const fetchPage = (list: List, ofGame: string | null) =>
      !next || next.list === list
        ? service.getAiRequestSummaries({ filter, gameId: ofGame, nextPage: next?.page ?? null })
        : null;
    const [recents, ofGame] = await Promise.all([
      fetchPage('recents', null),
      gameId === null ? null : fetchPage('game', gameId),
    ]);
    // After a change of filter, the fetch which that change started ends the loading state, so
    // this one leaves it alone.
    if (!isCurrent()) return;
    // A chat may be in both lists; the map below keeps one entry for its id.
    const fetched = toEntries([...(recents?.items ?? []), ...(ofGame?.items ?? [])]);
    // The list of another project, which was opened meanwhile, is loaded apart.
    const isSameGame = store.getState().aiRequestSummariesGameId === gameId;
    // In a Map the later pair wins, so known summaries override fetched ones when a page is added.
    // A first load for the same game replaces the map instead, which drops chats that the service
    // no longer lists.
    store.update(({ aiRequestSummaries, nextPage, gameNextPage }) => ({
      // What is known is at least as new as a later page.
      aiRequestSummaries: new Map(next || !isSameGame ? [...fetched, ...aiRequestSummaries] : fetched),
      nextPage: recents ? recents.nextPage : nextPage,
      gameNextPage: ofGame && isSameGame ? ofGame.nextPage : gameNextPage,
      isLoadingSummaries: false,
    }));
  } catch (error) {
    console.error('Error fetching AI request summaries:', error);
    // An outdated failure says nothing about the lists that are shown now.
    if (isCurrent()) store.update({ isLoadingSummaries: false, summariesError: error });
  }
}

/** Never rejects, as all of these: `summariesError` says what went wrong. */
export const fetchAiRequestSummaries = (chats: AiChats): Promise<void> => fetchSummaries(chats);

export function setAiRequestSummariesFilter(
  chats: AiChats,
  filter: AiChatsState['aiRequestSummariesFilter'],
): Promise<void> {
  // Set first, because fetchSummaries reads the filter from the store, and a fetch already running
  // then finds itself outdated.
  chats.store.update({ aiRequestSummariesFilter: filter });
  return fetchSummaries(chats);
}

export async function setAiRequestSummariesGameId(chats: AiChats, gameId: string | null): Promise<void> {
  if (gameId === chats.store.getState().aiRequestSummariesGameId) return;
  // The old mark belongs to the previous game and must not be used to load more of this one.
  chats.store.update({ aiRequestSummariesGameId: gameId, gameNextPage: null });
  // A null page asks for the first page of the game's list alone. As next is given, the summaries
  // already known stay.
  if (gameId !== null) await fetchSummaries(chats, { list: 'game', page: null });
}

export async function onLoadMoreAiRequestSummaries(chats: AiChats): Promise<void> {
  const { nextPage: page } = chats.store.getState();
  // Null means that no further page is known, and nothing is fetched.
  if (page) await fetchSummaries(chats, { list: 'recents', page });
}

export async function onLoadMoreGameAiRequestSummaries(chats: AiChats): Promise<void> {
  const { gameNextPage: page } = chats.store.getState();
  if (page) await fetchSummaries(chats, { list: 'game', page });
}

/**
 * The load in progress, shared by those who ask meanwhile.
 */
let loadingSettings: Promise<void> | undefined;

/** Loads what users can choose from when they start a chat. Never rejects: the next call tries again. */
export function loadAiSettings({ store, getService }: AiChats): Promise<void> {
  if (store.getState().aiSettings) return Promise.resolve();
  // Joins a running load or starts one. The catch turns a failure into a normal end, and the
  // finally step clears the variable, so the next call can start again if no settings were stored.
  loadingSettings ??= getService()
    .then((service) => retryIfFailed({ times: 2 }, () => service.fetchAiSettings()))
    .then((aiSettings) => store.update({ aiSettings }))
    .catch((error) => console.error('Error while fetching AI settings:', error))
    .finally(() => {
      loadingSettings = undefined;
    });
  return loadingSettings;
}

/**
 * One shared object, so that a key without an entry gives the same identity at each call.
 */
const noSending: AiRequestSendingState = {
  isSending: false,
  isUserMessage: false,
  isStopped: false,
  lastSendError: null,
};

/** `key` is the id of a request, or `newChatKey`. */
export const getSendingState = ({ sendingStates }: AiChatsState, key: string): AiRequestSendingState =>
  sendingStates.get(key) ?? noSending;

/**
 * Starts from noSending, not from the present state: passing just isSending also clears
 * lastSendError, and passing nothing resets everything.
 */
export const setSendingState = (
  { store }: AiChats,
  key: string,
  state: Partial<AiRequestSendingState> = {},
): void =>
  store.update(({ sendingStates }) => ({
    sendingStates: withEntry(sendingStates, key, { ...noSending, ...state }),
  }));

/** Keeps what the user types, also while no tab shows it. */
export const setDraft = ({ store }: AiChats, key: string, text: string): void =>
  store.update(({ drafts }) => ({ drafts: text ? withEntry(drafts, key, text) : withoutEntry(drafts, key) }));

/** Puts a text into the input that the editor proposes, below what the user has typed. */
export function addToDraft(chats: AiChats, key: string, text: string): void {
  const typed = chats.store.getState().drafts.get(key)?.trim();
  // With "Hi" typed, adding "Fix it" gives both on two lines; adding it again changes nothing, as
  // the draft already contains it. A blank draft becomes the text alone.
  if (!typed?.includes(text)) setDraft(chats, key, typed ? `${typed}\n${text}` : text);
}
