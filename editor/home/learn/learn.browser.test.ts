/*
 * Runs the Learn section in a real browser against local services that the tests can inspect and
 * make fail. The site is opened once for the file, while each test gets its own services and page,
 * because the tests count calls, arrange refusals and change stored progress. One test follows a
 * user through ticking tasks, logging in, rating, buying and logging out. The other checks which
 * requests the pages send, and when, and what they say if one is refused.
 */
import { logIn } from '@editor/account/testing/logIn';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

let services: LocalServices;
let site: EditorSite;
let page: Page;
beforeAll(async () => {
  site = await openEditorSite();
});
beforeEach(async () => {
  services = await startServices();
  page = await openEditorPage(site, { servicesUrl: services.url });
});
afterEach(async () => {
  await site.forgetPages();
  await services.close();
});
afterAll(() => site.close());

/**
 * Matching the end of the endpoint lets a test leave out what stands before the HTTP method: 'PUT
 * /course/:id/progress' also counts 'user PUT /course/:id/progress'.
 */
const getCalls = (endpoint: string) =>
  services.calls.filter((call) => call.endpoint.endsWith(endpoint)).length;

test('a user buys courses, and finds the ticked tasks again', async () => {
  await page.getByText('Your first game', { exact: true }).click();
  const video = page.frameLocator('iframe[title="Video for lesson Make it yours"]');
  await video.getByRole('button', { name: 'Play' }).click();
  await video.getByText('Playing').waitFor();
  await page.getByRole('button', { name: 'Open task', exact: true }).click();
  await page.getByLabel('Done').click();
  // A visitor's ticks would be lost.
  await logIn(page, people.ada);
  await page.getByRole('button', { name: 'Open task', exact: true }).click();
  services.failNext('user PUT /course/:id/progress', new Refusal(500));
  await page.getByLabel('Done').click();
  await expect.poll(() => getCalls('PUT /course/:id/progress')).toBe(0);
  // The expected progress holds a task in each of two chapters, so the tick whose request was
  // refused has to reach the services together with this later one.
  await page.getByLabel('Change the hero').click();
  await expect
    .poll(() => services.state.courseProgress[0]?.progress)
    .toEqual([
      { chapterId: 'first-game-1', completedTasks: [1] },
      { chapterId: 'first-game-2', completedTasks: [0] },
    ]);

  // The wait for the popup starts before the click, since a popup that opens earlier than the wait
  // would be missed and the test would hang.
  const [rating] = await Promise.all([
    page.waitForEvent('popup'),
    page.getByRole('button', { name: 'Rate chapter' }).first().click(),
  ]);
  expect(rating.url()).toContain('/chapter/first-game-1/action/redirect-to-rating?userId=');
  await rating.close();

  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByText('Learn game design from the ground up.').click();
  await page.getByText('Unlock this lesson to finish the course').waitFor();
  const dialog = page.locator('#product-purchase-dialog');
  const buy = () => page.getByRole('button', { name: 'Buy for € 19.99' }).click();
  const [checkout] = await Promise.all([page.waitForEvent('popup'), buy()]);
  await dialog.getByText('Waiting for the purchase confirmation...').waitFor();
  // Who closes the dialog while paying isn't asked for a second payment.
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  // The first checkout page is still open here, and the payment below is made in that one.
  await buy();
  await dialog.getByText('Waiting for the purchase confirmation...').waitFor();
  await checkout.getByRole('button', { name: 'Pay' }).click();
  await dialog.getByText('Your purchase has been processed!').waitFor();
  await dialog.getByRole('button', { name: 'Close' }).last().click();
  await page.getByLabel('Add a coin').waitFor();
  expect(await page.getByText('Unlock this lesson to finish the course').count()).toBe(0);
  // The rating page was closed above, so these two are the editor and the single checkout. A
  // second checkout would make three.
  expect(page.context().pages()).toHaveLength(2);

  // After a reload nothing is left in the page's memory, so the count and the tick have to come
  // from what was saved.
  await page.reload();
  await page.getByText('1/2', { exact: true }).waitFor();
  await page.getByText('Your first game', { exact: true }).click();
  await expect.poll(() => page.getByLabel('Change the hero').isChecked()).toBe(true);
  await page.getByRole('button', { name: 'Ada', exact: true }).click();
  await page.locator('#logout-button').click();
  await expect.poll(() => page.getByLabel('Change the hero').isChecked()).toBe(false);
});

test('the pages ask for what they show only when they show it, and say what they can not load', async () => {
  await page.getByText('Getting started', { exact: true }).waitFor();
  // Emptying the array in place drops the calls of the page opened before the test, whose
  // tutorials were awaited first so that their requests don't arrive late and get counted below.
  services.calls.length = 0;
  page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'create' });
  await page.waitForSelector('#home-create-project-button');
  // The announcement is awaited first: an empty list of course and tutorial calls means little
  // before the new page has begun to ask for things.
  await expect.poll(() => getCalls('GET /announcement')).toBe(1);
  expect(services.calls.filter(({ endpoint }) => /course|tutorial/.test(endpoint))).toEqual([]);
  // The refusal has to be arranged before the click, because opening the tab is what sends the
  // request.
  services.failNext('asset GET /tutorial', new Refusal(500));
  await page.click('#home-learn-tab');
  await page.getByText("Can't load the tutorials.").first().waitFor();
  await page.getByRole('button', { name: 'Retry' }).first().click();
  await page.getByText('Getting started', { exact: true }).waitFor();

  await page.getByRole('button', { name: 'See all: Public tutorials' }).click();
  await page.getByText("The teacher's guide", { exact: true }).click();
  await page.getByRole('dialog').getByText('Log in to download this tutorial.').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'See all: Education curriculum and resources' }).click();
  await page.getByText('Coming in March 2030').waitFor();
  await page.getByRole('button', { name: 'Open project' }).waitFor();
});
