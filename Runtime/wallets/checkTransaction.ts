/** Compares what a wallet is asked to sign with what its user was told. */
import { formatDecimal } from '@core/tables/decimals';
import { sha256 } from '@noble/hashes/sha2.js';
import { base58 } from '@scure/base';
import { nativeCoinAddress } from './nativeCoin';
import { type Instruction, type Transaction, UnsignedError } from './readTransaction';

/** The most that the user was told to pay, in the smallest units. */
export interface Payment {
  /** `nativeCoinAddress`, or the mint of another token. */
  token: string;
  amount: bigint;
  /** By which the platform has made the amount from the number that the user saw. */
  decimals?: number;
  /** What the network says they are. */
  confirmedDecimals?: number;
  /** What the platform has called the token. */
  symbol?: string;
}

const coinDecimals = 9;
/** The network's own coin, for programs that only take tokens. */
const wrappedCoin = 'So11111111111111111111111111111111111111112';

const coinProgram = nativeCoinAddress;
const accountsProgram = 'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL';
const feeProgram = 'ComputeBudget111111111111111111111111111111';
const tokenPrograms = [
  'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA',
  'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb',
];
/** Stakes, votes and programs of the user: no game has to do with them. */
const foreignPrograms = [
  'Stake11111111111111111111111111111111111111',
  'Vote111111111111111111111111111111111111111',
  'BPFLoaderUpgradeab1e11111111111111111111111',
  'LoaderV411111111111111111111111111111111111',
];

/** The instructions of the program that moves the network's own coin. */
const native = { create: 0, transfer: 2, createWithSeed: 3, advanceNonce: 4 };
/** The instructions of token programs that take tokens, or let somebody take them: the amount comes next. */
const spending = {
  transfer: 3,
  approve: 4,
  burn: 8,
  checkedTransfer: 12,
  checkedApprove: 13,
  checkedBurn: 15,
};
/** Those that name the token have it after the account. */
const unnamed = [spending.transfer, spending.approve];
/** Those that say the decimals of the token, which the network compares with its own, have them after the amount. */
const withDecimals = [spending.checkedTransfer, spending.checkedApprove, spending.checkedBurn];
/** Whether the network doesn't compare the decimals of all tokens that the transaction takes. */
export const leavesOutDecimals = ({ instructions }: Transaction): boolean =>
  instructions.some(
    ({ program, data }) =>
      tokenPrograms.includes(program) &&
      [spending.transfer, spending.approve, spending.burn].includes(data[0]!),
  );
const revoke = 5;
const closeAccount = 9;

/** In the smallest units of the network's own coin, as all that follows: for fees, and deposits for new accounts. */
const mostExtra = 50_000_000n;
const signatureFee = 5000n;
const tokenAccountDeposit = 2_039_280n;
/** What an instruction may use, and a whole transaction. Fees are paid for each unit, in millionths. */
const instructionUnits = 200_000;
const transactionUnits = 1_400_000;

function refuse(problem: string): never {
  throw new UnsignedError(`${problem} Nothing was signed.`);
}
const refuseAuthority = () =>
  refuse('The transaction would give somebody else power over what your wallet owns.');

/** Numbers have their lowest byte first. */
function readNumber({ data }: Instruction, at: number, length: number): bigint {
  if (data.length < at + length) refuse('The transaction is damaged.');
  return data.subarray(at, at + length).reduceRight((sum, byte) => sum * 256n + BigInt(byte), 0n);
}

function getFee(signatureCount: number, instructions: readonly Instruction[]): bigint {
  const find = (kind: number) =>
    instructions.find(({ program, data }) => program === feeProgram && data[0] === kind);
  const [limit, price] = [find(2), find(3)];
  const usual = BigInt(Math.min(instructions.length * instructionUnits, transactionUnits));
  const units = limit ? readNumber(limit, 1, 4) : usual;
  return (
    BigInt(signatureCount) * signatureFee + (price ? (readNumber(price, 1, 8) * units) / 1_000_000n : 0n)
  );
}

const ending = new TextEncoder().encode('ProgramDerivedAddress');
/** Whether it is the account that the wallet has for this token. Its address is a hash, which nobody can choose. */
function isAccountFor(token: string, account: string, wallet: string, tokenProgram: string): boolean {
  const parts = [wallet, tokenProgram, token].map((address) => base58.decode(address));
  // The last byte is the highest one whose hash isn't a key.
  for (let last = 255; last >= 0; last--) {
    const hash = sha256.create();
    for (const part of [...parts, Uint8Array.of(last), base58.decode(accountsProgram), ending])
      hash.update(part);
    if (base58.encode(hash.digest()) === account) return true;
  }
  return false;
}

