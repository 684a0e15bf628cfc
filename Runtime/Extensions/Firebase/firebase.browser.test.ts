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
  const email = 'new@player.example';
  const [user, dangerous] = ['userManagement.', 'userManagement.dangerous.'];
  const cases: [name: string, values: unknown[], expected: unknown][] = [
    ['isAuthenticated', [], false],
    ['signInWithEmail', [email, 'secret1'], 'error'],
    ['signInWithProvider', ['nobody'], 'error'],
    ['anonymSignIn', [], 'ok'],
    ['isAuthenticated', [], true],
    [`${user}getEmail`, [], ''],
    ['createAccountWithEmail', [email, 'secret1'], 'ok'],
    ['createAccountWithEmail', [email, 'secret1'], 'error'],
    ['token', [''], expect.stringMatching(/\./)],
    [`${user}getEmail`, [], email],
    [`${user}isEmailVerified`, [], false],
    [`${user}getUID`, [], expect.stringMatching(/^\w{28}$/)],
    [`${user}getRefreshToken`, [], expect.stringMatching(/^refresh-/)],
    [`${user}getCreationTime`, [], expect.stringMatching(/GMT$/)],
    [`${user}getLastLoginTime`, [], expect.stringMatching(/GMT$/)],
    [`${user}getPhoneNumber`, [], ''],
    [`${user}getTenantID`, [], ''],
    [`${user}setDisplayName`, ['Ada'], expect.anything()],
    [`${user}getDisplayName`, [], 'Ada'],
    [`${user}setPhotoURL`, ['https://game.example/ada.png'], expect.anything()],
    [`${user}getPhotoURL`, [], 'https://game.example/ada.png'],
    [`${dangerous}changePassword`, [email, 'wrong', 'secret2', false], 'error'],
    [`${dangerous}changePassword`, [email, 'secret1', 'secret2', false], 'ok'],
    [`${dangerous}changeEmail`, [email, 'secret1', 'ada@player.example', false], 'error'],
    // The address changes once the mail has been answered.
    [`${dangerous}changeEmail`, [email, 'secret2', 'ada@player.example', true], 'ok'],
    [`${user}getEmail`, [], email],
    [`${dangerous}changeEmail`, [email, 'secret2', 'ada@player.example', false], 'ok'],
    [`${user}getEmail`, [], 'ada@player.example'],
    // There is no other service with which this player signs in.
    [`${dangerous}changeEmailProvider`, ['new@player.example', false], 'error'],
    [`${user}sendVerificationEmail`, [], expect.anything()],
  ];
  for (const [name, values, expected] of cases)
    await expect.poll(() => run(name, ...values), { message: `${name} ${values}` }).toEqual(expected);
  await page.evaluate('firebase.auth().sendPasswordResetEmail("ada@player.example")');
  await expect
    .poll(() => services.state.mails.map(({ subject }) => subject))
    .toEqual(['Verify your e-mail address', 'Verify your e-mail address', 'Reset your password']);
  await page.evaluate('firebase.auth().signOut()');
  expect(await run('isAuthenticated')).toBe(false);
  expect(await run('signInWithEmail', 'ada@player.example', 'secret2')).toBe('ok');
});

test('games read remote settings, and report events', async () => {
  const { page } = await open(configuration);
  await page.evaluate(`{
    const defaults = new vnrt.Variable();
    defaults.fromObject({ speed: 1, lives: 3 });
    const { remoteConfig } = vnrt.evtTools.firebaseTools;
    remoteConfig.setDefaultConfig(defaults);
    remoteConfig.setAutoUpdateInterval(3600000);
  }`);
  const read = () =>
    page.evaluate(`{
      const config = firebase.remoteConfig();
      [config.getNumber('speed'), config.getNumber('lives'), config.getString('greeting')];
    }`);
  expect(await read()).toEqual([1, 3, '']);

  // The service answers from now on. It must not earlier, since the game also asks by itself when it starts.
  const answer = (pattern: string, body: object | string) =>
    page.route(pattern, (route) =>
      route.fulfill({
        body: typeof body === 'string' ? body : JSON.stringify(body),
        headers: {
          etag: JSON.stringify(body),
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
  const answerSettings = (entries: object) =>
    answer('https://firebaseremoteconfig.googleapis.com/**', {
      state: 'UPDATE',
      templateVersion: '1',
      entries,
    });
  await answerSettings({ speed: '12', greeting: 'Ahoy' });
  await answer('https://firebase.googleapis.com/**', { measurementId: 'G-1' });
  await answer('https://www.googletagmanager.com/**', '');
  await page.evaluate('firebase.remoteConfig().fetchAndActivate()');
  expect(await read()).toEqual([12, 3, 'Ahoy']);
  await answerSettings({ speed: '13' });
  await page.evaluate('firebase.remoteConfig().fetchAndActivate()');
  expect(await read()).toEqual([13, 3, '']);

  await page.evaluate(`{
    firebase.analytics();
    const { analytics } = vnrt.evtTools.firebaseTools;
    analytics.log('level_won', '{"level":3}');
    analytics.log('level_won', 'easily');
    analytics.setUserID('ada');
    analytics.setProperty('crew', 'red');
  }`);
  const getEvents = () =>
    page.evaluate('dataLayer.filter(([kind, name]) => name === "level_won").map(([, , data]) => data)');
  await expect.poll(getEvents).toMatchObject([{ level: 3 }, { data: 'easily' }]);
  const getUser = () =>
    page.evaluate(
      'Object.assign({}, ...dataLayer.filter(([kind]) => kind === "config").map(([, , data]) => data))',
    );
  await expect.poll(getUser).toMatchObject({ user_id: 'ada', user_properties: { crew: 'red' } });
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
