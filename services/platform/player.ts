/** What games ask for in the name of their players. A game can say what happened, never what that gives. */
import { randomUUID } from 'node:crypto';
import type * as Records from '@runtime/Extensions/Blockchain/editor/records';
import { refuse } from '../handlers';
import { findPool, getBalance, platformSigner, quoteSwap, send, settle } from './chain';
import {
  awardPrizes,
  changePoints,
  choosePeriod,
  type Economy,
  getDay,
  getPeriod,
  getPlaces,
  getPlayer,
  getPoints,
} from './economy';
import { getGame } from './games';
import type { GameCall, PlatformHandlers } from './handlers';
import { needTransactions } from './pools';
import { isSignedBy } from './signatures';
import type { GameRecord, PlatformState } from './state';
import { nativeCoin, type Operation, prepareTransaction } from './transactions';

/**
 * What openPlayer adds to a call. Code that takes a PlayerCall can rely on the token having been
 * checked and on prizes and old withdrawals having been dealt with.
 */
interface Player {
  game: GameRecord;
  economy: Economy;
  wallet: string;
  now: number;
}
type PlayerCall = GameCall & Player;
type WithBody<Route extends Records.GameRoute> = { body: Records.GameRequest<Route> };

/** The endpoints of games, with the whole path. */
type PlayerEndpoints = {
  /**
   * Puts the common prefix into each route: "GET /player/state" becomes "GET
   * /v1/games/:gameId/player/state". The chain-config route is left out because gameHandlers
   * answers it.
   */
  [Route in Exclude<Records.GameRoute, 'GET /chain-config'> as Route extends `${infer Method} ${infer Path}`
    ? `${Method} /v1/games/:gameId${Path}`
    : never]: Records.GameEndpoints[Route];
};

/** Refuses whoever has no token of this very game. */
function openPlayer<Call extends GameCall>(call: Call): Call & Player {
  const { token, state } = call;
  const game = getGame(call);
  const player = state.players.get(token);
  // An unknown token gives undefined here, which differs from the id as well, so it is refused
  // just like a token of another game.
  if (player?.gameId !== game.id) refuse(401, 'signed_out');
  // Read once and handed on, so a handler that asks for the day several times gets the same day
  // even around midnight.
  const now = state.getTime();
  // Prizes and overdue withdrawals are handled when a player calls, before the handler reads any
  // points. Otherwise it could refuse a player whose points were about to arrive.
  awardPrizes(game.economy, now);
  settleClaims(game, state);
  return { ...call, game, economy: game.economy, wallet: player.wallet, now };
}

/** For calls that give or take something: a repeated one gets the same answer, and does nothing more. */
const once =
  <Call extends GameCall & { body: { key: string } }, Answer>(handle: (call: Call & Player) => Answer) =>
  (call: Call): Answer => {
    const player = openPlayer(call);
    const { answers } = player.economy;
    // The wallet is part of the key, so two players can send the same one. The endpoint isn't part
    // of it: a key stands for one action among all endpoints that use once.
    const key = `${player.wallet}/${call.body.key ?? refuse(400, 'bad_request')}`;
    // A refusal leaves handle before anything is stored, so the same key can be tried again later.
    // A stored answer is returned as it was, with the player's state of that time.
    if (!answers.has(key)) answers.set(key, handle(player));
    return answers.get(key) as Answer;
  };

/**
 * Amounts come as strings of digits without a leading zero: "25" passes, while "0", "025", "-5",
 * "2.5" and the number 25 are refused. Callers rely on the result being at least 1.
 */
const needAmount = (digits: unknown): bigint =>
  typeof digits === 'string' && /^[1-9]\d*$/.test(digits) ? BigInt(digits) : refuse(400, 'bad_amount');

// --- Rewards, quests, the daily reward

/** How many days in a row the next daily reward counts, from 0. */
function getNextRow({ economy, wallet, now }: PlayerCall): number {
  const { daily } = getPlayer(economy, wallet);
  // With a reward taken on day 100 in row 2, day 101 gives row 3. On day 102 the chain is broken,
  // and it starts at 0 again.
  return daily?.day === getDay(now) - 1 ? daily.row + 1 : 0;
}
function getNextDailyAmount(call: PlayerCall): string {
  const { amounts, afterLast } = call.economy.daily!;
  const row = getNextRow(call);
  // With the amounts 10, 20 and 50, row 4 gives 20 on "restart" (4 % 3 = 1), and otherwise stays
  // at the last one, 50.
  return amounts[afterLast === 'restart' ? row % amounts.length : Math.min(row, amounts.length - 1)]!;
}

