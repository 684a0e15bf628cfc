/*
 * Tries `checkTransaction` on transactions that are written as short plans. `encode` turns a plan
 * into bytes, `readTransaction` reads them back and `check` passes the result on with what the
 * user was told, so both steps are tested together. One table lists what has to pass, the other
 * what has to be refused and with which message. The last test damages the bytes, so that reading
 * them already fails.
 */
import { base58 } from '@scure/base';
import { expect, test } from 'vitest';
import { checkTransaction, type Payment } from './checkTransaction';
import { nativeCoinAddress } from './nativeCoin';
import { readTransaction } from './readTransaction';

/**
 * The order of the accounts counts: `checkTransaction` finds the payer, the receiver and the token
 * by their places.
 */
interface Call {
  program: string;
  accounts: string[];
  data: number[];
}
/**
 * The first signer pays the fee, which counts for the wallet only when it comes first.
 */
interface Plan {
  signers?: string[];
  calls: Call[];
  /** Addresses that are only in a table on the chain. */
  looked?: string[];
}

const makeAddress = (byte: number) => base58.encode(new Uint8Array(32).fill(byte));
const [wallet, stranger, shop, coin, otherCoin, account, program, platform] = Array.from(
  { length: 8 },
  (_, index) => makeAddress(index + 1),
) as [string, string, string, string, string, string, string, string];
/** Where the wallet has the coin. */
const coinAccount = '8ZfjnwxdKftw8Kk9xcDmsR2kdyDJhHSaTo2uWypq4m8g';
const wrapped = 'So11111111111111111111111111111111111111112';

/** The lowest byte comes first. */
const toBytes = (value: number, length: number) =>
  Array.from({ length }, (_, index) => Number((BigInt(value) >> BigInt(8 * index)) & 0xffn));

/**
 * Writes the signatures, the version byte if a table is used, the header, the keys, a block hash,
 * the calls and the table. Each list starts with its length in a single byte, which the format
 * allows up to 127 items.
 */
function encode({ signers = [wallet], calls, looked = [] }: Plan): Uint8Array {
  const used = calls.flatMap(({ program, accounts }) => [...accounts, program]);
  // Signers come first, because the header only tells how many of the first keys sign. Keys from
  // the table are left out here.
  const keys = [...new Set([...signers, ...used])].filter((key) => !looked.includes(key));
  // Indexes run on from the keys into the table. With `callProgram`, a payment to the shop and
  // `looked: [shop, account]`, there are three keys (wallet, program, coin program), so the shop
  // is 3 and the account 4.
  const indexOf = (key: string) => [...keys, ...looked].indexOf(key);
  const list = (items: number[][]) => [items.length, ...items.flat()];
  const bytes = (items: number[]) => list(items.map((item) => [item]));
  return Uint8Array.from([
    ...list(signers.map((_, index) => Array(64).fill(index))),
    ...(looked.length ? [0x80] : []),
    ...[signers.length, 0, 0],
    ...list(keys.map((key) => [...base58.decode(key)])),
    ...Array(32).fill(9),
    ...list(
      calls.map(({ program, accounts, data }) => [
        indexOf(program),
        ...bytes(accounts.map(indexOf)),
        ...bytes(data),
      ]),
    ),
    ...(looked.length ? list([[...Array(32).fill(8), ...bytes(looked.map((_, index) => index)), 0]]) : []),
  ]);
}

const sol = 1_000_000_000;
/**
 * This program has its kind in four bytes, so an amount that follows directly starts at byte 4.
 */
const native = (kind: number, accounts: string[], ...data: number[]): Call => ({
  program: nativeCoinAddress,
  accounts,
  data: [...toBytes(kind, 4), ...data],
});
const pay = (from: string, to: string, amount: number) => native(2, [from, to], ...toBytes(amount, 8));
const create = (made: string, deposit: number) =>
  native(0, [wallet, made], ...toBytes(deposit, 8), ...toBytes(82, 8), ...Array(32).fill(0));
/**
 * Here the kind is one byte: the amount fills bytes 1 to 8, and the decimals are byte 9. Kinds
 * without decimals get the 6 as well, which `checkTransaction` doesn't read for them.
 */
