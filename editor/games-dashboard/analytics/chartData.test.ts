/*
 * Checks how recorded days become chart data: gaps filled up to today, days grouped into weeks,
 * and shares and medians taken from the sums. Dates are tried in several time zones by setting TZ,
 * which is put back after each test. One test feeds in the output of the services' own metrics
 * handler, the others use days built by makeDay.
 */
import type { GameMetrics } from '@editor/services/analytics';
import { afterEach, describe, expect, it } from 'vitest';
import { analyticsHandlers } from '../../../services/api/analytics';
import { people } from '../../../services/people';
import { makeState } from '../../../services/state';
import { buildChartData, getPeriodChartData } from './chartData';
import { addDays, fillMissingDays, groupMetricsByWeek, toIsoDay } from './gameMetrics';

/**
 * The counts in below are cumulative: 40 left before one minute, 60 before three, and so on, so
 * they must not decrease. By default 6000 seconds over 100 viewers make one minute each.
 */
const makeDay = (date: string, viewers = 100, below = [40, 60, 70, 80, 90], seconds = 6000): GameMetrics => ({
  date,
  sessions: { d0Sessions: viewers, d0SessionsDurationTotal: seconds },
  players: {
    d0Players: viewers,
    d0NewPlayers: 0,
    d0PlayersBelow60s: below[0],
    d0PlayersBelow180s: below[1],
    d0PlayersBelow300s: below[2],
    d0PlayersBelow600s: below[3],
    d0PlayersBelow900s: below[4],
  },
});

const homeTimeZone = process.env['TZ'];
afterEach(() => {
  // Assigning undefined would store the text "undefined" in the environment, so a variable that
  // wasn't set has to be deleted.
  if (homeTimeZone === undefined) delete process.env['TZ'];
  else process.env['TZ'] = homeTimeZone;
});

// The zones reach from UTC+14 to UTC-11, so a mix-up of local and UTC days would show in some of
// them.
describe.each(['Pacific/Kiritimati', 'Europe/Paris', 'America/New_York', 'Pacific/Pago_Pago'])(
  'in %s',
  (zone) => {
    // The clocks change in the second and in the third week.
    it.each([
      { newest: '2026-03-02', oldest: '2026-02-24' },
      { newest: '2026-03-30', oldest: '2026-03-24' },
      { newest: '2026-11-03', oldest: '2026-10-28' },
    ])('the seven days until $newest begin with $oldest', ({ newest, oldest }) => {
      process.env['TZ'] = zone;
      // Times close to midnight catch days counted as 24 hours: in Paris, 24 hours before 00:10 on
      // 30 March 2026 is 23:10 on 28 March, which skips a day.
      for (const time of ['00:10', '12:00', '23:50']) {
        // Days come newest first. Just the oldest is given, so six filled zeros must precede its
        // 100.
        const week = fillMissingDays([makeDay(oldest)], new Date(`${newest}T${time}`)).slice(0, 7);
        expect(week[0]!.date).toBe(newest);
        expect(week.map(({ players }) => players!.d0Players)).toEqual([0, 0, 0, 0, 0, 0, 100]);
      }
    });

    it('shows what the service has recorded of a month that began in the one before', () => {
      process.env['TZ'] = zone;
      const state = makeState();
      const sessions = ['2026-01-31', '2026-02-01', '2026-02-28', '2026-03-01', '2026-03-02'].flatMap((day) =>
        [30, 59, 60, 400, 1000].map((seconds, index) => ({ day, player: `${index % 3}`, seconds })),
      );
      state.playedSessions.set('ada-game-1', sessions);
      const query = { gameId: 'ada-game-1', firstDayIsoDate: '2025-03-03' };
      const call = { path: {}, query, body: undefined, userId: people.ada.id, state, siteUrl: '' };
      const metrics = analyticsHandlers['GET /game-metrics']({ ...call, setCookie: () => {} });
      const { overview, overTime } = getPeriodChartData(
        metrics as GameMetrics[],
        'month',
        new Date('2026-03-02T23:50'),
      );

      // Thirty days up to 2 March are two in March and 28 in February, so 31 January drops out.
      // ISO dates sort correctly as text.
      const shown = sessions.filter(({ day }) => day > '2026-01-31');
      // A day has 1549 seconds, four days 6196, about 103.3 minutes. Three players on four days
      // count as 12, which gives about 8.6 minutes each.
      const minutes = shown.reduce((sum, { seconds }) => sum + seconds, 0) / 60;
      // Each day, player 0 stays for 430 seconds, player 1 for 1059, and player 2 for 60.
      expect(overview).toMatchObject({
        viewersCount: 12,
        playersCount: 12,
        meanPlayedDurationInMinutes: minutes / 12,
        greaterDurationPlayerSurface: { playersCount: 4, durationInMinutes: 15 },
      });
      const played = overTime.filter(({ viewersCount }) => viewersCount > 0).map(({ date }) => date);
      expect(played).toEqual(['Feb 1', 'Feb 28', 'Mar 1', 'Mar 2']);
    });
  },
);

