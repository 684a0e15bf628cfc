import { TestWallet } from '@editor/platform/testing/TestWallet';
import { afterEach, expect, test, vi } from 'vitest';
import { answerRpc, credit, getBalance, makeChain } from '../../services/platform/chain';
import { nativeCoin, prepareTransaction } from '../../services/platform/transactions';
import { isSurelyUnsent, signAndSendWalletTransaction, type WalletConnection } from './wallets';

afterEach(() => vi.unstubAllGlobals());

const pay = (payer: TestWallet, to: string, amount: string) =>
  ({ do: 'transfer', token: nativeCoin, from: payer.address, to, amount }) as const;

/** A wallet that only signs. */
function connect() {
  const payer = new TestWallet();
  const account = { address: payer.address };
  const signTransaction = vi.fn(async ({ transaction }: { transaction: Uint8Array }) => [
    { signedTransaction: payer.signTransaction(transaction) },
  ]);
  const connection = {
    account,
    wallet: { accounts: [account], features: { 'solana:signTransaction': { signTransaction } } },
  } as unknown as WalletConnection;
  const network = { chainId: 103, rpcUrl: 'https://rpc.example' };
  const send = (transaction: string) =>
    signAndSendWalletTransaction(connection, payer.address, network, transaction, null);
  return { payer, signTransaction, send };
}

test('a transaction whose answer gets lost is done once, and not reported as failed', async () => {
  const { payer, send } = connect();
  const shop = new TestWallet().address;
  const chain = makeChain();
  credit(chain, payer.address, 10n);
  let requests = 0;
  vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
    const answer = answerRpc(chain, JSON.parse(body));
    if (++requests === 1) throw new TypeError('Failed to fetch');
    return Response.json(answer);
  });
  const transaction = prepareTransaction({
    signers: [payer.address],
    memo: 'Test',
    operations: [pay(payer, shop, '4')],
  });
  const signature = await send(transaction);
  expect([requests, chain.settled.get(signature), getBalance(chain, shop)]).toEqual([2, null, 4n]);
});

test('a wallet is not even asked to sign what is refused, which can be tried again', async () => {
  const { payer, signTransaction, send } = connect();
  const transaction = prepareTransaction({
    signers: [payer.address],
    memo: 'Only the network fee',
    operations: [pay(payer, new TestWallet().address, '4000000000')],
  });
  const problem = await send(transaction).catch((error) => error);
  expect(problem.message).toMatch('take 4.000005 SOL');
  expect(isSurelyUnsent(problem)).toBe(true);
  expect(signTransaction).not.toHaveBeenCalled();
});