/** Quests that come back every day begin anew. */
function getQuestState({ economy, wallet, now }: PlayerCall, quest: Economy['quests'][number]) {
  const day = getDay(now);
  const known = getPlayer(economy, wallet).quests.get(quest.quest);
  // The fresh state is just returned, not stored; giveReward stores it when an event counts.
  // Quests that can be done once ignore the day, so their count goes on over several days.
  return known && (quest.repeat === 'once' || known.day === day) ? known : { day, count: 0, isDone: false };
}

/** Returns how much of a reward the player gets now. */
function getRewardAmount({ economy, wallet, now }: PlayerCall, reward: Economy['rewards'][number]): bigint {
  const given = getPlayer(economy, wallet).rewards.get(reward.event);
  if (!reward.active || (reward.once && given)) return 0n;
  // The wait runs from the last time that points were given, and its last moment already counts as
  // over: with 60 seconds, a reward given at 1,000 is possible again from 61,000 on.
  if (given && now < given.lastAt + reward.cooldownSeconds * 1000) return 0n;
  const amount = BigInt(reward.amount);
  if (reward.dailyCap === null) return amount;
  // What was given on an earlier day counts as 0, so the limit starts anew at midnight UTC without
  // anything being reset.
  const left = BigInt(reward.dailyCap) - (given?.day === getDay(now) ? given.givenThatDay : 0n);
  // The creator can have lowered the limit since.
  if (left <= 0n) return 0n;
  // The last reward before the limit can be a part: with an amount of 30, a limit of 100 and 90
  // given today, the player gets 10.
  return left < amount ? left : amount;
}

function giveReward(call: PlayerCall & WithBody<'POST /player/events'>): Omit<Records.GivenReward, 'player'> {
  const { economy, wallet, now, body } = call;
  const reward = economy.rewards.find(({ event }) => event === body.event);
  // Quests also count events that have no reward of their own.
  if (!reward && !economy.quests.some(({ event }) => event === body.event)) refuse(404, 'no_event');
  const player = getPlayer(economy, wallet);
  const amount = reward ? getRewardAmount(call, reward) : 0n;
  // When nothing is given, the record stays untouched, so events sent during the wait don't make
  // it longer.
  if (reward && amount > 0n) {
    changePoints(economy, wallet, reward.currency, amount, `reward ${reward.event}`);
    const before = player.rewards.get(reward.event);
    const day = getDay(now);
    player.rewards.set(reward.event, {
      times: (before?.times ?? 0) + 1,
      lastAt: now,
      day,
      givenThatDay: (before?.day === day ? before.givenThatDay : 0n) + amount,
    });
  }
  // The filter also does the work: it counts the event for each matching quest, pays those that
  // reach their target and keeps these for the answer. Quests move on even when the reward itself
  // gave 0.
  const completed = economy.quests.filter((quest) => {
    if (!quest.active || quest.event !== body.event) return false;
    const own = getQuestState(call, quest);
    if (own.isDone) return false;
    const count = own.count + 1;
    // With a target of 3, the third event pays. A fourth one stops at isDone above, so a quest
    // pays once, or once a day if it repeats.
    const isDone = count >= quest.target;
    player.quests.set(quest.quest, { day: getDay(now), count, isDone });
    if (isDone) changePoints(economy, wallet, quest.currency, BigInt(quest.amount), `quest ${quest.quest}`);
    return isDone;
  });
  return { amount: String(amount), completed: completed.map(({ quest, title }) => ({ quest, title })) };
}

/**
 * Handlers call this after their changes, so that the answer shows the new points. Amounts are
 * strings because JSON has no bigint.
 */
