import { UnexpectedAnswer } from '@foundation/services/WebApiError';
import { type Check, list, nothing, orEmpty, orNull, pages, record, text } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

export type TimeUnit = 'hour' | 'minute' | 'second' | 'millisecond';

/** How a leaderboard writes its scores. */
export type LeaderboardScoreFormatting =
  | {
      type: 'custom';
      prefix: string;
      suffix: string;
      /** The decimals to keep, from -3 to 3: with -1, a score is rounded to tens. */
      precision: number;
    }
  | {
      /** The score is a number of seconds. */
      type: 'time';
      biggestUnit: TimeUnit;
      smallestUnit: TimeUnit;
    };

/** Colours, each "#" with six digits. */
export interface LeaderboardTheme {
  backgroundColor: string;
  textColor: string;
  highlightBackgroundColor: string;
  highlightTextColor: string;
}

export interface LeaderboardCustomizationSettings {
  defaultDisplayedEntriesNumber?: number;
  scoreTitle: string;
  scoreFormatting: LeaderboardScoreFormatting;
  theme?: LeaderboardTheme;
  useCustomCss?: boolean;
  customCss?: string;
}

export interface Leaderboard {
  id: string;
  name: string;
  /** "ASC" when lower scores are better. */
  sort: 'ASC' | 'DESC';
  /** The default one of its game. */
  primary?: boolean;
  /** Whoever has the link can see a hidden leaderboard. */
  visibility: 'PUBLIC' | 'HIDDEN';
  /** Whether players see every score, only the best one of each player, or choose. */
  playerUnicityDisplayChoice: 'FREE' | 'PREFER_UNIQUE' | 'PREFER_NON_UNIQUE';
  customizationSettings?: LeaderboardCustomizationSettings;
  /** Scores beyond it are refused. */
  extremeAllowedScore?: number | null;
  /** For players without a name. */
  autoPlayerNamePrefix?: string;
  ignoreCustomPlayerNames?: boolean;
  disableLoginInLeaderboard?: boolean;
  /** Entries count from then on. As all of these times, in the ISO format. */
  startDatetime: string;
  /** Present while all entries are being deleted. */
  resetLaunchedAt?: string;
  deletedAt?: string;
}

export type LeaderboardChanges = Partial<
  Omit<Leaderboard, 'id' | 'startDatetime' | 'resetLaunchedAt' | 'deletedAt'>
>;

export interface LeaderboardEntry {
  id: string;
  playerName: string;
  score: number;
  createdAt: string;
}

/** The lobbies in which players of a multiplayer game meet. */
export interface LobbyConfiguration {
  maxPlayers: number;
  minPlayers: number;
  canJoinAfterStart: boolean;
}

/** From 0 to 10 each. */
export interface FeedbackRatings {
  sound: number;
  visuals: number;
  fun: number;
  easeOfUse: number;
}

/** What the owner thinks of a comment. */
export type QualityRating = 'great' | 'good' | 'bad' | 'harmful';

/** What a player says about a game. */
export interface GameComment {
  id: string;
  gameId: string;
  type: 'FEEDBACK';
  /** Where the comment is about one export of the game. */
  buildId?: string;
  text?: string;
  ratings?: FeedbackRatings & { version: 1 };
  /** Missing for guests. */
  playerId?: string;
  playerName?: string;
  /** How to reach the player, who has left it for that. */
  contact?: string;
  /** In the ISO format, or in milliseconds. */
  createdAt: string | number;
  /** Missing until the owner has read the comment. */
  processedAt?: string | null;
  qualityRatingPerRole?: { owner?: QualityRating };
}

const leaderboard = orNull(record<Leaderboard>('id', 'name'));

const isRating = (value: unknown): boolean => typeof value === 'number' && value >= 0 && value <= 10;
/** Those of a later version may hold anything: they aren't shown. */
const ratings: Check<GameComment['ratings']> = (data) => {
  const given = data as GameComment['ratings'];
  if (given?.version === 1 && ![given.sound, given.visuals, given.fun, given.easeOfUse].every(isRating))
    throw new UnexpectedAnswer('ratings from 0 to 10');
  return given;
};
/** Players write them. */
const commentFields = [
  'id',
  '?text',
  '?playerName',
  '?playerId',
  '?contact',
  '?buildId',
  { ratings },
] as const;

/** What published games use: leaderboards, lobbies and players, and what these say. */
export const playApi = makeServiceClient('play', {
  /** Refuses with 404 when nobody has registered the game. */
  'GET /game/:gameId/leaderboard': {
    query: shape<{ deleted: false }>(),
    answer: orEmpty(list<Leaderboard>('id', 'name')),
  },
  'POST /game/:gameId/leaderboard': {
    body: shape<Pick<Leaderboard, 'name' | 'sort'>>(),
    answer: leaderboard,
  },
  /** Makes a leaderboard like that of another game, without its entries. */
  'POST /game/:gameId/leaderboard/action/copy': {
    body: shape<{ sourceGameId: string; sourceLeaderboardId: string }>(),
    answer: record<Leaderboard>('id'),
  },
  'PATCH /game/:gameId/leaderboard/:id': { body: shape<LeaderboardChanges>(), answer: leaderboard },
  'DELETE /game/:gameId/leaderboard/:id': { answer: nothing },
  /** Starts to delete all entries. Refuses with 409 while it does. */
  'PUT /game/:gameId/leaderboard/:id/reset': { body: shape<Record<string, never>>(), answer: leaderboard },
  /** The best first. */
  'GET /game/:gameId/leaderboard/:id/entry': {
    isPublic: true,
    query: shape<{ onlyBestEntry: boolean; perPage: number }>(),
    answer: pages<LeaderboardEntry>('id', 'playerName', 'score#', 'createdAt'),
  },
  'DELETE /game/:gameId/leaderboard/:id/entry/:entryId': { answer: nothing },

  'POST /game/:id/lobby-configuration/action/copy': {
    body: shape<{ sourceGameId: string }>(),
    answer: record<LobbyConfiguration>('maxPlayers#'),
  },
  /** With it, the user plays as who they are. */
  'POST /game/:id/player-token': { body: shape<Record<string, never>>(), answer: text },

  'GET /game/:id/lobby-configuration': { answer: record<LobbyConfiguration>('maxPlayers#', 'minPlayers#') },
  'PATCH /game/:id/lobby-configuration': {
    body: shape<LobbyConfiguration>(),
    answer: record<LobbyConfiguration>('maxPlayers#', 'minPlayers#'),
  },

  'GET /game/:id/comment': {
    query: shape<{ type: GameComment['type'] }>(),
    answer: list<GameComment>(...commentFields),
  },
  'PATCH /game/:id/comment/:commentId': {
    body: shape<{ processed?: boolean; qualityRating?: QualityRating }>(),
    answer: orNull(record<GameComment>(...commentFields)),
  },
});
