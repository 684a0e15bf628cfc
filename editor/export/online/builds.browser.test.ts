/** Games on the build service, in the real program. */
import { launchBrowser } from '@core/testing/launchBrowser';
import {
  createCloudGame,
  logInFromPalette,
  openCloudGame,
  shareComputer,
} from '@editor/storage/cloud/testing/cloudPeople';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

/**
 * One set of services runs for all tests here, so builds, quotas and other settings in its state
 * last from one test to the next.
 */
let services: LocalServices;
beforeAll(async () => {
  services = await startServices();
});
afterAll(() => services.close());
const sitDownAs = shareComputer(() => services);

/**
 * The ids of builds that were there before the current test, which getBuilds leaves out.
 */
let formerBuilds: Set<string>;
beforeEach(() => {
  formerBuilds = new Set(services.state.builds.map(({ id }) => id));
  // Set again before each test, because the tests change it to make builds end sooner or stay
  // pending.
  services.state.pollsUntilBuilt = 3;
});
/** Those of this test. */
const getBuilds = () => services.state.builds.filter(({ id }) => !formerBuilds.has(id));
const openShareDialog = (page: Page) => page.getByRole('button', { name: 'Share', exact: true }).click();

/**
 * The cards are clicked in the given order, as a card such as "mobile" leads to the ones below it.
 */
async function chooseExport(page: Page, ...cards: string[]): Promise<void> {
  await openShareDialog(page);
  for (const card of cards) await page.click(`#publish-${card}`);
}

/**
 * More than one button of a dialog can be named "Close", so the last is taken. Waiting until the
 * dialog is gone keeps it from covering what is clicked next.
 */
async function closeDialog(page: Page, id: string): Promise<void> {
  await page.locator(id).getByRole('button', { name: 'Close', exact: true }).last().click();
  await page.locator(id).waitFor({ state: 'detached' });
}

/** The URL that the button opens in the system's browser is the artifact's. */
const download = async (key: string | undefined): Promise<string> =>
  (await fetch(`${services.url}/files/builds/${key}`)).text();

/**
 * Opens the link in a separate browser that has no part in the editor's login, as somebody who was
 * sent the link would. A canvas alone isn't enough: an uncaught error on the page or a response
 * with status 400 or above fails the test as well.
 */
async function play(url: string): Promise<void> {
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    const problems: string[] = [];
    page.on('pageerror', (error) => problems.push(error.message));
    page.on('response', (response) => response.status() >= 400 && problems.push(response.url()));
    await page.goto(url);
    await page.waitForSelector('canvas');
    expect(problems).toEqual([]);
  } finally {
    // Also runs when an expectation fails, so that no browser is left behind.
    await browser.close();
  }
}

test('a game is published and plays at its link, and an Android build is found again after a restart', async () => {
  const computer = await sitDownAs(people.ada);
  const { page } = computer;
  await createCloudGame(page, 'Comet Run');

  await chooseExport(page, 'vn-games');
  const publish = page.locator('#launch-export-local-online-web-button');
  // A second click of somebody in doubt orders nothing.
  await publish.dblclick();
  const shared = page.locator('#export-game-share-dialog');
  const link = shared.getByRole('link');
  await link.waitFor();
  expect(getBuilds()).toHaveLength(1);
  await play((await link.getAttribute('href'))!);
  await shared.getByRole('button', { name: 'Done' }).click();
  await closeDialog(page, '#export-dialog');

  // Keeps the Android build pending until the test lets it end, so that the restart happens in the
  // middle of it. The web build is complete by now and isn't affected.
  services.state.pollsUntilBuilt = 1000;
  await chooseExport(page, 'mobile', 'mobile-cloud');
  await page.click('#launch-export-local-online-cordova-button');
  // The estimate for Android is 300 seconds, so a build that has just begun shows about 5 minutes.
  await page
    .locator('#export-dialog')
    .getByText(/~\d minutes\./)
    .waitFor();
  await closeDialog(page, '#export-dialog');

  // Nothing of the running export survives in the window, so the pending build must be found again
  // through the service.
  await computer.restart();
  const restarted = computer.page;
  await logInFromPalette(restarted, people.ada);
  await openCloudGame(restarted, 'Comet Run');
  await openShareDialog(restarted);
  await restarted.click('#see-all-exports-button');
  const builds = restarted.locator('#builds-dialog');
  await builds.getByText(/~\d minutes\./).waitFor();
  await builds.getByText('Current build online').waitFor();
  // The newest build comes first in the list, so this is the Android one. With one poll remaining
  // it ends while the dialog is open, which must then show the download without being reopened.
  getBuilds()[0]!.order!.remainingPolls = 1;
  await builds.getByText('Download (APK)').waitFor();
  // The store takes each version once.
  expect(await download(getBuilds()[0]!.apkKey)).toContain('config.xml');
  expect(getBuilds()[0]!.apkKey).toMatch(/Comet Run-1_0_1\.apk$/);

  const options = builds.getByRole('button', { name: 'More options' });
  // The first menu belongs to the Android build, which is the newer of the two.
  await options.first().click();
  await restarted.getByText('Edit build name').click();
  await builds.getByLabel('New name').fill('For the fair');
  await builds.getByLabel('New name').press('Enter');
  await builds.getByText('For the fair').waitFor();
  // The last menu belongs to the web build, which is the one on the game's page.
  await options.last().click();
  await restarted.getByText('Delete build').click();
  await restarted.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  // The mark for the public build has to go together with the deleted build.
  await builds.getByText('Current build online').waitFor({ state: 'detached' });
  expect(getBuilds()).toMatchObject([{ name: 'For the fair', type: 'cordova-build' }]);
});

