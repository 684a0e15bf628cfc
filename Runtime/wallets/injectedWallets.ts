/*
 * Finds wallets that put an object into the page and gives them the interface of the Wallet
 * Standard, so that callers can treat them like wallets that register themselves.
 * `listInjectedWallets` looks at the page on each call, but wraps a provider only once. Each
 * wrapper remembers the account that was connected: `connect` sets it, and the list of accounts
 * and the events follow the provider from there. To sign, the bytes of a transaction are dressed
 * up as the object that these wallets expect, and its bytes are taken back afterwards.
 */
import { base58 } from '@scure/base';
import type { Wallet, WalletAccount } from '@wallet-standard/base';
import { readTransaction, signatureLength } from './readTransaction';

type PublicKey = { toBytes(): Uint8Array };

/** What some wallets put into the page, where they don't register themselves. */
interface InjectedProvider {
  isPhantom?: boolean;
  publicKey?: PublicKey | null;
  connect(): Promise<{ publicKey?: PublicKey } | false | undefined>;
  /**
   * Not all wallets have the optional methods. Without one that signs, the wrapper leaves out the
   * feature.
   */
  signMessage?(message: Uint8Array, display: 'utf8'): Promise<{ signature: unknown } | Uint8Array>;
  signTransaction?(transaction: object): Promise<{ serialize(): Uint8Array }>;
  on?(event: string, listener: (key?: PublicKey | null) => void): void;
  off?(event: string, listener: (key?: PublicKey | null) => void): void;
}
type Page = Partial<Record<string, InjectedProvider & { solana?: InjectedProvider }>>;

function findProviders(): [name: string, provider: InjectedProvider | undefined][] {
  const { phantom, solana, solflare, backpack } = globalThis as unknown as Page;
  // Several wallets may use the name `solana`, so it counts as Phantom only if it says so.
  return [
    ['Phantom', phantom?.solana ?? (solana?.isPhantom ? solana : undefined)],
    ['Solflare', solflare],
    ['Backpack', backpack?.solana ?? backpack],
  ];
}

const chains = ['solana:mainnet', 'solana:devnet', 'solana:testnet'] as const;
const makeAccount = (key: PublicKey): WalletAccount => {
  const publicKey = key.toBytes();
  return { address: base58.encode(publicKey), publicKey, chains, features: ['solana:signMessage'] };
};
const addressOf = (key?: PublicKey | null) => key && base58.encode(key.toBytes());

/**
 * These wallets take transactions as objects with the interface of `VersionedTransaction` in `@solana/web3.js`: they
 * serialize it, and some add their signature to it.
 */
function makeTransaction(bytes: Uint8Array) {
  // Throws if the bytes can't be read, before the provider gets anything.
  const { signers } = readTransaction(bytes);
  // After the byte with the number of signatures: with signatures of 64 bytes, at 65 for one
  // signer and at 129 for two.
  const messageAt = 1 + signatureLength * signers.length;
  // A copy, because `addSignature` writes into it and the caller's bytes have to stay as they are.
  const serialized = Uint8Array.from(bytes);
  const message = serialized.subarray(messageAt);
  const version = message[0]! < 0x80 ? 'legacy' : 0;
  const getSignature = (index: number) =>
    serialized.subarray(1 + signatureLength * index, 1 + signatureLength * (index + 1));
  return {
    version,
    message: { version, serialize: () => message },
    signatures: signers.map((_, index) => getSignature(index)),
    // Signatures are views into `serialized`, so this also changes `signatures` and what
    // `serialize` returns.
    addSignature: (key: PublicKey, signature: Uint8Array) =>
      getSignature(signers.indexOf(base58.encode(key.toBytes()))).set(signature),
    serialize: () => serialized,
  };
}

/** The same object for a provider each time, so that lists of wallets can be compared. */
const wrapped = new WeakMap<InjectedProvider, Wallet>();

export const listInjectedWallets = (): Wallet[] =>
  findProviders().flatMap(([name, provider]) => {
    // Anything in the page can have one of these names.
    if (typeof provider?.connect !== 'function') return [];
    if (!wrapped.has(provider)) wrapped.set(provider, wrapInjectedWallet(name, provider));
    return wrapped.get(provider)!;
  });

/** Gives it the interface of wallets that follow the Wallet Standard. */
function wrapInjectedWallet(name: string, provider: InjectedProvider): Wallet {
  // Stays null until `connect` succeeds, so a provider that already shows a key doesn't count as
  // connected.
  let account: WalletAccount | null = null;
  const listAccounts = () => {
    const { publicKey } = provider;
    // One that is locked shares none.
    if (!account || !publicKey) return [];
    // The user may have switched accounts without an event. While the address is the same, so is
    // the object.
    if (addressOf(publicKey) !== account.address) account = makeAccount(publicKey);
    return [account];
  };
  return {
    version: '1.0.0',
    name,
    // Without an icon of its own, a general one is shown.
    icon: 'data:image/svg+xml;base64,',
    chains,
    get accounts() {
      return listAccounts();
    },
    features: {
      'standard:connect': {
        version: '1.0.0',
        async connect() {
          const answer = await provider.connect();
          // False is a refusal, even if the provider still has a key. Otherwise its own key goes
          // before the one in the answer, which can be undefined.
          const key = answer === false ? null : (provider.publicKey ?? answer?.publicKey);
          if (!key) throw new Error('Unlock your wallet and approve the connection.');
          account = makeAccount(key);
          return { accounts: [account] };
        },
      },
      'standard:events': {
        version: '1.0.0',
        on(_event: 'change', listener: (change: { accounts: readonly WalletAccount[] }) => void) {
          // Also serves a change of accounts without a key.
          const forget = () => {
            account = null;
            listener({ accounts: [] });
          };
          const onAccountChanged = (key?: PublicKey | null) => {
            if (!account || !key) return forget();
            // Listeners hear nothing when the account is still the same, as after an event that
            // repeats it.
            if (addressOf(key) === account.address) return;
            account = makeAccount(key);
            listener({ accounts: [account] });
          };
          provider.on?.('disconnect', forget);
          provider.on?.('accountChanged', onAccountChanged);
          // `off` needs the same functions that `on` was given.
          return () => {
            provider.off?.('disconnect', forget);
            provider.off?.('accountChanged', onAccountChanged);
          };
        },
      },
      ...(provider.signTransaction && {
        'solana:signTransaction': {
          version: '1.0.0',
          supportedTransactionVersions: ['legacy', 0],
          async signTransaction({ transaction }: { transaction: Uint8Array }) {
            // The provider may return this object or another one: only its `serialize` is used.
            const signed = await provider.signTransaction!(makeTransaction(transaction));
            return [{ signedTransaction: signed.serialize() }];
          },
        },
      }),
      ...(provider.signMessage && {
        'solana:signMessage': {
          version: '1.0.0',
          async signMessage({ message }: { message: Uint8Array }) {
            const answer = await provider.signMessage!(message, 'utf8');
            // Some providers answer with the bare signature, others with an object around it.
            return [{ signedMessage: message, signature: 'signature' in answer ? answer.signature : answer }];
          },
        },
      }),
    },
  };
}
