/** How leaderboards write scores. */
import type { Leaderboard, LeaderboardScoreFormatting, TimeUnit } from '@editor/services/play';
import { t } from '@foundation/i18n';
import { clamp, roundToDecimals } from '@foundation/numbers';

/** The biggest first. A separator stands between a unit and the next one. */
const timeUnits: { name: TimeUnit; milliseconds: number; code: string; separator: string }[] = [
  { name: 'hour', milliseconds: 3_600_000, code: 'HH', separator: ':' },
  { name: 'minute', milliseconds: 60_000, code: 'MM', separator: ':' },
  { name: 'second', milliseconds: 1000, code: 'SS', separator: '.' },
  { name: 'millisecond', milliseconds: 1, code: 'ms', separator: '' },
];

/**
 * The biggest unit must not come after the smallest one in timeUnits: from second to hour the
 * slice is empty, and so is the text.
 */
export interface TimeFormat {
  biggestUnit: TimeUnit;
  smallestUnit: TimeUnit;
}

const getUnits = ({ biggestUnit, smallestUnit }: TimeFormat) =>
  timeUnits.slice(
    timeUnits.findIndex(({ name }) => name === biggestUnit),
    timeUnits.findIndex(({ name }) => name === smallestUnit) + 1,
  );

/**
 * Calls write from the biggest unit to the smallest, an order that formatTime needs. The last unit
 * gets no separator, so seconds alone give "SS" and not "SS.".
 */
const writeUnits = (units: typeof timeUnits, write: (unit: (typeof timeUnits)[number]) => string): string =>
  units.map((unit, index) => write(unit) + (index < units.length - 1 ? unit.separator : '')).join('');

/** As in "HH:MM:SS". */
export const getTimeFormatLabel = (format: TimeFormat): string =>
  writeUnits(getUnits(format), ({ code }) => code);

/** All formats, by their labels. */
export const leaderboardTimeFormats: Record<string, TimeFormat> = Object.fromEntries(
  timeUnits.flatMap((biggest, index) =>
    timeUnits.slice(index).map((smallest) => {
      const format = { biggestUnit: biggest.name, smallestUnit: smallest.name };
      return [getTimeFormatLabel(format), format];
    }),
  ),
);

function formatTime(seconds: number, format: TimeFormat): string {
  // Rounding comes before the split, so that it carries into bigger units: 59.9996 seconds become
  // 60,000 ms, which "MM:SS" writes as 01:00. The sign is put back at the end.
  let rest = Math.round(Math.abs(seconds) * 1000);
  const text = writeUnits(getUnits(format), ({ milliseconds }) => {
    // Each unit takes what the bigger ones left. What remains after the smallest is cut off, not
    // rounded: 15,266 ms in "SS" give 15.
    const amount = Math.floor(rest / milliseconds);
    rest %= milliseconds;
    return String(amount).padStart(milliseconds === 1 ? 3 : 2, '0');
  });
  return seconds < 0 ? `-${text}` : text;
}

export function formatScore(score: number, formatting: LeaderboardScoreFormatting): string {
  if (formatting.type === 'time') return formatTime(score, formatting);
  const precision = clamp(formatting.precision, -3, 3);
  // A negative precision rounds to tens, hundreds or thousands, but toFixed takes no negative
  // count: 1234.5 at -2 becomes 1200, written with 0 decimals.
  const number = roundToDecimals(score, precision).toFixed(Math.max(0, precision));
  return `${formatting.prefix}${number}${formatting.suffix}`;
}

export function getLeaderboardSortDescription({
  sort,
  extremeAllowedScore: limit,
  customizationSettings,
}: Leaderboard): string {
  // Compared with undefined and null, since 0 is a real limit.
  if (limit === undefined || limit === null)
    return sort === 'ASC' ? t('Lower is better') : t('Higher is better');
  const formattedScore = customizationSettings
    ? formatScore(limit, customizationSettings.scoreFormatting)
    : String(limit);
  return sort === 'ASC'
    ? t('Lower is better (min: {formattedScore})', { formattedScore })
    : t('Higher is better (max: {formattedScore})', { formattedScore });
}
