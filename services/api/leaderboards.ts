/*
 * Keeps the leaderboards of games in memory, with routes to list, create, copy, change, reset and
 * delete them and to read or remove their entries. Routes that change a leaderboard first
 * establish that the user owns the game, then that the leaderboard belongs to it. A reset clears
 * the entries at once but ends only after the list has been asked for often enough, counted in the
 * shared state.
 */
import { randomUUID } from 'node:crypto';
import type { Leaderboard, LeaderboardEntry, playApi } from '@editor/services/play';
import { type Handlers, refuse } from '../handlers';
import type { State } from '../state';
import { getOwnedGame } from './game';
import { getCapabilities } from './usage';

interface StoredLeaderboard {
  gameId: string;
  leaderboard: Leaderboard;
  entries: LeaderboardEntry[];
}

interface LeaderboardsState {
  /** By id. */
  leaderboards: Map<string, StoredLeaderboard>;
  /** How often a client asks until a reset has ended. */
  pollsUntilReset: number;
}

/**
 * The given settings are spread last, so they replace the defaults, even the new id, which the
 * seed uses for its fixed ids.
 */
const makeLeaderboard = (gameId: string, leaderboard: Partial<Leaderboard>): StoredLeaderboard => ({
  gameId,
  leaderboard: {
    id: randomUUID(),
    name: 'Leaderboard',
    sort: 'ASC',
    visibility: 'PUBLIC',
    playerUnicityDisplayChoice: 'FREE',
    startDatetime: new Date().toISOString(),
    ...leaderboard,
  },
  entries: [],
});

/**
 * makeEntries goes round this list, so in 25 entries Otter has those at the indexes 0, 7, 14 and
 * 21.
 */
const players = ['Otter', 'Wren', 'Marten', 'Lynx', 'Heron', 'Vole', 'Ibis'];

/** Each player has several scores. */
const makeEntries = (count: number, getScore: (index: number) => number): LeaderboardEntry[] =>
  Array.from({ length: count }, (_, index) => ({
    id: `entry-${index + 1}`,
    playerName: players[index % players.length]!,
    score: getScore(index),
    createdAt: new Date(Date.now() - index * 3_600_000).toISOString(),
  }));

export const seedLeaderboards = (): LeaderboardsState => ({
  leaderboards: new Map(
    [
      {
        ...makeLeaderboard('ada-game-1', {
          id: '5d0a3c1e-8f52-4a7b-9c64-2b1f0e7d9a10',
          name: 'Fastest run',
          primary: true,
          customizationSettings: {
            scoreTitle: 'Time',
            scoreFormatting: { type: 'time', biggestUnit: 'minute', smallestUnit: 'second' },
          },
        }),
        entries: makeEntries(25, (index) => 61 + index * 7),
      },
      {
        ...makeLeaderboard('ada-game-1', {
          id: '9b7e2f40-1c3d-4e8a-a5f6-7d8c9e0b1a20',
          name: 'Most coins',
          sort: 'DESC',
        }),
        entries: makeEntries(4, (index) => 400 - index * 25),
      },
    ].map((stored) => [stored.leaderboard.id, stored]),
  ),
  pollsUntilReset: 1,
});

const listOfGame = ({ leaderboards }: State, gameId: string): StoredLeaderboard[] =>
  [...leaderboards.values()].filter((stored) => stored.gameId === gameId);

/**
 * An id that exists under another game gives the same 404 as an unknown one.
 */
const getStored = ({ leaderboards }: State, gameId: string, id: string): StoredLeaderboard => {
  const stored = leaderboards.get(id);
  return stored?.gameId === gameId ? stored : refuse(404);
};

/** Returns a leaderboard of a game that the user owns. */
function getOwned(state: State, { gameId, id }: { gameId: string; id: string }, userId: string) {
  return getStored(state, getOwnedGame(state, gameId, userId).id, id);
}

function add(state: State, gameId: string, userId: string, leaderboard: Partial<Leaderboard>): Leaderboard {
  const others = listOfGame(state, getOwnedGame(state, gameId, userId).id);
  const { maximumCountPerGame } = getCapabilities(state, userId).leaderboards;
  // A maximum of 0 or less means no limit. With a maximum of 3, the third leaderboard is accepted
  // and the fourth refused.
  if (maximumCountPerGame > 0 && others.length >= maximumCountPerGame)
    refuse(403, 'leaderboard-creation/too-many-leaderboards');
  // `primary` comes after the spread, so a copy doesn't inherit it: only the first leaderboard of
  // a game starts as the primary one.
  const stored = makeLeaderboard(gameId, { ...leaderboard, primary: others.length === 0 });
  state.leaderboards.set(stored.leaderboard.id, stored);
  return stored.leaderboard;
}

