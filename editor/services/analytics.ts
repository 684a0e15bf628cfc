import { list, orNull, record } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

/** How a game did on one day. Null where it isn't known. */
export interface GameMetrics {
  /** As in "2026-12-27". */
  date: string;
  sessions?: {
    d0Sessions: number;
    /** In seconds. */
    d0SessionsDurationTotal?: number | null;
  } | null;
  players?: {
    /** Everybody who launched the game. */
    d0Players: number;
    d0NewPlayers: number;
    /** How many of them played for less than that. */
    d0PlayersBelow60s?: number | null;
    d0PlayersBelow180s?: number | null;
    d0PlayersBelow300s?: number | null;
    d0PlayersBelow600s?: number | null;
    d0PlayersBelow900s?: number | null;
  } | null;
}

export const analyticsApi = makeServiceClient('analytics', {
  /** Days without players may be missing. Refuses with 404 while there is nothing about the game. */
  'GET /game-metrics': {
    query: shape<{ gameId: string; firstDayIsoDate: string }>(),
    answer: orNull(
      list<GameMetrics>('date', {
        sessions: orNull(
          record<NonNullable<GameMetrics['sessions']>>('d0Sessions#', '?d0SessionsDurationTotal#'),
        ),
        players: orNull(
          record<NonNullable<GameMetrics['players']>>(
            'd0Players#',
            '?d0PlayersBelow60s#',
            '?d0PlayersBelow180s#',
            '?d0PlayersBelow300s#',
            '?d0PlayersBelow600s#',
            '?d0PlayersBelow900s#',
          ),
        ),
      }),
    ),
  },
});
