/*
 * Signs a connected wallet in: the API prepares a text for its address, the wallet signs it, and
 * the API exchanges the signature for a session.
 */
import { signWalletMessage, type WalletConnection } from '@runtime/wallets/wallets';
import type { PlatformApiClient } from '../PlatformApiClient';
import { setPlatformSession } from '../platformSession';

/** The wallet proves with a signature that it is there. The session is the page's from then on. */
export async function signInWithWallet(
  api: PlatformApiClient,
  connection: WalletConnection,
  chainId = connection.account.chains.includes('solana:mainnet') ? 101 : 103,
  checkText: (text: string) => void = () => {},
): Promise<void> {
  const { address } = connection.account;
  const { message } = await api.prepareSignIn({
    address,
    chainId,
    domain: location.host,
    uri: `${location.origin}/`,
  });
  // Comes before the wallet is asked, so a throw here ends the sign-in without a signature.
  checkText(message);
  const signature = await signWalletMessage(connection, address, message);
  const { token, wallet, nickname } = await api.verifySignIn({ message, signature });
  // Thrown before the session is set, so the page keeps the one it had.
  if (wallet !== address) throw new Error('Wallet changed.');
  setPlatformSession({ token, wallet, nickname: nickname || null, apiUrl: api.baseUrl });
}