test('a game gets its page though its project was closed while it was uploaded', async () => {
  const { page } = await sitDownAs(people.ada);
  await createCloudGame(page, 'Comet Run');
  let goOn = () => {};
  const isClosed = new Promise<undefined>((resolve) => {
    goOn = () => resolve(undefined);
  });
  let isUploading = false;
  // Holds back the request for the upload options until goOn is called. Undefined lets a request
  // go its normal way, so the upload continues as usual afterwards.
  services.disturb(async (path) => {
    if (!path.startsWith('/usage/upload-options')) return undefined;
    isUploading = true;
    return isClosed;
  });
  await chooseExport(page, 'vn-games');
  await page.click('#launch-export-local-online-web-button');
  // The project must not be closed before the upload has begun, or the test would cover a
  // different moment.
  await expect.poll(() => isUploading).toBe(true);
  // The dialog can't be closed now, but the application menu has its keys.
  await page.keyboard.press('Control+W');
  // The toolbar belongs to the open project, so its absence shows that the project is closed
  // before the upload goes on.
  await page.locator('#toolbar-preview-button').waitFor({ state: 'detached' });
  goOn();
  await expect.poll(() => getBuilds()).toHaveLength(1);
  const [build] = getBuilds();
  // The build existing isn't enough: the game must also point to it, although the component that
  // ordered it is gone.
  await expect.poll(() => services.state.games.get(build!.gameId)?.publicWebBuildId).toBe(build!.id);
});

test('a build that fails shows its logs, and credits are only spent for what the user confirms, once', async () => {
  const { page } = await sitDownAs(people.ada);
  await createCloudGame(page, 'Comet Run');
  const getCredits = () => services.state.credits.get(people.ada.id);
  services.state.pollsUntilBuilt = 1;
  // One free desktop build, which the failing one below uses up.
  services.state.buildQuotas['electron-build'] = 1;
  // Makes the packaging of desktop builds fail until the set is cleared.
  services.state.brokenBuildTools.add('electron-build');

  await chooseExport(page, 'desktop', 'desktop-cloud');
  const dialog = page.locator('#export-dialog');
  const launch = page.locator('#launch-export-local-online-electron-button');
  await launch.click();
  await dialog.getByText('Download log files').waitFor();
  expect(await download(getBuilds()[0]!.logsKey)).toContain('The packaging tool ended with code 1.');

  // That was the last free one.
  await expect.poll(() => launch.isDisabled()).toBe(true);
  // The paid build has to succeed, so the tool works again from here.
  services.state.brokenBuildTools.clear();
  const pay = page.locator('#pay-build-with-credits-button');
  const question = page.locator('#credits-usage-dialog');
  await pay.click();
  // Closing the question instead of confirming it must order nothing, hence still one build.
  await closeDialog(page, '#credits-usage-dialog');
  expect(getBuilds()).toHaveLength(1);

  // The order arrives, but the editor doesn't hear of it.
  services.failNext('build POST /build', 'answer is lost');
  await pay.click();
  await question.getByRole('button', { name: 'Purchase' }).click();
  await dialog.getByText('Windows (exe)').waitFor();
  // Two in total, the failed one and the paid one: the lost answer must not lead to a second paid
  // order.
  expect(getBuilds()).toHaveLength(2);
  expect(getCredits()).toBe(2400);

  // A build costs 100 credits, so 30 leave the user 70 short.
  services.state.credits.set(people.ada.id, 30);
  await dialog.getByRole('button', { name: 'Back' }).click();
  await page.click('#publish-desktop-cloud');
  await pay.click();
  await page.getByText("You're 70 credits short").waitFor();
});
