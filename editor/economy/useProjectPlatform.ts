/*
 * Connects a project with the games platform that it names. The address in the project leads to an
 * API client and a session, and usePlatformGame uses such a client to read the game with its chain
 * configuration. findWallet is the common way to a wallet, for signing in here and for sending
 * transactions elsewhere. Missing wallets and failed requests end up as texts for the user.
 */
import type { Project } from '@core/library';
import type { GameChainConfig } from '@editor/platform/chainRecords';
import type { PlatformGame } from '@editor/platform/endpoints';
import {
  createPlatformApiClient,
  type PlatformApiClient,
  PlatformApiError,
} from '@editor/platform/PlatformApiClient';
import { platformApi, usePlatformAuth } from '@editor/platform/PlatformAuthContext';
import { isPlatformGameId } from '@editor/platform/platformNames';
import { type PlatformSession, usePlatformSession } from '@editor/platform/platformSession';
import { checkSignedText, getProjectPlatformApiUrl } from '@editor/platform/projectPlatform';
import { signInWithWallet } from '@editor/platform/wallets/signInWithWallet';
import { connectWalletAccount } from '@editor/platform/wallets/walletConnector';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { getWalletAccountAddress, type WalletConnection } from '@runtime/wallets/wallets';
import { useMemo } from 'react';

export interface ProjectPlatform {
  api: PlatformApiClient;
  /**
   * Null while nobody is signed in to this platform.
   */
  session: PlatformSession | null;
  /** The sign-in of the whole editor is for this platform, too. */
  isShared: boolean;
}

export function useProjectPlatform(project: Project): ProjectPlatform | null {
  const apiUrl = getProjectPlatformApiUrl(project);
  const { available } = usePlatformAuth();
  const session = usePlatformSession(apiUrl);
  // The client stays the same object as long as the address does. Loading the game depends on its
  // identity, so a new client on each render would send the requests again and again. An empty
  // address gives no client, and the hook then returns null.
  const api = useMemo(() => apiUrl && createPlatformApiClient({ baseUrl: apiUrl }), [apiUrl]);
  return api ? { api, session, isShared: available && apiUrl === platformApi?.baseUrl } : null;
}

/** The wallet for the next step, and its address. */
export async function findWallet(): Promise<{ connection: WalletConnection; address: string }> {
  const connection = await connectWalletAccount();
  if (!connection)
    throw new Error(
      t(
        'No wallet was found. Install a wallet such as Phantom or Solflare in this browser. In the desktop app, open the project in the browser editor to do this step.',
      ),
    );
  const address = getWalletAccountAddress(connection);
  if (!address) throw new Error(t('Your wallet did not share an address. Unlock it and try again.'));
  return { connection, address };
}

/** Signs in to a platform that the rest of the editor doesn't use. */
export async function signInToPlatform(api: PlatformApiClient, chainId: number): Promise<void> {
  const { connection } = await findWallet();
  // The text is checked against the platform's address before the wallet signs it; a text that
  // doesn't fit throws, and nothing is signed.
  await signInWithWallet(api, connection, chainId, (text) => checkSignedText(text, api.baseUrl));
}

export interface LoadedGame {
  game: PlatformGame;
  config: GameChainConfig;
}

function describeProblem(error: unknown, gameId: string): string {
  // An empty ID gives an empty text: a project that was never put on the platform has no problem
  // to report.
  if (!error) return gameId && t('The game ID saved in this project is not a platform game ID.');
  // Only a 404 means that the ID is unknown. Other failures, such as a lost connection, keep their
  // own message.
  return error instanceof PlatformApiError && error.status === 404
    ? t('The platform does not know the game ID saved in this project.')
    : (error as Error).message;
}

/** The project's game, as the platform knows it. What was read stays when reading it again fails. */
export function usePlatformGame(api: PlatformApiClient | undefined, gameId: string) {
  const isValid = isPlatformGameId(gameId);
  const { value, error, refresh } = useLoaded(async (): Promise<LoadedGame | null> => {
    // An ID of the wrong form is never sent to the platform.
    if (!api || !isValid) return null;
    // Both or nothing: if one request fails, the other's answer is dropped, so a game never comes
    // with a missing configuration.
    const [game, config] = await Promise.all([api.getGame(gameId), api.getChainConfig(gameId)]);
    return { game, config };
  }, [api, gameId, isValid]);
  return {
    loaded: value ?? null,
    problem: error || !api || !isValid ? describeProblem(error, gameId) : '',
    load: refresh,
  };
}
