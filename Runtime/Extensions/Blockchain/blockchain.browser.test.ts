/** What players do with their wallets, judged by what the platform and the chain then have. */
import { closeBrowser } from '@core/testing/openPage';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { credit, getBalance, openMarket } from '../../../services/platform/chain';
import { getPoints, makeEconomy } from '../../../services/platform/economy';
import { startPlatform } from '../../../services/platform/startPlatform';
import { openGame } from '../../testing/openGame';

afterAll(closeBrowser);

const scripts = [
  'A_solana.min',
  'blockchaintools',
  'blockchainswap',
  'blockchainswappanel',
  'blockchainwalletbutton',
  'blockchaineconomy',
  'blockchainplay',
].map((name) => `Extensions/Blockchain/${name}.js`);

const gameId = '0a000000-0000-4000-8000-00000000000a';
const day = 86_400_000;
const mint = new TestWallet().address;

async function open({ wallet = new TestWallet() as TestWallet | null, properties = {} } = {}) {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const { state } = platform;
  const chain = state.chains['solana-devnet'];
  const economy = makeEconomy();
  const creator = new TestWallet().address;
  state.games.set(gameId, {
    id: gameId,
    name: 'Reef',
    creator,
    projectUuid: 'reef',
    network: 'solana-devnet',
    mainnetWritesEnabled: false,
    token: { address: mint, name: 'Reef', symbol: 'REEF', decimals: 6, source: 'spl' },
    economy,
  });
  chain.coins.set(mint, { mint, creator, name: 'Reef', symbol: 'REEF', decimals: 6 });

  const opened = await openGame({
    data: {
      properties: {
        extensionProperties: { Blockchain: { GameId: gameId, ApiUrl: platform.url, ...properties } },
      },
      layouts: [{ name: 'Scene' }, { name: 'Other' }],
    },
    scripts,
  });
  const { page } = opened;
  onTestFinished(opened.close);
  const start = async () => {
    await page.reload();
    await page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  };
  if (wallet) await wallet.addTo(page.context());
  await start();
  // The game loads these settings by itself. Whoever loads them again before they are there gets the same answer.
  await page.waitForFunction('vnrt.evtTools.blockchain.areChainSettingsLoaded()');
  /** Calls the function of an instruction, and waits for its end. */
  const run = (name: string, ...values: unknown[]) =>
    page.evaluate(`{
      const task = vnrt.evtTools.blockchain.${name}(
        gamePage.game.getSceneStack().getCurrentScene(), ...${JSON.stringify(values)});
      new Promise((resolve) => {
        const look = () => !task?.update || task.update(0) ? resolve() : setTimeout(look, 5);
        look();
      });
    }`);
  /** For functions without a scene. */
  const read = (name: string, ...values: unknown[]) =>
    page.evaluate(`vnrt.evtTools.blockchain.${name}(...${JSON.stringify(values)})`);
  const ask = (name: string, ...values: unknown[]) =>
    page.evaluate(
      `vnrt.evtTools.blockchain.${name}(gamePage.game.getSceneStack().getCurrentScene(), ...${JSON.stringify(values)})`,
    );
  return { ...opened, platform, state, chain, economy, creator, wallet: wallet!, run, read, ask, start };
}

