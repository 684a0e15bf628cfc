import { createOnce, reloadIfFailed } from '@editor/services/lostAnswers';
import type { Session } from '@editor/services/makeServiceClient';
import {
  type Leaderboard,
  type LeaderboardChanges,
  type LeaderboardEntry,
  playApi,
} from '@editor/services/play';
import { i18n } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { extractWebApiError, NotLoggedInError } from '@foundation/services/WebApiError';

export interface LeaderboardsState {
  /** Null until they are loaded. */
  leaderboards: readonly Leaderboard[] | null;
  currentLeaderboard: Leaderboard | null;
  /** One entry for each player. */
  displayOnlyBestEntry: boolean;
  /** One page of the current leaderboard. Null while it loads, and when that has failed. */
  entries: readonly LeaderboardEntry[] | null;
  haveEntriesFailed: boolean;
  /** 0 for the first page. */
  pageIndex: number;
  /** Where the pages after the first one are: each page names the next. */
  pageUris: Readonly<Record<number, string>>;
}

export const unloadedLeaderboards: LeaderboardsState = {
  leaderboards: null,
  currentLeaderboard: null,
  displayOnlyBestEntry: false,
  entries: null,
  haveEntriesFailed: false,
  pageIndex: 0,
  pageUris: {},
};

type Changes = Partial<LeaderboardsState>;

const select = (leaderboard: Leaderboard | null): Changes => ({
  currentLeaderboard: leaderboard,
  displayOnlyBestEntry: leaderboard?.playerUnicityDisplayChoice === 'PREFER_UNIQUE',
});

/** Keeps the current leaderboard and how it is shown, or starts with the default one. */
export function replaceAll(
  { currentLeaderboard: current }: LeaderboardsState,
  leaderboards: readonly Leaderboard[],
): Changes {
  if (current)
    return { leaderboards, currentLeaderboard: leaderboards.find(({ id }) => id === current.id) ?? current };
  return { leaderboards, ...select(leaderboards.find(({ primary }) => primary) ?? leaderboards[0] ?? null) };
}

/** After a leaderboard was created or changed. It becomes the current one. */
export function put({ leaderboards }: LeaderboardsState, changed: Leaderboard): Changes {
  const others = (leaderboards ?? []).map((leaderboard) =>
    changed.primary ? { ...leaderboard, primary: false } : leaderboard,
  );
  const isKnown = others.some(({ id }) => id === changed.id);
  return {
    leaderboards: isKnown
      ? others.map((other) => (other.id === changed.id ? changed : other))
      : [...others, changed],
    ...select(changed),
  };
}

export function remove({ leaderboards }: LeaderboardsState, removedId: string): Changes {
  const others = (leaderboards ?? []).filter(({ id }) => id !== removedId);
  return { leaderboards: others, ...select(others[0] ?? null) };
}

const entriesPerPage = 10;

/** What is gone already was deleted by another window, or by a request whose answer got lost. */
const ignoreMissing = (deletion: Promise<void>): Promise<void> =>
  deletion.catch((error) => {
    if (extractWebApiError(error)?.status !== 404) throw error;
  });

/** The leaderboards of one game, as a user sees and changes them. Changes reject when the service refuses. */
export class Leaderboards extends Store<LeaderboardsState> {
  private listing: Promise<void> | null = null;
  private wasAsked = false;
  private latestPage: object | null = null;

  constructor(
    readonly gameId: string,
    /** Null while nobody is signed in: there is nothing to load then. */
    private readonly session: Session | null,
  ) {
    super(unloadedLeaderboards);
  }

  /** Shares the request with whoever asks at the same time. */
  listLeaderboards = (): Promise<void> => {
    this.wasAsked = true;
    this.listing ??= this.loadList().finally(() => {
      this.listing = null;
    });
    return this.listing;
  };

  /** For what only shows names, in many places: a list that can't be loaded isn't asked for again, unless they retry. */
  listIfNeeded = (mayRetry = false): void => {
    if (this.wasAsked && !mayRetry) return;
    this.listLeaderboards().catch((error) => console.error('Unable to fetch leaderboards', error));
  };

  private ask(session: Session): Promise<Leaderboard[]> {
    const path = { gameId: this.gameId };
    return playApi('GET /game/:gameId/leaderboard', { path, query: { deleted: false }, session });
  }

