/*
 * Pins the exact wording and arithmetic of the economy panel's texts, from parsing what a creator
 * types to the sentences shown on screen. Amounts travel as strings of digits, so the expected
 * values include numbers past 2^53, which a JavaScript number would round. The tests go from the
 * amount and name helpers to the one-line descriptions, and end with the summary that combines
 * rewards, daily gifts and quests. The shared reward further down is the base that later tests
 * spread and change one field at a time.
 */
import type { EconomyReward, EconomyValue, GameEconomy } from '@editor/platform/economyRecords';
import { expect, test } from 'vitest';
import {
  formatBpsAsPercent,
  formatTokenUnits,
  parsePercentAsBps,
  parseTokenAmount,
  parseWholeNumber,
  parseWholeNumberList,
} from './amounts';
import { describeValueLimits } from './describeValueLimits';
import { describeLeaderboard, describeReward } from './economyTexts';
import { toNameKey } from './nameKeys';
import { describePoolToken, listPoolWarnings } from './pool/poolTexts';

test('amounts are exact to the last digit, and nothing else is taken for one', () => {
  // Thirty digits, far beyond what a number holds exactly, so a detour through Number would change
  // the result.
  const huge = '123456789012345678901234567890';
  expect(['7', ' 007 ', huge, '0', '-1', '1.5', '1e3', ''].map(parseWholeNumber)).toEqual([
    ...['7', '7', huge],
    ...[null, null, null, null, null],
  ]);
  // The second argument is the most entries a list may have. One bad entry, an empty one included,
  // makes the whole list null rather than shortening it.
  expect(['10, 20,50', '1,,2', '0', '', '1,2,3,4'].map((text) => parseWholeNumberList(text, 3))).toEqual([
    ['10', '20', '50'],
    ...[null, null, null, null],
  ]);
  // With 9 decimals, 0.5 is 500000000 units. The last pair lies above 2^53 and ends in 1, so lost
  // precision would show.
  const amounts = { '0.5': '500000000', '.000000001': '1', '9007199254.740993001': '9007199254740993001' };
  for (const [text, units] of Object.entries(amounts)) {
    expect(parseTokenAmount(text, 9)).toBe(units);
    // Formatting with as many fraction digits as the token has decimals must lose nothing, so the
    // units survive the round trip.
    expect(parseTokenAmount(formatTokenUnits(units, 9, 9), 9)).toBe(units);
  }
  // Zero is refused here, as is a tenth decimal for a token that has 9. "1,250" is refused because
  // its comma could mark thousands or decimals.
  expect(
    ['0', '0.0', '.', '-1', '1,250', '1,250,5', '0.0000000001'].map((text) => parseTokenAmount(text, 9)),
  ).toEqual(Array(7).fill(null));
  // A comma counts as the decimal sign where it can't be read as a thousands separator: "1,25"
  // with 3 decimals is 1250 units.
  expect(['0,5', ',125', '1,25'].map((text) => parseTokenAmount(text, 3))).toEqual(['500', '125', '1250']);
  // Extra digits are cut off, not rounded up to 2. One unit would vanish at 8 digits, so it is
  // written in full instead of as 0.
  expect(['1999999999', '1', '0'].map((units) => formatTokenUnits(units, 9, 8))).toEqual([
    '1.99999999',
    '0.000000001',
    '0',
  ]);
  // A platform can answer anything.
  for (const decimals of [1e9, -1])
    for (const read of [formatTokenUnits, parseTokenAmount])
      expect(() => read('1', decimals, 8)).toThrow('decimals');
  // One percent is 100 basis points, so two decimals are the finest step: 12.5 gives 1250, while
  // 1.234 is null.
  expect(['70', '12.5', '0', '1.234', 'x'].map(parsePercentAsBps)).toEqual([7000, 1250, 0, null, null]);
  expect([7000, 1250, 5].map(formatBpsAsPercent)).toEqual(['70', '12.5', '0.05']);
});

test('what creators type becomes a name that events can use', () => {
  // The third name is cut at 32 characters, which leaves a trailing underscore that is then
  // dropped. Each Cyrillic letter becomes "u" and its code point in hex; "!" leaves nothing.
  const names = ['Level  Done ', 'Münzen', 'Pick up 25 coins, then go to the exit!', 'монеты', '1up', '!'];
  expect(names.map(toNameKey)).toEqual([
    'level_done',
    'munzen',
    'pick_up_25_coins_then_go_to_the',
    'u43cu43eu43du435u442u44b',
    '1up',
    '',
  ]);
});

const reward: EconomyReward = {
  event: 'done',
  currency: 'gold_coins',
  amount: '5',
  dailyCap: null,
  cooldownSeconds: 0,
  once: false,
  active: true,
};

