import { logIn } from '@editor/account/testing/logIn';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';

let services: LocalServices;
let site: EditorSite;
beforeAll(async () => {
  services = await startServices();
});
beforeEach(async () => {
  site = await openEditorSite();
});
afterEach(() => site.close());
afterAll(() => services.close());

test('the toolbar leads to the account, and to what happened to the games', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url });
  await page.getByRole('button', { name: 'Log in' }).click();
  await logIn(page, people.ada);
  await page.getByRole('button', { name: 'Ada', exact: true }).waitFor();

  await page.getByRole('button', { name: 'Notifications' }).click();
  const list = page.getByRole('dialog', { name: 'Notifications' });
  await list
    .getByText('Player Ben left a feedback message on Rooftop Robots: "The jump feels great, but...')
    .waitFor();
  const unseen = () =>
    services.state.notifications.get(people.ada.id)!.filter(({ seenAt }) => !seenAt).length;
  await list.getByText('Your game Rooftop Robots received 4 feedback messages').click();
  await list.waitFor({ state: 'detached' });
  await expect.poll(unseen).toBe(2);
  await page.getByRole('button', { name: 'Notifications' }).click();
  await list.getByRole('button', { name: 'Mark all as read' }).click();
  await expect.poll(unseen).toBe(0);
  await expect.poll(() => list.getByRole('button', { name: 'Mark all as read' }).isDisabled()).toBe(true);
  await page.context().clearCookies();
});

test('a link opens the assistant', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'ask-ai' });
  await page.locator('#ask-ai-toggle-history-button').waitFor();
  expect(new URL(page.url()).search).toBe('');
});

test('an invited user joins a team', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ben);
  await page.getByRole('button', { name: 'Notifications' }).click();
  await page.getByText(`${people.cleo.email} invited you to join a team.`).click();
  const dialog = page.getByRole('dialog', { name: 'Team invitation' });
  services.failNext('user POST /team/:id/action/accept-invitation', new Refusal(404));
  await dialog.getByRole('button', { name: 'Accept' }).click();
  await dialog.getByText('This invitation is no longer valid.').waitFor();
  await dialog.getByRole('button', { name: 'Accept' }).click();
  await dialog.waitFor({ state: 'detached' });
  expect(services.state.teams.get('cleo-class')!.students.has(people.ben.id)).toBe(true);
});

test('a section that fails leaves the rest of the window to the user', async () => {
  Object.assign(services.state.games.get('ada-game-2')!, { screenshotUrls: 5 });
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  await page.click('#home-create-tab');
  await page.locator('[data-error-boundary]').waitFor();
  await page.click('#home-learn-tab');
  await page.locator('[data-error-boundary]').waitFor({ state: 'detached' });
});
