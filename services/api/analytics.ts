import type { analyticsApi, GameMetrics } from '@editor/services/analytics';
import { type Handlers, refuse } from '../handlers';
import type { HostedRequest } from '../hosts/hosts';
import { getOwnedGame } from './game';

/** Somebody has played a game once. */
interface PlayedSession {
  /** As in "2026-12-27". */
  day: string;
  player: string;
  seconds: number;
}

interface AnalyticsState {
  /** By game, oldest first. */
  playedSessions: Map<string, PlayedSession[]>;
}

/** At the place of this computer, where the editor runs too. */
export function getDay(daysAgo: number): string {
  const date = new Date();
  date.setDate(date.getDate() - daysAgo);
  // Swedes write dates as ISO 8601 does.
  return date.toLocaleDateString('sv');
}

/** Some play twice a day, and some come back on other days. */
const makeSessions = (daysAgo: number): PlayedSession[] =>
  Array.from({ length: 5 + ((daysAgo * 7) % 11) }, (_, index) => ({
    day: getDay(daysAgo),
    player: `player-${(daysAgo * 5 + index * 3) % 90}`,
    seconds: 15 + ((daysAgo * 137 + index * 211) % 1100),
  }));

/** Two months, during which the game was offline for a few days. */
const days = Array.from({ length: 60 }, (_, index) => 59 - index).filter((day) => day < 20 || day > 23);

export const seedAnalytics = (): AnalyticsState => ({
  playedSessions: new Map([['ada-game-1', days.flatMap(makeSessions)]]),
});

/** The page of a published game sends "/website/played/GAME" when its player leaves. */
export async function recordSession({ url, state, readBody, sendJson }: HostedRequest): Promise<void> {
  const gameId = decodeURIComponent(url.pathname).replace('/website/played/', '');
  if (!state.games.has(gameId)) return sendJson(404, {});
  const { player, seconds } = JSON.parse((await readBody()).toString());
  const session = { day: getDay(0), player: String(player), seconds: Number(seconds) || 0 };
  state.playedSessions.set(gameId, [...(state.playedSessions.get(gameId) ?? []), session]);
  sendJson(200, {});
}

/** For the end of the game's page. */
export const makeSessionScript = (gameId: string): string => `<script>{
  const start = Date.now();
  const player = (localStorage['player'] ??= crypto.randomUUID());
  addEventListener('pagehide', () => {
    const seconds = Math.round((Date.now() - start) / 1000);
    navigator.sendBeacon('/website/played/${encodeURIComponent(gameId)}', JSON.stringify({ player, seconds }));
  });
}</script>`;

function measureDay(day: string, sessions: readonly PlayedSession[]): GameMetrics {
  const today = sessions.filter((session) => session.day === day);
  const earlierPlayers = new Set(sessions.filter((each) => each.day < day).map(({ player }) => player));
  const secondsByPlayer = new Map<string, number>();
  for (const { player, seconds } of today)
    secondsByPlayer.set(player, (secondsByPlayer.get(player) ?? 0) + seconds);
  const countBelow = (limit: number) =>
    [...secondsByPlayer.values()].filter((seconds) => seconds < limit).length;
  return {
    date: day,
    sessions: {
      d0Sessions: today.length,
      d0SessionsDurationTotal: today.reduce((total, { seconds }) => total + seconds, 0),
    },
    players: {
      d0Players: secondsByPlayer.size,
      d0NewPlayers: [...secondsByPlayer.keys()].filter((player) => !earlierPlayers.has(player)).length,
      d0PlayersBelow60s: countBelow(60),
      d0PlayersBelow180s: countBelow(180),
      d0PlayersBelow300s: countBelow(300),
      d0PlayersBelow600s: countBelow(600),
      d0PlayersBelow900s: countBelow(900),
    },
  };
}

export const analyticsHandlers: Handlers<typeof analyticsApi> = {
  'GET /game-metrics'({ query, userId, state }) {
    const game = getOwnedGame(state, query.gameId ?? '', userId);
    const sessions = state.playedSessions.get(game.id) ?? refuse(404);
    return [...new Set(sessions.map(({ day }) => day))]
      .filter((day) => day >= (query.firstDayIsoDate ?? ''))
      .map((day) => measureDay(day, sessions));
  },
};
