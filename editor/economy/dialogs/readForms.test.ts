/*
 * Checks the rules by which form texts become request bodies, without rendering a dialog. Each
 * test starts from a form and varies single fields, then looks at whether a body comes back and
 * what is in it. The cases sit on both sides of a limit, so moving a limit by one makes a test
 * fail.
 */
import type { EconomyValue } from '@editor/platform/economyRecords';
import { expect, test } from 'vitest';
import { buildAirdropRequest, parseWalletList } from '../airdrops/buildAirdropRequest';
import { readLeaderboardForm, readQuestForm, readRewardForm, readValueForm } from './readForms';

/**
 * The two differ in claimable, which decides whether a reward needs a daily limit.
 */
const gems: EconomyValue = { currency: 'gems', claimable: true };
const keys: EconomyValue = { currency: 'keys', claimable: false };

test('a reward that players can withdraw needs a limit per player', () => {
  const form = { currency: 'gems', amount: '5', cap: '', cooldown: '', once: false, active: true };
  const canSave = (changes: Partial<typeof form>) =>
    readRewardForm({ ...form, ...changes }, [gems, keys]).body !== null;
  // In order: no limit at all, a cooldown alone, a cap of 4 below the amount of 5, a cap of zero,
  // and no amount.
  expect([{}, { cooldown: '60' }, { cap: '4' }, { cap: '0' }, { amount: '' }].map(canSave)).toEqual(
    Array(5).fill(false),
  );
  // Each of these is enough by itself: a cap equal to the amount, a reward given once, an inactive
  // one, and a value that cannot be withdrawn.
  const limited = [{ cap: '5' }, { once: true }, { active: false }, { currency: 'keys' }];
  expect(limited.map(canSave)).toEqual(Array(4).fill(true));
  // 2592000 is the last accepted second. 00000001 fails although it equals one, because the text
  // may have seven digits at most.
  const cooldowns = ['2592000', '0', '2592001', '00000001', '1.5'];
  expect(cooldowns.map((cooldown) => canSave({ cap: '5', cooldown }))).toEqual([
    ...[true, true],
    ...[false, false, false],
  ]);
});

test('a value that players can withdraw needs a rate in its own token', () => {
  const assets = [{ address: 'coin', symbol: 'SOL', decimals: 2, what: 'coin' }] as const;
  const read = (rate: string, limit = '', token = 'coin') =>
    readValueForm({ claimable: true, token, rate, limit }, assets);
  // With two decimals 0.05 becomes 5 units, and the empty limit becomes null.
  expect(read('0.05').body).toEqual({
    claimable: true,
    token: 'coin',
    unitsPerPoint: '5',
    maxPointsPerVoucher: null,
  });
  // An empty rate, a third decimal, a limit that is no number, and a token outside the list.
  expect([read(''), read('0.005'), read('1', 'x'), read('1', '', 'other')].map(({ body }) => body)).toEqual(
    Array(4).fill(null),
  );
});

test('a quest has a target that can be reached, and a leaderboard prizes that can be given', () => {
  const quest = {
    title: ' Run ',
    event: 'Lap done',
    currency: 'keys',
    repeat: 'once',
    active: true,
  } as const;
  const readQuest = (target: string) => readQuestForm({ ...quest, target, amount: '1' }).body;
  expect(readQuest('1000000000')).toMatchObject({ title: 'Run', event: 'lap_done', target: 1e9 });
  expect(['1000000001', '0', ''].map(readQuest)).toEqual([null, null, null]);

  const board = { title: 'Best', order: 'higher', currency: 'keys', active: true } as const;
  const readBoard = (period: 'daily' | 'all_time', prizes: string, maxScore = '') =>
    readLeaderboardForm({ ...board, period, prizes, maxScore }).body;
  expect(readBoard('daily', '5, 3', '9007199254740991')).toMatchObject({
    prizes: ['5', '3'],
    prizeCurrency: 'keys',
    maxScore: 9007199254740991,
  });
  // Without prizes the chosen currency is dropped, so an endless leaderboard is fine.
  expect(readBoard('all_time', '')).toMatchObject({ prizes: [], prizeCurrency: null, maxScore: null });
  // Prizes on a board that never ends, a trailing comma, and a score one above the largest safe
  // integer.
  const refused = [
    readBoard('all_time', '5'),
    readBoard('daily', '5,'),
    readBoard('daily', '', '9007199254740992'),
  ];
  expect(refused).toEqual([null, null, null]);
});

test('an airdrop reaches each wallet once, and nobody by mistake', () => {
  // Makes distinct addresses of 32 characters. Zero is not in the base58 alphabet, hence the A: 10
  // becomes thirty times B followed by 1A.
  const address = (index: number) => String(index).replaceAll('0', 'A').padStart(32, 'B');
  expect(parseWalletList(`${address(1)}, ${address(2)}\n${address(1)}\nBob`)).toEqual({
    wallets: [address(1), address(2)],
    invalid: ['Bob'],
    repeated: 1,
  });
  const form = { amount: '5', currency: 'keys', board: 'best', period: 'previous', atLeast: '0.5' } as const;
  // The text serves as both the wallet list and the number of top places; the kind decides which
  // one counts.
  const build = (kind: 'list' | 'leaderboard' | 'holders', text = '', decimals: number | null = null) =>
    buildAirdropRequest({ ...form, kind, wallets: text, top: text }, decimals)?.target;
  const many = Array.from({ length: 1001 }, (_, index) => address(index));
  // Leaving out the first of 1001 wallets gives exactly 1000, which is still accepted.
  expect(build('list', many.slice(1).join())).toMatchObject({ kind: 'list' });
  expect([build('list', many.join()), build('list', 'Bob'), build('list')]).toEqual(Array(3).fill(undefined));
  expect(['100', '101', '0', 'x'].map((top) => build('leaderboard', top) !== undefined)).toEqual([
    ...[true, false, false, false],
  ]);
  // Without known decimals the minimum of 0.5 cannot be converted; with one decimal it is 5 units.
  expect([build('holders'), build('holders', '', 1)]).toEqual([undefined, { kind: 'holders', atLeast: '5' }]);
});
