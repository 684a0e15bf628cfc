/** What the creator of a game sets in its economy, and gives to players. */
import { randomUUID } from 'node:crypto';
import type {
  AirdropPayout,
  AirdropRequest,
  EconomyReward,
  EconomyValue,
  PeriodChoice,
} from '@editor/platform/economyRecords';
import type { economyEndpoints } from '@editor/platform/endpoints';
import { refuse } from '../handlers';
import { findPool, getBalance } from './chain';
import { awardPrizes, changePoints, choosePeriod, type Economy, getPlaces } from './economy';
import { getGame, getOwnGame } from './games';
import type { GameCall, PlatformHandlers } from './handlers';
import type { GameRecord, PlatformState } from './state';

/**
 * Amounts are decimal texts, because they can be larger than a number holds exactly. `'5'` passes;
 * `'0'`, `'05'`, `'1.5'` and the number 5 don't.
 */
const isAmount = (value: unknown): boolean => typeof value === 'string' && /^[1-9]\d*$/.test(value);
/**
 * An empty list passes, as for a leaderboard without prizes.
 */
const needAmounts = (...values: unknown[]) => {
  if (!values.every(isAmount)) refuse(400, 'bad_amount');
};

/** The economy, with the name that is in the path. */
function openEntry(call: GameCall & { path: { name: string } }): { economy: Economy; key: string } {
  // Ownership is checked before the name, so others are refused whatever name they send.
  const { economy } = getOwnGame(call);
  const key = call.path.name;
  // One small letter, then up to 31 small letters, digits or underscores.
  return /^[a-z][a-z0-9_]{0,31}$/.test(key) ? { economy, key } : refuse(400, 'bad_name');
}
const needValue = ({ values }: Economy, currency: unknown): EconomyValue =>
  values.find((value) => value.currency === currency) ?? refuse(400, 'no_value');

/** Replaces the item with that name, or adds it. */
function put<Item>(list: Item[], name: keyof Item, item: Item): void {
  // An item that is found is replaced in its place, so the order stays. For a new one in a list of
  // three, `splice(3, 1, item)` has nothing to remove and adds a fourth.
  const index = list.findIndex((each) => each[name] === item[name]);
  list.splice(index < 0 ? list.length : index, 1, item);
}

/** Players could withdraw what such a reward gives without end. */
const isUnlimited = ({ active, once, dailyCap }: EconomyReward) => active && !once && dailyCap === null;

/**
 * The most wallets that one airdrop may reach; one more is refused as a whole, not cut off.
 */
const mostRecipients = 1000;

/**
 * Finds the wallets for an airdrop as things are at this moment. The result can differ from one
 * call to the next, which is why sending compares it with the preview.
 */
function listRecipients({ economy, ...game }: GameRecord, request: AirdropRequest, state: PlatformState) {
  const { target } = request;
  // Players with a score may have no entry in `players` yet, so both sources count. The set
  // removes those found in both, or in several periods.
  const players = [
    ...new Set([
      ...economy.players.keys(),
      ...[...economy.scores.values()].flatMap((periods) =>
        [...periods.values()].flatMap((scores) => [...scores.keys()]),
      ),
    ]),
  ];
  switch (target.kind) {
    case 'list':
      // A wallet that is named twice gets the airdrop once.
      return [...new Set(target.wallets)];
    case 'leaderboard': {
      const board = economy.leaderboards.find((each) => each.board === target.board);
      if (!board) refuse(400, 'not_found');
      const period = choosePeriod(board, target.period, state.getTime());
      return getPlaces(economy, board, period)
        .slice(0, target.top)
        .map(({ player }) => player);
    }
    case 'players':
      return players;
    case 'holders': {
      const { address } = game.token ?? refuse(400, 'no_token');
      const chain = state.chains[game.network];
      // Looks among the game's players alone, on the network that the game uses now. Exactly
      // `atLeast` is enough.
      return players.filter((player) => getBalance(chain, player, address) >= BigInt(target.atLeast));
    }
  }
}

/**
 * Shared by the preview and the sending, so that both use the same checks and the same list. It
 * changes nothing.
 */
function previewAirdrop(game: GameRecord, request: AirdropRequest, state: PlatformState) {
  const value = needValue(game.economy, request.currency);
  needAmounts(request.amount);
  const recipients = listRecipients(game, request, state);
  if (recipients.length === 0) refuse(400, 'nobody');
  if (recipients.length > mostRecipients) refuse(400, 'too_many');
  const total = BigInt(request.amount) * BigInt(recipients.length);
  // Sorted, so the same wallets in another order have the same id. The copy keeps `recipients` as
  // it was, since `sort` works in place and a leaderboard's list starts with its best player.
  return { value, recipients, total, listId: [...recipients].sort().join() };
}

/**
 * For claimable values, which have a token and a rate. It compares what the airdrop could cost
 * with what the pool holds; an uncovered airdrop is reported, not refused.
 */
function getPayout(
  value: EconomyValue,
  total: bigint,
  game: GameRecord,
  state: PlatformState,
): AirdropPayout {
  const chain = state.chains[game.network];
  const pool = findPool(chain, game.id);
  // 3 players with 5 points each make a total of 15; at 2 units per point that is 30 units.
  const units = total * BigInt(value.unitsPerPoint!);
  // Without a pool the balance is 0, which covers no airdrop.
  const balance = pool ? getBalance(chain, pool.address, value.token) : 0n;
  return {
    token: value.token!,
    units: String(units),
    pool: pool !== undefined,
    covered: balance >= units,
    poolBalance: String(balance),
  };
}