test('a wallet shows what it holds, to the last digit, and swaps', async () => {
  const { run, read, ask, chain, wallet, page } = await open();
  credit(chain, wallet.address, 9_007_199_254_740_993_000n);
  credit(chain, wallet.address, 1_500_001n, mint);
  await run('refreshBalance');
  expect([await read('hasActionFailed', 'Read balance'), await read('getLastError')]).toEqual([
    true,
    'Connect a wallet first.',
  ]);

  expect([await read('isWalletAvailable'), await read('isWalletConnected')]).toEqual([true, false]);
  await run('connectWallet', 'Not installed');
  expect([await read('isWalletConnected'), await ask('isOnGameNetwork')]).toEqual([true, true]);
  expect([await read('getWalletAddress'), await read('getWalletName')]).toEqual([
    wallet.address,
    'Test Wallet',
  ]);
  expect(await read('getShortWalletAddress')).toBe(
    `${wallet.address.slice(0, 4)}…${wallet.address.slice(-4)}`,
  );
  await run('switchToGameNetwork');
  expect(await read('hasActionSucceeded', 'Switch network')).toBe(true);
  expect(await ask('getNetworkName')).toBe('Solana Devnet');

  await run('refreshBalance');
  await run('refreshTokenBalance', mint);
  expect([await read('getBalance'), await read('getTokenBalance', mint)]).toEqual([
    '9007199254.740993',
    '1.500001',
  ]);
  const isAtLeast = async (amount: string) => [
    await ask('isBalanceAtLeast', amount),
    await read('isTokenBalanceAtLeast', mint, amount),
  ];
  expect(await isAtLeast('1.500001')).toEqual([true, true]);
  expect(await isAtLeast('1.5000010001')).toEqual([true, false]);
  expect(await isAtLeast('9007199254.7409930001')).toEqual([false, false]);

  expect(await read('isSwapAvailable')).toBe(false);
  const market = openMarket(chain, mint, 100_000_000_000n, 1_000_000_000n);
  await run('loadChainSettings');
  expect([await read('areChainSettingsLoaded'), await read('isSwapAvailable')]).toEqual([true, true]);
  const tokens = () => getBalance(chain, wallet.address, mint);
  const before = tokens();
  await run('getSwapQuote', 'Buy', '1');
  const quoted = (await read('getQuotedAmount')) as string;
  expect([Number(quoted), Number(await read('getTokenPrice')), tokens()]).toEqual([
    expect.closeTo(9.8, 1),
    expect.closeTo(0.1, 2),
    before,
  ]);
  // The game is offline for a moment after the wallet has sent it.
  let questions = 0;
  await page.route(/\/swap\/[\da-f-]{36}$/, (route) =>
    [2, 3, 4].includes(++questions) ? route.abort() : route.continue(),
  );
  await run('swapTokens', 'Buy', '1', 1);
  expect([questions > 2, await read('hasActionSucceeded', 'Swap')]).toEqual([true, true]);
  expect(tokens() - before).toBe(BigInt(quoted.replace('.', '').padEnd(quoted.indexOf('.') + 6, '0')));
  await Promise.all([run('swapTokens', 'Buy', '1', 1), run('swapTokens', 'Sell', '1', 1)]);
  expect([await read('getLastError'), await read('hasActionSucceeded', 'Swap')]).toEqual([
    'Another swap is not finished yet.',
    true,
  ]);
  await run('swapTokens', 'Buy', '0.000000001', 1);
  expect(await read('getLastError')).toBe('This amount is too small to get anything for it.');
  // "sell" must not buy.
  const bought = tokens();
  await run('swapTokens', 'sell', '1', 1);
  expect([tokens(), await read('hasActionFailed', 'Swap')]).toEqual([bought, true]);

  // The window never swaps for much less than it showed.
  await ask('openSwapPanel');
  const status = page.getByRole('status');
  await page.getByPlaceholder('Amount to pay').fill('1');
  await status.getByText('You get about').waitFor();
  credit(chain, market.address, 10_000_000_000n);
  await page.getByRole('button', { name: 'Swap' }).click();
  await status.getByText('The price has changed. You get about').waitFor();
  expect(tokens()).toBe(bought);
  await page.getByRole('button', { name: 'Swap' }).click();
  await status.getByText('Done.').waitFor();
  expect(tokens()).toBeGreaterThan(bought);
  await read('closeSwapPanel');

  wallet.isRefusing = true;
  await run('swapTokens', 'Sell', '1', 1);
  expect([await read('wasSwapCancelled'), await read('hasActionFailed', 'Swap')]).toEqual([true, true]);
  wallet.isRefusing = false;
  // Somebody else is faster: the price has moved too far when the player confirms.
  const sold = tokens();
  await page.route('**/swap/prepare', async (route) => {
    const answer = await route.fetch();
    credit(chain, market.address, 100_000_000_000n, mint);
    await route.fulfill({ response: answer });
  });
  await run('swapTokens', 'Sell', '1', 1);
  expect([tokens(), await read('wasSwapCancelled'), await read('getLastError')]).toEqual([
    sold,
    false,
    expect.stringContaining('The price has changed.'),
  ]);

  await ask('disconnectWallet');
  expect([await read('getWalletAddress'), await read('getBalance')]).toEqual(['', '']);
});