it('fills each gap of the year, and ignores days that are no part of it', () => {
  const now = new Date(2026, 4, 12, 9);
  const days = fillMissingDays(
    [
      makeDay('2026-05-05'),
      makeDay('2026-05-10'),
      makeDay('9999-01-01'),
      makeDay('0001-01-01'),
      makeDay('?'),
    ],
    now,
  );
  expect(days).toHaveLength(364);
  expect(days.slice(0, 8).map(({ date, players }) => [date.slice(-2), players!.d0Players])).toEqual([
    ['12', 0],
    ['11', 0],
    ['10', 100],
    ['09', 0],
    ['08', 0],
    ['07', 0],
    ['06', 0],
    ['05', 100],
  ]);
  // No leap day lies between: 365 days back would be 1 March 2024, so 364 end one day later.
  expect(toIsoDay(addDays(new Date(2025, 2, 1), -364))).toBe('2024-03-02');
});

it('sums the days of a week, and knows nothing of it that it does not know of each', () => {
  // These are the days at index 0 and 6, the two ends of the latest week.
  const days = fillMissingDays([makeDay('2026-05-04'), makeDay('2026-04-28', 50)], new Date(2026, 4, 4));
  // Index 9 and 10 fall into the week before. One day without players makes that week's players
  // null, and one without a duration makes its total null, while its sessions still add up to 3.
  days[9] = { ...days[9]!, players: null };
  days[10] = { ...days[10]!, sessions: { d0Sessions: 3 } };
  const [latest, before] = groupMetricsByWeek(days);
  expect(latest).toMatchObject({
    date: '2026-05-04',
    startDate: '2026-04-28',
    sessions: { d0Sessions: 150, d0SessionsDurationTotal: 12_000 },
    players: { d0Players: 150, d0PlayersBelow60s: 80 },
  });
  expect(before).toMatchObject({ sessions: { d0Sessions: 3, d0SessionsDurationTotal: null }, players: null });

  const year = getPeriodChartData(days, 'year', new Date(2026, 4, 4));
  // The 364 days make exactly 52 weeks.
  expect(year.overTime).toHaveLength(52);
  // The label follows the locale of the machine, so the pattern accepts the month before or after
  // the day.
  expect(year.overTime.at(-1)!.date).toMatch(/^\D*28\D*-\D*4\D*$/);
  expect(year.overview.viewersCount).toBe(150);
});

describe('the overview', () => {
  it('names the durations that say most about the players', () => {
    const { overview, overPlayedDuration } = buildChartData([makeDay('2026-05-04')]);
    // Of the 60 players half is 30. The first count above it after the one-minute mark is 60,
    // nearer than the next, 70, hence 3 minutes. Players times minutes are 60, 120, 150, 200 and
    // 150, so 10 minutes wins.
    expect(overview).toEqual({
      viewersCount: 100,
      playersCount: 60,
      bounceRatePercent: 40,
      meanPlayedDurationInMinutes: 1,
      nearestToMedianDuration: { playersCount: 40, playersPercent: 40, durationInMinutes: 3 },
      greaterDurationPlayerSurface: { playersCount: 20, playersPercent: 20, durationInMinutes: 10 },
    });
    expect(overPlayedDuration.map(({ playersCount }) => playersCount)).toEqual([100, 60, 40, 30, 20, 10]);
  });

  it.each([
    // Nearly everybody stays for longer than 15 minutes, or leaves in between.
    { below: [0, 0, 0, 0, 60], minutes: 15 },
    { below: [0, 0, 0, 0, 0], minutes: 1 },
    { below: [0, 60, 60, 90, 90], minutes: 5 },
  ])('finds the median of $below', ({ below, minutes }) => {
    // In the first case just the last count exceeds half, in the second none does, which falls
    // back to one minute. In the third, 60 and 60 are equally near to 50, and the later one is
    // taken.
    const { overview } = buildChartData([makeDay('2026-05-04', 100, below)]);
    expect(overview.nearestToMedianDuration.durationInMinutes).toBe(minutes);
  });

  it('takes shares of the days only of which it is known who left early', () => {
    const unmeasured = makeDay('2026-05-03', 300);
    // This day's 300 viewers still count as viewers but not in the shares: 40 of 100 left early,
    // not 40 of 400.
    unmeasured.players!.d0PlayersBelow60s = null;
    const { overview, overTime } = buildChartData([makeDay('2026-05-04'), unmeasured]);
    expect(overview).toMatchObject({ viewersCount: 400, playersCount: 60, bounceRatePercent: 40 });
    expect(overTime[0]).toMatchObject({ viewersCount: 300, playersCount: 0, bounceRatePercent: 0 });
  });

  it('is all zeros without players', () => {
    const { overview } = getPeriodChartData([], 'month', new Date());
    expect(overview).toMatchObject({ viewersCount: 0, bounceRatePercent: 0, meanPlayedDurationInMinutes: 0 });
  });
});