/**
 * Refuses a transaction that takes more from the wallet than its user was told, or hands over what belongs to it. Fees
 * and small deposits come on top. What other programs do with the wallet's signature can't be read from a transaction:
 * only the wallet can show that, which tries the transaction out.
 */
export function checkTransaction(
  { signers, instructions }: Transaction,
  wallet: string,
  payment: Payment | null,
): void {
  let paidCoins = signers[0] === wallet ? getFee(signers.length, instructions) : 0n;
  let paidTokens = 0n;
  /** Made by the transaction itself: what is in them was counted on its way there. */
  const newAccounts = new Set<string>();
  /** By the account that got coins, to pass them on as tokens: they count once. */
  const wrappedCoins = new Map<string, bigint>();

  const checkNative = (instruction: Instruction) => {
    const [from, to = ''] = instruction.accounts;
    const kind = Number(readNumber(instruction, 0, 4));
    if (kind !== native.create && kind !== native.createWithSeed && kind !== native.transfer)
      refuseAuthority();
    // Whoever makes an account chooses its owner: an empty wallet could be made anew, even by somebody else.
    if (kind !== native.transfer && to === wallet) refuseAuthority();
    if (from !== wallet) return;
    // The seed is a text behind an address.
    const at = kind === native.createWithSeed ? 44 + Number(readNumber(instruction, 36, 8)) : 4;
    const amount = readNumber(instruction, at, 8);
    paidCoins += amount;
    wrappedCoins.set(to, (wrappedCoins.get(to) ?? 0n) + amount);
  };
  const checkTokens = (instruction: Instruction) => {
    const [from = '', second = ''] = instruction.accounts;
    const kind = instruction.data[0]!;
    if (newAccounts.has(from) || kind === revoke) return;
    // What is left in the account goes to the second one.
    if (kind === closeAccount && second === wallet) return;
    if (!Object.values(spending).includes(kind)) refuseAuthority();

    const amount = readNumber(instruction, 1, 8);
    const isFor = (token: string) =>
      (!unnamed.includes(kind) && second === token) || isAccountFor(token, from, wallet, instruction.program);
    if (isFor(wrappedCoin)) {
      const left = (wrappedCoins.get(from) ?? 0n) - amount;
      wrappedCoins.set(from, left > 0n ? left : 0n);
      if (left < 0n) paidCoins -= left;
    } else if (payment && isFor(payment.token)) {
      const decimals = withDecimals.includes(kind)
        ? Number(readNumber(instruction, 9, 1))
        : payment.confirmedDecimals;
      if (payment.decimals !== undefined && payment.decimals !== decimals)
        refuse('The transaction does not confirm the amount that you were told.');
      paidTokens += amount;
    } else refuse('The transaction would take other tokens from your wallet than you were told.');
  };
  for (const instruction of instructions) {
    const { program, accounts, data } = instruction;
    if (program === coinProgram && (data[0] === native.create || data[0] === native.createWithSeed))
      newAccounts.add(accounts[1] ?? '');
    // Whoever has it signed could send it in a year.
    if (program === coinProgram && data[0] === native.advanceNonce) refuse('The transaction never expires.');
    // Without the wallet among its accounts, a program can't use its signature.
    if (!accounts.includes(wallet)) continue;
    if (program === coinProgram) checkNative(instruction);
    else if (tokenPrograms.includes(program)) checkTokens(instruction);
    else if (foreignPrograms.includes(program)) refuseAuthority();
    else if (program === accountsProgram && accounts[0] === wallet) paidCoins += tokenAccountDeposit;
  }

  const isNative = payment?.token === nativeCoinAddress || payment?.token === wrappedCoin;
  if (isNative && (payment.decimals ?? coinDecimals) !== coinDecimals)
    refuse('The platform tells wrong amounts of SOL.');
  if (payment?.symbol !== undefined && /^\s*w?sol\s*$/i.test(payment.symbol) !== isNative)
    refuse('The platform calls the token by the name of another one.');
  if (paidCoins > (isNative ? payment.amount : 0n) + mostExtra)
    refuse(
      `The transaction would take ${formatDecimal(String(paidCoins), coinDecimals)} SOL from your wallet, more than you were told.`,
    );
  if (payment && paidTokens > payment.amount)
    refuse('The transaction would take more tokens from your wallet than you were told.');
}
