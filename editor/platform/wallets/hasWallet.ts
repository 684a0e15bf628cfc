import { injectedNames } from '@runtime/wallets/injectedNames';
import { getWallets } from '@wallet-standard/app';

/** Also for what mustn't load all that signs with a wallet. */
export const hasWallet = (): boolean =>
  getWallets().get().length > 0 || injectedNames.some((name) => name in window);
