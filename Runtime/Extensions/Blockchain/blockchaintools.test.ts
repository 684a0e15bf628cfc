// @vitest-environment happy-dom
import { type AsyncTask, type GamePage, type RuntimeScene, WaitTask } from '@runtime/engine';
import { extensionCallbacks } from '@runtime/registry';
import { AsyncTasksManager } from '@runtime/scene/AsyncTasksManager';
import type { WalletConnection } from '@runtime/wallets/wallets';
import { afterEach, expect, test, vi } from 'vitest';
import { signedInPlayer } from './blockchaineconomy';
import { blockchain, blockchainGame, needTransactions } from './blockchaintools';

afterEach(() => vi.unstubAllGlobals());

const makePage = (properties: Record<string, string>): GamePage => {
  const game = { getExtensionProperty: (_: string, name: string) => properties[name] ?? '' };
  return { game } as unknown as GamePage;
};
const openGame = (properties: Record<string, string>): void => {
  blockchainGame.page = makePage(properties);
};
const nothing = { picked: {}, locals: {} };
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

test('players who choose another account in the wallet are somebody else, and stay signed in while it is locked', () => {
  const makeAccount = (address: string) => ({ address, chains: ['solana:devnet'] });
  const account = makeAccount('first');
  const wallet = { name: 'Test Wallet', accounts: [account] };
  blockchainGame.connection = { account, wallet } as unknown as WalletConnection;
  signedInPlayer.token = 'token';
  const log = [[], [account], [makeAccount('second')], [account]].map((accounts) => {
    wallet.accounts = accounts;
    for (const { onScenePreEvents } of extensionCallbacks.values()) onScenePreEvents?.({} as RuntimeScene);
    return [blockchain.getWalletAddress(), signedInPlayer.token];
  });
  expect(log).toEqual([
    ['', 'token'],
    ['first', 'token'],
    ['', null],
    ['', null],
  ]);
});

test('what a player has spent and not paid yet is not paid by the next one', async () => {
  openGame(platform);
  signedInPlayer.token = 'first';
  const payers: unknown[] = [];
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.stubGlobal('fetch', async (_: string, { headers }: { headers: { authorization: string } }) => {
    payers.push(headers.authorization);
    await isAnswered;
    return Response.json({});
  });
  const spend = (reason: string) => Reflect.get(blockchain, 'spendValue')({}, 'coins', '10', reason);
  spend('life');
  const waiting = spend('shield');
  await expect.poll(() => payers.length).toBe(1);
  signedInPlayer.token = 'second';
  const next = spend('sword');
  answer();
  await expect.poll(() => next.update(0)).toBe(true);
  expect(payers).toEqual(['Bearer first', 'Bearer second']);
  expect(waiting.outcome).toMatchObject({ hasSucceeded: false, error: 'The player has signed out.' });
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

test('of all events that wait for the same reward, only the first go on, unless it has failed', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  let status = 200;
  vi.stubGlobal('fetch', async () => Response.json({ amount: '10', values: [], quests: [] }, { status }));
  const economy = blockchain as unknown as Record<string, (...values: unknown[]) => AsyncTask>;
  const tasks = new AsyncTasksManager();
  const log: string[] = [];
  const clickTwice = async (action: string, name: 'Claim daily reward' | 'Read values') => {
    tasks.register(action, () =>
      log.push(`${name}: ${blockchain.hasActionFailed(name) ? 'failed' : 'else'}`),
    );
    for (let click = 0; click < 2; click++) tasks.add(economy[action]!({}), action, nothing);
    await expect.poll(() => blockchain.isActionRunning(name)).toBe(false);
    tasks.update(16);
    expect(tasks.tasksWithCallback).toEqual([]);
  };
  await clickTwice('claimDailyReward', 'Claim daily reward');
  await clickTwice('readValues', 'Read values');
  status = 409;
  await clickTwice('claimDailyReward', 'Claim daily reward');
  expect(log).toEqual([
    'Claim daily reward: else',
    'Read values: else',
    'Read values: else',
    'Claim daily reward: failed',
    'Claim daily reward: failed',
  ]);
});

test.each(['onScenePaused', 'onSceneUnloading'] as const)(
  'events that do not wait learn in one scene only that a reward was given (%s)',
  async (end) => {
    openGame(platform);
    signedInPlayer.token = 'token';
    vi.stubGlobal('fetch', async () => Response.json({ amount: '10', values: [], quests: [] }));
    const economy = blockchain as unknown as Record<string, (...values: unknown[]) => unknown>;
    const endScene = () => {
      for (const callbacks of extensionCallbacks.values()) callbacks[end]?.({} as RuntimeScene);
    };
    const names = ['Claim daily reward', 'Read values'] as const;
    const hasSucceeded = () => names.map((name) => blockchain.hasActionSucceeded(name));
    economy['claimDailyReward']!({});
    economy['readValues']!({});
    while (names.some(blockchain.isActionRunning)) await new Promise((resolve) => setTimeout(resolve));
    // The level ends before its events could ask.
    endScene();
    const log = [hasSucceeded(), hasSucceeded()];
    endScene();
    log.push(hasSucceeded());
    expect(log).toEqual([
      [true, true],
      [true, true],
      [false, true],
    ]);
  },
);

test('players who spend again what seemed to have failed pay once', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  const keys: string[] = [];
  let isOnline = false;
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (url.endsWith('/spend')) keys.push(JSON.parse(String(body)).key);
    if (!isOnline) throw new TypeError('The answer got lost.');
    return Response.json({});
  });
  const spend = async () => {
    Reflect.get(blockchain, 'spendValue')({}, 'coins', '10', 'life');
    await expect.poll(() => blockchain.isActionRunning('Spend value')).toBe(false);
    return blockchain.hasActionSucceeded('Spend value');
  };
  expect(await spend()).toBe(false);
  isOnline = true;
  expect([await spend(), await spend()]).toEqual([true, true]);
  const [lost] = keys;
  expect(keys).toEqual([lost, lost, lost, lost, expect.not.stringMatching(lost!)]);
});