export const creatorEconomyHandlers: PlatformHandlers<typeof economyEndpoints> = {
  'GET /v1/games/:gameId/economy'(call) {
    const { values, rewards, daily, quests, leaderboards } = getOwnGame(call).economy;
    return { values, rewards, daily, quests, leaderboards };
  },
  'PUT /v1/games/:gameId/values/:name'(call) {
    const { economy, key } = openEntry(call);
    // The name from the path comes after the spread, so it wins over a `currency` in the body.
    const value: EconomyValue = { ...call.body, currency: key };
    // The `'1'` just lets a missing limit pass the check. It isn't stored.
    if (value.claimable) needAmounts(value.unitsPerPoint, value.maxPointsPerVoucher ?? '1');
    // Making a value claimable affects the rewards that already pay in it. Saving a reward checks
    // the same rule from the other side, so the order of the two calls doesn't matter.
    if (value.claimable && economy.rewards.some((reward) => reward.currency === key && isUnlimited(reward)))
      refuse(400, 'needs_limit');
    put(economy.values, 'currency', value);
  },
  'PUT /v1/games/:gameId/rewards/:name'(call) {
    const { economy, key } = openEntry(call);
    const reward = { ...call.body, event: key };
    needAmounts(reward.amount, reward.dailyCap ?? '1');
    // An unknown currency is refused here too, by `needValue`.
    if (needValue(economy, reward.currency).claimable && isUnlimited(reward)) refuse(400, 'needs_limit');
    put(economy.rewards, 'event', reward);
  },
  'PUT /v1/games/:gameId/daily'(call) {
    const { economy } = getOwnGame(call);
    const daily = call.body;
    needValue(economy, daily.currency);
    needAmounts(...daily.amounts);
    // There is one daily reward per game, so it is replaced as a whole.
    economy.daily = daily;
  },
  'PUT /v1/games/:gameId/quests/:name'(call) {
    const { economy, key } = openEntry(call);
    const quest = { ...call.body, quest: key };
    needValue(economy, quest.currency);
    needAmounts(quest.amount);
    put(economy.quests, 'quest', quest);
  },
  'PUT /v1/games/:gameId/leaderboards/:name'(call) {
    const { economy, key } = openEntry(call);
    const board = { ...call.body, board: key };
    // A board without prizes may leave its currency null.
    if (board.prizes.length > 0) needValue(economy, board.prizeCurrency);
    needAmounts(...board.prizes);
    const known = economy.leaderboards.find((each) => each.board === key);
    // A board keeps the period that it was first saved with. Its other settings can change.
    if (known && known.period !== board.period) refuse(409, 'other_period');
    // Must come before the new board is stored: days that are over are settled with the prizes
    // that they had.
    awardPrizes(economy, call.state.getTime());
    put(economy.leaderboards, 'board', board);
  },
  'GET /v1/games/:gameId/leaderboards/:name'(call) {
    const { economy } = getGame(call);
    const time = call.state.getTime();
    // Reading also gives the prizes that are due, so a player's points can change by this request.
    awardPrizes(economy, time);
    const board = economy.leaderboards.find((each) => each.board === call.path.name);
    if (!board) refuse(404, 'not_found');
    const period = choosePeriod(board, call.query.period as PeriodChoice, time);
    return { top: getPlaces(economy, board, period).slice(0, Number(call.query.limit ?? 10)) };
  },

  'GET /v1/games/:gameId/airdrops': (call) => ({
    airdrops: [...getOwnGame(call).economy.airdrops.values()].reverse(),
  }),
  'POST /v1/games/:gameId/airdrops/preview'(call) {
    const game = getOwnGame(call);
    const request = call.body;
    const { value, recipients, total, listId } = previewAirdrop(game, request, call.state);
    return {
      currency: request.currency,
      amount: request.amount,
      recipients: recipients.length,
      total: String(total),
      listId,
      sample: recipients.slice(0, 3),
      ...(value.claimable && { payout: getPayout(value, total, game, call.state) }),
    };
  },
  'POST /v1/games/:gameId/airdrops'(call) {
    const game = getOwnGame(call);
    const { economy } = game;
    const { currency, amount, target, idempotencyKey, expect, note } = call.body;
    // Looked up before anything is counted again. A repeated request gets the first record, even
    // when the list has changed since, and nobody is paid twice.
    const known = economy.airdrops.get(idempotencyKey);
    if (known) return known;
    // The list is made anew, because players may have joined or scored since the preview.
    const { recipients, total, listId } = previewAirdrop(game, { currency, amount, target }, call.state);
    const isExpected =
      expect.listId === listId && expect.total === String(total) && expect.recipients === recipients.length;
    // Refused before the first change of points, so a list that differs pays nobody.
    if (!isExpected) refuse(409, 'list_changed');
    for (const wallet of recipients) changePoints(economy, wallet, currency, BigInt(amount), 'airdrop');
    // The wallets of a list aren't kept in the record, just their number; fields that the kind of
    // target doesn't have stay undefined.
    const { kind, board, top } = target as { kind: string; board?: string; top?: number };
    const record = {
      id: randomUUID(),
      createdAt: new Date(call.state.getTime()).toISOString(),
      currency,
      amount,
      recipients: recipients.length,
      target: { kind, board, top },
      note,
    };
    // Nothing is awaited between the lookup of the key and this line, so a second request with it
    // can't run in between.
    economy.airdrops.set(idempotencyKey, record);
    return record;
  },
};
