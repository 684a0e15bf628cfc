import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser, UserStore } from '@editor/account/UserStore';
import { analyticsApi } from '@editor/services/analytics';
import { buildApi } from '@editor/services/build';
import { type Game, gameApi } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import { type GameComment, playApi } from '@editor/services/play';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { addDays, daysInYear, toIsoDay } from './analytics/gameMetrics';

/** What the dashboard shows of a game beside its record. */
const loads = {
  feedbacks: (id: string, session: Session) =>
    playApi('GET /game/:id/comment', { path: { id }, query: { type: 'FEEDBACK' }, session }),
  builds: (gameId: string, session: Session) => buildApi('GET /build', { query: { gameId }, session }),
  /** Empty for a game that nobody has played yet. */
  gameMetrics: async (gameId: string, session: Session) => {
    const firstDayIsoDate = toIsoDay(addDays(new Date(), -daysInYear));
    try {
      return (await analyticsApi('GET /game-metrics', { query: { gameId, firstDayIsoDate }, session })) ?? [];
    } catch (error) {
      if (extractWebApiError(error)?.status === 404) return [];
      throw error;
    }
  },
  leaderboards: (gameId: string, session: Session) =>
    playApi('GET /game/:gameId/leaderboard', { path: { gameId }, query: { deleted: false }, session }),
  /** Null for a game that has nothing to gain from one, too. */
  recommendedMarketingPlan: async (gameId: string, session: Session) =>
    (await gameApi('GET /marketing-plan', { query: { gameId }, session }))[0] ?? null,
  gameFeaturings: (gameId: string, session: Session) =>
    gameApi('GET /game-featuring', { query: { gameId }, session }),
  publicGame: (id: string, _session: Session) => gameApi('GET /public-game/:id', { path: { id } }),
};
export type GameDataField = keyof typeof loads;
const fields = Object.keys(loads) as GameDataField[];

/** Each is null until it has loaded, and keeps what it had when a later load fails. */
type GameDataState = { [Field in GameDataField]: Awaited<ReturnType<(typeof loads)[Field]>> | null };

export class GameData {
  readonly store: UserStore<GameDataState>;

  constructor(
    user: AuthenticatedUser,
    private readonly gameId: string,
  ) {
    const unloaded = Object.fromEntries(fields.map((field) => [field, null])) as GameDataState;
    this.store = new UserStore(user, unloaded);
  }

  /** Loads these fields again, or all, also when an answer from before a change is on its way. Never rejects. */
  load = async (...wanted: GameDataField[]): Promise<void> => {
    if (!this.store.getSession()) return;
    await Promise.all(
      (wanted.length > 0 ? wanted : fields).map((field) =>
        this.store.reload(field, (session) => loads[field](this.gameId, session!) as never),
      ),
    );
  };

  /**
   * For who is about to change the game: what was loaded earlier may name former owners, or hold what was changed on
   * another computer since. Never rejects.
   */
  reloadDetails = (onGameUpdated: (game: Game) => void): Promise<void> => {
    const { gameId: id } = this;
    this.store.update({ publicGame: null });
    return this.store.reload('publicGame', async (session) => {
      const [game, publicGame] = await Promise.all([
        gameApi('GET /game/:id', { path: { id }, session: session! }),
        loads.publicGame(id, session!),
      ]);
      onGameUpdated(game);
      return publicGame;
    });
  };

  showComment = (comment: GameComment): void =>
    this.store.change(({ feedbacks }) => ({
      feedbacks: feedbacks?.map((other) => (other.id === comment.id ? comment : other)) ?? null,
    }));
}

const useGameDataById = keepWithUser((user) => {
  const byId = new Map<string, GameData>();
  return (gameId: string): GameData => {
    const data = byId.get(gameId) ?? new GameData(user, gameId);
    byId.set(gameId, data);
    return data;
  };
});

/** What is known of a game, also from the last time that it was shown. */
export const useGameData = (gameId: string): GameData => useGameDataById()(gameId);
