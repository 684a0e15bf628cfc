// @vitest-environment happy-dom
import type { WalletConnection } from '@runtime/wallets/wallets';
import { afterEach, expect, test, vi } from 'vitest';
import { prepareTransaction } from '../../../../services/platform/transactions';
import { sendPayment } from './sendPayment';

// Through connect, each test fakes the clock and fetch. The real ones come back here, or a test
// would start on the clock of the one before.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A wallet that sends what it signs, on a network that says this about transactions. */
function connect(getStatus: () => object | null) {
  vi.useFakeTimers();
  // A comparison that is true answers isBlockhashValid with true. Any other method gets a list
  // with one status, the shape that isFinalized reads.
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) =>
    Response.json({ result: { value: JSON.parse(body).method === 'isBlockhashValid' || [getStatus()] } }),
  );
  const address = `${'1'.repeat(31)}2`;
  const transaction = prepareTransaction({ signers: [address], memo: '', operations: [] });
  const account = { address, chains: ['solana:devnet'] };
  const signAndSendTransaction = vi.fn(async () => [{ signature: new Uint8Array(64).fill(1) }]);
  const features = { 'solana:signAndSendTransaction': { signAndSendTransaction } };
  const wallet = { account, wallet: { accounts: [account], features } } as unknown as WalletConnection;
  return { wallet, transaction, signAndSendTransaction };
}

// The wallet answers at once, so the wait counts from about 0. Polls come each second until more
// than 120 seconds have passed, which calls onLate at about 121 seconds, then every 5 seconds
// until the platform says done after 300.
test('a payment that a busy network does after minutes has not failed', async () => {
  const { wallet, transaction, signAndSendTransaction } = connect(() => null);
  const start = Date.now();
  const lateAfter: number[] = [];
  const paid = sendPayment(
    wallet,
    transaction,
    null,
    async () => (Date.now() - start > 300_000 ? 'done' : 'waiting'),
    () => lateAfter.push(Date.now() - start),
  );
  await vi.advanceTimersByTimeAsync(310_000);
  await paid;
  // The precision of -4 allows a difference below 5000 ms.
  expect(lateAfter).toEqual([expect.closeTo(121_000, -4)]);
  expect(signAndSendTransaction).toHaveBeenCalledOnce();
});

// Without a signature, the wait counts from the call and ends after 15 minutes: still open at 14,
// rejected by 16.
test('a wallet that never answers may have paid, and blocks nothing forever', async () => {
  const { wallet, transaction, signAndSendTransaction } = connect(() => null);
  signAndSendTransaction.mockReturnValue(new Promise(() => {}));
  let status: 'waiting' | 'done' = 'waiting';
  const send = () =>
    sendPayment(wallet, transaction, null, async () => status).then(
      () => 'paid',
      (error: Error) => error.message,
    );
  const unpaid = send();
  await vi.advanceTimersByTimeAsync(14 * 60_000);
  // The payment stands first in the race, so its result would win if it had settled.
  expect(await Promise.race([unpaid, 'still waiting'])).toBe('still waiting');
  await vi.advanceTimersByTimeAsync(2 * 60_000);
  expect(await unpaid).toContain('Look at your wallet');
  const paid = send();
  await vi.advanceTimersByTimeAsync(60_000);
  status = 'done';
  // Longer than the 5 seconds between two questions while the wallet is silent.
  await vi.advanceTimersByTimeAsync(6000);
  expect(await paid).toBe('paid');
  expect(signAndSendTransaction).toHaveBeenCalledTimes(2);
});

test.each([
  ['no longer knows the player', () => Promise.reject(new Error('Sign in first.'))],
  ['says that it was cancelled', async () => 'cancelled' as const],
])('a payment that the network has done has not failed, though the platform %s', async (_, getStatus) => {
  let isDone = false;
  const { wallet, transaction } = connect(() =>
    isDone ? { confirmationStatus: 'finalized', err: null } : null,
  );
  let isAsked = false;
  // The first question comes before signing, where a rejection would end the payment. So it
  // answers waiting, and only later ones get the answer of the case.
  const paid = sendPayment(wallet, transaction, null, async () => {
    if (isAsked) return getStatus();
    isAsked = true;
    isDone = true;
    return 'waiting';
  });
  await vi.advanceTimersByTimeAsync(5000);
  await paid;
});
