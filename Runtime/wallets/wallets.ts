/** The wallets of a page, by the Wallet Standard: for games, and for the editor. */
import { base58, base64 } from '@scure/base';
import { getWallets } from '@wallet-standard/app';
import type { Wallet, WalletAccount } from '@wallet-standard/base';
import { askServer } from './askServer';
import { checkTransaction, leavesOutDecimals, type Payment } from './checkTransaction';
import { listInjectedWallets } from './injectedWallets';
import { readTransaction, UnsignedError } from './readTransaction';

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
  'solana:signTransaction'?: {
    signTransaction(input: TransactionRequest): Promise<readonly { signedTransaction: Uint8Array }[]>;
  };
  'solana:signAndSendTransaction'?: {
    signAndSendTransaction(input: TransactionRequest): Promise<readonly { signature: unknown }[]>;
  };
}
interface TransactionRequest {
  account: WalletAccount;
  chain: string;
  transaction: Uint8Array;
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

function isCanonicalAddress(address: unknown): boolean {
  if (typeof address !== 'string' || address.length > 44) return false;
  try {
    const key = base58.decode(address);
    return key.length === 32 && base58.encode(key) === address;
  } catch {
    return false;
  }
}

/** How wallets say that the user refused. */
export const rejectedCode = 4001;
export const isRejectedByUser = (error: unknown): boolean =>
  (error as { code?: unknown } | null)?.code === rejectedCode;
/** Whether trying again can do nothing twice. */
export const isSurelyUnsent = (error: unknown): boolean =>
  isRejectedByUser(error) || error instanceof UnsignedError;

/** Asks the user to share an account with this page. */
export async function connectWallet(wallet: Wallet): Promise<WalletConnection> {
  const answer = await waitForWallet(featuresOf(wallet)['standard:connect']!.connect());
  const accounts = answer?.accounts?.length ? answer.accounts : wallet.accounts;
  const account = accounts.find(
    ({ address, chains }) =>
      chains.some((chain) => chain.startsWith('solana:')) && isCanonicalAddress(address),
  );
  if (!account) throw new Error('Unlock a Solana account first.');
  return { wallet, account };
}

/** Null once the wallet no longer shares the account. */
export const getWalletAccountAddress = ({ wallet, account }: WalletConnection): string | null =>
  wallet.accounts.some(({ address }) => address === account.address) ? account.address : null;

function checkActiveWallet(connection: WalletConnection, address: string): void {
  if (getWalletAccountAddress(connection) !== address)
    throw new UnsignedError('The active wallet changed. Connect again.');
}

/** In milliseconds. Users may have to unlock their wallet first. */
const longestAnswer = 180_000;

/** A wallet whose window was closed may never answer. */
async function waitForWallet<Answer>(
  answer: Answer | Promise<Answer>,
  silence = 'Your wallet did not answer. Please retry.',
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isSilent = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(silence)), longestAnswer);
  });
  try {
    return await Promise.race([answer, isSilent]);
  } finally {
    clearTimeout(timer);
  }
}

/**
 * Whoever gets the signature of a text by which a site "wants you to sign in" can do that there as the user: only this page
 * may be named. That holds for texts that are said to prove something else, too. Platforms may write other texts.
 */
function checkNamedSites(text: string): void {
  const sites = text
    .split(' wants you to sign in ')
    .slice(0, -1)
    .map((before) => before.split(/\s/).at(-1)!);
  if (sites.some((site) => /[.:]/.test(site) && site !== location.host))
    throw new UnsignedError(
      'The platform asked for a signature that is not for this site. Nothing was signed.',
    );
}

