/**
 * Transactions in the format that Solana wallets sign. They transfer as real ones do, but that tokens are at the address of
 * their owner. All else is for a program of the local chain alone, in JSON.
 */
import { randomBytes } from 'node:crypto';
import { base58 } from '@scure/base';
import { isSignedBy, type Signer } from './signatures';

/** An amount of a token, or of the network's own coin. */
export interface Transfer {
  do: 'transfer';
  token: string;
  from: string;
  to: string;
  amount: string;
  /** Of the token. This chain doesn't compare them. */
  decimals?: number;
}
export type Operation =
  | Transfer
  /** The creator of the coin gets all of it. */
  | {
      do: 'create coin';
      mint: string;
      creator: string;
      name: string;
      symbol: string;
      decimals: number;
      supply: string;
      website: string;
    }
  | {
      do: 'create pool';
      pool: string;
      gameId: string;
      creator: string;
      creatorBps: number;
      poolBps: number;
      burnBps: number;
    }
  | { do: 'limit'; pool: string; token: string; amount: string }
  | { do: 'pause'; pool: string; paused: boolean }
  /** Back to the creator. */
  | { do: 'take back'; pool: string; token: string; amount: string }
  /** To a player, once for each voucher. */
  | { do: 'pay out'; pool: string; token: string; amount: string; to: string; voucher: string }
  /** The voucher pays no more. */
  | { do: 'cancel'; pool: string; voucher: string }
  /** Lets the platform find a payment that it has prepared. */
  | { do: 'refer'; reference: string }
  | { do: 'swap'; mint: string; from: string; side: 'Buy' | 'Sell'; amount: string; minimum: string };

interface Plan {
  /** The first one pays. */
  signers: readonly string[];
  /** Wallets show it: it names who asks, and what for. */
  memo: string;
  operations: readonly Operation[];
}
interface Instruction {
  program: string;
  accounts: readonly string[];
  data: Buffer;
}
export interface Transaction extends Plan {
  message: Uint8Array;
  /** In base58. */
  signatures: string[];
}

const keyLength = 32;
const signatureLength = 64;
const memoProgram = base58.encode(Buffer.alloc(keyLength, 'memo program'));
const gamesProgram = base58.encode(Buffer.alloc(keyLength, 'games program'));
/** Stands for the network's own coin, and is the address of the program that moves it. */
export const nativeCoin = base58.encode(Buffer.alloc(keyLength));
const tokenProgram = 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA';
const coinTransfer = Buffer.from([2, 0, 0, 0]);
const tokenTransfer = Buffer.from([12]);

function writeOperation(operation: Operation, signers: readonly string[]): Instruction {
  if (operation.do !== 'transfer')
    return { program: gamesProgram, accounts: signers, data: Buffer.from(JSON.stringify(operation)) };
  const { token, from, to, decimals = 0 } = operation;
  const amount = Buffer.alloc(8);
  amount.writeBigUInt64LE(BigInt(operation.amount));
  return token === nativeCoin
    ? { program: nativeCoin, accounts: [from, to], data: Buffer.concat([coinTransfer, amount]) }
    : {
        program: tokenProgram,
        accounts: [from, token, to, from],
        data: Buffer.concat([tokenTransfer, amount, Buffer.from([decimals])]),
      };
}
function readOperation({ program, accounts, data }: Instruction): Operation[] {
  const transfer = (token: string, from: string, to: string, at: number): Operation[] => [
    { do: 'transfer', token, from, to, amount: String(data.readBigUInt64LE(at)) },
  ];
  const [first = '', second = '', third = ''] = accounts;
  if (program === nativeCoin) return transfer(nativeCoin, first, second, coinTransfer.length);
  if (program === tokenProgram) return transfer(second, first, third, tokenTransfer.length);
  return program === gamesProgram ? [JSON.parse(data.toString())] : [];
}

const blockStart = Buffer.from('local chain');
/** Each transaction gets a block of its own, so that the same payment can be made twice. */
export const isOwnBlock = (blockhash: string): boolean =>
  blockStart.equals(base58.decode(blockhash).subarray(0, blockStart.length));

/** Lengths have seven bits in each byte, the lowest first. */
const writeLength = (length: number): number[] =>
  length < 0x80 ? [length] : [(length & 0x7f) | 0x80, ...writeLength(length >> 7)];

function writeMessage({ signers, memo, operations }: Plan): Buffer {
  const instructions = [
    { program: memoProgram, accounts: signers, data: Buffer.from(memo) },
    ...operations.map((operation) => writeOperation(operation, signers)),
  ];
  const programs = new Set(instructions.map(({ program }) => program));
  const used = instructions.flatMap(({ accounts }) => accounts).filter((address) => !programs.has(address));
  const accounts = [...new Set([...signers, ...used, ...programs])];
  const writeAccount = (address: string) => accounts.indexOf(address);
  return Buffer.from([
    ...[signers.length, 0, programs.size],
    ...writeLength(accounts.length),
    ...accounts.flatMap((address) => [...base58.decode(address)]),
    ...blockStart,
    ...randomBytes(keyLength - blockStart.length),
    ...writeLength(instructions.length),
    ...instructions.flatMap(({ program, accounts, data }) => [
      writeAccount(program),
      ...writeLength(accounts.length),
      ...accounts.map(writeAccount),
      ...writeLength(data.length),
      ...data,
    ]),
  ]);
}

/** Returns the transaction in base64. Whoever isn't among `present` still has to sign it. */
export function prepareTransaction(plan: Plan, present: readonly Signer[] = []): string {
  const message = writeMessage(plan);
  const signatures = plan.signers.map(
    (address) =>
      present.find((signer) => signer.address === address)?.sign(message) ?? Buffer.alloc(signatureLength),
  );
  return Buffer.concat([Buffer.from([signatures.length]), ...signatures, message]).toString('base64');
}

export function readTransaction(bytes: Uint8Array): Transaction {
  let at = 0;
  const read = (length: number) => {
    at += length;
    if (at > bytes.length) throw new Error('The transaction is cut off.');
    return bytes.subarray(at - length, at);
  };
  const readByte = () => read(1)[0]!;
  const readLength = (): number => {
    const byte = readByte();
    return byte < 0x80 ? byte : (byte & 0x7f) + readLength() * 0x80;
  };
  const readList = <Item>(readItem: () => Item) => Array.from({ length: readLength() }, readItem);

  const signatures = readList(() => base58.encode(read(signatureLength)));
  const message = bytes.subarray(at);
  const [signerCount = 0] = read(3);
  const addresses = readList(() => base58.encode(read(keyLength)));
  const readAddress = () => addresses[readByte()] ?? '';
  read(keyLength);
  const instructions = readList(() => ({
    program: readAddress(),
    accounts: readList(readAddress),
    data: Buffer.from(read(readLength())),
  }));
  return {
    signers: addresses.slice(0, signerCount),
    memo: String(instructions.find(({ program }) => program === memoProgram)?.data ?? ''),
    operations: instructions.flatMap(readOperation),
    message,
    signatures,
  };
}

export const isFullySigned = ({ signers, signatures, message }: Transaction): boolean =>
  signers.length === signatures.length &&
  signers.every((address, index) => isSignedBy(address, message, signatures[index]!));
