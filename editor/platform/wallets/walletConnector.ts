import { base58 } from '@scure/base';
import { getWallets } from '@wallet-standard/app';
import type { Wallet, WalletAccount } from '@wallet-standard/base';
import { PlatformApiError } from '../PlatformApiClient';
import { listInjectedWallets } from './injectedWallets';

/** "login" needs a wallet that signs texts, "trade" one that signs transactions. */
export type WalletPurpose = 'login' | 'trade';

export interface WalletConnection {
  readonly wallet: Wallet;
  readonly account: WalletAccount;
}

/** The features that are used, by their names in the Wallet Standard. */
interface Features {
  'standard:connect'?: { connect(): Promise<{ accounts: readonly WalletAccount[] }> };
  'solana:signMessage'?: {
    signMessage(input: {
      account: WalletAccount;
      message: Uint8Array;
    }): Promise<readonly { signature: unknown }[]>;
  };
}
const featuresOf = (wallet: Wallet) => wallet.features as Features;

const neededFeatures: Record<WalletPurpose, readonly string[]> = {
  login: ['solana:signMessage'],
  trade: ['solana:signTransaction', 'solana:signAndSendTransaction'],
};

/** The wallets of this page. One that registered itself is preferred to the object that it puts into the page. */
export function listWallets(purpose: WalletPurpose = 'login'): Wallet[] {
  const names = new Set<string>();
  return [...getWallets().get(), ...listInjectedWallets()].filter((wallet) => {
    if (
      typeof wallet.name !== 'string' ||
      typeof featuresOf(wallet)['standard:connect']?.connect !== 'function'
    )
      return false;
    if (!neededFeatures[purpose].some((feature) => feature in wallet.features)) return false;
    const name = wallet.name.trim().toLowerCase();
    return !names.has(name) && names.add(name);
  });
}

/** In milliseconds. Wallets that only put an object into the page don't say when. */
const watchInterval = 800;

/** Calls back with the list at once, and whenever it changes. Returns the function that stops this. */
export function watchWallets(
  callback: (wallets: Wallet[]) => void,
  purpose: WalletPurpose = 'login',
): () => void {
  let last: Wallet[] | null = null;
  const check = () => {
    const wallets = listWallets(purpose);
    if (last?.length === wallets.length && last.every((wallet, index) => wallet === wallets[index])) return;
    last = wallets;
    callback(wallets);
  };
  check();
  const stops = [getWallets().on('register', check), getWallets().on('unregister', check)];
  const timer = setInterval(check, watchInterval);
  addEventListener('focus', check);
  return () => {
    for (const stop of stops) stop();
    clearInterval(timer);
    removeEventListener('focus', check);
  };
}

let current: WalletConnection | null = null;
export const getConnectedWallet = (): WalletConnection | null => current;
/** The next step connects afresh. */
export function forgetWalletConnection(): void {
  current = null;
}

function isCanonicalAddress(address: unknown): boolean {
  if (typeof address !== 'string' || address.length > 44) return false;
  try {
    const key = base58.decode(address);
    return key.length === 32 && base58.encode(key) === address;
  } catch {
    return false;
  }
}

function findOnlyWallet(): Wallet | undefined {
  const [wallet, other] = listWallets();
  return other ? undefined : wallet;
}

/** Without a wallet, the one that is connected; or else the only one that there is. */
export async function connectWalletAccount(
  wallet: Wallet | undefined = current?.wallet ?? findOnlyWallet(),
): Promise<WalletConnection> {
  if (!wallet) throw new Error('Open a Solana wallet such as Phantom or Solflare.');
  const answer = await featuresOf(wallet)['standard:connect']!.connect();
  const accounts = answer?.accounts?.length ? answer.accounts : wallet.accounts;
  const account = accounts.find(
    ({ address, chains }) =>
      chains.some((chain) => chain.startsWith('solana:')) && isCanonicalAddress(address),
  );
  if (!account) throw new Error('Unlock a Solana account first.');
  current = { wallet, account };
  return current;
}

function checkActiveWallet({ wallet, account }: WalletConnection, address: string): void {
  const isActive = account.address === address && wallet.accounts.some((each) => each.address === address);
  if (!isActive) throw new Error('The active wallet changed. Connect again.');
}

/** Returns the signature in base58. */
export async function signWalletMessage(
  connection: WalletConnection,
  address: string,
  text: string,
): Promise<string> {
  checkActiveWallet(connection, address);
  const signer = featuresOf(connection.wallet)['solana:signMessage'];
  const answer = await signer?.signMessage({
    account: connection.account,
    message: new TextEncoder().encode(text),
  });
  checkActiveWallet(connection, address);
  const signature = readSignature(answer?.[0]?.signature);
  if (signature?.length !== 64)
    throw new Error('Your wallet did not return a valid signature. Please retry.');
  return base58.encode(signature);
}
function readSignature(signature: unknown): Uint8Array | null {
  if (signature instanceof Uint8Array) return signature;
  try {
    return typeof signature === 'string' ? base58.decode(signature) : null;
  } catch {
    return null;
  }
}

/** How wallets say that the user refused. */
const rejectedCode = 4001;

export function describeWalletError(error: unknown): string {
  if (error instanceof PlatformApiError) return error.message;
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  if (code === rejectedCode) return 'Wallet request cancelled. Try again.';
  return typeof message === 'string' && message ? message : 'Your wallet did not answer. Please retry.';
}