function describePlayer(call: PlayerCall): Records.PlayerState {
  const { economy, wallet, now } = call;
  const { daily } = economy;
  return {
    values: economy.values.map(({ currency, claimable }) => ({
      currency,
      claimable,
      amount: String(getPoints(economy, wallet, currency)),
    })),
    quests: economy.quests
      .filter(({ active }) => active)
      .map((quest) => {
        const { count, isDone } = getQuestState(call, quest);
        return { quest: quest.quest, title: quest.title, target: quest.target, count, isDone };
      }),
    daily: daily?.active
      ? {
          isReady: getPlayer(economy, wallet).daily?.day !== getDay(now),
          currency: daily.currency,
          amount: getNextDailyAmount(call),
        }
      : null,
    leaderboards: economy.leaderboards
      .filter(({ active }) => active)
      .map(({ board, title }) => ({ board, title })),
  };
}

// --- Withdrawals and payments

/** In milliseconds, for the player to confirm a withdrawal. */
const claimLifetime = 5 * 60_000;

/** Forgets the withdrawals that were paid. Players get the points of those back that they haven't confirmed in time. */
function settleClaims(game: GameRecord, state: PlatformState): void {
  // All chains, not just that of the game: a claim stays with the network it was made on, even
  // when the creator has switched since.
  for (const chain of Object.values(state.chains)) settle(chain);
  const { economy } = game;
  economy.claims = economy.claims.filter((claim) => {
    const chain = state.chains[claim.network];
    // A function, because the answer can change within this pass: it is asked again after the
    // cancellation was sent.
    const findPayout = () => findPool(chain, game.id)?.payouts.find(({ voucher }) => voucher === claim.id);
    const pool = findPool(chain, game.id);
    // A claim is cancelled when its pool exists, has no payout for it yet, and the time is over.
    // This needs no signature of the player, as the platform is the one signer.
    if (pool && !findPayout() && state.getTime() > claim.endsAt) {
      // From then on, the transaction that the player has can't pay any more.
      const cancelling = prepareTransaction(
        {
          signers: [platformSigner.address],
          memo: `Cancel the withdrawal ${claim.id}`,
          operations: [{ do: 'cancel', pool: pool.address, voucher: claim.id }],
        },
        [platformSigner],
      );
      send(chain, Buffer.from(cancelling, 'base64'));
    }
    const payout = findPayout();
    // Without a payout the claim stays open, and its points stay taken.
    if (!payout) return true;
    // An amount of 0 marks a cancelled voucher, and the points go back. After a real payout they
    // don't. Either way the claim leaves the list in the same pass, so the points can't come back
    // twice.
    if (payout.amount === 0n)
      changePoints(economy, claim.wallet, claim.currency, claim.points, 'withdrawal not confirmed');
    return false;
  });
}

/** What a wallet shows names the game, and what the transaction is for. */
const prepare = (game: GameRecord, player: string, purpose: string, operations: Operation[]): string =>
  prepareTransaction(
    {
      signers: [player, platformSigner.address],
      memo: `The game "${game.name}" asks you to confirm: ${purpose}`,
      operations,
    },
    [platformSigner],
  );

/**
 * Takes the points at once and keeps them in a claim, while the player still has to confirm the
 * transaction. settleClaims later ends the claim, or gives the points back.
 */
function claimValue(call: PlayerCall & WithBody<'POST /player/claims'>): Records.PreparedPayment {
  const { game, economy, wallet, now, body, state } = call;
  needTransactions(call, game);
  const value = economy.values.find(({ currency }) => currency === body.currency);
  if (!value) refuse(404, 'no_value');
  const { currency, token, unitsPerPoint, maxPointsPerVoucher } = value;
  if (!value.claimable || !token || !unitsPerPoint) refuse(403, 'not_withdrawable');
  const pool = findPool(state.chains[game.network], game.id) ?? refuse(409, 'no_pool');

  const { network } = game;
  // Asking again while a claim is open prepares a transaction for the same voucher, with the first
  // amount and the first deadline; a new amount in the body is ignored. So the points are taken
  // once.
  let claim = economy.claims.find(
    (each) => each.wallet === wallet && each.currency === currency && each.network === network,
  );
  if (!claim) {
    const most = maxPointsPerVoucher ? BigInt(maxPointsPerVoucher) : null;
    const all = getPoints(economy, wallet, currency);
    // Without an amount, the player withdraws everything up to the limit: of 500 points with a
    // limit of 200 it is 200, of 50 points it is 50.
    const points = body.amount ? needAmount(body.amount) : most && most < all ? most : all;
    if (points === 0n) refuse(409, 'too_little');
    if (most && points > most) refuse(409, 'too_much');
    const units = points * BigInt(unitsPerPoint);
    // A token that the pool has no limit for counts as limit 0, which closes it for withdrawals.
    // Units equal to the limit still pass.
    if (pool.isPaused || units > (pool.limits.get(token) ?? 0n)) refuse(409, 'pool_closed');
    if (units > getBalance(state.chains[game.network], pool.address, token)) refuse(409, 'pool_empty');
    // The first change in this function, after the other checks: a refusal further down would
    // leave the player without points and without a claim. Asking for more points than there are
    // fails here and changes nothing.
    if (!changePoints(economy, wallet, currency, -points, 'withdrawal')) refuse(409, 'too_little');
    claim = {
      id: randomUUID(),
      network,
      wallet,
      currency,
      points,
      units,
      token,
      endsAt: now + claimLifetime,
    };
    economy.claims.push(claim);
  }
  const { id, points, units } = claim;
  // Token and units come from the claim and not from the value, whose rate or token the creator
  // can have changed since.
  const transaction = prepare(game, wallet, `withdraw ${points} ${currency} to your wallet`, [
    { do: 'pay out', pool: pool.address, token: claim.token, amount: String(units), to: wallet, voucher: id },
  ]);
  return { id, transaction };
}