const token = (kind: number, accounts: string[], amount = 0): Call => ({
  program: 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA',
  accounts,
  data: [kind, ...toBytes(amount, 8), 6],
});
/**
 * The token is named in second place, so `account` needn't be the address that is derived for the
 * wallet.
 */
const payToken = (mint: string, amount: number) => token(12, [account, mint, shop, wallet], amount);
const openAccount = (mint: string): Call => ({
  program: 'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL',
  accounts: [wallet, account, wallet, mint],
  data: [1],
});
/**
 * Kind 2 limits the units and kind 3 sets the price of each, in millionths. 300,000 units at
 * 50,000 cost 15,000, plus 5,000 for each signature.
 */
const fee = (kind: number, value: number, length: number): Call => ({
  program: 'ComputeBudget111111111111111111111111111111',
  accounts: [],
  data: [kind, ...toBytes(value, length)],
});
/**
 * Its program is in none of the lists of `checkTransaction`, so it passes although the wallet is
 * among its accounts.
 */
const callProgram: Call = { program, accounts: [wallet, account], data: [1, 2, 3] };
const stake: Call = {
  program: 'Stake11111111111111111111111111111111111111',
  accounts: [account, wallet],
  data: [1, 0, 0, 0],
};

const coins: Payment = { token: nativeCoinAddress, amount: BigInt(sol) };
const tokens: Payment = { token: coin, amount: 100n };

/**
 * Without a payment the user was told of no price, and only fees and small deposits may be taken.
 */
const check = (plan: Plan, payment: Payment | null) =>
  checkTransaction(readTransaction(encode(plan)), wallet, payment);

// The wrapped coins cost 1,000,000,000 for the transfer, 2,039,280 for the account and 5,000 for
// the signature: 1,002,044,280, within the price and the 50,000,000 on top. Counted again as
// tokens, they would be refused. In the payment to the player, the fee is 600,010,000 (three calls
// of 200,000 units at the price of `sol`, and two signatures), which passes only because the
// platform signs first. The new coin may change hands because the same transaction made it.
test.each<[string, Plan, Payment | null]>([
  ['a program of the platform', { calls: [fee(2, 300_000, 4), fee(3, 50_000, 8), callProgram] }, null],
  ['the coins that were told', { calls: [pay(wallet, shop, sol)] }, coins],
  [
    'wrapped coins, which count once',
    { calls: [openAccount(wrapped), pay(wallet, account, sol), payToken(wrapped, sol)] },
    coins,
  ],
  [
    'tokens whose decimals the network confirms',
    { calls: [payToken(coin, 100)] },
    { ...tokens, decimals: 6, symbol: 'GEM' },
  ],
  [
    'a transfer without decimals, for which the network was asked',
    { calls: [token(3, [coinAccount, shop, wallet], 100)] },
    { ...tokens, decimals: 6, confirmedDecimals: 6 },
  ],
  ['a price in parts', { calls: [payToken(coin, 70), token(8, [account, coin, wallet], 30)] }, tokens],
  [
    'a transfer that does not name the token',
    { calls: [token(3, [coinAccount, shop, wallet], 100)] },
    tokens,
  ],
  [
    'a payment to the player, who pays no fee for it',
    { signers: [platform, wallet], calls: [fee(3, sol, 8), openAccount(coin), pay(platform, wallet, sol)] },
    null,
  ],
  [
    'a new coin that nobody can make more of',
    { signers: [wallet, coin], calls: [create(coin, 1_461_600), token(6, [coin, wallet])] },
    null,
  ],
  ['accounts from a table', { calls: [callProgram, pay(wallet, shop, sol)], looked: [shop, account] }, coins],
])('a wallet may sign %s', (_, plan, payment) => {
  expect(() => check(plan, payment)).not.toThrow();
});

