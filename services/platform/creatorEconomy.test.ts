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
