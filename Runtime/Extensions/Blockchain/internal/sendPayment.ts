import type { Payment } from '../../../wallets/checkTransaction';
import type { WalletConnection } from '../../../wallets/wallets';
import { solana } from '../A_solana.min';
import { getGameNetwork, getRpcUrls } from '../blockchaintools';
import { isFinalized } from './network';

/** In milliseconds. */
const pollInterval = 1000;
const usualWait = 120_000;
const latePollInterval = 5000;
/** By then, the network refuses the transaction as too old. */
const longestWait = 15 * 60_000;

const pause = (duration: number) => new Promise((resolve) => setTimeout(resolve, duration));

/**
 * Lets the player sign what the platform has prepared, and waits until the network has done it for good. A busy network
 * can take minutes: that is no failure, which would make players pay again. `onLate` is called when it takes long. Nothing
 * is signed that takes more than the payment.
 */
export async function sendPayment(
  connection: WalletConnection,
  transaction: string,
  payment: Payment | null,
  getStatus: () => Promise<'waiting' | 'done' | 'cancelled'>,
  onLate: () => void = () => {},
): Promise<void> {
  // The network may have done it after the game has given up waiting: nobody pays twice.
  if ((await getStatus()) === 'done') return;
  const { address } = connection.account;
  const urls = getRpcUrls();
  const network = { chainId: getGameNetwork().chainId, rpcUrl: urls };
  let start = Date.now();
  let signature = '';
  const answer = solana
    .signAndSendWalletTransaction(connection, address, network, transaction, payment)
    .then((found) => {
      signature = found;
      start = Date.now();
    });
  let isLate = false;
  for (;;) {
    // Some wallets send it and never answer.
    if (!signature) await Promise.race([answer, pause(latePollInterval)]);
    // The wallet may have sent it: a question that gets lost says nothing about the payment.
    const status = await getStatus().catch(() => 'unknown' as const);
    if (status === 'done') return;
    const waited = Date.now() - start;
    const isOver = status === 'cancelled' || waited > longestWait;
    // The platform learns of it soon. When it doesn't answer, as after the sign-in has ended, the network's word is enough.
    if (signature && (await isFinalized(urls, signature)) && (isOver || status === 'unknown')) return;
    if (isOver) throw new Error('This was not confirmed in time. Look at your wallet before you try again.');
    if (!signature) continue;
    if (!isLate && waited > usualWait) {
      isLate = true;
      onLate();
    }
    await pause(isLate ? latePollInterval : pollInterval);
  }
}