test('events learn how much the reward gave that they have waited for', async () => {
  openGame(platform);
  signedInPlayer.token = 'token';
  const given = ['10', '20', '30'];
  vi.stubGlobal('fetch', async () => Response.json({ amount: given.shift(), completed: [] }));
  const economy = blockchain as unknown as Record<string, (...values: unknown[]) => unknown>;
  const tasks = new AsyncTasksManager();
  const amounts: unknown[] = [];
  tasks.register('reward', () => amounts.push(economy['getLastRewardAmount']!()));
  for (const event of ['fish', 'shell', 'pearl'])
    tasks.add(economy['giveReward']!({}, event) as AsyncTask, 'reward', nothing);
  await expect.poll(() => blockchain.hasActionSucceeded('Give reward')).toBe(true);
  tasks.update(16);
  expect(amounts).toEqual([10, 20, 30]);
});

/** The modules of a newly opened page, in which a player with this wallet buys. */
async function openShop(answer: (item: string) => unknown = () => ({})) {
  vi.resetModules();
  const tools = await import('./blockchaintools');
  const { signedInPlayer } = await import('./blockchaineconomy');
  const { AsyncTasksManager } = await import('@runtime/scene/AsyncTasksManager');
  const network = { key: 'solana-devnet', name: 'Solana Devnet', chainId: 103 };
  const account = { address: 'buyer', chains: ['solana:devnet'] };
  Object.assign(tools.blockchainGame, {
    page: makePage(platform),
    settings: { network, writes: { enabled: true } },
    connection: { account, wallet: { accounts: [account] } },
  });
  signedInPlayer.token = 'token';
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    if (!url.endsWith('/purchases')) return Response.json({ status: 'done' });
    const { item } = JSON.parse(String(body));
    payments.push(item);
    const answered = (await answer(item)) as { error?: object };
    const id = `payment ${payments.length}`;
    return Response.json({ id, transaction: '', ...answered }, { status: answered.error ? 409 : 200 });
  });
  const { blockchain } = tools;
  const buy = (item: string): AsyncTask => Reflect.get(blockchain, 'buyItem')({}, item, '', '5');
  return { ...tools, buy, tasks: new AsyncTasksManager() };
}
const payments: string[] = [];

test('events learn what became of the purchase that they have waited for, whatever others do', async () => {
  const answers: Record<string, unknown> = {
    potion: new Promise(() => {}),
    shield: { error: { message: 'Sold out.' } },
    helmet: { error: { message: 'Too expensive.' } },
  };
  const { blockchain, buy, tasks } = await openShop((item) => answers[item] ?? {});
  const log: string[] = [];
  for (const item of ['sword', 'shield', 'helmet', 'sword', 'potion']) {
    tasks.register(item, () => {
      if (blockchain.hasActionFailed('Buy item')) log.push(`${item}: ${blockchain.getLastError()}`);
      tasks.add(new WaitTask(0), `${item} after a pause`, nothing);
    });
    tasks.register(`${item} after a pause`, () => {
      if (blockchain.hasActionSucceeded('Buy item')) log.push(item);
    });
    tasks.add(buy(item), item, nothing);
  }
  const countEnded = () => tasks.tasksWithCallback.filter(({ task }) => task.update(0)).length;
  await expect.poll(countEnded).toBe(4);
  tasks.update(16);
  tasks.update(16);
  expect(log).toEqual(['shield: Sold out.', 'helmet: Too expensive.', 'sword']);
  expect(blockchain.isActionRunning('Buy item')).toBe(true);
});

