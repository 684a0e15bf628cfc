/** The creator's side of the token platform, in a browser with a wallet. */
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import { credit, findPool, getBalance } from '../../services/platform/chain';
import { startPlatform } from '../../services/platform/startPlatform';
import { prepareTransaction } from '../../services/platform/transactions';

/** A new game, whose creator is signed in, with its properties open. */
async function openGame(...otherWallets: TestWallet[]) {
  // Every test gets its own platform and site. Their closing is registered right after each start,
  // so it also happens when a later step fails.
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const wallet = new TestWallet();
  const site = await openEditorSite();
  onTestFinished(() => site.close());
  for (const each of [wallet, ...otherWallets]) await each.addTo(site.context);
  const page = await openEditorPage(site, { platformUrl: platform.url });
  await page.locator('#header-wallet-connect').click();
  await page.locator('.kelvaro-wallet').first().click();
  await page.locator('#nickname-dialog').getByLabel('Nickname').fill('Ada');
  await page.locator('#nickname-save').click();
  // The nickname on the page shows that signing in has finished; the steps below need a signed-in
  // creator.
  await page.getByText('@Ada').waitFor();

  await page.click('#start-blank-2d');
  await page.getByLabel('Project name').fill('Moon Miner');
  await page.click('#create-project-button');
  await page.waitForSelector('#add-new-object-button');
  // The guide's callouts would cover the dialogs.
  await page.click('#kelvaro-guide-close');
  await page.click('#main-toolbar-project-manager-button');
  await page.getByText('Properties & Icons').click();
  await page.click('#project-properties-blockchain-tab');
  await page.click('#blockchain-register');
  // The id appears once the platform has registered the game, so the lookup in its state finds
  // one. The returned game is the platform's own object, which lets tests see later changes in it.
  await page.locator('#blockchain-game-id').waitFor();
  const [game] = platform.state.games.values();
  return { platform, wallet, site, page, game: game! };
}

/** Fills the fields of a dialog, by the ends of their ids, and presses its main button. */
async function submit(page: Page, dialog: string, fields: Record<string, string>, button = 'save') {
  // The fields are filled in the order of the object's entries.
  for (const [id, value] of Object.entries(fields)) {
    // An empty id stands for a field whose id is that of the dialog itself, so pool-amount with an
    // empty id gives #economy-pool-amount.
    const field = page.locator(`#economy-${dialog}${id && '-'}${id}`);
    // A select cannot be filled with text, so the tag decides how the value is entered.
    const isChoice = await field.evaluate((element) => element.tagName === 'SELECT');
    await (isChoice ? field.selectOption(value) : field.fill(value));
  }
  await page.click(`#economy-${dialog}-${button}`);
}

/**
 * Makes the next answer of the platform take 4 SOL from the wallet. Returns the function that expects the page to say so,
 * without having asked the wallet.
 */
async function askForMoney(page: Page, wallet: TestWallet, path: RegExp) {
  const [from, to] = [wallet.address, new TestWallet().address];
  // The memo claims a fee only, while the operation moves 4000000000 units, which is 4 SOL at nine
  // decimals. The page has to notice this from the operations, not from the memo.
  const transaction = prepareTransaction({
    signers: [from],
    memo: 'This costs only a fee',
    operations: [{ do: 'transfer', token: '1'.repeat(32), from, to, amount: '4000000000' }],
  });
  // The request still reaches the platform and its answer is kept except for the transaction, so
  // the page gets a believable reply with one harmful part.
  await page.route(path, async (route) => {
    const request = route.request();
    const [method, headers, body] = [request.method(), request.headers(), request.postData()];
    const answer = await (await fetch(request.url(), { method, headers, body })).json();
    // The replaced answer needs its own header to be readable from a page on another origin.
    await route.fulfill({
      headers: { 'access-control-allow-origin': '*' },
      json: { ...answer, transaction },
    });
  });
  // Counted before the button is pressed; a request made by mistake would raise the number.
  const { length } = wallet.requests;
  return async () => {
    await page.getByText('The transaction would take 4.000005 SOL from your wallet').waitFor();
    expect(wallet.requests).toHaveLength(length);
    // Without removing the route, the next press would get the costly transaction again.
    await page.unroute(path);
  };
}

