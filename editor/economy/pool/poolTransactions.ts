import type { PreparedWalletTransaction } from '@editor/platform/chainRecords';
import { shortenAddress } from '@editor/platform/platformNames';
import { forgetWalletConnection } from '@editor/platform/wallets/walletConnector';
import { delay } from '@foundation/async/delay';
import { t } from '@foundation/i18n';
import type { Payment } from '@runtime/wallets/checkTransaction';
import { sendWalletTransaction } from '@runtime/wallets/wallets';
import type { CreatorEconomy } from '../CreatorEconomy';
import { findWallet } from '../useProjectPlatform';

/**
 * The creator's wallet signs and sends what the platform has prepared, if it takes no more than the payment. Returns the
 * hash of the transaction.
 */
export async function sendPreparedTransaction(
  { config, session }: CreatorEconomy,
  { network, transaction }: PreparedWalletTransaction,
  payment: Payment | null = null,
): Promise<string> {
  if (!transaction) throw new Error(t('The platform has prepared nothing to sign. Try again.'));
  if (network.chainId !== config.network.chainId)
    throw new Error(t('The game is on another network now. Nothing was signed: open this tab again.'));
  const creator = session.wallet;
  const { connection, address } = await findWallet();
  if (address !== creator) {
    forgetWalletConnection();
    throw new Error(
      t('Your wallet is on {current}. Switch it to {creator}, which put this game on the platform.', {
        current: shortenAddress(address),
        creator: shortenAddress(creator),
      }),
    );
  }
  return sendWalletTransaction(connection, creator, network, transaction, payment);
}

const poolWaitAttempts = 40;
/** In milliseconds. */
const waitInterval = 1500;

/**
 * Asks until the platform has seen a change on the chain. Resolves to false when it hasn't after many attempts, or when
 * nobody is waiting any more.
 */
export async function waitForPool(
  hasChanged: () => Promise<boolean>,
  isGone: () => boolean,
): Promise<boolean> {
  for (let attempt = 0; attempt < poolWaitAttempts; attempt++) {
    await delay(waitInterval);
    if (isGone()) return false;
    if (await hasChanged()) return true;
  }
  return false;
}

/**
 * The transactions that create pools, by game. They outlive the dialog, so that a creation whose wait was cut short can
 * still be confirmed.
 */
export const rememberedPoolCreationHashes = new Map<string, string>();

/** In milliseconds. The network takes no transaction that is as old as this: one that it has dropped stays undone. */
const longestCreation = 5 * 60_000;
export function rememberPoolCreation(gameId: string, hash: string): void {
  rememberedPoolCreationHashes.set(gameId, hash);
  setTimeout(() => {
    if (rememberedPoolCreationHashes.get(gameId) === hash) rememberedPoolCreationHashes.delete(gameId);
  }, longestCreation);
}