test('players earn, spend, buy and withdraw exactly what the platform says', async () => {
  const { run, read, ask, start, chain, economy, creator, state, platform, wallet, page } = await open();
  const rules = { currency: 'coins', active: true };
  economy.values.push(
    { currency: 'coins', claimable: true, token: mint, unitsPerPoint: '1000', maxPointsPerVoucher: '50' },
    { currency: 'gems', claimable: false },
  );
  economy.rewards.push(
    { ...rules, event: 'shell', amount: '9007199254740993', dailyCap: null, cooldownSeconds: 0, once: true },
    {
      ...rules,
      event: 'fish',
      currency: 'gems',
      amount: '5',
      dailyCap: '12',
      cooldownSeconds: 0,
      once: false,
    },
  );
  economy.quests.push({
    ...rules,
    quest: 'collector',
    title: 'Collect 2 fish',
    event: 'fish',
    target: 2,
    amount: '7',
    repeat: 'once',
  });
  economy.daily = { ...rules, currency: 'gems', amounts: ['1', '2'], afterLast: 'repeat_last' };
  const coins = () => getPoints(economy, wallet.address, 'coins');
  const gems = () => getPoints(economy, wallet.address, 'gems');
  const hasSucceeded = async (name: string) => [
    await read('hasActionSucceeded', name),
    await read('hasActionFailed', name),
    await read('isActionRunning', name),
  ];

  await run('giveReward', 'shell');
  expect([coins(), await hasSucceeded('Give reward')]).toEqual([0n, [false, true, false]]);
  await run('connectWallet', '');
  await run('signIn');
  expect([await ask('isSignedIn'), state.players.size]).toEqual([true, 1]);
  const [text] = wallet.requests.map((request) => new TextDecoder().decode(request));
  expect(text).toContain(
    `${new URL(page.url()).host} wants you to sign in to the game "Reef" on ${new URL(platform.url).host} with`,
  );

  // The answer is lost, and the game asks again.
  platform.failNext('POST /v1/games/:gameId/player/events', 'gateway gives up');
  await run('giveReward', 'shell');
  expect([coins(), await read('getValueText', 'coins')]).toEqual([9007199254740993n, '9007199254740993']);
  await run('giveReward', 'shell');
  expect([coins(), await read('getLastRewardAmount')]).toEqual([9007199254740993n, 0]);

  expect([await ask('isQuestDone', 'collector'), await read('getLastCompletedQuest')]).toEqual([false, '']);
  await page.evaluate(`{
    const { blockchain } = vnrt.evtTools;
    window.completions = 0;
    vnrt.registerExtensionCallbacks('Test', { onScenePostEvents(scene) {
      if (blockchain.wasQuestCompleted(scene)) completions++;
    } });
  }`);
  await Promise.all([1, 2, 3].map(() => run('giveReward', 'fish')));
  expect([gems(), coins(), await read('getLastRewardAmount')]).toEqual([12n, 9007199254741000n, 2]);
  await page.waitForFunction('completions > 0');
  expect([await read('getLastCompletedQuest'), await read('getLastCompletedQuestTitle')]).toEqual([
    'collector',
    'Collect 2 fish',
  ]);
  expect([await ask('isQuestDone', 'collector'), await page.evaluate('completions')]).toEqual([true, 1]);

  await run('spendValue', 'gems', '13', 'too much');
  expect([gems(), await hasSucceeded('Spend value')]).toEqual([12n, [false, true, false]]);
  await run('spendValue', 'gems', '10', 'a boat');
  expect([gems(), economy.history.at(-1)!.reason]).toEqual([2n, 'spent: a boat']);
  expect([await read('isValueAtLeast', 'gems', 2), await read('isValueAtLeast', 'gems', 2.1)]).toEqual([
    true,
    false,
  ]);

  expect(await ask('isDailyRewardReady')).toBe(true);
  await run('claimDailyReward');
  await run('claimDailyReward');
  expect([gems(), await ask('isDailyRewardReady')]).toEqual([3n, false]);
  const now = Date.now();
  state.getTime = () => now + day;
  await run('readQuests');
  expect(await ask('isDailyRewardReady')).toBe(true);
  await run('claimDailyReward');
  expect([gems(), await read('getLastDailyReward')]).toEqual([5n, 2]);

  // A creator's gift that the game learns of when it asks.
  economy.players.get(wallet.address)!.values.set('gems', 100n);
  await run('readValues');
  expect([await read('getValue', 'gems'), await read('isValueClaimable', 'coins')]).toEqual([100, true]);

  economy.items.set('boat', new Map([['1'.repeat(32), 2_000_000n]]));
  credit(chain, wallet.address, 3_000_000n);
  const lamports = () => [getBalance(chain, wallet.address), getBalance(chain, creator)];
  await run('buyItem', 'boat', '', '1999999');
  expect([lamports(), await hasSucceeded('Buy item')]).toEqual([
    [3_000_000n, 0n],
    [false, true, false],
  ]);
  for (const price of ['', '-2000000', '2000000.5', '1e9', 'much']) {
    await run('buyItem', 'boat', '', price);
    expect([lamports(), await read('getLastError')]).toEqual([
      [3_000_000n, 0n],
      'The maximum price must be a whole number of the smallest units.',
    ]);
  }
  // A double click buys once.
  await Promise.all([run('buyItem', 'boat', '', '2000000'), run('buyItem', 'boat', '', '2000000')]);
  expect([lamports(), await hasSucceeded('Buy item')]).toEqual([
    [1_000_000n, 2_000_000n],
    [true, false, false],
  ]);

  // The game is closed before the network has done it. The player has paid, and the next try finds that.
  chain.isStalled = true;
  void run('buyItem', 'boat', '', '2000000').catch(() => {});
  credit(chain, wallet.address, 1_000_000n);
  await expect.poll(() => chain.waiting.length).toBe(1);
  await start();
  chain.isStalled = false;
  await run('connectWallet', '');
  await run('signIn');
  await run('buyItem', 'boat', '', '2000000');
  expect([lamports(), await hasSucceeded('Buy item')]).toEqual([
    [0n, 4_000_000n],
    [true, false, false],
  ]);

  chain.pools.set('Pool', {
    address: 'Pool',
    gameId,
    creator,
    creatorBps: 10_000,
    poolBps: 0,
    burnBps: 0,
    isPaused: false,
    limits: new Map([[mint, 1_000_000n]]),
    payouts: [],
  });
  credit(chain, 'Pool', 1_000_000n, mint);
  const paid = () => getBalance(chain, wallet.address, mint);
  const before = coins();
  wallet.isRefusing = true;
  await run('claimValue', 'coins', '20');
  expect([before - coins(), paid(), await read('wasClaimCancelled')]).toEqual([20n, 0n, true]);
  wallet.isRefusing = false;
  // Another one finishes it; the game can't take more by that.
  await run('claimValue', 'coins', '');
  expect([before - coins(), paid(), await hasSucceeded('Claim')]).toEqual([
    20n,
    20_000n,
    [true, false, false],
  ]);
  wallet.isRefusing = true;
  await run('claimValue', 'coins', '');
  expect(before - coins()).toBe(70n);
  state.getTime = () => now + day + 600_000;
  await run('readValues');
  expect([before - coins(), paid()]).toEqual([20n, 20_000n]);

  const { size } = state.players;
  await ask('signOut');
  await expect.poll(() => state.players.size).toBe(size - 1);
  expect([await ask('isSignedIn'), await read('isWalletConnected')]).toEqual([false, true]);
});

