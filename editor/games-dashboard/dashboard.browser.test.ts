/** The dashboard of a published game in the built program, which is started again afterwards. */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { logIn } from '@editor/account/testing/logIn';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getDay } from '../../services/api/analytics';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';

/**
 * Written into the project file and used as the key in the state of the services. Both must agree,
 * or the open project wouldn't belong to the published game.
 */
const gameId = 'ada-game-1';

let home: string;
let file: string;
let services: LocalServices;
let editor: Awaited<ReturnType<typeof openDesktopEditor>>;
/**
 * Also called in the middle of a test, with the same folder, file and services, so what shows up
 * then was kept by one of these. It replaces `editor`: a `page` taken before belongs to the closed
 * program.
 */
const start = async () => {
  editor = await openDesktopEditor({ folder: home, servicesUrl: services.url }, file);
  await editor.page.setViewportSize({ width: 1400, height: 1000 });
  await editor.page.waitForSelector('#toolbar-preview-button');
  await editor.page.getByRole('tab', { name: 'Home' }).click();
};
// The order matters: the template is copied first, which also makes the folder that the project
// file goes into, and the services must run before `start` reads their address.
beforeEach(async () => {
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  home = mkdtempSync(join(tmpdir(), 'kelvaro-dashboard-'));
  // The name without its ending is what the projects widget is expected to show later.
  file = join(home, 'game', 'robots.json');
  cpSync('app/www/templates/blank-2d', join(home, 'game'), { recursive: true });
  const project = JSON.parse(readFileSync(join(home, 'game', 'blank-2d.json'), 'utf8'));
  project.properties.projectUuid = gameId;
  writeFileSync(file, JSON.stringify(project));
  services = await startServices();
  await start();
});
// The program is closed before the services it talks to, and the folder goes last, when nothing
// should write there any more. Files can stay locked for a moment after a program ends, hence the
// retries: each waits 200 ms longer than the one before, up to 11 seconds in all.
afterEach(async () => {
  vi.unstubAllEnvs();
  await editor.close();
  await services.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/**
 * Reads `editor` at each call, so it also works after a restart.
 */
const getWidget = (name: string) => editor.page.locator(`[data-widget-name=${name}]`);
/**
 * Needs the exact name, or "Back" would match "Back to Rooftop Robots" as well.
 */
const click = (name: string) => editor.page.getByRole('button', { name, exact: true }).click();
const openFeedback = async () => {
  await click('Notifications');
  await editor.page.getByText('Player Ben left a feedback message on Rooftop Robots').click();
};

/** Players of the last days, by the records of the service: those who stayed for a minute on a day. */
function countPlayers(days: number): number {
  // Today is one of the days, so 30 of them begin 29 days ago.
  const firstDay = getDay(days - 1);
  const seconds = new Map<string, number>();
  // Sums up the seconds per day and player before anything is compared with a minute. Sessions of
  // 40 and 30 seconds on the same day make 70 and count once; on two days, neither counts.
  for (const session of services.state.playedSessions.get(gameId)!) {
    const key = `${session.day} ${session.player}`;
    if (session.day >= firstDay) seconds.set(key, (seconds.get(key) ?? 0) + session.seconds);
  }
  // Counts pairs of day and player: whoever stays long enough on two days counts twice.
  return [...seconds.values()].filter((each) => each >= 60).length;
}

// One long path in which later steps build on earlier ones: the new name changes the label of the
// back button, and the restart at the end looks for what was changed before.
test('a notification leads to the feedback, and all that is changed there is kept', async () => {
  const { page } = editor;
  const { state } = services;
  await click('Log in');
  await logIn(page, people.ada);

  await openFeedback();
  // A function, so that each poll reads the state anew.
  const comment = () => state.comments[0]!;
  await page.getByRole('button', { name: 'Rank this comment as great' }).first().click();
  await page.getByRole('button', { name: 'Mark as read' }).first().click();
  // Polled because a click ends before the service has handled the request that it causes.
  await expect.poll(comment).toMatchObject({
    qualityRatingPerRole: { owner: 'great' },
    processedAt: expect.any(String),
  });

  await click('Back to Rooftop Robots');
  // One less than the five unread ones that the other test finds with fresh services, as one was
  // marked as read above.
  await getWidget('feedback').getByText('4 new feedbacks').waitFor();
  await getWidget('analytics').getByRole('button', { name: 'See all' }).click();
  await page.getByText(`${countPlayers(30)} sessions`, { exact: true }).waitFor();
  await page.getByRole('combobox').selectOption('Year');
  // A year is 364 days here, as in `daysInYear`: 52 full weeks. With 365, the count could include
  // a day that the page leaves out.
  await page.getByText(`${countPlayers(364)} sessions`, { exact: true }).waitFor();

  await page.getByText('Get more players on your game').waitFor();
  await click('Purchase');
  await page.locator('#credits-usage-dialog').getByRole('button', { name: 'Purchase' }).click();
  await page.getByText('Congrats on getting the Basic featuring for your game Rooftop Robots!').waitFor();
  await click('Close');
  await page.getByRole('button', { name: 'Extend' }).waitFor();
  expect(state.credits.get(people.ada.id)).toBe(2000);
  await page.getByRole('link', { name: 'Marketing Boosts' }).click();
  const campaigns = page.locator('#marketing-campaigns-dialog');
  await campaigns.getByRole('button', { name: 'Purchase' }).click();
  const packages = page.locator('#credits-packages-dialog');
  // With the 2000 credits that are left, being 1000 short means that the campaign costs 3000.
  await packages.getByText("You're 1000 credits short").waitFor();
  await packages.getByRole('button', { name: 'Close' }).last().click();
  await campaigns.getByRole('button', { name: 'Back' }).click();

  await click('Back to Rooftop Robots');
  await getWidget('services').getByRole('button', { name: 'See more' }).last().click();
  await page.getByLabel('Maximum number of players per lobby').selectOption('3');
  await click('Save');
  await page.getByText('Game configuration has been saved').waitFor();
  // Only the maximum was chosen; the minimum of 2 must survive the saving.
  expect(state.lobbyConfigurations.get(gameId)).toMatchObject({ minPlayers: 2, maxPlayers: 3 });

  await click('Back to Rooftop Robots');
  await click('Edit details');
  const details = page.locator('#game-details-dialog');
  await details.getByLabel('Game name', { exact: true }).fill('Rooftop Robots 2');
  await details.getByLabel('Gamepad').check();
  await details.getByRole('button', { name: 'Save' }).click();
  await details.waitFor({ state: 'detached' });
  // Needs no polling: the dialog closes only after the service has answered.
  expect(state.games.get(gameId)).toMatchObject({ gameName: 'Rooftop Robots 2', authorName: 'Ada' });
  // The asterisk marks unsaved changes. Saving before it appears could write the project without
  // the new details.
  await expect.poll(() => page.title()).toContain('*');
  await page.keyboard.press('Control+S');
  await expect
    .poll(() => JSON.parse(readFileSync(file, 'utf8')).properties)
    .toMatchObject({ name: 'Rooftop Robots 2', playableWithGamepad: true, authorUsernames: ['Ada'] });

  await getWidget('projects').getByText('robots').waitFor();
  await getWidget('builds').getByText('2 exports created').waitFor();
  await getWidget('builds').getByRole('button', { name: 'See all' }).click();
  await page.getByText('For the fair').waitFor();
  await click('Back to Rooftop Robots 2');
  await click('Back');
  await getWidget('earnings').getByText('USD 31.50').waitFor();
  await getWidget('earnings').getByRole('button', { name: 'Cash out' }).click();
  await click('Continue');
  await page.getByText('Your request has been saved.').waitFor();
  await click('Close');
  await getWidget('earnings').getByText('USD 0.00').waitFor();
  // Payouts are in thousandths of a dollar: USD 31.50 is 31,500.
  expect(state.payouts).toEqual([{ userId: people.ada.id, amountInMilliUSDs: 31_500 }]);

  await editor.close();
  // Nobody logs in this time, so the feedback can only open if the session was kept, too.
  await start();
  await openFeedback();
  // The button offers the opposite of the current state: the comment is still marked as read.
  await editor.page.getByRole('button', { name: 'Mark as unread' }).first().waitFor();
  await click('Back to Rooftop Robots 2');
  await getWidget('feedback').getByText('4 new feedbacks').waitFor();
  await getWidget('services').getByRole('button', { name: 'See more' }).last().click();
  await expect
    .poll(() => editor.page.getByLabel('Maximum number of players per lobby').inputValue())
    .toBe('3');
  await click('Back to Rooftop Robots 2');
  await click('Back');
  await getWidget('earnings').getByText('USD 0.00').waitFor();
});

// Each refusal is ordered just before the step that meets it, and holds for one request: the same
// step then succeeds when repeated.
test('what a service refuses is said, and the rest is shown', async () => {
  const { page } = editor;
  await click('Log in');
  await logIn(page, people.ada);
  services.failNext('analytics GET /game-metrics', new Refusal(500));
  await page.click('#home-create-tab');
  await page.getByRole('button', { name: 'Manage', exact: true }).first().click();
  await page.getByText('Not everything about this game could be loaded.').waitFor();
  // The feedback is there although the metrics were refused: one failure doesn't hide the other
  // widgets.
  await getWidget('feedback').getByText('5 new feedbacks').waitFor();
  await click('Retry');
  await getWidget('analytics').getByRole('heading', { name: 'Sessions' }).waitFor();

  await click('Edit details');
  const details = page.locator('#game-details-dialog');
  await details.getByLabel('Game description').fill('Typed with care.');
  services.failNext('game PATCH /game/:id', new Refusal(500));
  // The click doesn't end before the box is closed: until then, the page waits.
  const refusal = details.getByRole('button', { name: 'Save' }).click();
  // The message box is a page of its own, recognized by its address, so it can't be found through
  // `page`.
  const box = await editor.waitForPage((each) => each.url().startsWith('http://dialog.localhost'));
  await box.getByText('Unable to update the game details.').waitFor();
  // The window may close before it has answered.
  await box.keyboard.press('Enter').catch(() => {});
  // Awaited only now that the box is gone, which also brings up an error of the click itself.
  await refusal;
  // What was typed isn't lost.
  await details.getByRole('button', { name: 'Save' }).click();
  await details.waitFor({ state: 'detached' });
  // The text was typed once, before the refusal, so it can only come from the dialog that stayed
  // open.
  expect(services.state.games.get(gameId)!.description).toBe('Typed with care.');
});
