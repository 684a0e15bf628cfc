/*
 * Answers the requests of the play service: it hands out the tokens by which the lobbies find a
 * player's account, and merges in the handlers for leaderboards, lobby configurations and
 * feedback.
 */
import { randomUUID } from 'node:crypto';
import type { playApi } from '@editor/services/play';
import type { Handlers } from '../handlers';
import { feedbackHandlers } from './feedback';
import { leaderboardHandlers } from './leaderboards';
import { lobbyConfigurationHandlers } from './lobbies';

interface PlayersState {
  /** The user's id, by token. */
  playerTokens: Map<string, string>;
}

export const seedPlayers = (): PlayersState => ({ playerTokens: new Map() });

export const playHandlers: Handlers<typeof playApi> = {
  'POST /game/:id/player-token'({ userId, state }) {
    const token = randomUUID();
    // Earlier tokens of the user stay in the map.
    state.playerTokens.set(token, userId);
    return token;
  },
  ...leaderboardHandlers,
  ...lobbyConfigurationHandlers,
  ...feedbackHandlers,
};
