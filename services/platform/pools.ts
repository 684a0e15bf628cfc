/** The reward pools of games. Their state is on the chain: the platform only prepares what the creator's wallet signs. */
import type { PreparedWalletTransaction } from '@editor/platform/chainRecords';
import type { PoolAmount, poolEndpoints } from '@editor/platform/endpoints';
import { refuse } from '../handlers';
import { findPool, getBalance, settle } from './chain';
import { getOwnGame } from './games';
import type { GameCall, PlatformCall, PlatformHandlers } from './handlers';
import { canSendTransactions, getChainConfig } from './networks';
import { makeSigner } from './signatures';
import type { GameRecord } from './state';
import { nativeCoin, type Operation, prepareTransaction } from './transactions';

/**
 * The platform's share in basis points: 500 of 10,000 is 5%. The other three shares of a new pool
 * must add up to the remaining 9,500.
 */
const platformBps = 500;
const week = 7 * 86_400_000;

/** Creators can always stop payments and take their money back, but not always start anything. */
export function needTransactions({ state }: PlatformCall, game: GameRecord): void {
  if (!canSendTransactions(game, state)) refuse(403, 'paused');
}

/** A transaction for the creator's wallet, which says who asks, and what for. */
export function prepareForCreator(
  call: GameCall,
  purpose: string,
  operation: Operation,
): PreparedWalletTransaction {
  const game = getOwnGame(call);
  const { state, siteUrl } = call;
  const memo = `${new URL(siteUrl).host}: ${purpose} of the game "${game.name}"`;
  return {
    network: getChainConfig(game, state, siteUrl).network,
    transaction: prepareTransaction({ signers: [game.creator], memo, operations: [operation] }),
  };
}

/**
 * The chain is settled before the pool is looked up, so that callers see its settled state. The
 * pool may be missing, and callers decide what that means: reading answers with an empty list,
 * creating needs it to be missing, and confirming reports it as pending.
 */
function getPool(call: GameCall) {
  const game = getOwnGame(call);
  const chain = call.state.chains[game.network];
  settle(chain);
  return { game, chain, pool: findPool(chain, game.id) };
}
const getOwnPool = (call: GameCall) => getPool(call).pool?.address ?? refuse(404, 'no_pool');

/** The network has 64 bits for an amount. */
const needAmount = ({ token, amount }: PoolAmount, pattern = /^[1-9]\d{0,18}$/): PoolAmount =>
  pattern.test(amount) ? { token, amount } : refuse(400, 'bad_amount');

export const poolHandlers: PlatformHandlers<typeof poolEndpoints> = {
  'GET /v1/games/:gameId/pool'(call) {
    const { game, chain, pool } = getPool(call);
    if (!pool) return { contractsOnNetwork: true, paused: null, tokens: [] };
    // The window slides with the platform's clock and includes its first millisecond. Because it
    // uses the clock of the state, a test that replaces getTime moves the window too.
    const since = call.state.getTime() - week;
    // The network's own coin comes first, then the linked token if there is one. Balances, limits
    // and sums are sent as strings because JSON has no bigint. A token without a limit in the pool
    // reports "0".
    const tokens = [
      { address: nativeCoin, symbol: 'SOL', decimals: 9 },
      ...(game.token ? [game.token] : []),
    ].map(({ address, symbol, decimals }) => ({
      token: address,
      symbol,
      decimals,
      balance: String(getBalance(chain, pool.address, address)),
      maxPerVoucher: String(pool.limits.get(address) ?? 0n),
      paidLast7Days: String(
        pool.payouts
          .filter(({ token, at }) => token === address && at >= since)
          .reduce((sum, { amount }) => sum + amount, 0n),
      ),
    }));
    return { address: pool.address, contractsOnNetwork: true, paused: pool.isPaused, tokens };
  },
  'GET /v1/games/:gameId/pool/options'(call) {
    const game = getOwnGame(call);
    // The same test that needTransactions makes, so the editor can show the reason before a
    // creation is refused with 403.
    const available = canSendTransactions(game, call.state);
    return {
      defaults: { creatorBps: 7000, poolBps: 2000, burnBps: 500 },
      platformBps,
      available,
      reason: available ? null : 'Transactions are switched off for this game.',
    };
  },

  'POST /v1/games/:gameId/pool/create'(call) {
    const { creatorBps, poolBps, burnBps } = call.body;
    // The platform's share counts too: the defaults 7000 + 2000 + 500 and its 500 make exactly
    // 10,000. With a burnBps of 1000 the sum is 10,500, which is refused.
    if (creatorBps + poolBps + burnBps + platformBps !== 10_000) refuse(400, 'bad_amount');
    const { game, pool } = getPool(call);
    if (pool) refuse(409, 'has_pool');
    needTransactions(call, game);
    // The new pool's address comes from a fresh key pair, of which only the address is used.
    // Nothing is stored here, so asking twice prepares two different addresses, and the confirm
    // route answers "ready" only once the chain has a pool for the game.
    return prepareForCreator(call, 'Create the reward pool', {
      do: 'create pool',
      pool: makeSigner().address,
      gameId: game.id,
      creator: game.creator,
      creatorBps,
      poolBps,
      burnBps,
    });
  },
  'POST /v1/games/:gameId/pool/confirm': (call) => ({ status: getPool(call).pool ? 'ready' : 'pending' }),
  'POST /v1/games/:gameId/pool/fund'(call) {
    const pool = getOwnPool(call);
    const game = getOwnGame(call);
    needTransactions(call, game);
    // needAmount accepts 1 to 19 digits without a leading zero. The largest,
    // 9,999,999,999,999,999,999, is below 2^64, so it fits the eight bytes that a transfer has for
    // it. Zero is refused here, while the limit route passes its own pattern to allow it.
    return prepareForCreator(call, 'Fill the reward pool', {
      do: 'transfer',
      from: game.creator,
      to: pool,
      decimals: game.token?.decimals,
      ...needAmount(call.body),
    });
  },
  'POST /v1/games/:gameId/pool/limit': (call) =>
    prepareForCreator(call, 'Limit the withdrawals', {
      do: 'limit',
      pool: getOwnPool(call),
      ...needAmount(call.body, /^(0|[1-9]\d{0,18})$/),
    }),
  'POST /v1/games/:gameId/pool/withdraw': (call) =>
    prepareForCreator(call, 'Take back from the reward pool', {
      do: 'take back',
      pool: getOwnPool(call),
      ...needAmount(call.body),
    }),
  'POST /v1/games/:gameId/pool/pause': (call) =>
    prepareForCreator(call, 'Pause or continue the withdrawals', {
      do: 'pause',
      pool: getOwnPool(call),
      paused: call.body.paused,
    }),
};
