/*
 * Checks how scores and sort orders are written as text. The table runs formatScore through time
 * and custom formats, and the last test checks that the limit follows the leaderboard's own
 * format.
 */
import type { Leaderboard, LeaderboardScoreFormatting } from '@editor/services/play';
import { expect, test } from 'vitest';
import { formatScore, getLeaderboardSortDescription, leaderboardTimeFormats } from './scores';

const time = (label: string): LeaderboardScoreFormatting => ({
  type: 'time',
  ...leaderboardTimeFormats[label]!,
});
const custom = (precision: number, prefix = '', suffix = ''): LeaderboardScoreFormatting => ({
  type: 'custom',
  prefix,
  suffix,
  precision,
});

// 360,000 seconds are 100 hours, so hours may outgrow their two digits. 3725 seconds stay whole
// when seconds are the biggest unit, while "HH:MM" leaves out the last 5.
test.each<[number, LeaderboardScoreFormatting, string]>([
  [15.2659, time('SS.ms'), '15.266'],
  [15.2659, time('SS'), '15'],
  [15.2659, time('HH:MM:SS.ms'), '00:00:15.266'],
  [3725, time('HH:MM'), '01:02'],
  [3725, time('SS.ms'), '3725.000'],
  [360_000, time('HH'), '100'],
  [-75, time('MM:SS'), '-01:15'],
  [15.2659, custom(2, '$'), '$15.27'],
  [15.2659, custom(0, '', ' pts'), '15 pts'],
  [1234.5, custom(-2), '1200'],
  [2.5, custom(0), '3'],
  [-2.5, custom(0), '-2'],
])('the score %s as %o is written %s', (score, formatting, text) => {
  expect(formatScore(score, formatting)).toBe(text);
});

test('the sort order tells the limit as the leaderboard writes scores', () => {
  // The limit of 0 must still be written, as only a missing one counts as no limit.
  const leaderboard = { sort: 'ASC', extremeAllowedScore: 0 } as Leaderboard;
  expect(getLeaderboardSortDescription(leaderboard)).toBe('Lower is better (min: 0)');
  const customizationSettings = { scoreTitle: 'Time', scoreFormatting: time('MM:SS') };
  expect(
    getLeaderboardSortDescription({
      ...leaderboard,
      sort: 'DESC',
      extremeAllowedScore: 90,
      customizationSettings,
    }),
  ).toBe('Higher is better (max: 01:30)');
});
