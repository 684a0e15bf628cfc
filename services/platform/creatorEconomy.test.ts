/*
 * Runs the platform on this computer and checks the economy of a game from both sides: the creator
 * uses the API client, and players use plain requests from the origin of the game. Each test
 * starts its own platform with one registered game. Where an answer doesn't show enough, the tests
 * read the server's state directly, and they replace its clock to let hours or days pass.
 */
import { createPlatformApiClient } from '@editor/platform/PlatformApiClient';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { expect, onTestFinished, test } from 'vitest';
import { credit, getBalance, send } from './chain';
import { changePoints, getPoints } from './economy';
import { startPlatform } from './startPlatform';
import { nativeCoin } from './transactions';

async function open() {
  const platform = await startPlatform();
  // Registered at once, so the server closes even when the test fails later.
  onTestFinished(() => platform.close());
  const api = createPlatformApiClient({ baseUrl: platform.url });
  // The first wallet registers the game and so is its creator; the second has a valid session but
  // no right to the game.
  const [{ token }, stranger] = [await new TestWallet().signIn(api), await new TestWallet().signIn(api)];
  const { id } = await api.registerGame(token, { name: 'Moon', projectUuid: 'moon' });
  return { platform, api, token, stranger: stranger.token, id };
}

/** Signs a player in to the game. */
async function joinGame(url: string, id: string, wallet: TestWallet) {
  // `player` is the token from the game's sign-in, and is empty for the two calls that lead to it.
  const ask = async (path: string, body: object, player = '') => {
    const response = await fetch(`${url}/v1/games/${id}/player/${path}`, {
      method: 'POST',
      headers: {
        origin: 'https://moon.example',
        'content-type': 'application/json',
        authorization: `Bearer ${player}`,
      },
      body: JSON.stringify(body),
    });
    return response.json();
  };
  const { message } = await ask('nonce', { address: wallet.address });
  // The text has to be signed exactly as the server gave it.
  const { token } = await ask('verify', { message, signature: wallet.signText(message) });
  return { player: token, play: (path: string, body: object) => ask(path, body, token) };
}

test('only its creator sees and changes the economy of a game', async () => {
  const { api, stranger, id } = await open();
  // `allSettled` waits for all the calls, so a single one that gets through shows up in the
  // comparison.
  const answers = await Promise.allSettled([
    api.getEconomy(stranger, id),
    api.saveValue(stranger, id, 'coins', { claimable: false }),
    api.preparePoolPause(stranger, id, true),
    api.listAirdrops(stranger, id),
    api.setGameNetwork(stranger, id, 'solana'),
  ]);
  expect(answers).toMatchObject(answers.map(() => ({ status: 'rejected', reason: { status: 403 } })));
});

test('players get what the creator has set, from the moment on that it is set', async () => {
  const { platform, api, token, id } = await open();
  const wallet = new TestWallet();
  const { player, play } = await joinGame(platform.url, id, wallet);
  const report = (event: string, key: string) => play('events', { event, key });

  // The value comes first, because a reward in an unknown currency is refused.
  await api.saveValue(token, id, 'coins', { claimable: false });
  const reward = { currency: 'coins', dailyCap: null, cooldownSeconds: 0, once: false, active: true };
  await api.saveReward(token, id, 'level_done', { ...reward, amount: '5' });
  expect(await report('level_done', 'one')).toMatchObject({ amount: '5' });
  // This is 2^53 + 1, which a JavaScript number can't hold: it would become 9007199254740992. The
  // test fails if amounts pass through numbers anywhere.
  await api.saveReward(token, id, 'level_done', { ...reward, amount: '9007199254740993' });
  expect(await report('level_done', 'two')).toMatchObject({ amount: '9007199254740993' });

  const quest = { title: 'Collector', event: 'coin_found', target: 2, currency: 'coins', amount: '7' };
  await api.saveQuest(token, id, 'collector', { ...quest, repeat: 'once', active: true });
  // The repeated `three` counts once, so the target of 2 is reached with `four`. `five` must not
  // pay again, since the quest is for once.
  for (const key of ['three', 'three', 'four', 'five']) await report('coin_found', key);
  const { economy } = platform.state.games.get(id)!;
  // 5 and 9007199254740993 for the rewards, and 7 for the quest.
  expect(economy.players.get(wallet.address)?.values.get('coins')).toBe(9007199254741005n);
  // A player of a game is nobody's creator.
  await expect(api.getEconomy(player, id)).rejects.toMatchObject({ status: 401 });
});

