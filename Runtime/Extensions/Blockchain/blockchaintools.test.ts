// @vitest-environment happy-dom
import type { AsyncTask, GamePage, RuntimeScene } from '@runtime/engine';
import { extensionCallbacks } from '@runtime/registry';
import { AsyncTasksManager } from '@runtime/scene/AsyncTasksManager';
import type { WalletConnection } from '@runtime/wallets/wallets';
import { afterEach, expect, test, vi } from 'vitest';
import { signedInPlayer } from './blockchaineconomy';
import { blockchain, blockchainGame, needTransactions } from './blockchaintools';

afterEach(() => vi.unstubAllGlobals());

const openGame = (properties: Record<string, string>): void => {
  const game = { getExtensionProperty: (_: string, name: string) => properties[name] ?? '' };
  blockchainGame.page = { game } as unknown as GamePage;
};
const platform = { GameId: 'reef', ApiUrl: 'https://games.example' };

test('a game that its creator has moved to the mainnet asks for no payment before it knows that', async () => {
  const properties: Record<string, string> = { ...platform };
  openGame(properties);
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

test('players see the rewards that they get while their values are being read, however many a game gives', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  let coins = 0;
  let answerRead = (): void => {};
  const isReadAnswered = new Promise<void>((resolve) => {
    answerRead = resolve;
  });
  vi.stubGlobal('fetch', async (url: string) => {
    const isReward = url.endsWith('/events');
    if (isReward) coins += 10;
    const player = { values: [{ currency: 'coins', amount: String(coins) }], quests: [] };
    if (isReward) return Response.json({ amount: '10', completed: [], player });
    await isReadAnswered;
    return Response.json(player);
  });
  const economy = blockchain as unknown as Record<string, (...values: unknown[]) => unknown>;
  economy['readValues']!({});
  for (let frame = 0; frame < 60; frame++) economy['giveReward']!({}, 'level_done');
  economy['readQuests']!({});
  setTimeout(answerRead);
  await expect.poll(() => blockchain.hasActionSucceeded('Read quests')).toBe(true);
  expect(coins).toBeGreaterThan(0);
  expect(economy['getValue']!('coins')).toBe(coins);
});

test('a reward that events ask for again while they wait is given once', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  vi.stubGlobal('fetch', async () => Response.json({ amount: '10', values: [], quests: [] }));
  const economy = blockchain as unknown as Record<string, (...values: unknown[]) => AsyncTask>;
  const tasks = new AsyncTasksManager();
  const log: string[] = [];
  for (const action of ['claimDailyReward', 'readValues']) {
    tasks.register(action, () => log.push(action));
    for (let click = 0; click < 2; click++)
      tasks.add(economy[action]!({}), action, { picked: {}, locals: {} });
  }
  await expect.poll(() => blockchain.hasActionSucceeded('Read values')).toBe(true);
  tasks.update(16);
  expect(log).toEqual(['claimDailyReward', 'readValues', 'readValues']);
  expect(tasks.tasksWithCallback).toEqual([]);
});

test('a player who leaves the scene before the payment is done gets the item without paying again', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  const network = { key: 'solana-devnet', name: 'Solana Devnet', chainId: 103 };
  blockchainGame.settings = { network, writes: { enabled: true } } as typeof blockchainGame.settings;
  const account = { address: 'buyer', chains: ['solana:devnet'] };
  blockchainGame.connection = { account, wallet: { accounts: [account] } } as unknown as WalletConnection;
  let payments = 0;
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.endsWith('/purchases')) payments++;
    return Response.json({ id: `payment-${payments}`, transaction: '', status: 'done' });
  });
  const buy = async (leaves: boolean) => {
    const scene = {} as RuntimeScene;
    (blockchain as unknown as Record<string, (...values: unknown[]) => unknown>)['buyItem']!(
      scene,
      'sword',
      '',
      '5',
    );
    if (leaves) extensionCallbacks.get('Blockchain payments')?.onSceneUnloading?.(scene);
    await expect.poll(() => blockchain.hasActionSucceeded('Buy item')).toBe(true);
    return payments;
  };
  expect([await buy(true), await buy(false), await buy(false)]).toEqual([1, 1, 2]);
});
