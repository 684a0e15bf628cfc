import { closeBrowser } from '@core/testing/openPage';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { startServices } from '../../../services/startServices';
import { openGame } from '../../testing/openGame';

afterAll(closeBrowser);

const scripts = [
  'A_firebasejs/A_firebase-base',
  'A_firebasejs/B_firebase-analytics',
  'A_firebasejs/B_firebase-remote-config',
  'A_firebasejs/B_firebase-auth',
  'B_firebasetools/C_firebasetools',
  'B_firebasetools/D_analyticstools',
  'B_firebasetools/D_remoteconfigtools',
  'B_firebasetools/D_authtools',
].map((name) => `Extensions/Firebase/${name}.js`);

/** As the console of the service shows it. */
const configuration = `const firebaseConfig = {
  apiKey: "key",
  authDomain: "game.example",
  projectId: "game",
  appId: '1:2:web:3', measurementId: "G-1",
};`;

const open = (text: string) =>
  openGame({
    data: {
      properties: { extensionProperties: { Firebase: { FirebaseConfig: text } } },
      layouts: [{ name: 'Scene' }],
    },
    scripts,
  });

test('players have accounts', async () => {
  const services = await startServices();
  onTestFinished(() => services.close());
  const { page } = await open(configuration);
  await page.evaluate(
    `firebase.auth().useEmulator(${JSON.stringify(services.url)}, { disableWarnings: true })`,
  );
  /** Resolves with what one of the tools answers, or with the state that it writes. */
  const run = (name: string, ...values: unknown[]) =>
    page.evaluate(`{
      const state = new vnrt.Variable();
      const answer = vnrt.evtTools.firebaseTools.auth.${name}(...${JSON.stringify(values)}, state);
      Promise.resolve(answer).then((value) => value ?? state.getAsString());
    }`);
  const signedIn = () => run('isAuthenticated');

  expect(await run('signInWithEmail', 'new@player.example', 'secret1')).toBe('error');
  expect(await run('createAccountWithEmail', 'new@player.example', 'secret1')).toBe('ok');
  expect(await signedIn()).toBe(true);
  expect(await run('userManagement.getEmail')).toBe('new@player.example');
  await expect.poll(() => run('token', '')).toMatch(/\./);
  expect(
    await run('userManagement.dangerous.changePassword', 'new@player.example', 'wrong', 'secret2', false),
  ).toBe('error');
  expect(
    await run('userManagement.dangerous.changePassword', 'new@player.example', 'secret1', 'secret2', false),
  ).toBe('ok');
  await page.evaluate('firebase.auth().signOut()');
  expect(await signedIn()).toBe(false);
  expect(await run('signInWithEmail', 'new@player.example', 'secret2')).toBe('ok');
});

test('games read remote settings, and report events', async () => {
  const { page } = await open(configuration);
  const answer = (pattern: string, body: object | string) =>
    page.route(pattern, (route) =>
      route.fulfill({
        body: typeof body === 'string' ? body : JSON.stringify(body),
        headers: {
          etag: 'first',
          'access-control-allow-origin': '*',
          'access-control-allow-headers': '*',
          'access-control-expose-headers': 'etag',
        },
      }),
    );
  await answer('https://firebaseinstallations.googleapis.com/**', {
    fid: 'installation',
    refreshToken: 'refresh',
    authToken: { token: 'a.b.c', expiresIn: '600000s' },
  });
  await answer('https://firebaseremoteconfig.googleapis.com/**', {
    state: 'UPDATE',
    templateVersion: '1',
    entries: { speed: '12', greeting: 'Ahoy' },
  });
  await answer('https://firebase.googleapis.com/**', { measurementId: 'G-1' });
  await answer('https://www.googletagmanager.com/**', '');

  await page.evaluate(`{
    const defaults = new vnrt.Variable();
    defaults.fromObject({ speed: 1, lives: 3 });
    const { remoteConfig } = vnrt.evtTools.firebaseTools;
    remoteConfig.setDefaultConfig(defaults);
    remoteConfig.setAutoUpdateInterval(0);
  }`);
  const read = () =>
    page.evaluate(`{
      const config = firebase.remoteConfig();
      [config.getNumber('speed'), config.getNumber('lives'), config.getString('greeting')];
    }`);
  expect(await read()).toEqual([1, 3, '']);
  await page.evaluate('firebase.remoteConfig().fetchAndActivate()');
  expect(await read()).toEqual([12, 3, 'Ahoy']);

  await page.evaluate(`{
    firebase.analytics();
    const { analytics } = vnrt.evtTools.firebaseTools;
    analytics.log('level_won', '{"level":3}');
    analytics.log('level_won', 'easily');
  }`);
  const getEvents = () =>
    page.evaluate('dataLayer.filter(([kind, name]) => name === "level_won").map(([, , data]) => data)');
  await expect.poll(getEvents).toMatchObject([{ level: 3 }, { data: 'easily' }]);
});

test('without a configuration the game goes on, with the default settings', async () => {
  const { page } = await open('');
  const values = await page.evaluate(`{
    const defaults = new vnrt.Variable();
    defaults.fromObject({ speed: 1 });
    const { auth, remoteConfig } = vnrt.evtTools.firebaseTools;
    remoteConfig.setDefaultConfig(defaults);
    [firebase.remoteConfig().getNumber('speed'), firebase.remoteConfig().getString('name'), auth.isAuthenticated()];
  }`);
  expect(values).toEqual([1, '', false]);
});
