/** A chain on this computer. After its start, only transactions move it, signed by those who lose something by them. */
import { createHash } from 'node:crypto';
import type { SaleShares } from '@editor/platform/economyRecords';
import { base58 } from '@scure/base';
import { makeSigner, type Signer } from './signatures';
import {
  isFullySigned,
  isOwnBlock,
  nativeCoin,
  type Operation,
  readTransaction,
  type Transaction,
} from './transactions';

/**
 * What is known about a coin, without how much of it there is: amounts are in the balances, under
 * its `mint`.
 */
export interface Coin {
  mint: string;
  creator: string;
  name: string;
  symbol: string;
  decimals: number;
  /** Coins of the outside launchpad name the page of their game. */
  website?: string;
  /** The signature of the transaction that made it. */
  creationSignature?: string;
}
/**
 * The rules and the history of a game's pool. Its money isn't here but in the balances, under its
 * address.
 */
export interface Pool extends SaleShares {
  address: string;
  gameId: string;
  creator: string;
  isPaused: boolean;
  /** By token: the most that one withdrawal gets. */
  limits: Map<string, bigint>;
  /**
   * Cancelled vouchers are here too, with the amount 0 and no receiver, so that one search finds
   * all that are used up.
   */
  payouts: { token: string; amount: bigint; to: string; voucher: string; at: number }[];
}

/** Where a coin is traded. What it holds are the balances of its address. */
export interface Market {
  /**
   * Made from a fresh signer of which nothing else is kept, so nobody can sign a transfer out of a
   * market.
   */
  address: string;
  isPaused: boolean;
}

/**
 * The whole state of one chain. A transaction is put into `waiting`, `settle` takes it out and
 * applies it, and the result stays in `settled` under its signature.
 */
export interface Chain {
  /** By token, then by owner. */
  balances: Map<string, Map<string, bigint>>;
  coins: Map<string, Coin>;
  pools: Map<string, Pool>;
  /** By coin. */
  markets: Map<string, Market>;
  /** The references of payments that were done. */
  references: Set<string>;
  /** By signature: null for those that were done, or else why they failed. */
  settled: Map<string, string | null>;
  /** Accepted, but not done yet. */
  waiting: { signature: string; transaction: Transaction }[];
  /** Tests can keep transactions waiting, as a slow network does. */
  isStalled: boolean;
}

export const makeChain = (): Chain => ({
  balances: new Map(),
  coins: new Map(),
  pools: new Map(),
  markets: new Map(),
  references: new Set(),
  settled: new Map(),
  waiting: [],
  isStalled: false,
});

/** The platform signs what players withdraw. */
export const platformSigner: Signer = makeSigner();

/**
 * An unknown token or owner counts as 0.
 */
export const getBalance = (chain: Chain, owner: string, token = nativeCoin): bigint =>
  chain.balances.get(token)?.get(owner) ?? 0n;

/** For what a wallet has at the start. */
export function credit(chain: Chain, owner: string, amount: bigint, token = nativeCoin): void {
  // Adds without a check, and also takes away when the amount is negative, as `move` does. The
  // caller has to make sure that the balance suffices.
  const owners = chain.balances.get(token) ?? new Map<string, bigint>();
  owners.set(owner, (owners.get(owner) ?? 0n) + amount);
  chain.balances.set(token, owners);
}

/**
 * The operation `create pool` refuses a second pool for a game, so the first match is enough.
 */
export const findPool = (chain: Chain, gameId: string): Pool | undefined =>
  [...chain.pools.values()].find((pool) => pool.gameId === gameId);

/** In the smallest units of the network's own coin. */
const launchReserve = 30_000_000_000n;
/** Opens a market with these reserves. */
export function openMarket(chain: Chain, mint: string, coins: bigint, tokens: bigint): Market {
  // The market's reserves are ordinary balances of this address, which is why they are credited
  // below and not stored here.
  const market = { address: makeSigner().address, isPaused: false };
  chain.markets.set(mint, market);
  credit(chain, market.address, coins);
  credit(chain, market.address, tokens, mint);
  return market;
}

/**
 * One percent: 100 of 10,000 basis points.
 */
const feeBps = 100n;
const allBps = 10_000n;
/** The product of both reserves stays the same, so that the price rises with the amount. */
export function quoteSwap(chain: Chain, mint: string, side: 'Buy' | 'Sell', amount: bigint) {
  // The market has to exist; `swap` checks that before it asks for a quote.
  const { address } = chain.markets.get(mint)!;
  const [pay, get] = side === 'Buy' ? [nativeCoin, mint] : [mint, nativeCoin];
  const fee = (amount * feeBps) / allBps;
  const paid = amount - fee;
  // With 1000 on both sides, paying 100 has a fee of 1, so 99 count: 1000 * 99 / 1099 is 90.
  // BigInt division rounds down, in favour of the market.
  const got = (getBalance(chain, address, get) * paid) / (getBalance(chain, address, pay) + paid);
  return { pay, get, fee, got };
}

/**
 * Marks a refusal by the rules of the chain. `settle` undoes and records these, while other errors
 * pass through it as faults of the program.
 */
