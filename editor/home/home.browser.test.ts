/*
 * Drives the editor in a real browser against services that run locally, and checks both what the
 * page shows and what the services have stored. The services and the site start once and are
 * shared, while pages are dropped after each test. Changes to the stored state therefore carry
 * over from one test to the next, so their order matters when a test counts records or damages
 * them.
 */
import { logIn } from '@editor/account/testing/logIn';
import type { AiOutputItem } from '@editor/services/generation';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';

let services: LocalServices;
let site: EditorSite;
beforeAll(async () => {
  services = await startServices();
  site = await openEditorSite();
});
afterEach(() => site.forgetPages());
// The site closes before the services, so no open page is left calling services that are already
// gone.
afterAll(async () => {
  await site.close();
  await services.close();
});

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
  // Counts in the state of the services, not on the page, so it proves that the change was really
  // sent. It is a function because polling has to count again each time.
  const unseen = () =>
    services.state.notifications.get(people.ada.id)!.filter(({ seenAt }) => !seenAt).length;
  await list.getByText('Your game Rooftop Robots received 4 feedback messages').click();
  // Choosing a notification closes the list, which is why it is opened again below before marking
  // the rest.
  await list.waitFor({ state: 'detached' });
  // The request may still be under way when the list is gone, hence the polling. Two unseen ones
  // must remain, so that marking all has something left to do.
  await expect.poll(unseen).toBe(2);
  await page.getByRole('button', { name: 'Notifications' }).click();
  await list.getByRole('button', { name: 'Mark all as read' }).click();
  await expect.poll(unseen).toBe(0);
  await expect.poll(() => list.getByRole('button', { name: 'Mark all as read' }).isDisabled()).toBe(true);
});

test('a link opens the assistant', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'ask-ai' });
  await page.locator('#ask-ai-toggle-history-button').waitFor();
  // The argument has to be gone from the address once used; otherwise reloading the page would
  // open the assistant again.
  expect(new URL(page.url()).search).toBe('');
});

test('an invited user joins a team', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ben);
  await page.getByRole('button', { name: 'Notifications' }).click();
  await page.getByText(`${people.cleo.email} invited you to join a team.`).click();
  const dialog = page.getByRole('dialog', { name: 'Team invitation' });
  // Set up before the click, and good for one call only: the first Accept is refused with 404 and
  // shows the message, the second goes through. That also proves the dialog stays usable after a
  // refusal.
  services.failNext('user POST /team/:id/action/accept-invitation', new Refusal(404));
  await dialog.getByRole('button', { name: 'Accept' }).click();
  await dialog.getByText('This invitation is no longer valid.').waitFor();
  await dialog.getByRole('button', { name: 'Accept' }).click();
  await dialog.waitFor({ state: 'detached' });
  expect(services.state.teams.get('cleo-class')!.students.has(people.ben.id)).toBe(true);
});

test('a wrong record leaves the rest of its page to the user', async () => {
  const { games, courses, chapters, products, chats } = services.state;
  // Each of these changes puts a value of the wrong type into a single record and leaves its
  // neighbours intact. It has to happen before the page opens, so that the page loads the damaged
  // records.
  Object.assign(games.get('ada-game-2')!, { screenshotUrls: 5 });
  Object.assign(courses[1]!, { specializationId: 5 });
  Object.assign(chapters.get('first-game')![0]!.items![2]!, { code: 5 });
  const [product] = [...products.values()].filter(({ productType }) => productType === 'ASSET_PACK');
  Object.assign(product!, { description: {} });
  const time = new Date().toISOString();
  // The text doubles as the message id, so two messages in one chat need different texts. `more`
  // is spread last and can override any field, which is how the wrong `attachments` gets in.
  const says = (role: 'user' | 'assistant', type: string, text: string, more = {}) =>
    ({ type: 'message', role, messageId: text, content: [{ type, text }], ...more }) as AiOutputItem;
  // Only the user's message is damaged. The assistant's answer must still appear, and the chat
  // must still be listed in the history.
  chats.set('chat', {
    ...{ userMessage: '', turn: 0, pollsLeft: 0, needsSuggestions: false },
    request: {
      ...{ id: 'chat', userId: people.ada.id, gameId: null, createdAt: time, updatedAt: time },
      ...{ status: 'ready', mode: 'orchestrator', error: null },
      output: [
        says('user', 'user_request', 'Draw a maze', { attachments: 5 }),
        says('assistant', 'output_text', 'The maze is ready.'),
      ],
    },
  });
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  // Counts only what is visible, because a tab visited earlier may still be in the page while
  // hidden.
  const lines = page.getByText('This could not be loaded.').filter({ visible: true });

  await page.click('#home-create-tab');
  // Waits for an intact record first, so that the count is taken on a page whose content has
  // arrived. One line per page means that one record failed and the others were kept.
  await page.getByText('Rooftop Robots').first().waitFor();
  await expect.poll(() => lines.count()).toBe(1);
  await page.click('#home-shop-tab');
  await page.getByText('All asset packs').waitFor();
  await expect.poll(() => lines.count()).toBe(1);
  await page.click('#home-learn-tab');
  await expect.poll(() => lines.count()).toBe(1);
  // Opening the chapter replaces the view with the damaged course by one with a damaged item, so
  // the count is one again, now for a different record.
  await page.getByText('Your first game', { exact: true }).click();
  await page.getByText('Save often.').waitFor();
  await expect.poll(() => lines.count()).toBe(1);
  await page.click('#ask-ai-button');
  await page.click('#ask-ai-toggle-history-button');
  await page.getByRole('button', { name: 'Draw a maze' }).click();
  await page.getByText('The maze is ready.').waitFor();
  // The course is still beside the chat.
  await expect.poll(() => lines.count()).toBe(2);
});