test('scores are kept, and leaderboards and the wallet button show them', async () => {
  const { run, read, ask, economy, wallet, state, page } = await open();
  // The leaderboard would begin anew at midnight.
  const now = Date.now();
  state.getTime = () => now;
  economy.values.push({ currency: 'coins', claimable: false });
  economy.leaderboards.push({
    board: 'depth',
    title: 'Deepest dive',
    period: 'daily',
    higherIsBetter: true,
    maxScore: 1000,
    prizeCurrency: 'coins',
    prizes: ['10'],
    active: true,
  });
  const scores = () =>
    [...economy.scores.get('depth')!.values()].map((period) => period.get(wallet.address)!.score);

  // Without any other event: the button connects, and signs in since the game has values.
  await ask('showWalletButton', 'Bottom left');
  expect(await read('isWalletButtonShown')).toBe(true);
  await page.getByRole('button', { name: 'Connect wallet' }).click();
  await expect.poll(() => ask('isSignedIn')).toBe(true);
  expect(state.players.size).toBe(1);
  for (const score of [40, 70, 50]) await run('submitScore', 'depth', score);
  expect([scores(), await read('wasLastScoreABest')]).toEqual([[70], false]);
  await run('submitScore', 'depth', 1001);
  expect([scores(), await read('hasActionFailed', 'Submit score')]).toEqual([[70], true]);
  await run('submitScore', 'depth', 'none');
  expect([scores(), await read('getLastError')]).toEqual([[70], 'The score is not a number.']);
  await run('submitScore', 'depth', 80);
  expect([scores(), await read('wasLastScoreABest')]).toEqual([[80], true]);

  state.nicknames.set(wallet.address, 'Ada');
  await run('loadLeaderboard', 'depth');
  const names = [1, 2].map((place) => read('getLeaderboardPlayer', place));
  expect(await Promise.all(names)).toEqual(['Ada', '']);
  expect([await read('getLeaderboardScore', 1), await read('getMyRank')]).toEqual([80, 1]);

  await page.getByRole('button', { name: /…/ }).click();
  await page.getByRole('button', { name: 'Deepest dive' }).click();
  await page.getByRole('dialog').getByText('1. Ada').waitFor();
  expect(await read('isLeaderboardWindowOpen')).toBe(true);
  await page.keyboard.press('Escape');
  expect(await read('isLeaderboardWindowOpen')).toBe(false);
  await ask('openLeaderboardWindow', 'depth');
  await ask('closeLeaderboardWindow');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await read('hideWalletButton');
  expect([await read('isWalletButtonShown'), await read('isWalletConnected')]).toEqual([false, true]);
  await ask('showWalletButton', 'Top right');
  await page.evaluate(`gamePage.game.getSceneStack().replace('Other')`);
  await expect.poll(() => read('isWalletButtonShown')).toBe(false);
});