class ChainError extends Error {}
function need(condition: unknown, problem: string): asserts condition {
  if (!condition) throw new ChainError(problem);
}

/**
 * Changes the chain in place and throws at the first broken rule, perhaps after some changes.
 * Undoing them is up to `settle`, so nothing else should call this directly.
 */
function apply(chain: Chain, operation: Operation, signature: string, signers: readonly string[]): void {
  const needSigner = (address: string) => need(signers.includes(address), `${address} has not signed.`);
  const move = (token: string, from: string, to: string, digits: string) => {
    // Refuses zero, signs, fractions and leading zeros. A negative amount would turn the direction
    // of the payment around, and malformed text would make `BigInt` throw an error that isn't a
    // `ChainError`.
    need(/^[1-9]\d*$/.test(digits), 'The amount is not valid.');
    const amount = BigInt(digits);
    need(getBalance(chain, from, token) >= amount, 'Insufficient funds.');
    // Each step reads the current balance, so paying oneself changes nothing.
    credit(chain, from, -amount, token);
    credit(chain, to, amount, token);
    return amount;
  };
  const needPool = (address: string) => {
    const pool = chain.pools.get(address);
    need(pool, 'There is no such pool.');
    return pool;
  };
  // For what the creator alone may do: the pool names its creator, and the creator must be among
  // the signers.
  const needOwnPool = (address: string) => {
    const pool = needPool(address);
    needSigner(pool.creator);
    return pool;
  };

  switch (operation.do) {
    case 'transfer':
      needSigner(operation.from);
      move(operation.token, operation.from, operation.to, operation.amount);
      break;
    case 'create coin': {
      // The supply isn't kept with the coin; it becomes a balance of the creator.
      const { do: _, supply, ...coin } = operation;
      needSigner(coin.creator);
      need(!chain.coins.has(coin.mint), 'The coin exists already.');
      chain.coins.set(coin.mint, { ...coin, creationSignature: signature });
      credit(chain, coin.creator, BigInt(supply), coin.mint);
      // The launchpad trades its coins at once.
      if (coin.website) openMarket(chain, coin.mint, launchReserve, BigInt(supply));
      break;
    }
    case 'create pool': {
      const { do: _, pool: address, ...pool } = operation;
      needSigner(pool.creator);
      need(!findPool(chain, pool.gameId), 'The game has a pool already.');
      chain.pools.set(address, { ...pool, address, isPaused: false, limits: new Map(), payouts: [] });
      break;
    }
    case 'limit':
      needOwnPool(operation.pool).limits.set(operation.token, BigInt(operation.amount));
      break;
    case 'pause':
      needOwnPool(operation.pool).isPaused = operation.paused;
      break;
    case 'take back':
      // The arguments are evaluated first, so the creator's signature is checked before any
      // balance changes.
      move(operation.token, operation.pool, needOwnPool(operation.pool).creator, operation.amount);
      break;
    case 'pay out': {
      const { token, to, voucher } = operation;
      // The platform's signature is what permits the payment. The receiver's isn't asked for here.
      needSigner(platformSigner.address);
      const pool = needPool(operation.pool);
      need(!pool.isPaused, 'Withdrawals are paused.');
      // A token without a limit counts as 0, so the pool pays none of it until the creator sets
      // one. An amount equal to the limit passes.
      need(BigInt(operation.amount) <= (pool.limits.get(token) ?? 0n), 'The pool pays less at once.');
      // This finds cancelled vouchers as well as paid ones.
      need(!pool.payouts.some((payout) => payout.voucher === voucher), 'This was paid already.');
      const amount = move(token, pool.address, to, operation.amount);
      pool.payouts.push({ token, amount, to, voucher, at: Date.now() });
      break;
    }
    case 'cancel': {
      const { voucher } = operation;
      needSigner(platformSigner.address);
      const { payouts } = needPool(operation.pool);
      need(!payouts.some((payout) => payout.voucher === voucher), 'This was paid already.');
      // The entry moves nothing, but a later `pay out` with this voucher fails on it. Whichever of
      // the two comes first wins.
      payouts.push({ token: nativeCoin, amount: 0n, to: '', voucher, at: Date.now() });
      break;
    }
    case 'refer':
      needSigner(platformSigner.address);
      // A used reference makes the whole transaction fail, and with it the transfers that stand
      // beside this operation.
      need(!chain.references.has(operation.reference), 'This was paid already.');
      chain.references.add(operation.reference);
      break;
    case 'swap': {
      const { mint, from, side, amount, minimum } = operation;
      needSigner(from);
      const market = chain.markets.get(mint);
      // Must come before the quote, which relies on the market being there.
      need(market && !market.isPaused, 'The coin is not traded now.');
      // Quoted before either move: once the payment is in the market's balance, the formula would
      // count it twice.
      const { pay, get, got } = quoteSwap(chain, mint, side, BigInt(amount));
      // The price may move between the quote that a player saw and this moment, so the transaction
      // carries the least that is acceptable.
      need(got >= BigInt(minimum), 'The price has changed.');
      // The full amount is moved, so the fee stays in the market.
      move(pay, from, market.address, amount);
      // When rounding leaves 0, `move` refuses it as an invalid amount, and the payment above is
      // undone as well.
      move(get, market.address, from, String(got));
      break;
    }
  }
}

