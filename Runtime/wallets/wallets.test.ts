import { TestWallet } from '@editor/platform/testing/TestWallet';
import { afterEach, expect, test, vi } from 'vitest';
import { answerRpc, credit, getBalance, makeChain, nativeCoin } from '../../services/platform/chain';
import { prepareTransaction } from '../../services/platform/transactions';
import { signAndSendWalletTransaction, type WalletConnection } from './wallets';

afterEach(() => vi.unstubAllGlobals());

test('a transaction whose answer gets lost is done once, and not reported as failed', async () => {
  const [payer, shop] = [new TestWallet(), new TestWallet().address];
  const chain = makeChain();
  credit(chain, payer.address, 10n);
  let requests = 0;
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    const answer = answerRpc(chain, JSON.parse(body));
    if (++requests === 1) throw new TypeError('Failed to fetch');
    return Response.json(answer);
  });
  const account = { address: payer.address };
  const signTransaction = async ({ transaction }: { transaction: Uint8Array }) => [
    { signedTransaction: payer.signTransaction(transaction) },
  ];
  const connection = {
    account,
    wallet: { accounts: [account], features: { 'solana:signTransaction': { signTransaction } } },
  } as unknown as WalletConnection;
  const transaction = prepareTransaction({
    signers: [payer.address],
    memo: 'Test',
    operations: [{ do: 'transfer', token: nativeCoin, from: payer.address, to: shop, amount: '4' }],
  });

  const network = { chainId: 103, rpcUrl: 'https://rpc.example' };
  const signature = await signAndSendWalletTransaction(connection, payer.address, network, transaction);
  expect([requests, chain.settled.get(signature), getBalance(chain, shop)]).toEqual([2, null, 4n]);
});