test('an airdrop gives what was looked at, once', async () => {
  const { platform, api, token, id } = await open();
  await api.saveValue(token, id, 'coins', { claimable: false });
  const [ada, ben] = [new TestWallet().address, new TestWallet().address];
  const give = { currency: 'coins', amount: '9007199254740993' };
  const list = (...wallets: string[]) => ({ ...give, target: { kind: 'list', wallets } }) as const;
  // The preview gives nothing yet. Its three results go back with the order to confirm what the
  // creator has seen.
  const { recipients, total, listId } = await api.previewAirdrop(token, id, list(ada));
  const confirmed = { idempotencyKey: 'airdrop-1', recipients, total, listId };
  // With Ben added, the list is no longer the one of the preview, so the order is refused before
  // anyone gets points.
  await expect(api.sendAirdrop(token, id, list(ada, ben), confirmed)).rejects.toMatchObject({ status: 409 });
  const sent = await api.sendAirdrop(token, id, list(ada), confirmed);
  // The same key again returns the first record, and Ada's balance below shows that she was paid
  // once.
  expect(await api.sendAirdrop(token, id, list(ada), confirmed)).toEqual(sent);
  const { players } = platform.state.games.get(id)!.economy;
  expect([...players].map(([wallet, { values }]) => [wallet, values.get('coins')])).toEqual([
    [ada, 9007199254740993n],
  ]);
});

test('what was earned and withdrawn on one network is nothing on another one', async () => {
  const { platform, api, token, id } = await open();
  const { state } = platform;
  const chain = state.chains['solana-devnet'];
  const wallet = new TestWallet();
  const { play } = await joinGame(platform.url, id, wallet);
  const coins = { claimable: true, token: nativeCoin, unitsPerPoint: '1', maxPointsPerVoucher: '9' };
  await api.saveValue(token, id, 'coins', coins);
  const { economy, creator } = state.games.get(id)!;
  // Gives the player 9 points without an event, as a start for the claim.
  changePoints(economy, wallet.address, 'coins', 9n, 'test');
  const shares = { creatorBps: 10_000, poolBps: 0, burnBps: 0 };
  const limits = new Map([[nativeCoin, 9n]]);
  // Each network gets a pool for the game, under the network's own name as its address. A missing
  // pool therefore can't be the reason for what the test sees after the change of network.
  for (const [address, { pools }] of Object.entries(state.chains))
    pools.set(address, { address, gameId: id, creator, ...shares, isPaused: false, limits, payouts: [] });
  // Pays into the pool of the first network, whose address is that name.
  credit(chain, 'solana-devnet', 9n);

  // The claim takes 5 of the 9 points and returns a transaction that the player hasn't sent yet.
  const { transaction } = await play('claims', { currency: 'coins', amount: '5', key: 'one' });
  await api.setGameNetwork(token, id, 'solana');
  // After the change the value can't be withdrawn any more, and its token and rate are gone.
  expect((await api.getEconomy(token, id)).values).toEqual([{ currency: 'coins', claimable: false }]);
  // The transaction prepared before the change still pays on the old network.
  send(chain, wallet.signTransaction(Buffer.from(transaction, 'base64')));
  // An hour later, so that the server looks at the claim when it is no longer fresh.
  state.getTime = () => Date.now() + 3_600_000;
  await play('spend', { currency: 'coins', amount: '1', reason: '', key: 'two' });
  // 9 - 5 - 1 leaves 3 points. Had the server taken the claim for unused and given it back, there
  // would be 8, besides the 5 units that were paid out.
  expect([getBalance(chain, wallet.address), getPoints(economy, wallet.address, 'coins')]).toEqual([5n, 3n]);
});

test('a leaderboard keeps its period, and gives the prizes that it has when a day ends', async () => {
  const { platform, api, token, id } = await open();
  const wallet = new TestWallet();
  const { play } = await joinGame(platform.url, id, wallet);
  await api.saveValue(token, id, 'coins', { claimable: false });
  const board = {
    title: 'Depth',
    period: 'daily',
    higherIsBetter: true,
    maxScore: null,
    active: true,
  } as const;
  const withPrizes = { ...board, prizeCurrency: 'coins', prizes: ['10'] };
  const { economy } = platform.state.games.get(id)!;
  // Reading the board is what makes the server give the prizes of finished days, so it comes
  // before the look at the points.
  const readPrize = async () => {
    await api.getLeaderboard(id, 'depth', 'current');
    return getPoints(economy, wallet.address, 'coins');
  };
  // The first day is played without prizes.
  await api.saveLeaderboard(token, id, 'depth', { ...board, prizeCurrency: null, prizes: [] });
  await play('scores', { board: 'depth', score: 40 });
  platform.state.getTime = () => Date.now() + 86_400_000;
  // Saved when the first day is already over: the new prizes must not reach back to the score of
  // 40.
  await api.saveLeaderboard(token, id, 'depth', withPrizes);
  await play('scores', { board: 'depth', score: 7 });
  // The first day had no prizes, and the second one isn't over yet.
  expect(await readPrize()).toBe(0n);
  for (const period of ['weekly', 'all_time'] as const)
    await expect(api.saveLeaderboard(token, id, 'depth', { ...withPrizes, period })).rejects.toMatchObject({
      status: 409,
    });
  // Counted from the real time, not from the day set before, so this is the third day.
  platform.state.getTime = () => Date.now() + 2 * 86_400_000;
  // The prize for the second day, won with the score of 7.
  expect(await readPrize()).toBe(10n);
});
