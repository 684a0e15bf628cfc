// @vitest-environment happy-dom
import type { WalletConnection } from '@runtime/wallets/wallets';
import { afterEach, expect, test, vi } from 'vitest';
import { prepareTransaction } from '../../../../services/platform/transactions';
import { blockchainGame } from '../blockchaintools';
import { sendPayment } from './sendPayment';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a payment that a busy network does after minutes has not failed', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => Response.json({ result: { value: [null] } }));
  const address = `${'1'.repeat(31)}2`;
  const transaction = prepareTransaction({ signers: [address], memo: '', operations: [] });
  const account = { address, chains: ['solana:devnet'] };
  const signAndSendTransaction = vi.fn(async () => [{ signature: new Uint8Array(64).fill(1) }]);
  const features = { 'solana:signAndSendTransaction': { signAndSendTransaction } };
  blockchainGame.connection = {
    account,
    wallet: { accounts: [account], features },
  } as unknown as WalletConnection;

  const start = Date.now();
  const lateAfter: number[] = [];
  const paid = sendPayment(
    transaction,
    null,
    async () => (Date.now() - start > 300_000 ? 'done' : 'waiting'),
    () => lateAfter.push(Date.now() - start),
  );
  await vi.advanceTimersByTimeAsync(310_000);
  await paid;
  expect(lateAfter).toEqual([expect.closeTo(121_000, -4)]);
  expect(signAndSendTransaction).toHaveBeenCalledOnce();
});
