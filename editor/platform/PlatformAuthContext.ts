import { ProductConfig } from '@foundation/ProductConfig';
import { createContext, useContext } from 'react';
import { createPlatformApiClient, type PlatformApiClient } from './PlatformApiClient';
import { isValidPlatformApiUrl } from './platformNames';
import type { PlatformSession } from './platformSession';

export interface PlatformAuth {
  /** This run of the editor has a games platform. */
  available: boolean;
  /** In a browser, users sign in with a wallet there; the desktop hands this to a browser. */
  mode: 'none' | 'solana' | 'desktop-browser';
  session: PlatformSession | null;
  openNicknameDialog(): void;
  startDesktopSignIn(): void;
  signOut(): Promise<void>;
}

export const PlatformAuthContext = createContext<PlatformAuth>({
  available: false,
  mode: 'none',
  session: null,
  openNicknameDialog() {},
  startDesktopSignIn() {},
  async signOut() {},
});
export const usePlatformAuth = (): PlatformAuth => useContext(PlatformAuthContext);

const { platformApiUrl } = ProductConfig;
/** The client of this build's platform; null when it has none. */
export const platformApi: PlatformApiClient | null = isValidPlatformApiUrl(platformApiUrl)
  ? createPlatformApiClient({ baseUrl: platformApiUrl })
  : null;
