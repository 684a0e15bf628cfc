import { createPlatformApiClient } from '@editor/platform/PlatformApiClient';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { expect, onTestFinished, test } from 'vitest';
import { startPlatform } from './startPlatform';

async function open() {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const api = createPlatformApiClient({ baseUrl: platform.url });
  const [{ token }, stranger] = [await new TestWallet().signIn(api), await new TestWallet().signIn(api)];
  const { id } = await api.registerGame(token, { name: 'Moon', projectUuid: 'moon' });
  return { platform, api, token, stranger: stranger.token, id };
}

test('only its creator sees and changes the economy of a game', async () => {
  const { api, stranger, id } = await open();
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
  const play = async (path: string, body: object, player = '') => {
    const response = await fetch(`${platform.url}/v1/games/${id}/player/${path}`, {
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
  const { message } = await play('nonce', { address: wallet.address });
  const session = await play('verify', { message, signature: wallet.signText(message) });
  const report = (event: string, key: string) => play('events', { event, key }, session.token);

  await api.saveValue(token, id, 'coins', { claimable: false });
  const reward = { currency: 'coins', dailyCap: null, cooldownSeconds: 0, once: false, active: true };
  await api.saveReward(token, id, 'level_done', { ...reward, amount: '5' });
  expect(await report('level_done', 'one')).toMatchObject({ amount: '5' });
  await api.saveReward(token, id, 'level_done', { ...reward, amount: '9007199254740993' });
  expect(await report('level_done', 'two')).toMatchObject({ amount: '9007199254740993' });

  const quest = { title: 'Collector', event: 'coin_found', target: 2, currency: 'coins', amount: '7' };
  await api.saveQuest(token, id, 'collector', { ...quest, repeat: 'once', active: true });
  for (const key of ['three', 'three', 'four', 'five']) await report('coin_found', key);
  const { economy } = platform.state.games.get(id)!;
  expect(economy.players.get(wallet.address)?.values.get('coins')).toBe(9007199254741005n);
  // A player of a game is nobody's creator.
  await expect(api.getEconomy(session.token, id)).rejects.toMatchObject({ status: 401 });
});

test('an airdrop gives what was looked at, once', async () => {
  const { platform, api, token, id } = await open();
  await api.saveValue(token, id, 'coins', { claimable: false });
  const [ada, ben] = [new TestWallet().address, new TestWallet().address];
  const give = { currency: 'coins', amount: '9007199254740993' };
  const list = (...wallets: string[]) => ({ ...give, target: { kind: 'list', wallets } }) as const;
  const { recipients, total, listId } = await api.previewAirdrop(token, id, list(ada));
  const confirmed = { idempotencyKey: 'airdrop-1', recipients, total, listId };
  await expect(api.sendAirdrop(token, id, list(ada, ben), confirmed)).rejects.toMatchObject({ status: 409 });
  const sent = await api.sendAirdrop(token, id, list(ada), confirmed);
  expect(await api.sendAirdrop(token, id, list(ada), confirmed)).toEqual(sent);
  const { players } = platform.state.games.get(id)!.economy;
  expect([...players].map(([wallet, { values }]) => [wallet, values.get('coins')])).toEqual([
    [ada, 9007199254740993n],
  ]);
});