/** Each time that the client asks, a reset comes closer to its end. */
function continueReset(state: State, { leaderboard }: StoredLeaderboard): void {
  // The count is shared by all leaderboards and falls only for one that is being reset. From 1,
  // the first call returns here and the second ends the reset. The new start is the time of the
  // launch, not of the end.
  if (!leaderboard.resetLaunchedAt || state.pollsUntilReset-- > 0) return;
  leaderboard.startDatetime = leaderboard.resetLaunchedAt;
  leaderboard.resetLaunchedAt = undefined;
}

/**
 * Picks the endpoints whose key contains `/leaderboard`, so the compiler demands a handler for
 * each of them.
 */
type LeaderboardRoute = Extract<keyof typeof playApi.endpoints, `${string}/leaderboard${string}`>;

export const leaderboardHandlers: Pick<Handlers<typeof playApi>, LeaderboardRoute> = {
  'GET /game/:gameId/leaderboard'({ path, userId, state }) {
    const listed = listOfGame(state, getOwnedGame(state, path.gameId, userId).id);
    // Copied before the resets go on, so the answer shows the state before this request. With the
    // count at 1, two lists still show the reset and the third shows the new start.
    const answer = listed.map(({ leaderboard }) => ({ ...leaderboard }));
    for (const stored of listed) continueReset(state, stored);
    return answer;
  },
  'POST /game/:gameId/leaderboard': ({ path, body: { name, sort }, userId, state }) =>
    add(state, path.gameId, userId, { name, sort }),
  'POST /game/:gameId/leaderboard/action/copy'({ path, body, userId, state }) {
    const source = getStored(state, body.sourceGameId, body.sourceLeaderboardId).leaderboard;
    // Without its own id, the copy gets a new one from makeLeaderboard; with the old id it would
    // take the source's place in the map.
    const { id: _, startDatetime: __, resetLaunchedAt: ___, ...settings } = source;
    return add(state, path.gameId, userId, settings);
  },
  'PATCH /game/:gameId/leaderboard/:id'({ path, body, userId, state }) {
    const { leaderboard } = getOwned(state, path, userId);
    // The others are cleared before the body is assigned, so this leaderboard ends up as the only
    // primary one. The loop clears this one too, hence the order.
    if (body.primary) for (const other of listOfGame(state, path.gameId)) other.leaderboard.primary = false;
    return Object.assign(leaderboard, body);
  },
  'DELETE /game/:gameId/leaderboard/:id'({ path, userId, state }) {
    state.leaderboards.delete(getOwned(state, path, userId).leaderboard.id);
  },
  'PUT /game/:gameId/leaderboard/:id/reset'({ path, userId, state }) {
    const stored = getOwned(state, path, userId);
    // A second reset has to wait until continueReset has ended the first.
    if (stored.leaderboard.resetLaunchedAt) refuse(409);
    stored.leaderboard.resetLaunchedAt = new Date().toISOString();
    stored.entries = [];
    return stored.leaderboard;
  },
  'GET /game/:gameId/leaderboard/:id/entry': {
    public({ path, query, state }) {
      const { leaderboard, entries } = getStored(state, path.gameId, path.id);
      const direction = leaderboard.sort === 'ASC' ? 1 : -1;
      // toSorted leaves the stored entries in their order.
      const sorted = entries.toSorted((a, b) => direction * (a.score - b.score));
      if (query.onlyBestEntry !== 'true') return sorted;
      // As the best score comes first, a player's first entry is the best one. Ascending, Otter's
      // 61 stays and the later 110 is dropped.
      const isFirstOfPlayer = ({ playerName }: LeaderboardEntry, index: number) =>
        sorted.findIndex((other) => other.playerName === playerName) === index;
      return sorted.filter(isFirstOfPlayer);
    },
  },
  'DELETE /game/:gameId/leaderboard/:id/entry/:entryId'({ path, userId, state }) {
    const stored = getOwned(state, path, userId);
    if (!stored.entries.some(({ id }) => id === path.entryId)) refuse(404);
    stored.entries = stored.entries.filter(({ id }) => id !== path.entryId);
  },
};