  private async loadList(): Promise<void> {
    const { gameId, session } = this;
    if (!session || !gameId) return;
    const { leaderboards: before } = this.getState();
    const listed = await this.ask(session);
    // The list may be from before a change.
    if (this.getState().leaderboards !== before) return this.loadList();
    const { compare } = new Intl.Collator(i18n.locale);
    const leaderboards = listed.toSorted((a, b) => compare(a.name, b.name));
    this.update((state) => replaceAll(state, leaderboards));
  }

  selectLeaderboard = (id: string): void => {
    const leaderboard = this.getState().leaderboards?.find((one) => one.id === id);
    if (leaderboard) this.update(select(leaderboard));
  };

  setDisplayOnlyBestEntry = (displayOnlyBestEntry: boolean): void => this.update({ displayOnlyBestEntry });

  /** Loads the page that is shown, or another one that is known. Never rejects: the state says whether it failed. */
  fetchLeaderboardEntries = async (pageIndex = this.getState().pageIndex): Promise<void> => {
    const { currentLeaderboard, displayOnlyBestEntry, pageUris } = this.getState();
    // The user may turn pages faster than they arrive.
    const page = {};
    this.latestPage = page;
    this.update({ entries: null, haveEntriesFailed: false, pageIndex });
    if (!currentLeaderboard) return;
    try {
      const { items, nextPage } = await playApi('GET /game/:gameId/leaderboard/:id/entry', {
        path: { gameId: this.gameId, id: currentLeaderboard.id },
        query: { onlyBestEntry: displayOnlyBestEntry, perPage: entriesPerPage },
        nextPage: pageUris[pageIndex],
      });
      if (this.latestPage !== page) return;
      const { [pageIndex + 1]: _, ...otherUris } = pageUris;
      this.update({
        entries: items,
        pageUris: nextPage ? { ...otherUris, [pageIndex + 1]: nextPage } : otherUris,
      });
    } catch (error) {
      if (this.latestPage !== page) return;
      console.error('An error occurred when fetching leaderboard entries:', error);
      this.update({ haveEntriesFailed: true });
    }
  };

  /** Starts over, after a change of what is listed. */
  reloadEntries = (): Promise<void> => {
    this.update({ pageUris: {} });
    return this.fetchLeaderboardEntries(0);
  };

  private getCall(id: string) {
    if (!this.session) throw new NotLoggedInError();
    return { path: { gameId: this.gameId, id }, session: this.session };
  }

  private async showChanged(change: Promise<Leaderboard | null>): Promise<void> {
    const leaderboard = await reloadIfFailed(change, () => this.loadList());
    if (leaderboard) this.update((state) => put(state, leaderboard));
  }

  createLeaderboard = async (body: Pick<Leaderboard, 'name' | 'sort'>): Promise<void> => {
    const { gameId, session } = this;
    if (!session) throw new NotLoggedInError();
    const knownIds = new Set(this.getState().leaderboards?.map(({ id }) => id));
    await this.showChanged(
      createOnce(playApi('POST /game/:gameId/leaderboard', { path: { gameId }, body, session }), async () =>
        (await this.ask(session)).find(({ id, name }) => name === body.name && !knownIds.has(id)),
      ),
    );
  };

  // The next ones are told which leaderboard it is: another may have become the current one since the user was asked.

  updateLeaderboard = async (id: string, body: LeaderboardChanges): Promise<void> => {
    const call = this.getCall(id);
    await this.showChanged(playApi('PATCH /game/:gameId/leaderboard/:id', { ...call, body }));
  };

  /** The service deletes all entries, which takes a while. */
  resetLeaderboard = async (id: string): Promise<void> => {
    const call = this.getCall(id);
    await this.showChanged(playApi('PUT /game/:gameId/leaderboard/:id/reset', { ...call, body: {} }));
  };

  deleteLeaderboard = async (id: string): Promise<void> => {
    const deletion = ignoreMissing(playApi('DELETE /game/:gameId/leaderboard/:id', this.getCall(id)));
    await reloadIfFailed(deletion, () => this.loadList());
    this.update((state) => remove(state, id));
  };

  deleteLeaderboardEntry = async (id: string, entryId: string): Promise<void> => {
    const { path, session } = this.getCall(id);
    await ignoreMissing(
      playApi('DELETE /game/:gameId/leaderboard/:id/entry/:entryId', {
        path: { ...path, entryId },
        session,
      }),
    );
    const { entries, pageIndex } = this.getState();
    const isPageEmpty = entries?.every((entry) => entry.id === entryId);
    await this.fetchLeaderboardEntries(isPageEmpty && pageIndex > 0 ? pageIndex - 1 : pageIndex);
  };
}
