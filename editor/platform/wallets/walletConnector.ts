/** The wallet that this window is connected with. */
import { Store } from '@foundation/Store';
import { connectWallet, listWallets, rejectedCode, type WalletConnection } from '@runtime/wallets/wallets';
import type { Wallet } from '@wallet-standard/base';

let current: WalletConnection | null = null;
export const getConnectedWallet = (): WalletConnection | null => current;
/** The next step connects afresh, and asks with which wallet if there are several. */
export function forgetWalletConnection(): void {
  current = null;
}

/** The question that `WalletChoiceDialog` asks, while there is one. */
export const walletChoice = new Store<{ answer: ((wallet: Wallet | null) => void) | null }>({ answer: null });

async function chooseWallet(): Promise<Wallet | null> {
  const [wallet, other] = listWallets();
  if (!wallet || !other) return wallet ?? null;
  walletChoice.getState().answer?.(null);
  const chosen = await new Promise<Wallet | null>((answer) => walletChoice.update({ answer }));
  if (!chosen) throw Object.assign(new Error('No wallet was chosen.'), { code: rejectedCode });
  return chosen;
}

/** Without a wallet, the one that is connected, or else the one that the user chooses. Null when there is none. */
export async function connectWalletAccount(wallet: Wallet): Promise<WalletConnection>;
export async function connectWalletAccount(): Promise<WalletConnection | null>;
export async function connectWalletAccount(chosen?: Wallet): Promise<WalletConnection | null> {
  const wallet = chosen ?? current?.wallet ?? (await chooseWallet());
  if (wallet) current = await connectWallet(wallet);
  return wallet ? current : null;
}