/** The pool of the game decides who gets which part of a sale. */
function splitPayment(game: GameRecord, state: PlatformState, from: string, token: string, price: bigint) {
  const pool = findPool(state.chains[game.network], game.id);
  // Parts are counted in ten-thousandths and rounded down, and the creator gets what remains, so
  // that the sum is exactly the price. For 999 with 500 and 100 bps, the pool gets 49, 9 are burnt
  // and 941 go to the creator.
  const share = (bps: number) => (price * BigInt(bps)) / 10_000n;
  const [forPool, burnt] = pool ? [share(pool.poolBps), share(pool.burnBps)] : [0n, 0n];
  const parts: [to: string, amount: bigint][] = [
    [game.creator, price - forPool - burnt],
    [pool?.address ?? '', forPool],
    [nativeCoin, burnt],
  ];
  // Parts of 0 are dropped. Without a pool this matters, since its part then has no address to go
  // to.
  return parts
    .filter(([, amount]) => amount > 0n)
    .map(([to, amount]): Operation => ({ do: 'transfer', token, from, to, amount: String(amount) }));
}

function buyItem(call: PlayerCall & WithBody<'POST /player/purchases'>): Records.PreparedPayment {
  const { game, economy, wallet, body, state } = call;
  needTransactions(call, game);
  const prices = economy.items.get(body.item) ?? refuse(404, 'no_item');
  const token = String(body.mint || nativeCoin);
  const price = prices.get(token) ?? refuse(409, 'other_token');
  // The creator can have raised the price since the player saw it. A lower one passes, and the
  // player pays the current price, not the maximum.
  if (price > needAmount(body.maxPrice)) refuse(409, 'too_expensive');
  // The chain does only one of all transactions with the same reference.
  const item = body.item;
  // An unpaid purchase of the same item with the same token keeps its id, so several prepared
  // transactions share one reference. getPaymentStatus removes the entry once it is paid, and the
  // next purchase gets a new id.
  const known = economy.purchases.find(
    (each) => each.wallet === wallet && each.item === item && each.token === token,
  );
  const id = known?.id ?? randomUUID();
  if (!known) economy.purchases.push({ id, wallet, item, token });
  const transaction = prepare(game, wallet, `buy "${item}"`, [
    ...splitPayment(game, state, wallet, token, price),
    { do: 'refer', reference: id },
  ]);
  return { id, transaction };
}

/**
 * The id can be that of a purchase or of a withdrawal: purchases are found by their reference on
 * the chain, withdrawals by their voucher in the pool. An id that neither knows is "waiting".
 */
function getPaymentStatus({ game, economy, state }: PlayerCall, id: string): Records.PaymentStatus['status'] {
  const chain = state.chains[game.network];
  settle(chain);
  if (chain.references.has(id)) {
    economy.purchases = economy.purchases.filter((purchase) => purchase.id !== id);
    return 'done';
  }
  const payout = findPool(chain, game.id)?.payouts.find(({ voucher }) => voucher === id);
  if (!payout) return 'waiting';
  return payout.amount > 0n ? 'done' : 'cancelled';
}

