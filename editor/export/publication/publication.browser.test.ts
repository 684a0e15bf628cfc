/*
 * Tests publishing against a platform that each test starts for itself: first the upload alone,
 * then the desktop editor with a project on disk, then the web editor. The later tests click
 * through the Share dialog and open the published page as a player would. What must be closed or
 * deleted is registered with onTestFinished as soon as it exists, so it is also cleaned up when a
 * test fails halfway.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { createPlatformApiClient } from '@editor/platform/PlatformApiClient';
import { signInDesktop } from '@editor/platform/testing/signInDesktop';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { expect, onTestFinished, test } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { startPlatform } from '../../../services/platform/startPlatform';
import { uploadPublication } from './uploadPublication';

const noProgress = { onProgress() {}, onFinish() {} };

test('uploads come in chunks, are tried again, and stop when the platform refuses', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const api = createPlatformApiClient({ baseUrl: platform.url });
  // Each call signs in with a new wallet, so a second call yields somebody who isn't the game's
  // creator.
  const sessionOf = async () => {
    const { token, wallet } = await new TestWallet().signIn(api);
    return { token, wallet, nickname: null, apiUrl: api.baseUrl };
  };
  const session = await sessionOf();
  const { id: gameId } = await api.registerGame(session.token, { name: 'Game', projectUuid: 'uuid' });
  // One byte more than a chunk of 512 KiB, so the upload has two chunks and the second holds a
  // single byte.
  const archive = new Blob([new Uint8Array(512 * 1024 + 1)]);
  const percents: number[] = [];
  const upload = {
    ...noProgress,
    gameId,
    session,
    archive,
    onProgress: (each: number) => percents.push(each),
  };
  // Names the endpoint for chunks only, so the planned failures don't hit the request that
  // finishes the upload.
  const chunk = 'PUT /v1/games/:gameId/publication/:upload/:count/:index';

  // A chunk gets three tries. Even if both refusals hit the same one, its last try goes through.
  platform.failNext(chunk, new Refusal(503), new Refusal(503));
  // All arrives, but isn't a game.
  await expect(uploadPublication(upload)).rejects.toThrow('The archive has no game.');
  // Progress counts accepted chunks, not bytes or tries: 1 of 2 gives 50 although the second chunk
  // is tiny, and the two refusals add nothing.
  expect(percents).toEqual([50, 100]);
  // Two chunks with three tries each make six requests at most, so neither chunk can get through,
  // however their tries interleave.
  platform.failNext(
    chunk,
    new Refusal(503),
    new Refusal(503),
    new Refusal(503),
    new Refusal(503),
    new Refusal(503),
    new Refusal(503),
  );
  await expect(uploadPublication(upload)).rejects.toMatchObject({ status: 503 });
  // A status below 500 is thrown at the first try, without another attempt.
  await expect(uploadPublication({ ...upload, session: await sessionOf() })).rejects.toMatchObject({
    status: 403,
  });
});

test('a game is published, changed, and stays its maker’s', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-publication-'));
  const projectFile = join(folder, 'game', 'meteor-watch.json');
  cpSync('app/www/templates/meteor-watch', join(folder, 'game'), { recursive: true });
  const project = JSON.parse(readFileSync(projectFile, 'utf8'));
  // The event goes in front of the others and shows the wallet button, which the player clicks
  // further down.
  project.layouts[0].events.unshift({
    type: 'BuiltinCommonInstructions::Standard',
    actions: [{ type: { value: 'Blockchain::ShowWalletButton' }, parameters: ['', '"Top left"'] }],
  });
  // The editor reads the project from this file, so the change must be written before it opens.
  writeFileSync(projectFile, JSON.stringify(project));
  const editor = await openDesktopEditor({ folder, platformUrl: platform.url }, projectFile);
  // The editor closes before its folder is deleted, and the deletion is retried in case files are
  // still held for a moment.
  onTestFinished(async () => {
    await editor.close();
    rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const { page } = editor;
  await signInDesktop(page, platform, new TestWallet(), 'Ada');

  const dialog = page.locator('#export-dialog');
  await page.getByRole('button', { name: 'Share' }).click();
  await dialog.getByRole('button', { name: 'Publish game' }).click();
  // The button has this name only when the page's address is known and no status is left, so this
  // waits for publishing to end.
  await dialog.getByRole('button', { name: 'Publish update' }).waitFor();
  const website = (await dialog.getByText(/^http:/).textContent())!;
  // Read from disk, not from the editor: this shows that the project was saved with its new id.
  const { GameId, ApiUrl } = JSON.parse(readFileSync(projectFile, 'utf8')).properties.extensionProperties
    .Blockchain;
  expect([website.split('/').at(-1), ApiUrl]).toEqual([GameId, platform.url]);

  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const context = await browser.newContext();
  const player = new TestWallet();
  await player.addTo(context);
  platform.state.games.get(GameId)!.economy.values.push({ currency: 'coins', claimable: false });
  const game = await context.newPage();
  await game.goto(website);
  await game.getByRole('button', { name: 'Connect wallet' }).click();
  const getPlayers = () => [...platform.state.players.values()];
  await expect.poll(getPlayers).toMatchObject([{ gameId: GameId, wallet: player.address }]);
  // Other games can't read what this one keeps.
  expect(new URL(game.url()).host).toBe(`${GameId}.${new URL(website).host}`);

  const getFiles = () => platform.state.publications.get(GameId);
  const first = getFiles();
  const update = dialog.getByRole('button', { name: 'Publish update' });
  await update.click();
  // Compares by identity, so the update must have stored a new publication under the same game id.
  await expect.poll(getFiles).not.toBe(first);
  await update.waitFor();

  // The session ends, and somebody else signs in.
  platform.state.sessions.clear();
  // The editor still holds the old session. The upload is refused, and the card ends that session,
  // which lets another user sign in.
  await update.click();
  await signInDesktop(page, platform, new TestWallet(), 'Ben');
  await page.getByRole('button', { name: 'Share' }).click();
  // The project still names Ada's game, so publishGame stops at the creator check, before anything
  // is built or uploaded.
  await update.click();
  await dialog.getByText('Only the creator wallet can publish this game.').waitFor();
});

test('the web editor publishes, too, once its user has signed in', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  // The service worker may have stored the files already that don't arrive below.
  const context = await browser.newContext({ serviceWorkers: 'block' });
  await new TestWallet().addTo(context);
  const page = await context.newPage();
  await page.goto(platform.url.replace('//', '//editor.'));
  await page.click('#start-blank-2d');
  await page.getByLabel('Project name').fill('Reef');
  await page.click('#create-project-button');
  await page.waitForSelector('#add-new-object-button');
  await page.click('#kelvaro-guide-close');

  await page.getByRole('button', { name: 'Share' }).click();
  const dialog = page.locator('#export-dialog');
  expect(await dialog.getByText('HTML5').count()).toBe(0);
  await page.click('#share-sign-in');
  await page.locator('.kelvaro-wallet').click();
  await page.locator('#nickname-dialog').getByLabel('Nickname').fill('Ada');
  await page.click('#nickname-save');
  // Makes the export fail while it collects files, after the game was registered and its id saved.
  await context.route('**/VNRT/**', (route) => route.abort());
  await dialog.getByRole('button', { name: 'Publish game' }).click();
  await dialog.getByText('The service could not be reached.').waitFor();
  await context.unroute('**/VNRT/**');
  // The failed attempt left no page, so the button still offers a first publish. This one goes on
  // with the id from before.
  await dialog.getByRole('button', { name: 'Publish game' }).click();
  await dialog.getByRole('button', { name: 'Publish update' }).waitFor();
  const game = await context.newPage();
  await game.goto((await dialog.getByText(/^http:/).textContent())!);
  // A canvas appears only if the published files load and run.
  await game.waitForSelector('canvas');
});
