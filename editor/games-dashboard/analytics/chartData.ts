/** What charts and their titles say about a period. */
import type { GameMetrics } from '@editor/services/analytics';
import { daysInYear, fillMissingDays, groupMetricsByWeek, type PeriodMetrics, parseDay } from './gameMetrics';

type Players = NonNullable<GameMetrics['players']>;

/** How long people played, shortest first. */
const thresholds = [
  { minutes: 1, field: 'd0PlayersBelow60s' },
  { minutes: 3, field: 'd0PlayersBelow180s' },
  { minutes: 5, field: 'd0PlayersBelow300s' },
  { minutes: 10, field: 'd0PlayersBelow600s' },
  { minutes: 15, field: 'd0PlayersBelow900s' },
] as const satisfies { minutes: number; field: keyof Players }[];

interface LongPlayers {
  playersCount: number;
  /** The share of everybody who launched the game. */
  playersPercent: number;
  /** They played for longer than that. */
  durationInMinutes: number;
}

export interface ChartPoint {
  /** Names a day or a week, for the user. */
  date: string;
  viewersCount: number;
  /** The players who stayed for a minute. */
  playersCount: number;
  bounceRatePercent: number;
  meanPlayedDurationInMinutes: number;
  over60sPlayersPercent: number;
  over180sPlayersPercent: number;
  over300sPlayersPercent: number;
  over600sPlayersPercent: number;
  over900sPlayersPercent: number;
}

export interface ChartData {
  overview: {
    viewersCount: number;
    playersCount: number;
    bounceRatePercent: number;
    meanPlayedDurationInMinutes: number;
    /** For how long about half of the players stayed. */
    nearestToMedianDuration: LongPlayers;
    /** For which duration the players, times that duration, are the most. */
    greaterDurationPlayerSurface: LongPlayers;
  };
  /** Oldest first. */
  overTime: ChartPoint[];
  /** How many played for longer than a duration, in minutes. */
  overPlayedDuration: { duration: number; playersCount: number }[];
}

const nobody: LongPlayers = { playersCount: 0, playersPercent: 0, durationInMinutes: 0 };
const emptyChartData: ChartData = {
  overview: {
    viewersCount: 0,
    playersCount: 0,
    bounceRatePercent: 0,
    meanPlayedDurationInMinutes: 0,
    nearestToMedianDuration: nobody,
    greaterDurationPlayerSurface: nobody,
  },
  overTime: [],
  overPlayedDuration: [],
};

const daysShown = { week: 7, month: 30, year: daysInYear };
export type Period = keyof typeof daysShown;

/** The latest days; weeks for a year. All is zero for a game of which nothing is known. */
export function getPeriodChartData(
  metrics: readonly GameMetrics[] | null,
  period: Period,
  now: Date,
): ChartData {
  if (!metrics?.length) return emptyChartData;
  const days = fillMissingDays(metrics, now).slice(0, daysShown[period]);
  return buildChartData(period === 'year' ? groupMetricsByWeek(days) : days);
}

const divide = (value: number, divisor: number): number => (divisor > 0 ? value / divisor : 0);

export function buildChartData(records: readonly PeriodMetrics[]): ChartData {
  const sum = (read: (record: PeriodMetrics) => number | null | undefined): number =>
    records.reduce((total, record) => total + (read(record) ?? 0), 0);

  const below = thresholds.map(({ field }) => sum(({ players }) => players?.[field]));
  // Who left early isn't known of every day: shares are those of the days of which it is.
  const measuredViewers = sum(({ players }) =>
    typeof players?.d0PlayersBelow60s === 'number' ? players.d0Players : 0,
  );
  const playedMinutes = sum(({ sessions }) => sessions?.d0SessionsDurationTotal) / 60;
  const playersCount = measuredViewers - below[0]!;

  const describePlayersBeyond = (index: number): LongPlayers => {
    const count = measuredViewers - below[index]!;
    return {
      playersCount: count,
      playersPercent: 100 * divide(count, measuredViewers),
      durationInMinutes: thresholds[index]!.minutes,
    };
  };
  return {
    overview: {
      viewersCount: sum(({ players }) => players?.d0Players),
      playersCount,
      bounceRatePercent: 100 * divide(below[0]!, measuredViewers),
      meanPlayedDurationInMinutes: divide(playedMinutes, measuredViewers),
      nearestToMedianDuration: describePlayersBeyond(findNearestToMedian(below, playersCount)),
      greaterDurationPlayerSurface: describePlayersBeyond(findGreatestSurface(below, measuredViewers)),
    },
    overTime: records
      .toSorted((one, other) => parseDay(one.date).getTime() - parseDay(other.date).getTime())
      .map(makePoint),
    overPlayedDuration: [
      { duration: 0, playersCount: measuredViewers },
      ...thresholds.map(({ minutes }, index) => ({
        duration: minutes,
        playersCount: measuredViewers - below[index]!,
      })),
    ],
  };
}

/** Returns the index of the threshold before which about half of the players left. */
function findNearestToMedian(below: readonly number[], playersCount: number): number {
  const half = playersCount / 2;
  const first = below.findIndex((count, index) => index > 0 && count > half);
  if (first === -1) return 0;
  const next = below[first + 1];
  // There is none after the last threshold.
  if (next === undefined) return first;
  return next !== 0 && Math.abs(below[first]! - half) < Math.abs(next - half) ? first : first + 1;
}

function findGreatestSurface(below: readonly number[], viewers: number): number {
  const surfaces = below.map((count, index) => (viewers - count) * thresholds[index]!.minutes);
  return Math.max(0, surfaces.lastIndexOf(Math.max(0, ...surfaces)));
}

function makePoint(record: PeriodMetrics): ChartPoint {
  const { sessions, players } = record;
  const viewers = players?.d0Players ?? 0;
  const below = (field: keyof Players): number | null => players?.[field] ?? null;
  const getPercentBeyond = (field: keyof Players): number => {
    const count = below(field);
    return count === null ? 0 : 100 * divide(viewers - count, viewers);
  };
  const belowOneMinute = below('d0PlayersBelow60s');
  return {
    date: getDateLabel(record),
    viewersCount: viewers,
    playersCount: belowOneMinute === null ? 0 : viewers - belowOneMinute,
    bounceRatePercent: 100 * divide(belowOneMinute ?? 0, viewers),
    meanPlayedDurationInMinutes: divide((sessions?.d0SessionsDurationTotal ?? 0) / 60, viewers),
    over60sPlayersPercent: getPercentBeyond('d0PlayersBelow60s'),
    over180sPlayersPercent: getPercentBeyond('d0PlayersBelow180s'),
    over300sPlayersPercent: getPercentBeyond('d0PlayersBelow300s'),
    over600sPlayersPercent: getPercentBeyond('d0PlayersBelow600s'),
    over900sPlayersPercent: getPercentBeyond('d0PlayersBelow900s'),
  };
}

/** "May 3", or "Apr 28-May 4" for a week. */
function getDateLabel({ date, startDate }: PeriodMetrics): string {
  const format = (day: Date) => day.toLocaleDateString(undefined, { month: 'short', day: 'numeric' });
  const end = parseDay(date);
  if (!startDate) return format(end);
  const start = parseDay(startDate);
  const isSameMonth = start.getMonth() === end.getMonth();
  return `${isSameMonth ? start.getDate() : format(start)}-${format(end)}`;
}