test('a game stays playable without a wallet, and signs nobody into the editor', async () => {
  const { run, read, ask, page, platform, state, start } = await open({
    wallet: null,
    properties: { Network: 'solana' },
  });
  await run('connectWallet', '');
  expect([await read('isWalletAvailable'), await read('getLastError')]).toEqual([
    false,
    'There is no Solana wallet in this browser. Install one, such as Phantom.',
  ]);
  await ask('openSwapPanel');
  await page.getByText('The token of this game is not traded now.').waitFor();
  expect(await read('isSwapPanelOpen')).toBe(true);
  await read('closeSwapPanel');

  // On the mainnet, both the project and the platform have to agree.
  const game = state.games.get(gameId)!;
  game.network = 'solana';
  game.mainnetWritesEnabled = true;
  await run('loadChainSettings');
  expect([await ask('areTransactionsAllowed'), await ask('getTransactionsBlockedReason')]).toEqual([
    false,
    'This game sends no transactions on the mainnet.',
  ]);

  // What a player signs for the game is no sign-in to the editor, nor is the player's token.
  const player = new TestWallet();
  const api = `${platform.url}/v1`;
  const post = async (path: string, body: object, headers = {}) => {
    const response = await fetch(`${api}/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', origin: 'https://game.example', ...headers },
      body: JSON.stringify(body),
    });
    return { status: response.status, ...(await response.json()) };
  };
  const { message } = await post(`games/${gameId}/player/nonce`, { address: player.address });
  const signature = player.signText(message);
  expect(await post('auth/verify', { message, signature })).toMatchObject({ status: 400 });
  const { token } = await post(`games/${gameId}/player/verify`, { message, signature });
  expect(token).toBeTruthy();
  const asCreator = { authorization: `Bearer ${token}` };
  expect(await post('games', { name: 'Mine', projectUuid: 'x' }, asCreator)).toMatchObject({ status: 401 });
  // Nor can a game ask for the editor's sign-in.
  const host = `${gameId}.games.localhost`;
  const place = { address: player.address, chainId: 101, domain: host, uri: `http://${host}/` };
  expect(await post('auth/nonce', place, { origin: `http://${host}` })).toMatchObject({ status: 403 });

  await platform.close();
  await start();
  expect([await read('areChainSettingsLoaded'), await ask('isGameConnectedToPlatform')]).toEqual([
    false,
    true,
  ]);
});