test('a game gets a coin of its own, which its creator launches, links and unlinks', async () => {
  const otherWallet = new TestWallet('Other Wallet');
  const { platform, wallet, site, page, game } = await openGame(otherWallet);
  platform.state.publications.set(game.id, {});
  await page.locator('#blockchain-platform-network').selectOption('solana');
  await page.click('#blockchain-mainnet');
  await page.getByRole('button', { name: 'Enable', exact: true }).click();
  // The click returns before the platform has handled the request, so the state is polled rather
  // than read once.
  await expect.poll(() => game.mainnetWritesEnabled).toBe(true);

  await page.click('#blockchain-create-token');
  const dialog = page.locator('#create-token-dialog');
  await dialog.getByLabel('Ticker').fill('MOON');
  // Waiting for the chooser starts together with the click, because the event could be missed if
  // the wait began afterwards.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    dialog.locator('#kova-image').click(),
  ]);
  await chooser.setFiles('app/www/kelvaro.png');
  // Must be set up before the button is pressed, since it changes only answers that are still to
  // come.
  const expectUnasked = await askForMoney(page, wallet, /\/token\/launch$/);
  await dialog.locator('#kova-native').click();
  await expectUnasked();
  wallet.isRefusing = true;
  await dialog.locator('#kova-native').click();
  await dialog.getByText('Wallet request cancelled. Try again.').waitFor();
  // A cancelled request must leave no coin behind, so that trying again creates just one.
  expect(platform.state.chains.solana.coins.size).toBe(0);
  wallet.isRefusing = false;
  await dialog.locator('#kova-native').click();
  await dialog.locator('#create-token-signature').waitFor();
  // The wallet shows who asks, and for what.
  const asked = Buffer.from(wallet.requests.at(-1)!).toString();
  // The text names the host, the ticker and the game, so the person approving can tell what the
  // request belongs to.
  expect(asked).toContain(`${new URL(platform.url).host}: Create the coin MOON of the game "Moon Miner"`);
  await dialog.locator('#create-token-continue').click();

  await page.click('#blockchain-check-token');
  await page.click('#blockchain-link-token');
  await page.getByText('Moon Miner · MOON').waitFor();
  const [coin] = platform.state.chains.solana.coins.values();
  expect(game.token).toMatchObject({ address: coin!.mint, source: 'kova' });

  // Only the next unlink request fails. The first attempt must therefore show an error and keep
  // the token, and the second one removes it.
  platform.failNext('DELETE /v1/games/:gameId/token', new Refusal(503));
  const unlink = async () => {
    await page.click('#blockchain-unlink');
    // The page may hold more than one button with this name; the last one is that of the
    // confirmation.
    await page.getByRole('button', { name: 'Unlink', exact: true }).last().click();
  };
  await unlink();
  await page.locator('#blockchain-error').waitFor();
  expect(game.token).not.toBeNull();
  await unlink();
  await page.locator('#blockchain-token-address').waitFor();
  expect(game.token).toBeNull();

  const mint = new TestWallet().address;
  const { address: creator } = otherWallet;
  // This coin was created by the other wallet, not by the one signed in. Linking it therefore
  // leads to a second press and the choice of Other Wallet below.
  platform.state.chains.solana.coins.set(mint, { mint, creator, name: 'Gold', symbol: 'GOLD', decimals: 6 });
  await page.locator('#blockchain-token-address').fill(mint);
  // Clears the signature field, so this coin is linked without one.
  await page.locator('#blockchain-creation-signature').fill('');
  await page.click('#blockchain-check-token');
  await page.click('#blockchain-link-token');
  await page.getByText('and press the button again').waitFor();
  await page.click('#blockchain-link-token');
  await page.getByRole('button', { name: 'Other Wallet' }).click();
  await page.locator('#blockchain-token-name').waitFor();
  expect(game.token).toMatchObject({ address: mint });
  await unlink();
  await page.locator('#blockchain-token-address').waitFor();

  // The desktop has no wallet. It opens this page.
  const launch = await openEditorPage(site, { platformUrl: platform.url }, { launchGame: game.id });
  await launch.locator('#token-launch-sign-in').click();
  await launch.locator('.kelvaro-wallet').first().click();
  // Unlinking removed the coin from the game, not from the chain, so its address can be entered
  // and linked again.
  await launch.locator('#create-token-mint').fill(coin!.mint);
  await launch.locator('#create-token-continue').click();
  await launch.locator('#token-launch-link').click();
  await launch.getByText('Token linked.').waitFor();
  expect(game.token).toMatchObject({ address: coin!.mint });
});