// --- Swaps need a wallet, and no sign-in

function quote(call: GameCall & WithBody<'POST /swap/quote'>) {
  // Both swap routes start here, so preparing a swap works out the price anew instead of taking
  // over the one shown before.
  const { body, state } = call;
  const game = getGame(call);
  const chain = state.chains[game.network];
  const market = game.token && chain.markets.get(game.token.address);
  if (!game.token || !market || market.isPaused) refuse(409, 'no_market');
  // Any side other than "Sell" counts as buying.
  const side = body.side === 'Sell' ? 'Sell' : 'Buy';
  const amount = needAmount(body.amount);
  return {
    game,
    mint: game.token.address,
    side,
    amount,
    ...quoteSwap(chain, game.token.address, side, amount),
  } as const;
}

export const playerHandlers: PlatformHandlers<PlayerEndpoints> = {
  'POST /v1/games/:gameId/player/nonce'(call) {
    const { body, origin, state, siteUrl } = call;
    const game = getGame(call);
    const wallet = body.address;
    if (!origin) refuse(400, 'bad_request');
    // With the platform's own name, no other one can pass the text on as its own.
    const message = `${new URL(origin).host} wants you to sign in to the game "${game.name}" on ${new URL(siteUrl).host} with your Solana account:
${wallet}

This is for this game only. It sends nothing and costs nothing.

URI: ${origin}/
Game: ${game.id}
Nonce: ${randomUUID()}`;
    // The whole text is the key, so the client has to send it back unchanged. The nonce makes each
    // text different, even for the same wallet and game.
    state.playerChallenges.set(message, { gameId: game.id, wallet });
    return { message };
  },
  'POST /v1/games/:gameId/player/verify'(call) {
    const { body, state } = call;
    const message = body.message;
    const challenge = state.playerChallenges.get(message);
    if (challenge?.gameId !== getGame(call).id) refuse(400, 'expired');
    if (!isSignedBy(challenge.wallet, Buffer.from(message), body.signature)) refuse(400, 'bad_signature');
    // Deleted after the signature was found right: a text signs in once, while a wrong signature
    // leaves it there for another try.
    state.playerChallenges.delete(message);
    const token = randomUUID();
    state.players.set(token, challenge);
    // openPlayer reads the token from the call, so the new one has to replace whatever the client
    // sent.
    return { token, player: describePlayer(openPlayer({ ...call, token })) };
  },
  'POST /v1/games/:gameId/player/logout'({ token, state }) {
    state.players.delete(token);
  },
  'GET /v1/games/:gameId/player/state': (call) => describePlayer(openPlayer(call)),

  'POST /v1/games/:gameId/player/events': once((call) => {
    const given = giveReward(call);
    return { ...given, player: describePlayer(call) };
  }),
  'POST /v1/games/:gameId/player/spend': once((call) => {
    const { economy, wallet, body } = call;
    const currency = body.currency;
    // At least 1, so the minus below always takes points and never adds any.
    const amount = needAmount(body.amount);
    if (!economy.values.some((value) => value.currency === currency)) refuse(404, 'no_value');
    if (!changePoints(economy, wallet, currency, -amount, `spent: ${body.reason ?? ''}`))
      refuse(409, 'too_little');
    return { player: describePlayer(call) };
  }),
  'POST /v1/games/:gameId/player/daily': once((call): Records.GivenReward => {
    const { economy, wallet, now } = call;
    const player = getPlayer(economy, wallet);
    if (!economy.daily?.active) refuse(404, 'no_daily');
    if (player.daily?.day === getDay(now)) refuse(409, 'daily_taken');
    // Worked out before player.daily changes. Once that holds today, getNextRow returns 0, and the
    // player would get the first amount on any day.
    const amount = getNextDailyAmount(call);
    player.daily = { day: getDay(now), row: getNextRow(call) };
    changePoints(economy, wallet, economy.daily.currency, BigInt(amount), 'daily reward');
    return { amount, completed: [], player: describePlayer(call) };
  }),
  'POST /v1/games/:gameId/player/claims': once(claimValue),
  'POST /v1/games/:gameId/player/purchases': once(buyItem),
  'GET /v1/games/:gameId/player/payments/:payment'(call): Records.PaymentStatus {
    // This can give back the points of an overdue withdrawal, so the status and the player's state
    // in one answer fit together.
    const player = openPlayer(call);
    return { status: getPaymentStatus(player, call.path.payment), player: describePlayer(player) };
  },

  'POST /v1/games/:gameId/player/scores'(call): Records.SentScore {
    // Works without once, because sending the same score again changes nothing: it is no longer
    // better than the stored one.
    const { economy, wallet, now, body } = openPlayer(call);
    const board = economy.leaderboards.find(({ board }) => board === body.board);
    if (!board?.active) refuse(404, 'no_board');
    const score = Number(body.score);
    // Refuses fractions, text that is no number, and numbers too large to be exact. Negative
    // scores pass.
    if (!Number.isSafeInteger(score)) refuse(400, 'bad_amount');
    if (board.maxScore !== null && score > board.maxScore) refuse(409, 'impossible_score');
    const periods = economy.scores.get(board.board) ?? new Map();
    const period = getPeriod(board, now);
    const scores = periods.get(period) ?? new Map();
    // Stores the maps when the board or the period is new, and otherwise puts the same ones back.
    // Old periods stay, for awardPrizes and for the previous places.
    economy.scores.set(board.board, periods.set(period, scores));
    const best = scores.get(wallet)?.score;
    // An equal score isn't a new best, so the earlier time stays, which getPlaces puts first among
    // equals.
    const isBest = best === undefined || (board.higherIsBetter ? score > best : score < best);
    if (isBest) scores.set(wallet, { score, at: now });
    return { isBest };
  },
  /** Everybody may look; who is signed in sees their own place, too. */
  'GET /v1/games/:gameId/player/leaderboards/:board'(call): Records.Leaderboard {
    const { path, token, state } = call;
    // getGame instead of openPlayer, so that it works without a token. Looking at a board
    // therefore gives no prizes; the next call of a signed-in player does.
    const { economy, id } = getGame(call);
    const board = economy.leaderboards.find(({ board }) => board === path.board);
    if (!board?.active) refuse(404, 'no_board');
    const player = state.players.get(token);
    const now = state.getTime();
    // Without a nickname, a wallet is shortened to its ends: ABCDEFGHIJ becomes ABCD…GHIJ.
    const name = (place: Records.Place) => ({
      ...place,
      player: state.nicknames.get(place.player) ?? `${place.player.slice(0, 4)}…${place.player.slice(-4)}`,
    });
    const places = getPlaces(economy, board, getPeriod(board, now));
    const previous =
      board.period === 'all_time' ? [] : getPlaces(economy, board, choosePeriod(board, 'previous', now));
    // Searched in all places, not in the ten that are shown, so a player in place 57 sees it, too.
    // A token of another game counts as not signed in.
    const own = player?.gameId === id && places.find((place) => place.player === player.wallet);
    return {
      title: board.title,
      top: places.slice(0, 10).map(name),
      own: own ? name(own) : null,
      prizes: board.prizes,
      prizeCurrency: board.prizeCurrency,
      previous: previous.slice(0, 10).map(name),
    };
  },

  'POST /v1/games/:gameId/swap/quote'(call): Records.SwapQuote {
    const { got, fee } = quote(call);
    return { get: String(got), fee: String(fee) };
  },
  'POST /v1/games/:gameId/swap/prepare'(call): Records.PreparedPayment {
    const { game, mint, side, amount, got } = quote(call);
    needTransactions(call, game);
    const minimum = needAmount(call.body.minimum);
    // The price can have moved since the player saw the quote. The same minimum also goes into the
    // swap operation below.
    if (got < minimum) refuse(409, 'price_moved');
    const from = call.body.address;
    // New on each call and not stored here: the status route below finds it among the references
    // of the chain.
    const id = randomUUID();
    const transaction = prepare(game, from, `${side.toLowerCase()} ${game.token!.symbol}`, [
      { do: 'swap', mint, from, side, amount: String(amount), minimum: String(minimum) },
      { do: 'refer', reference: id },
    ]);
    return { id, transaction };
  },
  'GET /v1/games/:gameId/swap/:payment'(call) {
    const chain = call.state.chains[getGame(call).network];
    settle(chain);
    // Ids that the chain doesn't know are "waiting" as well, so this never reports a failed swap.
    return { status: chain.references.has(call.path.payment) ? 'done' : 'waiting' };
  },
};
