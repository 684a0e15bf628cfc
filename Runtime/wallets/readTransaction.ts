/** Reads the transactions of Solana: those of the first format, and those of version 0. */
import { base58 } from '@scure/base';

export interface Instruction {
  program: string;
  /** Those that the transaction takes from a table on the chain, which never sign, only have a number here. */
  accounts: readonly string[];
  data: Uint8Array;
}
export interface Transaction {
  /** The first one pays the fees. */
  signers: readonly string[];
  /** A recent block: the network by which it is known takes the transaction, for some minutes. */
  blockhash: string;
  instructions: readonly Instruction[];
}

/** The wallet was never asked, or its answer went nowhere: trying again does nothing twice. */
export class UnsignedError extends Error {}

export const signatureLength = 64;
const keyLength = 32;
const mostLengthBytes = 3;

export function readTransaction(bytes: Uint8Array): Transaction {
  let at = 0;
  const need = (condition: boolean) => {
    if (!condition) throw new UnsignedError('The transaction is damaged. Nothing was signed.');
  };
  const read = (length: number) => {
    at += length;
    need(at <= bytes.length);
    return bytes.subarray(at - length, at);
  };
  const readByte = () => read(1)[0]!;
  /** Lengths have seven bits in each byte, the lowest first. */
  const readLength = () => {
    for (let length = 0, index = 0; ; index++) {
      need(index < mostLengthBytes);
      const byte = readByte();
      length |= (byte & 0x7f) << (7 * index);
      if (byte < 0x80) return length;
    }
  };
  const readList = <Item>(readItem: () => Item): Item[] => Array.from({ length: readLength() }, readItem);
  const readKey = () => base58.encode(read(keyLength));

  const signatureCount = readList(() => read(signatureLength)).length;
  const isVersioned = bytes[at]! >= 0x80;
  if (isVersioned && readByte() !== 0x80)
    throw new UnsignedError('The transaction has a format that is not known here. Nothing was signed.');
  const signerCount = readByte();
  // How many accounts stay as they are.
  read(2);
  const keys = readList(readKey);
  need(signerCount > 0 && signerCount <= keys.length && signerCount === signatureCount);
  const blockhash = readKey();
  const instructions = readList(() => {
    const program = keys[readByte()];
    need(program !== undefined);
    const accounts = readList(() => {
      const index = readByte();
      return keys[index] ?? `#${index}`;
    });
    return { program: program!, accounts, data: read(readLength()) };
  });
  if (isVersioned)
    readList(() => {
      readKey();
      readList(readByte);
      readList(readByte);
    });
  need(at === bytes.length);
  return { signers: keys.slice(0, signerCount), blockhash, instructions };
}