test('a reward and a leaderboard are told in one line', () => {
  // 90 seconds is no whole number of minutes and stays in seconds; 90000 is 25 whole hours but no
  // whole number of days.
  const waits = { 1: '1 second', 90: '90 seconds', 7200: '2 hours', 90000: '25 hours', 86400: '1 day' };
  for (const [seconds, text] of Object.entries(waits))
    expect(describeReward({ ...reward, cooldownSeconds: Number(seconds) })).toBe(
      `5 gold coins · ${text} between two`,
    );
  expect(describeReward(reward)).toBe('5 gold coins · no limit');
  // Thirteen prizes reach 11th, 12th and 13th, which don't follow the endings of 1st, 2nd and 3rd.
  const prizes = Array.from({ length: 13 }, () => '1000');
  const board = {
    title: 'Best',
    period: 'weekly',
    higherIsBetter: false,
    maxScore: null,
    active: true,
  } as const;
  expect(describeLeaderboard({ ...board, prizes, prizeCurrency: 'coins' })).toMatch(
    /^Starts again every week · the lowest score wins · prizes: 1st 1,000 · 2nd .*11th .*12th .*13th 1,000 coins \(13,000 a week in all\)$/,
  );
});

test('a reward pool tells how long it lasts, and what players would miss', () => {
  const pool = { token: 'coin', symbol: 'SOL', decimals: 9, maxPerVoucher: '3000000000' };
  const holding = { ...pool, balance: '10000000000', paidLast7Days: '20000000000' };
  // 20 SOL in 7 days is about 2.86 a day, so 10 SOL last 3.5 days, told as 3.
  expect(describePoolToken(holding)).toBe(
    'Holds 10 SOL; pays at most 3 SOL in one withdrawal; paid 20 SOL in the last 7 days (at that pace it lasts about 3 days).',
  );
  // A balance of null means it was not read, which differs from zero. Without a balance and
  // payments there is no pace to tell.
  expect(describePoolToken({ ...holding, balance: null, paidLast7Days: '0' })).toBe(
    'Holds not read; pays at most 3 SOL in one withdrawal; paid 0 SOL in the last 7 days.',
  );
  const value = { currency: 'gems', claimable: true, token: 'coin', unitsPerPoint: '1' };
  const warn = (maxPointsPerVoucher: string) =>
    listPoolWarnings(holding, [{ ...value, maxPointsPerVoucher }]).map((text) => text.slice(0, 60));
  expect(warn('3000000000')).toEqual([]);
  // One point pays one unit, so this limit asks for a single unit more than the pool's 3000000000.
  // Equal limits, one line above, give no warning.
  expect(warn('3000000001')).toEqual(['Gems: one withdrawal may hold 3,000,000,001 (3.000000001 SOL']);
  expect(listPoolWarnings({ ...holding, balance: '0', maxPerVoucher: '0' }, [])).toHaveLength(2);
});

test('the summary of a value tells what one player can get, exactly', () => {
  const value: EconomyValue = {
    currency: 'gold_coins',
    claimable: true,
    token: 'coin',
    unitsPerPoint: '1000000',
    maxPointsPerVoucher: null,
  };
  const asset = { address: 'coin', symbol: 'SOL', decimals: 9, what: 'coin' } as const;
  const describe = (economy: Partial<GameEconomy>) =>
    describeValueLimits(value, { values: [value], rewards: [], daily: null, ...economy }, [asset]);
  const oneOf = (changes: Partial<EconomyReward>) => describe({ rewards: [{ ...reward, ...changes }] });
  expect(describe({})).toBe('Nothing gives gold coins yet.');
  // A day has 24 waits of 3600 seconds, so 24 × 5 = 120 coins; at 1000000 units each that is
  // 120000000 units, or 0.12 SOL.
  expect(oneOf({ cooldownSeconds: 3600 })).toBe(
    'One player can get at most 120 gold coins a day (worth 0.12 SOL).',
  );
  // 86400 / 7 is about 12342.9. The part counts as one more reward, so 12343 × 5 = 61715: the text
  // gives an upper bound.
  expect(oneOf({ cooldownSeconds: 7 })).toMatch('61,715 gold coins a day');
  // The cap counts coins, not rewards, and wins over the cooldown because it is lower.
  expect(oneOf({ cooldownSeconds: 7, dailyCap: '9' })).toMatch('9 gold coins a day');
  expect(oneOf({ active: false })).toMatch('Nothing gives');
  // A reward without cap or cooldown makes the whole value unlimited, whatever the one-time reward
  // adds.
  expect(describe({ rewards: [reward, { ...reward, once: true }] })).toMatch(/^No limit/);
  const quest = {
    quest: 'q',
    title: 'Q',
    event: 'done',
    target: 3,
    currency: 'gold_coins',
    active: true,
  } as const;
  const whole = describe({
    rewards: [{ ...reward, once: true, amount: '9007199254740993' }],
    daily: { currency: 'gold_coins', amounts: ['10', '50', '20'], afterLast: 'restart', active: true },
    quests: [{ ...quest, repeat: 'daily', amount: '7' }],
  });
  // The best daily gift is 50 and the daily quest adds 7, hence 57. The one-time amount is 2^53 +
  // 1 and must keep its last digit.
  expect(whole).toMatch('57 gold coins a day (worth 0.057 SOL), plus 9,007,199,254,740,993 once');
});