const power = /power over what your wallet owns/;
// Amounts in messages include the fee: two transfers of one coin take 2.000005. Tokens are added
// up over all calls, so 70 and 31 exceed 100, and leave to spend 101 counts like spending them.
// The transaction that never expires doesn't have the wallet among the accounts of its call: that
// check has to come before such calls are skipped. Plans without calls reach the checks of the
// name that the platform uses.
test.each<[string, Plan, Payment | null, RegExp]>([
  ['coins that were not told', { calls: [callProgram, pay(wallet, shop, 4 * sol)] }, null, /take 4\.\d+ SOL/],
  [
    'more coins than told',
    { calls: [pay(wallet, shop, sol), pay(wallet, stranger, sol)] },
    coins,
    /take 2\./,
  ],
  [
    'ten times what was told',
    { calls: [pay(wallet, shop, sol)] },
    { ...coins, decimals: 10 },
    /wrong amounts/,
  ],
  [
    'a thousand times what was told, of a token',
    { calls: [payToken(coin, 100)] },
    { ...tokens, decimals: 9 },
    /does not confirm the amount/,
  ],
  [
    'an amount that nobody confirms',
    { calls: [token(3, [coinAccount, shop, wallet], 100)] },
    { ...tokens, decimals: 6 },
    /does not confirm the amount/,
  ],
  [
    'an amount of which the network says something else',
    { calls: [token(3, [coinAccount, shop, wallet], 100)] },
    { ...tokens, decimals: 6, confirmedDecimals: 3 },
    /does not confirm the amount/,
  ],
  ['coins by another name', { calls: [] }, { ...coins, symbol: 'GEM' }, /the name of another one/],
  ['another token as coins', { calls: [] }, { ...tokens, symbol: 'SOL' }, /the name of another one/],
  [
    'what can be sent at any time',
    { signers: [wallet, stranger], calls: [native(4, [account, otherCoin, stranger])] },
    null,
    /never expires/,
  ],
  ['coins for a new account', { calls: [create(account, sol)] }, null, /take 1\./],
  ['a fee like a price', { calls: [fee(2, 1_000_000, 4), fee(3, 4 * sol, 8)] }, null, /take 4\./],
  ['more tokens than told', { calls: [payToken(coin, 70), payToken(coin, 31)] }, tokens, /more tokens/],
  ['other tokens than told', { calls: [payToken(otherCoin, 1)] }, tokens, /other tokens/],
  ['tokens that it does not name', { calls: [token(3, [account, shop, wallet], 1)] }, tokens, /other tokens/],
  ['wrapped coins for tokens', { calls: [payToken(wrapped, sol)] }, tokens, /take 1\./],
  [
    'leave to spend tokens',
    { calls: [token(4, [coinAccount, stranger, wallet], 101)] },
    tokens,
    /more tokens/,
  ],
  ['an account of the wallet', { calls: [token(6, [account, wallet])] }, tokens, power],
  [
    // The new account and the one that changes hands are both in the table.
    'an account from a table',
    {
      calls: [native(3, [wallet, shop], ...Array(64).fill(0)), token(6, [account, wallet])],
      looked: [shop, account],
    },
    null,
    power,
  ],
  ['what is left in an account', { calls: [token(9, [account, stranger, wallet])] }, null, power],
  ['the wallet itself', { calls: [native(1, [wallet], ...Array(32).fill(3))] }, null, power],
  [
    'an empty wallet',
    { signers: [platform, wallet], calls: [native(0, [platform, wallet], ...Array(48).fill(3))] },
    null,
    power,
  ],
  ['a stake', { calls: [stake] }, null, power],
])('a wallet does not sign %s', (_, plan, payment, problem) => {
  // The first line makes sure that it is refused for the expected reason, not for another one. The
  // second holds for all refusals: the user is told that nothing was signed.
  expect(() => check(plan, payment)).toThrow(problem);
  expect(() => check(plan, payment)).toThrow('Nothing was signed.');
});

test('what cannot be read is not signed', () => {
  const bytes = encode({ calls: [pay(wallet, shop, 1)] });
  // One byte for the number of signatures and 64 for the only one come before it. A byte from 0x80
  // on tells a version, so 0x81 is version 1.
  const versionAt = 65;
  // One byte too few, one too many, and a version that isn't supported. `with` makes a copy, so
  // the other cases keep their bytes.
  const changed = [bytes.subarray(0, -1), Uint8Array.of(...bytes, 0), bytes.with(versionAt, 0x81)];
  for (const each of [new Uint8Array(), ...changed])
    expect(() => readTransaction(each)).toThrow('Nothing was signed.');
});
