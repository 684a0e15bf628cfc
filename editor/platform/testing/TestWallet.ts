/*
 * Gives browser tests a Solana wallet with a fresh Ed25519 key pair. In the page, `registerWallet`
 * offers it through the Wallet Standard and passes the bytes to sign to a function that `addTo`
 * exposes. That function runs in Node, where `TestWallet` records the request and then signs or
 * refuses, so the private key never enters the page. `addTo` has to come before the page loads,
 * since its script only runs in documents loaded afterwards.
 */
import { generateKeyPairSync, sign } from 'node:crypto';
import { base58 } from '@scure/base';
import type { BrowserContext } from 'playwright-core';
import type { SignInResult } from '../endpoints';
import type { PlatformApiClient } from '../PlatformApiClient';

const signatureLength = 64;
const keyLength = 32;

/** A wallet that signs whatever it is asked to, unless it is told to refuse. */
export class TestWallet {
  private readonly keys = generateKeyPairSync('ed25519');
  /**
   * In SPKI form, an Ed25519 key is 44 bytes of DER that end with the raw key, hence the last 32.
   * `keys` has to be initialised before this, and this before `address`.
   */
  readonly publicKey = this.keys.publicKey.export({ format: 'der', type: 'spki' }).subarray(-keyLength);
  readonly address = base58.encode(this.publicKey);
  /** The texts and transactions that pages have asked it to sign. */
  readonly requests: Uint8Array[] = [];
  /** Refuses what pages ask for, as its user would. */
  isRefusing = false;

  constructor(readonly name = 'Test Wallet') {}

  sign(message: Uint8Array): Buffer {
    // Calls the imported function, not this method. Ed25519 does its own hashing, so no digest is
    // named.
    return sign(null, message, this.keys.privateKey);
  }

  signText(text: string): string {
    return base58.encode(this.sign(Buffer.from(text)));
  }

  /** Puts its signature into the place that the transaction has for it. */
  signTransaction(transaction: Uint8Array): Uint8Array {
    // A copy, so the caller's bytes stay as they are. The first byte counts the signatures, their
    // places follow, and then the message: with two signatures it begins at 1 + 2 * 64 = 129.
    const signed = Buffer.from(transaction);
    const message = signed.subarray(1 + signed[0]! * signatureLength);
    const keys = message.subarray(4);
    // Signers come first among the keys, in the order of their signatures. A key found at index 1
    // therefore has its signature written at byte 1 + 64 = 65.
    const index = Array.from({ length: signed[0]! }, (_, each) => each).find(
      (each) => this.publicKey.compare(keys.subarray(each * keyLength, (each + 1) * keyLength)) === 0,
    );
    if (index === undefined) throw new Error('This transaction is for another wallet.');
    this.sign(message).copy(signed, 1 + index * signatureLength);
    return signed;
  }

  /** As a page would, without one. */
  async signIn(api: PlatformApiClient): Promise<SignInResult> {
    const place = { domain: 'editor.example', uri: 'https://editor.example/' };
    const { message } = await api.prepareSignIn({ address: this.address, chainId: 101, ...place });
    return api.verifySignIn({ message, signature: this.signText(message) });
  }

  /** Registers it in the pages of a browser, as an extension does. */
  async addTo(context: BrowserContext): Promise<void> {
    await context.exposeFunction(`sign${this.address}`, (bytes: number[], isTransaction: boolean) => {
      const request = Uint8Array.from(bytes);
      // Recorded before the refusal, so `requests` also holds what was turned down.
      this.requests.push(request);
      if (this.isRefusing) return null;
      return [...(isTransaction ? this.signTransaction(request) : this.sign(request))];
    });
    const { name, address, publicKey } = this;
    // The function reaches the page as source text, so it can use only its argument and what the
    // page has, nothing from this module.
    await context.addInitScript(registerWallet, { name, address, publicKey: [...publicKey] });
  }
}

interface RegisteredWallet {
  name: string;
  address: string;
  publicKey: number[];
}

/** Runs in the page. */
function registerWallet({ name, address, publicKey }: RegisteredWallet): void {
  const chains = ['solana:mainnet', 'solana:devnet'];
  const features = ['solana:signMessage', 'solana:signTransaction'];
  const account = { address, publicKey: new Uint8Array(publicKey), chains, features };
  const page = window as unknown as Record<
    string,
    (bytes: number[], isTransaction: boolean) => Promise<number[] | null>
  >;
  const ask = async (bytes: Uint8Array, isTransaction: boolean) => {
    const answer = await page[`sign${address}`]!([...bytes], isTransaction);
    // A refusal arrives as null and becomes an error here, in the page, where callers can read its
    // code.
    if (!answer) throw Object.assign(new Error('User rejected the request.'), { code: 4001 });
    return new Uint8Array(answer);
  };
  const wallet = {
    version: '1.0.0',
    name,
    icon: 'data:image/svg+xml;base64,PHN2ZyB4bWxucz0iaHR0cDovL3d3dy53My5vcmcvMjAwMC9zdmciLz4=',
    chains,
    accounts: [account],
    features: {
      'standard:connect': { version: '1.0.0', connect: async () => ({ accounts: [account] }) },
      'solana:signMessage': {
        version: '1.0.0',
        signMessage: async ({ message }: { message: Uint8Array }) => [
          { signedMessage: message, signature: await ask(message, false) },
        ],
      },
      'solana:signTransaction': {
        version: '1.0.0',
        supportedTransactionVersions: ['legacy', 0],
        signTransaction: async ({ transaction }: { transaction: Uint8Array }) => [
          { signedTransaction: await ask(transaction, true) },
        ],
      },
    },
  };
  const register = ({ register }: { register(wallet: object): void }) => register(wallet);
  addEventListener('wallet-standard:app-ready', (event) => register((event as CustomEvent).detail));
}
