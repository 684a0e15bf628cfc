import { generateKeyPairSync, sign } from 'node:crypto';
import { base58 } from '@scure/base';
import type { BrowserContext } from 'playwright-core';
import type { PlatformApiClient, SignInResult } from '../PlatformApiClient';

/** A wallet that signs whatever it is asked to. */
export class TestWallet {
  private readonly keys = generateKeyPairSync('ed25519');
  readonly publicKey = this.keys.publicKey.export({ format: 'der', type: 'spki' }).subarray(-32);
  readonly address = base58.encode(this.publicKey);

  sign(message: Uint8Array): Buffer {
    return sign(null, message, this.keys.privateKey);
  }

  /** As a page would, without one. */
  async signIn(api: PlatformApiClient): Promise<SignInResult> {
    const place = { domain: 'editor.example', uri: 'https://editor.example/' };
    const { message } = await api.prepareSignIn({ address: this.address, chainId: 101, ...place });
    return api.verifySignIn({ message, signature: base58.encode(this.sign(Buffer.from(message))) });
  }

  /** Registers it in the pages of a browser, as an extension does. */
  async addTo(context: BrowserContext): Promise<void> {
    await context.exposeFunction('signWithTestWallet', (message: number[]) => [
      ...this.sign(Uint8Array.from(message)),
    ]);
    await context.addInitScript(registerWallet, { address: this.address, publicKey: [...this.publicKey] });
  }
}

/** Runs in the page. */
function registerWallet({ address, publicKey }: { address: string; publicKey: number[] }): void {
  const chains = ['solana:mainnet', 'solana:devnet'];
  const account = { address, publicKey: new Uint8Array(publicKey), chains, features: ['solana:signMessage'] };
  const page = window as unknown as { signWithTestWallet(message: number[]): Promise<number[]> };
  const wallet = {
    version: '1.0.0',
    name: 'Test Wallet',
    icon: 'data:image/svg+xml;base64,PHN2ZyB4bWxucz0iaHR0cDovL3d3dy53My5vcmcvMjAwMC9zdmciLz4=',
    chains,
    accounts: [account],
    features: {
      'standard:connect': { version: '1.0.0', connect: async () => ({ accounts: [account] }) },
      'solana:signMessage': {
        version: '1.0.0',
        signMessage: async ({ message }: { message: Uint8Array }) => [
          { signedMessage: message, signature: new Uint8Array(await page.signWithTestWallet([...message])) },
        ],
      },
    },
  };
  const register = ({ register }: { register(wallet: object): void }) => register(wallet);
  addEventListener('wallet-standard:app-ready', (event) => register((event as CustomEvent).detail));
}