test('players who ask again for what is being paid learn of it, whatever they have cancelled since', async () => {
  let finish = (): void => {};
  const isPaid = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const { blockchain, buy } = await openShop((item) =>
    item === 'sword' ? isPaid.then(() => ({})) : { error: { message: 'Sold out.' } },
  );
  buy('sword');
  buy('shield');
  await expect.poll(() => blockchain.hasActionFailed('Buy item')).toBe(true);
  buy('sword');
  expect(blockchain.isActionRunning('Buy item')).toBe(true);
  finish();
  await expect.poll(() => blockchain.hasActionSucceeded('Buy item')).toBe(true);
});

test('an item is given once for each payment, also when the events that paid for it are gone', async () => {
  localStorage.clear();
  payments.length = 0;
  let shop = await openShop();
  const steps: [what: 'wait' | 'ask later' | 'load a save' | 'close the page', payments: number][] = [
    ['wait', 1],
    ['load a save', 2],
    ['wait', 2],
    ['close the page', 3],
    ['wait', 3],
    ['ask later', 4],
    ['load a save', 5],
    ['ask later', 5],
    ['wait', 6],
  ];
  const log: typeof steps = [];
  for (const [what] of steps) {
    const { blockchain, buy, tasks } = shop;
    const task = buy('sword');
    let isGiven = false;
    tasks.register('give', () => {
      isGiven = true;
    });
    if (what !== 'ask later') tasks.add(task, 'give', nothing);
    await expect.poll(() => task.update(0)).toBe(true);
    if (what === 'wait') tasks.update(16);
    else tasks.tasksWithCallback = [];
    // The events of another scene may ask about it in each frame. What others waited for is given with the next purchase.
    const isForAll = what === 'wait' || what === 'ask later';
    for (let frame = 0; frame < 2; frame++) expect(blockchain.hasActionSucceeded('Buy item')).toBe(isForAll);
    expect(isGiven).toBe(what === 'wait');
    if (what === 'close the page') shop = await openShop();
    log.push([what, payments.length]);
  }
  expect(log).toEqual(steps);
});

test('what a player has bought and left behind is given to nobody else', async () => {
  localStorage.clear();
  payments.length = 0;
  const { blockchain, blockchainGame, buy, tasks } = await openShop();
  const buyer = blockchainGame.connection;
  const account = { address: 'next', chains: ['solana:devnet'] };
  const next = { account, wallet: { accounts: [account] } } as unknown as WalletConnection;
  const given: string[] = [];
  tasks.register('give', () => given.push(blockchain.getWalletAddress()));
  const task = buy('sword');
  tasks.add(task, 'give', nothing);
  await expect.poll(() => task.update(0)).toBe(true);
  blockchainGame.connection = next;
  tasks.update(16);
  expect([given, blockchain.hasActionSucceeded('Buy item')]).toEqual([[], false]);

  // Back again, they get it without another payment.
  blockchainGame.connection = buyer;
  const again = buy('sword');
  tasks.add(again, 'give', nothing);
  await expect.poll(() => again.update(0)).toBe(true);
  tasks.update(16);
  expect([given, payments.length]).toEqual([['buyer'], 1]);
});

test.each([true, false])(
  'two tabs that miss an item which was paid once give it once (waiting: %s)',
  async (isWaiting) => {
    localStorage.clear();
    payments.length = 0;
    const tabs = [await openShop(), await openShop()];
    const lost = tabs[0]!.buy('sword');
    await expect.poll(() => lost.update(0)).toBe(true);
    let swords = 0;
    const bought: AsyncTask[] = [];
    for (const { buy, tasks } of tabs) {
      tasks.register('give', () => swords++);
      const task = buy('sword');
      if (isWaiting) tasks.add(task, 'give', nothing);
      bought.push(task);
    }
    await expect.poll(() => bought.every((task) => task.update(0))).toBe(true);
    for (const { tasks, blockchain } of tabs) {
      tasks.update(16);
      if (!isWaiting && blockchain.hasActionSucceeded('Buy item')) swords++;
    }
    expect([payments.length, swords]).toEqual([1, 1]);
  },
);

test('a paused scene does not get an item for a payment that was cancelled, after another scene got its own', async () => {
  localStorage.clear();
  const { buy, tasks } = await openShop();
  const log: string[] = [];
  const wait = async (scene: string) => {
    tasks.register(scene, () => log.push(scene));
    tasks.add(buy('sword'), scene, nothing);
    await expect.poll(() => tasks.tasksWithCallback[0]!.task.update(0)).toBe(true);
  };
  await wait('level');
  const paused = tasks.tasksWithCallback.splice(0);
  await wait('shop');
  tasks.update(16);
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/purchases')
      ? Response.json({ id: 'next', transaction: '' })
      : Response.json({ status: url.endsWith('/next') ? 'waiting' : 'done' }),
  );
  await wait('shop, cancelled');
  tasks.tasksWithCallback.unshift(...paused);
  tasks.update(16);
  expect(log).toEqual(['shop', 'shop, cancelled']);
});
