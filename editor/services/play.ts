import { text } from './answers';
import { makeServiceClient, shape } from './makeServiceClient';

/** What published games use: lobbies and players. */
export const playApi = makeServiceClient('play', {
  /** With it, the user plays as who they are. */
  'POST /game/:id/player-token': { body: shape<Record<string, never>>(), answer: text },
});