/** Does all of each waiting transaction, or nothing of it. */
export function settle(chain: Chain): void {
  if (chain.isStalled) return;
  // `splice(0)` empties the list and returns what was in it, so each transaction is taken once, in
  // the order of arrival.
  for (const { signature, transaction } of chain.waiting.splice(0)) {
    // A deep copy, since `apply` changes the inner maps and the pools themselves. The waiting list
    // is left out because it isn't restored.
    const { balances, coins, pools, references } = structuredClone({ ...chain, waiting: [] });
    try {
      for (const operation of transaction.operations) apply(chain, operation, signature, transaction.signers);
      chain.settled.set(signature, null);
    } catch (error) {
      if (!(error instanceof ChainError)) throw error;
      // The copies take the place of the changed maps. Code that holds on to `chain.balances` or
      // to a pool across a failed transaction would see the old objects.
      Object.assign(chain, { balances, coins, pools, references });
      // The failure stays recorded, so the same signature isn't tried again.
      chain.settled.set(signature, error.message);
    }
  }
}

/**
 * Returns the signature by which the transaction is known. Sending it again does nothing more, and is refused unless the
 * check before it is skipped.
 */
export function send(chain: Chain, bytes: Uint8Array, skipPreflight = false): string {
  const transaction = readTransaction(bytes);
  need(isFullySigned(transaction), 'Transaction signature verification failure.');
  // The first signature names the transaction, as on Solana.
  const signature = transaction.signatures[0]!;
  // On a stalled chain a transaction is known while it still waits, and must not be queued twice.
  const isKnown = chain.settled.has(signature) || chain.waiting.some((each) => each.signature === signature);
  if (isKnown && !skipPreflight)
    throw new ChainError('Transaction simulation failed: This transaction has already been processed');
  if (!isKnown) chain.waiting.push({ signature, transaction });
  settle(chain);
  // Undefined while it waits, null when it is done: neither is a problem, so both return the
  // signature. With `skipPreflight` a failure returns it too, and `getSignatureStatuses` tells the
  // reason.
  const problem = chain.settled.get(signature);
  if (problem && !skipPreflight) throw new ChainError(`Transaction simulation failed: ${problem}`);
  return signature;
}

const withContext = (value: unknown) => ({ context: { slot: 1 }, value });

/** The methods of Solana's JSON-RPC that wallets and games need. */
const methods: Record<string, (chain: Chain, parameters: unknown[]) => unknown> = {
  // JSON has no bigint, hence the number, which is exact up to 2^53 - 1.
  getBalance: (chain, [owner]) => withContext(Number(getBalance(chain, String(owner)))),
  getTokenAccountsByOwner(chain, [owner, filter]) {
    const { mint } = filter as { mint?: string };
    const accounts = [...chain.coins.values()].flatMap((coin) => {
      const amount = getBalance(chain, String(owner), coin.mint);
      // Coins that the owner has none of are left out. Without a `mint` in the filter, all the
      // others are listed.
      if (amount === 0n || (mint !== undefined && mint !== coin.mint)) return [];
      // Derived from owner and coin, so the same pair has the same account address at each call.
      // The hash has 32 bytes, the length of a Solana address.
      const address = createHash('sha256').update(`${owner}/${coin.mint}`).digest();
      const tokenAmount = { amount: String(amount), decimals: coin.decimals };
      const info = { mint: coin.mint, owner, tokenAmount };
      return { pubkey: base58.encode(address), account: { data: { parsed: { info } } } };
    });
    return withContext(accounts);
  },
  sendTransaction(chain, [transaction, options]) {
    const { skipPreflight } = (options ?? {}) as { skipPreflight?: boolean };
    return send(chain, Buffer.from(String(transaction), 'base64'), skipPreflight);
  },
  isBlockhashValid: (_, [blockhash]) => withContext(isOwnBlock(String(blockhash))),
  getSignatureStatuses(chain, [signatures]) {
    // Nothing else wakes up transactions that were held back, so asking for the status does them
    // once the chain is no longer stalled.
    settle(chain);
    const statuses = (signatures as string[]).map((signature) => {
      const error = chain.settled.get(signature);
      // Null stands for a transaction that is unknown or still waiting. For a settled one, `err`
      // is null on success and the reason otherwise.
      return error === undefined ? null : { confirmationStatus: 'finalized', err: error };
    });
    return withContext(statuses);
  },
};

/**
 * Turns whatever a method throws into an error answer, so a refused transaction reaches the caller
 * as JSON-RPC and not as an exception.
 */
export function answerRpc(chain: Chain, request: Record<string, unknown>): object {
  const { id, method, params } = request;
  const call = methods[String(method)];
  try {
    // Inside the `try`, so that an unknown method gets an error answer as well.
    need(call, 'Method not found');
    return { jsonrpc: '2.0', id, result: call(chain, Array.isArray(params) ? params : []) };
  } catch (error) {
    return { jsonrpc: '2.0', id, error: { code: -32000, message: (error as Error).message } };
  }
}
