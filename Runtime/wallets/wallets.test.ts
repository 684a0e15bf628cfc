import { TestWallet } from '@editor/platform/testing/TestWallet';
import { afterEach, expect, test, vi } from 'vitest';
import { answerRpc, credit, getBalance, makeChain } from '../../services/platform/chain';
import { nativeCoin, prepareTransaction } from '../../services/platform/transactions';
import {
  connectWallet,
  isSurelyUnsent,
  listWallets,
  sendWalletTransaction,
  signAndSendWalletTransaction,
  signWalletMessage,
  type WalletConnection,
} from './wallets';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pay = (payer: TestWallet, to: string, amount: string) =>
  ({ do: 'transfer', token: nativeCoin, from: payer.address, to, amount }) as const;

interface InjectedTransaction {
  message: { serialize(): Uint8Array };
  addSignature(key: object, signature: Uint8Array): void;
  serialize(): Uint8Array;
}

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
  const network = { chainId: 103, rpcUrl: ['https://first.example', 'https://second.example'] };
  const send = (transaction: string) =>
    signAndSendWalletTransaction(connection, payer.address, network, transaction, null);
  return { connection, payer, signTransaction, send };
}

/** Each server may answer in the network's place. Returns the chain, and who was asked to send something. */
function startNetwork(answerFor: Record<string, () => unknown>) {
  const chain = makeChain();
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const request = JSON.parse(body);
    const answer = answerRpc(chain, request);
    if (request.method === 'sendTransaction') asked.push(new URL(url).hostname);
    return Response.json((request.method !== 'isBlockhashValid' && answerFor[url]?.()) || answer);
  });
  return { chain, asked };
}
const lose = () => {
  throw new TypeError('Failed to fetch');
};
const lie = () => ({ error: { message: 'Nothing was sent, try again.' } });

test.each([
  ['gets lost', lose],
  ['says that nothing was sent', lie],
])('a transaction is done once when a server that has sent it %s', async (_, answer) => {
  const { payer, send } = connect();
  const shop = new TestWallet().address;
  const { chain, asked } = startNetwork({ 'https://first.example': answer });
  credit(chain, payer.address, 10n);
  const transaction = prepareTransaction({
    signers: [payer.address],
    memo: 'Test',
    operations: [pay(payer, shop, '4')],
  });
  const signature = await send(transaction);
  expect([asked, chain.settled.get(signature), getBalance(chain, shop)]).toEqual([
    ['first.example', 'second.example'],
    null,
    4n,
  ]);
});

test.each<[string, (payer: TestWallet, transaction: InjectedTransaction) => { serialize(): Uint8Array }]>([
  [
    'makes another transaction',
    (payer, transaction) => ({ serialize: () => payer.signTransaction(transaction.serialize()) }),
  ],
  [
    'adds its signature',
    (payer, transaction) => {
      const key = { toBytes: () => payer.publicKey };
      transaction.addSignature(key, payer.sign(transaction.message.serialize()));
      return transaction;
    },
  ],
])('a wallet that only puts itself into the page pays, too: one that %s', async (_, sign) => {
  const payer = new TestWallet();
  const shop = new TestWallet().address;
  const publicKey = { toBytes: () => payer.publicKey };
  vi.stubGlobal('solflare', {
    publicKey,
    connect: async () => ({ publicKey }),
    signTransaction: async (transaction: InjectedTransaction) => sign(payer, transaction),
  });
  vi.stubGlobal('window', new EventTarget());
  const { chain } = startNetwork({});
  credit(chain, payer.address, 10n);
  const [wallet] = listWallets('trade');
  const connection = await connectWallet(wallet!);
  const transaction = prepareTransaction({
    signers: [payer.address],
    memo: 'Test',
    operations: [pay(payer, shop, '4')],
  });
  const network = { chainId: 103, rpcUrl: 'https://first.example' };
  await signAndSendWalletTransaction(connection, payer.address, network, transaction, null);
  expect(getBalance(chain, shop)).toBe(4n);
});

test('nobody is told to pay again by servers that have the signed transaction', async () => {
  const { payer, send } = connect();
  startNetwork({ 'https://first.example': lie, 'https://second.example': lie });
  const transaction = prepareTransaction({ signers: [payer.address], memo: 'Test', operations: [] });
  const problem = await send(transaction).catch((error) => error);
  expect(problem.message).toBe(
    'This may still be paid. Look at your wallet before you try again. The network says: "Nothing was sent, try again."',
  );
  expect(isSurelyUnsent(problem)).toBe(false);
});

test('a game of the test network gets no signature that is valid on the main one', async () => {
  vi.useFakeTimers();
  const { payer, signTransaction, send } = connect();
  const asked = new Set<string>();
  vi.stubGlobal('fetch', async (url: string) => {
    asked.add(url);
    return Response.json({ result: { value: false } });
  });
  const transaction = prepareTransaction({ signers: [payer.address], memo: 'Test', operations: [] });
  const sending = expect(send(transaction)).rejects.toThrow('not for the test network');
  await vi.runAllTimersAsync();
  await sending;
  // Not the server that the platform names.
  expect([...asked]).toEqual(['https://api.devnet.solana.com']);
  expect(signTransaction).not.toHaveBeenCalled();
});

test('a site gets no signature with which it could sign in at another one', async () => {
  const { connection, payer } = connect();
  const signMessage = async () => [{ signature: new Uint8Array(64) }];
  Object.assign(connection.wallet.features, { 'solana:signMessage': { signMessage } });
  vi.stubGlobal('location', { host: 'editor.example' });
  const sign = (text: string) => signWalletMessage(connection, payer.address, text);
  const text = 'shop.example wants you to sign in with your Solana account';
  for (const foreign of [text, `Your prize:\n${text}`])
    await expect(sign(foreign)).rejects.toThrow('Nothing was signed.');
  const ownTexts = [text.replace('shop', 'editor'), 'Kelvaro wants you to sign in here.', 'Sign in: 4f1c'];
  for (const own of ownTexts) await expect(sign(own)).resolves.toMatch(/^1+$/);
});

test('nobody waits forever for a wallet that does not answer', async () => {
  vi.useFakeTimers();
  startNetwork({});
  const { connection, payer } = connect();
  const isSilent = () => new Promise(() => {});
  Object.assign(connection.wallet.features, {
    'standard:connect': { connect: isSilent },
    'solana:signMessage': { signMessage: isSilent },
    'solana:signTransaction': { signTransaction: isSilent },
  });
  const transaction = prepareTransaction({ signers: [payer.address], memo: 'Create a pool', operations: [] });
  const requests = Promise.all([
    expect(connectWallet(connection.wallet)).rejects.toThrow('Please retry.'),
    expect(signWalletMessage(connection, payer.address, 'Hello')).rejects.toThrow('Please retry.'),
    expect(
      sendWalletTransaction(connection, payer.address, { chainId: 103 }, transaction, null),
    ).rejects.toThrow('Look there before you try again.'),
  ]);
  await vi.runAllTimersAsync();
  await requests;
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
