/*
 * Runs the build client against test services, from upload to finished artifact. `order` zips
 * files in memory, uploads them and starts a build; `follow` polls that build until it settles,
 * and `read` fetches what it made. The services and both sessions are shared by the whole file,
 * and the tests that order builds do so as ada for the game "moon".
 */
import { startTestServices } from '@editor/services/testing/startTestServices';
import { strToU8, zipSync } from 'fflate';
import { expect, it } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import {
  type BuildChoice,
  buildApi,
  createBuildArchiveUploadUrl,
  getBuildArtifactUrl,
  getGameExtensionlessFilename,
  startBuild,
} from './build';
import { usageApi } from './usage';

const services = await startTestServices();
const sessions = { ada: await signIn(services, people.ada), ben: await signIn(services, people.ben) };

/**
 * Resolves as soon as the build is accepted, usually while it is still pending. The upload has to
 * finish first, because the build finds the archive only by `key`.
 */
async function order(choice: BuildChoice, files: Record<string, string>, payWithCredits = false) {
  const { signedUrl, contentType, key } = await createBuildArchiveUploadUrl();
  const body = zipSync(
    Object.fromEntries(Object.entries(files).map(([path, text]) => [path, strToU8(text)])),
  );
  await fetch(signedUrl, { method: 'PUT', headers: { 'Content-Type': contentType }, body: body as BodyInit });
  const game = { gameId: 'moon', gameName: 'Moon: the game', gameVersion: '1.0.0' };
  return startBuild(sessions.ada, choice, { ...game, key, payWithCredits });
}

/**
 * Asks again without a pause and returns on "error" as well as "complete", so callers must check
 * the status themselves.
 */
async function follow(id: string) {
  for (;;) {
    const build = await buildApi('GET /build/:id', { path: { id }, session: sessions.ada });
    if (build.status !== 'pending') return build;
  }
}

const read = async (url: string | null) => (await fetch(url!)).text();

it('builds what was uploaded: a game to play, a package to download, or logs that say what is wrong', async () => {
  const web = await order({ type: 'web-build' }, { 'index.html': '<h1>Moon</h1>' });
  expect(web).toMatchObject({ status: 'pending', gameId: 'moon' });
  expect(await read(getBuildArtifactUrl(await follow(web.id), 's3Key'))).toBe('<h1>Moon</h1>');

  const android = { type: 'cordova-build', targets: ['androidApk'], keystore: 'new' } as const;
  const build = await follow((await order(android, { 'config.xml': '' })).id);
  // The ":" of the name and the dots of "1.0.0" each become "_", which gives "Moon_ the
  // game-1_0_0".
  expect(getBuildArtifactUrl(build, 'apkKey')).toMatch(/Moon_ the game-1_0_0\.apk$/);
  expect(await read(getBuildArtifactUrl(build, 'apkKey'))).toContain('config.xml');
  // Only `androidApk` was ordered, so the build has no `aabKey` and there is no URL.
  expect(getBuildArtifactUrl(build, 'aabKey')).toBeNull();

  // A bad archive doesn't make the order reject: the failure shows only in the build's final
  // status and logs.
  const broken = await follow((await order(android, { 'index.html': '' })).id);
  expect(broken.status).toBe('error');
  expect(await read(getBuildArtifactUrl(broken, 'logsKey'))).toContain('no config.xml');

  const query = { gameId: 'moon' };
  // The web build, the Android build and the failed one: failures stay in the list.
  expect(await buildApi('GET /build', { query, session: sessions.ada })).toHaveLength(3);
  expect(await buildApi('GET /build', { query, session: sessions.ben })).toEqual([]);
  const stolen = buildApi('DELETE /build/:id', { path: { id: web.id }, session: sessions.ben });
  await expect(stolen).rejects.toThrow('403');
});

it('takes builds from the quota, then from the credits of who agrees to pay', async () => {
  const desktop = { type: 'electron-build', targets: ['winZip', 'macZip'] } as const;
  // With a quota of 1, the first order uses it up, the second is refused, and the third passes
  // because it pays with credits. The paid order leaves `current` at 1.
  services.state.buildQuotas['electron-build'] = 1;
  await order(desktop, { 'package.json': '{}' });
  await expect(order(desktop, { 'package.json': '{}' })).rejects.toThrow('build-creation/quota-reached');
  await order(desktop, { 'package.json': '{}' }, true);
  const { quotas, credits } = await usageApi('GET /limits', { session: sessions.ada });
  expect(quotas['electron-build']).toMatchObject({ current: 1, max: 1, limitReached: true });
  expect(credits.userBalance.amount).toBe(2400);
});

// Names are cut to 50 characters and versions to 15 before replacement, which swaps one character
// for one, so a result has at most 66. An empty name gives "game" even when there is a version.
it.each([
  ['My Game: Part 1/2', '1.0.0', 'My Game_ Part 1_2-1_0_0'],
  ['x'.repeat(60), '1'.repeat(20), `${'x'.repeat(50)}-${'1'.repeat(15)}`],
  ['', '1.0.0', 'game'],
])('names the packages of %s %s', (name, version, fileName) =>
  expect(getGameExtensionlessFilename(name, version)).toBe(fileName),
);
