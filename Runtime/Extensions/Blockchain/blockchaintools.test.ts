// @vitest-environment happy-dom
import type { GamePage } from '@runtime/engine';
import type { WalletConnection } from '@runtime/wallets/wallets';
import { afterEach, expect, test, vi } from 'vitest';
import { blockchain, blockchainGame, needTransactions } from './blockchaintools';

afterEach(() => vi.unstubAllGlobals());

test('a game that its creator has moved to the mainnet asks for no payment before it knows that', async () => {
  const properties: Record<string, string> = { GameId: 'reef', ApiUrl: 'https://games.example' };
  const game = { getExtensionProperty: (_: string, name: string) => properties[name] ?? '' };
  blockchainGame.page = { game } as unknown as GamePage;
  vi.stubGlobal('fetch', async () =>
    Response.json({ network: { name: 'Solana', chainId: 101 }, writes: { enabled: true } }),
  );
  await expect(needTransactions()).rejects.toThrow('This game sends no transactions on the mainnet.');
  properties['MainnetWritesEnabled'] = 'true';
  await needTransactions();
});

test('a wallet no longer counts as connected once its player has chosen another account', () => {
  const makeAccount = (address: string) => ({ address, chains: ['solana:devnet'] });
  const account = makeAccount('first');
  const wallet = { name: 'Test Wallet', accounts: [account] };
  const getState = () => [
    blockchain.isWalletConnected(),
    blockchain.getWalletAddress(),
    blockchain.getWalletName(),
  ];
  blockchainGame.connection = { account, wallet } as unknown as WalletConnection;
  expect(getState()).toEqual([true, 'first', 'Test Wallet']);
  wallet.accounts = [makeAccount('second')];
  expect(getState()).toEqual([false, '', '']);
});
