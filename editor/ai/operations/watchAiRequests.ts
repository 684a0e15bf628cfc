/** Follows the requests on which the service works. */
import type { AiRequest } from '@editor/services/generation';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { type AiChats, type AiChatsState, getSelectedAiRequest } from '../AiChats';
import type { ChatService } from '../ChatService';
import {
  getActiveSubAgentIds,
  hasAiRequestChanged,
  isAiRequestWorking,
  mergeIncrementalAiRequestOutput,
} from '../model/aiRequest';
import { storeAiRequest } from './aiRequestStorage';

// All in milliseconds.
const defaultInterval = 1400;
/**
 * Caps the back-off of the polling. A longer interval that the request asks for takes precedence
 * over this limit.
 */
const longestInterval = 5000;
/** In between, only the status is asked for. */
const fullFetchInterval = 7000;

/**
 * The selected request may set its own pace. Without one, or with no request selected, the default
 * applies.
 */
const getBaseInterval = (state: AiChatsState): number =>
  getSelectedAiRequest(state)?.toolOptions?.watchPollingIntervalInMs ?? defaultInterval;

/** The selected request, while it works, with its sub-agents. */
function getFollowed(state: AiChatsState): string[] {
  // Other chats are not followed, even while they work. Once the selected request stops working,
  // the list is empty, which turns the watch off.
  const selected = getSelectedAiRequest(state);
  return selected && isAiRequestWorking(selected) ? [selected.id, ...getActiveSubAgentIds(selected)] : [];
}

/**
 * While the user has yet to decide about an edit, polling rests. The change of
 * `pendingEditApproval` in the store starts it again through `update`.
 */
const isWatched = (state: AiChatsState): boolean =>
  getFollowed(state).length > 0 && !state.pendingEditApproval;

/**
 * Fetches what is new of a request. Returns whether anything was. The answer is dropped when the request has changed
 * meanwhile: it may not know yet of results that were sent, and calls would run again.
 */
export async function refreshAiRequest(
  chats: AiChats,
  service: ChatService,
  id: string,
): Promise<boolean | 'outdated'> {
  const { store } = chats;
  const stored = store.getState().aiRequests.get(id);
  // The last message that is known here marks where the answer may begin. The same id goes to the
  // merge below, which has to know which part was asked for.
  const fromMessageId = stored?.output.at(-1)?.messageId;
  const fetched = await retryIfFailed({ times: 2 }, () => service.getAiRequest(id, fromMessageId));
  // Compares identity, not content. This relies on each change putting a new object in the store:
  // a request changed in place would go unnoticed, and the older answer would overwrite it.
  if (store.getState().aiRequests.get(id) !== stored) return 'outdated';
  const hasChanged = hasAiRequestChanged(stored ?? null, fetched);
  storeAiRequest(chats, mergeIncrementalAiRequestOutput(stored, fetched, fromMessageId));
  clearFetchingSuggestions(chats, fetched);
  return hasChanged;
}

/**
 * Ends the wait for suggestions once they are in the last message, or once the request is ready
 * without them. Answers for chats other than the selected one leave the flag alone.
 */
function clearFetchingSuggestions({ store }: AiChats, fetched: AiRequest): void {
  const { selectedAiRequestId, isFetchingSuggestions } = store.getState();
  const last = fetched.output.at(-1);
  const hasSuggestions = !!last && 'suggestions' in last && !!last.suggestions;
  if (
    isFetchingSuggestions &&
    fetched.id === selectedAiRequestId &&
    (fetched.status === 'ready' || hasSuggestions)
  )
    store.update({ isFetchingSuggestions: false });
}

