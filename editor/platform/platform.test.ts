/*
 * Tests the platform's client, mostly against a real platform started by `open`, and against a
 * made-up `fetchImpl` where an answer must be oversized or malformed. The tests follow wallet and
 * device sign-ins through to their end, then check that failures carry the right status or code.
 * The last one needs no platform: it tries the text checks of `platformNames`.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startPlatform } from '../../services/platform/startPlatform';
import { createPlatformApiClient } from './PlatformApiClient';
import { isValidNickname, isValidPlatformApiUrl, shortenAddress } from './platformNames';
import { TestWallet } from './testing/TestWallet';

async function open() {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  // The two extra slashes check that the client copes with a base URL that ends in them.
  const api = createPlatformApiClient({ baseUrl: `${platform.url}//` });
  // Each call makes a new wallet, so `ada` and `ben` are different users.
  const signIn = () => new TestWallet().signIn(api);
  return { api, platform, signIn };
}

test('a wallet signs in with its signature, and its nickname is its own', async () => {
  const { api, signIn } = await open();
  const [ada, ben] = [await signIn(), await signIn()];
  expect(await api.setNickname(ada.token, 'Ada')).toEqual({ wallet: ada.wallet, nickname: 'Ada' });
  // Nicknames that differ only in case count as the same one, hence the conflict.
  await expect(api.setNickname(ben.token, 'ada')).rejects.toMatchObject({ status: 409 });
  const thief = new TestWallet();
  // Only the address is replaced, so the thief claims Ada's wallet without being able to sign for
  // it.
  Object.assign(thief, { address: ada.wallet });
  await expect(thief.signIn(api)).rejects.toMatchObject({ code: 'bad_signature' });
  await api.signOut(ada.token);
  await expect(api.getMe(ada.token)).rejects.toMatchObject({ status: 401 });
});

test('another device can approve a sign-in, once', async () => {
  const { api, signIn } = await open();
  const started = await api.startDesktopLogin();
  expect(await api.pollDesktopLogin(started)).toEqual({ status: 'pending' });
  const { token, wallet } = await signIn();
  await api.completeDesktopLogin(token, started.code);
  // A wrong secret gets the same 404 as an unknown request, and it doesn't use the request up: the
  // next poll still completes.
  await expect(api.pollDesktopLogin({ ...started, secret: 'guess' })).rejects.toMatchObject({ status: 404 });
  expect(await api.pollDesktopLogin(started)).toMatchObject({ status: 'complete', wallet });
  // The token is handed out once; the completed request is gone afterwards.
  await expect(api.pollDesktopLogin(started)).rejects.toMatchObject({ status: 404 });
});

test('failures say what went wrong', async () => {
  const { api, platform } = await open();
  // Status 0 means that no answer of the platform is behind the failure. The next id is well
  // formed, so it gets as far as the platform's 404.
  await expect(api.getGame('../me')).rejects.toMatchObject({ status: 0, code: 'bad_game_id' });
  await expect(api.getGame('00000000-0000-0000-0000-00000000000A')).rejects.toMatchObject({ status: 404 });
  platform.disturb(async () => 'nonsense');
  await expect(api.startDesktopLogin()).rejects.toMatchObject({
    code: 'error',
    message: 'The platform answered with an error.',
  });
  await platform.close();
  await expect(api.startDesktopLogin()).rejects.toMatchObject({ status: 0, code: 'unreachable' });

  const value = { currency: 'coins', claimable: false };
  // An answer can be too large through many small entries, here about 780,000 characters in 20,000
  // values, or through a single text of five million.
  for (const values of [Array(20_000).fill(value), [{ currency: 'W'.repeat(5_000_000) }]]) {
    // Builds a new response for each call, as a body can be read only once.
    const fetchImpl = async () => Response.json({ values, rewards: [], daily: null });
    const generous = createPlatformApiClient({ baseUrl: platform.url, fetchImpl });
    const answer = generous.getEconomy('token', '00000000-0000-0000-0000-00000000000A');
    await expect(answer).rejects.toMatchObject({ code: 'too_large' });
  }
});

test('what the platform answers has the types that screens calculate with', async () => {
  const gameId = '00000000-0000-0000-0000-00000000000A';
  const answer = (data: object) =>
    createPlatformApiClient({ baseUrl: 'https://p.example', fetchImpl: async () => Response.json(data) });
  // The number is 2^53 + 1, which a JavaScript number can't hold exactly, so it has to stay a
  // string.
  const coins = { currency: 'coins', claimable: true, unitsPerPoint: '9007199254740993' };
  const economy = {
    values: [coins, { ...coins, unitsPerPoint: '1.5' }, { ...coins, unitsPerPoint: 2 }, null],
  };
  // The fraction, the plain number and the null are dropped while the good value stays, and a
  // missing `daily` becomes null.
  expect(await answer({ ...economy, rewards: [] }).getEconomy('token', gameId)).toMatchObject({
    values: [coins],
    daily: null,
  });
  // Many tokens have neither a name nor a symbol.
  const nativeCurrency = { symbol: 'SOL', decimals: 9 };
  const config = {
    network: { key: 'solana', name: 'Solana', chainId: 101, nativeCurrency },
    token: { address: 'mint', name: null, decimals: 6, source: 'spl' },
    writes: { enabled: true },
  };
  expect(await answer(config).getChainConfig(gameId)).toEqual(config);
  const options = {
    platformBps: 500,
    available: true,
    defaults: { creatorBps: '7000', poolBps: 0, burnBps: 0 },
  };
  // Here nothing can be dropped to save the answer: missing lists, an amount of `x`, a share given
  // as the string `7000` and a numeric status each reject the whole call.
  for (const call of [
    answer({}).getEconomy('token', gameId),
    answer({ ...economy, rewards: [], daily: { currency: 'coins', amounts: ['x'] } }).getEconomy(
      'token',
      gameId,
    ),
    answer(options).getPoolOptions('token', gameId),
    answer({ status: 3 }).confirmPoolCreate('token', gameId),
  ])
    await expect(call).rejects.toMatchObject({ code: 'unexpected' });
});

test('texts that users and links bring are checked', () => {
  const urls = [
    'https://play.example/v1',
    'http://localhost:8787',
    'http://play.example',
    'https://a b',
    'https://%',
    'file:///x',
  ];
  expect(urls.filter(isValidPlatformApiUrl)).toEqual(urls.slice(0, 2));
  // The first name passes because it is trimmed before the check. The others begin or end with a
  // sign that isn't allowed there, or miss the range of 3 to 24 characters.
  const names = [' PixelMaker ', 'a-1', '_ab', 'ab', 'a'.repeat(25), 'ab-'];
  expect(names.filter(isValidNickname)).toEqual(names.slice(0, 2));
  // Twelve characters stay whole; thirteen become the first six, an ellipsis and the last four.
  expect(['123456789012', '1234567890123'].map(shortenAddress)).toEqual(['123456789012', '123456…0123']);
});