/** Returns the signature in base58. */
export async function signWalletMessage(
  connection: WalletConnection,
  address: string,
  text: string,
): Promise<string> {
  checkActiveWallet(connection, address);
  checkNamedSites(text);
  const signer = featuresOf(connection.wallet)['solana:signMessage'];
  const message = new TextEncoder().encode(text);
  const answer = await waitForWallet(signer?.signMessage({ account: connection.account, message }));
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

/** A network of the blockchain, for wallets and for whoever sends a signed transaction. */
export interface WalletNetwork {
  /** 101 for the mainnet, 103 for the devnet. */
  chainId: number;
  /** Answers JSON-RPC. Of several servers, any one will do. */
  rpcUrl?: string | readonly string[];
}
const chainNames: Record<number, `solana:${string}`> = { 101: 'solana:mainnet', 102: 'solana:testnet' };
export const getChainName = ({ chainId }: Pick<WalletNetwork, 'chainId'>): `solana:${string}` =>
  chainNames[chainId] ?? 'solana:devnet';

const mostTries = 3;
/** In milliseconds: a block is known everywhere by then. */
const retryDelay = 1000;

/** The public servers of the networks where nothing has a value. */
const testServers: Record<string, string> = {
  'solana:testnet': 'https://api.testnet.solana.com',
  'solana:devnet': 'https://api.devnet.solana.com',
};
const mainServer = 'https://api.mainnet-beta.solana.com';
const isOnThisComputer = (url: string): boolean =>
  URL.canParse(url) && ['127.0.0.1', 'localhost'].includes(new URL(url).hostname);

/** Who says the truth about a network. The platform names servers of its own, so they aren't asked. */
const getPublicServer = (network: WalletNetwork): string =>
  [network.rpcUrl ?? []].flat().find(isOnThisComputer) ?? testServers[getChainName(network)] ?? mainServer;

/** By the decimals, the platform has made the amount from what the user saw. It could name wrong ones. */
async function confirmDecimals(network: WalletNetwork, payment: Payment): Promise<Payment> {
  const answer = await askServer(getPublicServer(network), 'getTokenSupply', [payment.token]);
  const { value } = Object(answer?.result) as { value?: { decimals?: unknown } };
  return typeof value?.decimals === 'number' ? { ...payment, confirmedDecimals: value.decimals } : payment;
}

/**
 * The same transaction is valid on the main network if it names a block of that one, and a signature is all that it takes to
 * send it there.
 */
async function checkTestNetwork(network: WalletNetwork, blockhash: string): Promise<void> {
  if (!testServers[getChainName(network)]) return;
  const url = getPublicServer(network);
  for (let tries = 1; ; tries++) {
    const answer = await askServer(url, 'isBlockhashValid', [blockhash, { commitment: 'processed' }]);
    if ((answer?.result as { value?: unknown } | undefined)?.value === true) return;
    if (tries === mostTries)
      throw new UnsignedError(
        answer
          ? 'The transaction is not for the test network. Nothing was signed.'
          : 'The test network cannot be reached. Nothing was signed.',
      );
    await new Promise((resolve) => setTimeout(resolve, retryDelay));
  }
}

/**
 * Sends a signed transaction through the network's own servers. Returns its signature. Sending it again is harmless: the
 * network does it once.
 */
async function sendToNetwork({ rpcUrl }: WalletNetwork, signed: Uint8Array): Promise<string> {
  const urls = [rpcUrl ?? []].flat();
  if (urls.length === 0) throw new Error('This wallet cannot send transactions. Use Phantom or Solflare.');
  // The first one, by which the network knows the transaction.
  const signature = base58.encode(signed.subarray(1, 65));
  let reason = 'The network did not answer.';
  for (let tries = 0; tries < mostTries; tries++)
    for (const url of urls) {
      const parameters = [base64.encode(signed), { encoding: 'base64' }];
      const answer = await askServer(url, 'sendTransaction', parameters);
      if (typeof answer?.result === 'string') return signature;
      if (!answer) continue;
      // What a lost attempt has done already is refused, as if it had failed.
      const known = (await askServer(url, 'getSignatureStatuses', [[signature]]))?.result;
      if ((known as { value?: unknown[] } | undefined)?.value?.[0]) return signature;
      const words = answer.error?.message;
      // In quotation marks that the server can't close: users must not take its words for ours.
      if (words) reason = `The network says: "${String(words).replaceAll('"', "'")}"`;
      tries = mostTries;
    }
  // A server that has the signed transaction can still send it, whatever it says.
  throw new Error(`This may still be paid. Look at your wallet before you try again. ${reason}`);
}

const maybeSent = 'Your wallet did not say whether it sent this. Look there before you try again.';

/**
 * The transaction is in base64. It is only signed when it takes no more from the wallet than the payment that the user was
 * told, but for fees. Returns the signature by which the network knows it.
 */
export async function signAndSendWalletTransaction(
  connection: WalletConnection,
  address: string,
  network: WalletNetwork,
  transaction: string,
  payment: Payment | null,
): Promise<string> {
  const { wallet, account } = connection;
  const request = { account, chain: getChainName(network), transaction: base64.decode(transaction) };
  const content = readTransaction(request.transaction);
  const isUnconfirmed = payment?.decimals !== undefined && leavesOutDecimals(content);
  checkTransaction(content, address, isUnconfirmed ? await confirmDecimals(network, payment) : payment);
  await checkTestNetwork(network, content.blockhash);
  checkActiveWallet(connection, address);
  const features = featuresOf(wallet);
  const sender = features['solana:signAndSendTransaction'];
  if (sender) {
    const signature = readSignature((await sender.signAndSendTransaction(request))[0]?.signature);
    if (signature?.length === 64) return base58.encode(signature);
    throw new Error(maybeSent);
  }
  const answer = await features['solana:signTransaction']?.signTransaction(request);
  checkActiveWallet(connection, address);
  if (!answer?.[0]) throw new Error('This wallet cannot sign transactions. Use Phantom or Solflare.');
  return sendToNetwork(network, answer[0].signedTransaction);
}
/** For whoever only learns from the wallet whether it was sent. */
export const sendWalletTransaction: typeof signAndSendWalletTransaction = (...request) =>
  waitForWallet(signAndSendWalletTransaction(...request), maybeSent);

export function describeWalletError(error: unknown): string {
  const { message } = (error ?? {}) as { message?: unknown };
  if (isRejectedByUser(error)) return 'Wallet request cancelled. Try again.';
  return typeof message === 'string' && message ? message : 'Your wallet did not answer. Please retry.';
}
