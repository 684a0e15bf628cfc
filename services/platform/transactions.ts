/** Transactions in the format that Solana wallets sign. What they do is written in JSON, for the local chain alone. */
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
export interface Transaction extends Plan {
  message: Uint8Array;
  /** In base58. */
  signatures: string[];
}

const keyLength = 32;
const memoProgram = base58.encode(Buffer.alloc(keyLength, 'memo program'));
const gamesProgram = base58.encode(Buffer.alloc(keyLength, 'games program'));
const signatureLength = 64;

/** Lengths have seven bits in each byte, the lowest first. */
const writeLength = (length: number): number[] =>
  length < 0x80 ? [length] : [(length & 0x7f) | 0x80, ...writeLength(length >> 7)];

function writeMessage({ signers, memo, operations }: Plan): Buffer {
  const signerIndexes = signers.map((_, index) => index);
  const writeInstruction = (program: number, data: string) => {
    const bytes = Buffer.from(data);
    return [
      program,
      ...writeLength(signers.length),
      ...signerIndexes,
      ...writeLength(bytes.length),
      ...bytes,
    ];
  };
  const accounts = [...signers, memoProgram, gamesProgram];
  return Buffer.from([
    ...[signers.length, 0, 2],
    ...writeLength(accounts.length),
    ...accounts.flatMap((address) => [...base58.decode(address)]),
    ...randomBytes(keyLength),
    ...[2, ...writeInstruction(signers.length, memo)],
    ...writeInstruction(signers.length + 1, JSON.stringify(operations)),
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
  const accounts = readList(() => base58.encode(read(keyLength)));
  read(keyLength);
  const data = new Map(
    readList(() => {
      const program = accounts[readByte()];
      readList(readByte);
      return [program, Buffer.from(read(readLength())).toString()];
    }),
  );
  return {
    signers: accounts.slice(0, signerCount),
    memo: data.get(memoProgram) ?? '',
    operations: JSON.parse(data.get(gamesProgram) ?? '[]'),
    message,
    signatures,
  };
}

export const isFullySigned = ({ signers, signatures, message }: Transaction): boolean =>
  signers.length === signatures.length &&
  signers.every((address, index) => isSignedBy(address, message, signatures[index]!));
