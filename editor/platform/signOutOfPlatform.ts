import type { PlatformApiClient } from './PlatformApiClient';
import { endPlatformSession, getPlatformSession } from './platformSession';

/** Ends the session with this platform, and the connection to the wallet. Never rejects. */
export async function signOutOfPlatform(api: PlatformApiClient): Promise<void> {
  const current = getPlatformSession(api.baseUrl);
  if (current) endPlatformSession(current);
  const { forgetWalletConnection } = await import('./wallets/walletConnector');
  forgetWalletConnection();
  // Whoever can't be told learns of it when the token expires.
  if (current) await api.signOut(current.token).catch(() => {});
}