test('a creator sets up an economy, fills its pool and gives to many players', async () => {
  const { platform, wallet, page, game } = await openGame();
  const chain = platform.state.chains['solana-devnet'];
  // Five SOL, enough for filling the pool with a little over one later and for fees.
  credit(chain, wallet.address, 5_000_000_000n);
  // The project remembers its game. The platform needs a second attempt.
  platform.failNext('GET /v1/games/:gameId/economy', new Refusal(503));
  await page.click('#apply-button');
  await page.getByText('Properties & Icons').click();
  await page.click('#project-properties-economy-tab');
  await page.getByRole('button', { name: 'Try again' }).click();

  await page.click('#economy-add-value');
  await page.check('#economy-value-claimable');
  // The rate of 0.000000003 is 3 units at nine decimals. The limit is 2 to the power of 53 plus 1,
  // which a Number would round to 9007199254740992, so any conversion on the way would show.
  await submit(page, 'value', { name: 'Gold Coins', rate: '0.000000003', max: '9007199254740993' });
  await page.click('#economy-add-reward');
  // The cap equals the amount, the smallest limit allowed. Gold coins can be withdrawn, so the
  // reward could not be saved without one.
  const reward = { event: 'Level done', amount: '9007199254740993', cap: '9007199254740993' };
  platform.failNext('PUT /v1/games/:gameId/rewards/:name', new Refusal(503));
  await submit(page, 'reward', reward);
  await page.locator('#economy-reward-error').waitFor();
  // Pressed again without filling anything in, which shows that the dialog stayed open and kept
  // its fields after the failure.
  await page.click('#economy-reward-save');
  await page.click('#economy-add-daily');
  await submit(page, 'daily', { amounts: '10, 20, 50' });
  await page.click('#economy-add-quest');
  await submit(page, 'quest', { title: 'Collector', event: 'Level done', target: '3', amount: '7' });
  await page.click('#economy-add-board');
  await submit(page, 'board', { title: 'High score', prizes: '100, 50' });
  // Once the board is on the page its save has been answered, so the platform's state can be read
  // without polling.
  await page.locator('#economy-board-high_score').waitFor();
  const { economy } = game;
  // The token of thirty-two ones is the native coin, preselected because the test never chooses
  // one.
  expect(economy.values).toEqual([
    {
      currency: 'gold_coins',
      claimable: true,
      token: '1'.repeat(32),
      unitsPerPoint: '3',
      maxPointsPerVoucher: '9007199254740993',
    },
  ]);
  expect(economy.rewards).toMatchObject([{ event: 'level_done', amount: '9007199254740993', active: true }]);
  expect(economy.daily?.amounts).toEqual(['10', '20', '50']);
  expect(economy.quests).toMatchObject([{ quest: 'collector', event: 'level_done', target: 3 }]);
  expect(economy.leaderboards).toMatchObject([{ board: 'high_score', prizes: ['100', '50'] }]);

  await page.click('#economy-pool-create');
  // The dialog promises that this costs only a fee.
  const expectUnasked = await askForMoney(page, wallet, /\/pool\/create$/);
  await page.click('#economy-pool-create-send');
  await expectUnasked();
  wallet.isRefusing = true;
  await page.click('#economy-pool-create-send');
  await page.getByText('Wallet request cancelled. Try again.').waitFor();
  // Refusing in the wallet must not leave a pool on the chain.
  expect(findPool(chain, game.id)).toBeUndefined();
  wallet.isRefusing = false;
  // The network takes its time, and the creator doesn't wait for it.
  chain.isStalled = true;
  await page.click('#economy-pool-create-send');
  await page.locator('#economy-pool-create-waiting').waitFor();
  // Closing while the transaction is pending must not lose it: opening the dialog again reports it
  // as unsettled instead of offering a fresh start.
  await page.click('#economy-pool-create-close');
  await page.click('#economy-pool-create');
  await page.getByText('the network has not settled it yet').waitFor();
  chain.isStalled = false;
  // With the chain moving again, this press lets the pool appear, and the button for funding it
  // becomes available.
  await page.click('#economy-pool-create');
  await page.click('#economy-pool-fund-SOL');
  // The single unit after nine decimals would vanish if the amount were rounded; the balance below
  // must be exactly 1000000001.
  await submit(page, 'pool-amount', { '': '1.000000001' }, 'send');
  await page.locator('#economy-pool-amount-done').waitFor();
  await page.click('#economy-pool-amount-close');
  const pool = findPool(chain, game.id)!;
  expect(getBalance(chain, pool.address)).toBe(1_000_000_001n);

  await page.click('#economy-add-airdrop');
  const players = [new TestWallet().address, new TestWallet().address];
  await submit(page, 'airdrop', { amount: '9007199254740993', wallets: players.join('\n') }, 'preview');
  // Twice 9007199254740993, a sum that must be added without rounding before it is shown.
  await page.getByText('18,014,398,509,481,986 in all').waitFor();
  // The platform has given it, but its answer gets lost.
  platform.failNext('POST /v1/games/:gameId/airdrops', 'gateway gives up');
  await page.click('#economy-airdrop-send');
  await page.locator('#economy-airdrop-error').waitFor();
  // Sends the same airdrop again after the lost answer. The platform has to recognise it, or both
  // players would be paid twice.
  await page.click('#economy-airdrop-send');
  await page.locator('#economy-airdrop-done').waitFor();
  const given = players.map((player) => economy.players.get(player)?.values.get('gold_coins'));
  // One amount each, not two, proves that the repeated request gave nothing more. BigInt keeps the
  // comparison exact.
  expect(given).toEqual([9007199254740993n, 9007199254740993n]);
});
