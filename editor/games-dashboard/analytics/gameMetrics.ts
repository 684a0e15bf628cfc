/** The days and weeks that charts show, from what the service knows about each day. */
import type { GameMetrics } from '@editor/services/analytics';

/** The figures of a day, or the sum of several. */
export interface PeriodMetrics extends GameMetrics {
  /** The oldest day of a sum. */
  startDate?: string;
}

/** 52 weeks. */
export const daysInYear = 364;

const pad = (number: number): string => String(number).padStart(2, '0');

/** As in "2026-12-27": the day at the user's place, whatever day it is elsewhere. */
export const toIsoDay = (date: Date): string =>
  `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;

/** Midnight at the user's place. By itself, JavaScript reads such a text as midnight in Greenwich. */
export const parseDay = (date: string): Date => {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)$/.exec(date) ?? [];
  return year ? new Date(Number(year), Number(month) - 1, Number(day)) : new Date(date);
};

/** Not a number of hours: days have 23 or 25 when the clocks change. */
export const addDays = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

const makeEmptyDay = (date: Date): GameMetrics => ({
  date: toIsoDay(date),
  sessions: { d0Sessions: 0, d0SessionsDurationTotal: 0 },
  players: {
    d0Players: 0,
    d0NewPlayers: 0,
    d0PlayersBelow60s: 0,
    d0PlayersBelow180s: 0,
    d0PlayersBelow300s: 0,
    d0PlayersBelow600s: 0,
    d0PlayersBelow900s: 0,
  },
});

/** Returns each day of the past year, newest first. Where it is tomorrow already, the service may count that day, too. */
export function fillMissingDays(records: readonly GameMetrics[], now: Date): GameMetrics[] {
  const days: GameMetrics[] = [];
  let next = addDays(now, 0);
  const addEmptyDay = () => {
    days.push(makeEmptyDay(next));
    next = addDays(next, -1);
  };
  const newestFirst = records
    .map((record) => ({ record, day: parseDay(record.date) }))
    .filter(({ day }) => day >= addDays(now, -daysInYear) && day <= addDays(now, 1))
    .sort((one, other) => other.day.getTime() - one.day.getTime());
  for (const { record, day } of newestFirst) {
    while (next > day) addEmptyDay();
    days.push(record);
    next = addDays(day, -1);
  }
  while (days.length < daysInYear) addEmptyDay();
  return days;
}

type Count = number | null | undefined;
const addKnown = (one: Count, other: Count): number | null =>
  typeof one === 'number' && typeof other === 'number' ? one + other : null;

/** What isn't known of one of them isn't known of the sum. */
function sumDailyMetrics(later: PeriodMetrics, earlier: PeriodMetrics): PeriodMetrics {
  const [sessions, earlierSessions] = [later.sessions, earlier.sessions];
  const [players, earlierPlayers] = [later.players, earlier.players];
  return {
    date: later.date,
    startDate: earlier.date,
    sessions: sessions &&
      earlierSessions && {
        d0Sessions: sessions.d0Sessions + earlierSessions.d0Sessions,
        d0SessionsDurationTotal: addKnown(
          sessions.d0SessionsDurationTotal,
          earlierSessions.d0SessionsDurationTotal,
        ),
      },
    players: players &&
      earlierPlayers && {
        d0Players: players.d0Players + earlierPlayers.d0Players,
        d0NewPlayers: players.d0NewPlayers + earlierPlayers.d0NewPlayers,
        d0PlayersBelow60s: addKnown(players.d0PlayersBelow60s, earlierPlayers.d0PlayersBelow60s),
        d0PlayersBelow180s: addKnown(players.d0PlayersBelow180s, earlierPlayers.d0PlayersBelow180s),
        d0PlayersBelow300s: addKnown(players.d0PlayersBelow300s, earlierPlayers.d0PlayersBelow300s),
        d0PlayersBelow600s: addKnown(players.d0PlayersBelow600s, earlierPlayers.d0PlayersBelow600s),
        d0PlayersBelow900s: addKnown(players.d0PlayersBelow900s, earlierPlayers.d0PlayersBelow900s),
      },
  };
}

/** Takes days, newest first, and returns weeks. */
export function groupMetricsByWeek(days: readonly GameMetrics[]): PeriodMetrics[] {
  const weeks: PeriodMetrics[] = [];
  for (let start = 0; start < days.length; start += 7)
    weeks.push(days.slice(start, start + 7).reduce(sumDailyMetrics));
  return weeks;
}
