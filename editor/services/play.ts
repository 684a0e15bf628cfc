import { list, orNull, record, text } from './answers';
import { makeServiceClient, shape } from './makeServiceClient';

/** How many play together in a lobby. */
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
  /** As `processedAt`, in the ISO format. */
  createdAt: string;
  /** Missing until the owner has read the comment. */
  processedAt?: string | null;
  qualityRatingPerRole?: { owner?: QualityRating };
}

/** What published games use: lobbies and players, and what these say. */
export const playApi = makeServiceClient('play', {
  /** With it, the user plays as who they are. */
  'POST /game/:id/player-token': { body: shape<Record<string, never>>(), answer: text },

  'GET /game/:id/lobby-configuration': { answer: record<LobbyConfiguration>('maxPlayers', 'minPlayers') },
  'PATCH /game/:id/lobby-configuration': {
    body: shape<LobbyConfiguration>(),
    answer: record<LobbyConfiguration>('maxPlayers', 'minPlayers'),
  },

  'GET /game/:id/comment': {
    query: shape<{ type: GameComment['type'] }>(),
    answer: list<GameComment>('id', 'createdAt'),
  },
  'PATCH /game/:id/comment/:commentId': {
    body: shape<{ processed?: boolean; qualityRating?: QualityRating }>(),
    answer: orNull(record<GameComment>('id', 'createdAt')),
  },
});
