/*
 * Tests the Play section in a real browser, with a website in its frame that answers to clicks and
 * sends messages to the editor. Services and site are shared by all tests of the file, while each
 * test starts with a page of its own. The tests cover sign-in, how long a game outlives its tab,
 * limits on links, keyboard focus, links to a game and, apart from these, the release notes.
 */
import { logIn } from '@editor/account/testing/logIn';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

let services: LocalServices;
let site: EditorSite;
let page: Page;
beforeAll(async () => {
  services = await startServices();
  site = await openEditorSite();
});
beforeEach(async () => {
  page = await openEditorPage(site, { servicesUrl: services.url });
});
afterEach(() => site.forgetPages());
afterAll(async () => {
  await site.close();
  await services.close();
});

test('the Play section shows the games website, signed in, and a game survives a look at something else', async () => {
  await page.click('#home-play-tab');
  const website = page.frameLocator('#games-platform-frame');
  const press = (name: string) => website.getByRole('button', { name }).click();
  await website.getByText('Nobody is logged in.').waitFor();
  await press('Log in');
  await logIn(page, people.ada);
  await website.getByText('Logged in as Ada.').waitFor();

  // The press raises the score, which lives only in the loaded page. Finding 1 after the return
  // shows that the page wasn't loaded anew, so the return has to come within the two seconds
  // before it is unloaded.
  await press('Score: 0');
  await page.click('#home-create-tab');
  await expect.poll(() => page.locator('#games-platform-frame').isVisible()).toBe(false);
  await page.click('#home-play-tab');
  await website.getByText('Score: 1').waitFor();

  // The profile is a page of the same website, and asks for things of its own.
  await press('Who made this?');
  const profile = page.locator('#public-profile-dialog');
  await profile.frameLocator('iframe').getByRole('button', { name: 'Make a game like this' }).click();
  await profile.waitFor({ state: 'detached' });
  // The request came from the page inside the profile, and the editor must not act on it. The same
  // button in the main frame does open the project dialog below.
  expect(await page.getByLabel('Project name').count()).toBe(0);
  await press('Make a game like this');
  await page.getByLabel('Project name').waitFor();
  await page.keyboard.press('Escape');

  await page.click('#home-create-tab');
  // Waits until the frame is removed and not just hidden, so that the next visit loads a new page,
  // whose score is 0 again.
  await page.locator('#games-platform-frame').waitFor({ state: 'detached' });
  await page.click('#home-play-tab');
  await website.getByText('Score: 0').waitFor();
});

test('the games website opens a link that was clicked, and no others', async () => {
  await page.click('#home-play-tab');
  const website = page.frameLocator('#games-platform-frame');
  // Listening starts before the click, as the new page could open before a later wait begins.
  const opened = site.context.waitForEvent('page');
  await website.getByRole('button', { name: 'Read more' }).click();
  await opened;
  await website.locator('body').evaluate(() => {
    for (let count = 0; count < 20; count++)
      parent.postMessage({ id: 'openExternalUrl', url: 'https://example.org/' }, '*');
    // Messages arrive in the order in which they were sent, so once the login dialog is there, the
    // twenty requests for links have been handled and the pages can be counted.
    parent.postMessage({ id: 'openLoginDialog' }, '*');
  });
  await page.getByRole('dialog').waitFor();
  // The editor, the link and, on a slow computer, another one.
  expect(site.context.pages().length).toBeLessThan(4);
});

test('the website reads no password that the user types into a dialog over it', async () => {
  await page.click('#home-play-tab');
  const website = page.frameLocator('#games-platform-frame');
  await website.getByRole('button', { name: 'Log in' }).click();
  const password = page.locator('#login-dialog input[type=password]');
  await password.waitFor();
  // The page asks for the focus every 10 ms while the keys come 50 ms apart, so it tries several
  // times between two letters. Any success would leave letters missing from the field.
  await website.locator('#score').evaluate((element) => void setInterval(() => element.focus(), 10));
  await password.click();
  await page.keyboard.type('secret', { delay: 50 });
  expect(await password.inputValue()).toBe('secret');
});

test('a link leads to a game of the website', async () => {
  page = await openEditorPage(
    site,
    { servicesUrl: services.url },
    { 'initial-dialog': 'play', 'playable-game-id': 'ada-game-1' },
  );
  await page.frameLocator('#games-platform-frame').getByText('Rooftop Robots').waitFor();
  // The section removes the argument once it has passed the game on, so a reload doesn't lead back
  // to that game.
  expect(page.url()).not.toContain('ada-game-1');
});

test('the release notes are shown once after an update', async () => {
  const notes = page.locator('#whats-new-dialog');
  await page.waitForSelector('#home-play-tab');
  expect(await notes.count()).toBe(0);
  // An older version is written among the stored preferences, keeping the others, so that the page
  // opened next takes itself for updated.
  await page.evaluate(() => {
    const preferences = JSON.parse(localStorage.getItem('vn-preferences') ?? '{}');
    localStorage.setItem('vn-preferences', JSON.stringify({ ...preferences, lastLaunchedVersion: '5.0.0' }));
  });
  page = await openEditorPage(site, { servicesUrl: services.url });
  await page.locator('#whats-new-dialog').getByText('What changed in 5.6.0.').waitFor();
  await page.locator('#whats-new-dialog').getByRole('button', { name: 'Close' }).last().click();
  // The reload uses the same stored preferences, so the notes would return here if showing them
  // had not been recorded.
  await page.reload();
  await page.waitForSelector('#home-play-tab');
  expect(await page.locator('#whats-new-dialog').count()).toBe(0);
});