/** Starts to follow a window's requests. Returns a function that ends it. */
export function watchAiRequests(chats: AiChats): () => void {
  const { store, getService } = chats;
  const lastFullFetches = new Map<string, number>();
  // Shared by all ticks: it grows while nothing happens and goes back to the base with each
  // change.
  let interval = defaultInterval;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** What the watch depends on. */
  let situation = '';
  let subscribedService: ChatService | null = null;
  let unsubscribeFromService: (() => void) | undefined;

  async function fetchFully(service: ChatService, id: string): Promise<boolean> {
    // Noted before the answer comes, so that a tick in the meantime asks only for the status.
    // After a failure the time stays, and the next full fetch waits its turn.
    lastFullFetches.set(id, Date.now());
    const outcome = await refreshAiRequest(chats, service, id);
    // A dropped answer doesn't count as a fetch, so the request is due again at the next tick. It
    // does count as a change, which keeps the polling quick.
    if (outcome === 'outdated') lastFullFetches.delete(id);
    return outcome !== false;
  }

  async function tick(): Promise<boolean> {
    const service = await getService();
    const followed = getFollowed(store.getState());
    // A request that was never fetched has the time 0 and is due at once.
    const isDue = (id: string) => Date.now() - (lastFullFetches.get(id) ?? 0) >= fullFetchInterval;
    const others = followed.filter((id) => !isDue(id));
    const checkStatuses = async (): Promise<boolean[]> => {
      if (others.length === 0) return [];
      const statuses = await service.getAiRequestStatuses(others);
      // Read after the wait, to compare with what is stored by now. Requests that have left the
      // store are skipped.
      const { aiRequests } = store.getState();
      const changed = statuses.filter(({ id, status }) => {
        const stored = aiRequests.get(id);
        return stored && stored.status !== status;
      });
      return Promise.all(changed.map(({ id }) => fetchFully(service, id)));
    };
    // One failure rejects the whole tick. The interval then stays as it is, and the timer that is
    // already set tries again.
    const changes = await Promise.all([
      ...followed.filter(isDue).map((id) => fetchFully(service, id)),
      checkStatuses(),
    ]);
    return changes.flat().some(Boolean);
  }

  function schedule(): void {
    clearTimeout(timer);
    // Remembers for which situation the timer was set. A tick that ends after the situation has
    // changed must not set the timer again.
    const watched = situation;
    timer = setTimeout(() => {
      // The next tick comes even if this one gets no answer.
      schedule();
      tick().then(
        (hasChanged) => {
          if (situation !== watched) return;
          const base = getBaseInterval(store.getState());
          // With the default base, quiet ticks lead from 1400 to 2100, 3150, 4725 and then 5000,
          // where it stays. One change brings it back to 1400.
          interval = hasChanged
            ? base
            : Math.min(Math.round(interval * 1.5), Math.max(base, longestInterval));
          // Replaces the timer that was set before the tick, which still had the old interval.
          schedule();
        },
        (error) =>
          console.warn(
            'Error while watching AI requests. Ignoring and will retry on the next interval.',
            error,
          ),
      );
    }, interval);
  }

  async function catchUp(service: ChatService, id: string): Promise<void> {
    try {
      // Repeats at once until an answer arrives while the stored request stayed the same. Without
      // this, a change could be missed, as no later poll would find it.
      while ((await refreshAiRequest(chats, service, id)) === 'outdated');
    } catch (error) {
      console.error('Unable to read a chat that has changed:', error);
    }
  }

  /** A service that tells of changes is not polled. */
  function follow(service: ChatService): void {
    // Each change of the situation leads here, but a service gets only one subscription. Another
    // service replaces it.
    if (service !== subscribedService) {
      unsubscribeFromService?.();
      subscribedService = service;
      unsubscribeFromService = service.subscribe?.((id) => {
        if (store.getState().aiRequests.has(id)) void catchUp(service, id);
      });
    }
    if (!service.subscribe) schedule();
    // They may have changed before anybody listened.
    else for (const id of getFollowed(store.getState())) void catchUp(service, id);
  }

  const update = (): void => {
    const state = store.getState();
    const base = getBaseInterval(state);
    const isOn = isWatched(state);
    const current = JSON.stringify([isOn, state.selectedAiRequestId, base, state.userId]);
    // Runs at each change of the store, also those that the polling itself makes. Without this
    // exit, each of them would reset the interval and the timer.
    if (current === situation) return;
    situation = current;
    interval = base;
    clearTimeout(timer);
    if (!isOn) return;
    getService().then((service) => {
      // The service may take a while. If the situation has changed by then, a later call of
      // `update` takes care of it.
      if (situation === current) follow(service);
    }, console.error);
  };
  const onVisibilityChange = (): void => {
    if (document.hidden || !isWatched(store.getState()) || subscribedService?.subscribe) return;
    interval = getBaseInterval(store.getState());
    // Makes all followed requests due, so that the tick below fetches them fully instead of asking
    // for their status.
    lastFullFetches.clear();
    schedule();
    // Errors may be ignored here: the timer that was just set tries again.
    void tick().catch(() => {});
  };

  const unsubscribe = store.subscribe(update);
  document.addEventListener('visibilitychange', onVisibilityChange);
  // The subscription tells only of later changes, so the present state needs a call of its own.
  update();
  return () => {
    clearTimeout(timer);
    unsubscribe();
    unsubscribeFromService?.();
    document.removeEventListener('visibilitychange', onVisibilityChange);
  };
}
