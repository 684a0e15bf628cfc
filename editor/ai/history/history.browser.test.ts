/*
 * Goes through the life of a former chat as a user sees it, in a real page against local services.
 * The chats are put straight into the state of the services, and the test checks both what the
 * page shows and what the services have stored in the end.
 */
import { openAs } from '@editor/storage/cloud/testing/cloudPeople';
import { expect, test } from 'vitest';
import { people } from '../../../services/people';
import { startServices } from '../../../services/startServices';
import { openChat } from '../testing/openGame';

test('a user finds, renames, archives and deletes former chats', async () => {
  const services = await startServices();
  const { chats } = services.state;
  // Each chat is a day younger than the one before, so 'Chat 12' comes first and 'Chat 1' last.
  for (let number = 1; number <= 12; number++) {
    const time = `2026-01-${String(number).padStart(2, '0')}T00:00:00.000Z`;
    chats.set(`chat-${number}`, {
      request: {
        id: `chat-${number}`,
        userId: people.ada.id,
        gameId: null,
        title: `Chat ${number}`,
        createdAt: time,
        updatedAt: time,
        status: 'ready',
        mode: 'orchestrator',
        error: null,
        output: [],
      },
      userMessage: '',
      turn: 0,
      pollsLeft: 0,
      needsSuggestions: false,
    });
  }
  const { page } = await openAs(services, people.ada);
  await page.setViewportSize({ width: 1500, height: 900 });
  // Exact, because 'Chat 1' would otherwise also match 'Chat 10', 'Chat 11' and 'Chat 12'.
  const getChat = (title: string) => page.getByRole('button', { name: title, exact: true });
  const choose = (item: string) => page.getByRole('menuitem', { name: item, exact: true }).click();

  await openChat(page);
  await page.getByRole('button', { name: 'Show the chats' }).click();
  await getChat('Chat 12').waitFor();
  // The oldest chat is not in the first page of results, which gives 'Load more' something to do.
  expect(await getChat('Chat 1').count()).toBe(0);
  await page.getByRole('button', { name: 'Load more' }).click();
  await getChat('Chat 1').click({ button: 'right' });
  // Delete is offered for archived chats only.
  expect(await page.getByRole('menuitem', { name: 'Delete' }).count()).toBe(0);
  await choose('Rename');
  await page.getByLabel('New name').fill('The first one');
  await page.getByLabel('New name').press('Enter');
  await getChat('The first one').click({ button: 'right' });
  await choose('Archive');
  // The list still shows the active chats, so an archived one has to leave it.
  await getChat('The first one').waitFor({ state: 'detached' });
  // Polled, since the page may show the change before the services have stored it.
  await expect
    .poll(() => chats.get('chat-1')?.request)
    .toMatchObject({ title: 'The first one', archivedAt: expect.any(String) });

  await page.getByRole('button', { name: 'Choose which chats to show' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Archived' }).click();
  // Closes the menu, which stays open for further choices.
  await page.mouse.click(300, 500);
  await getChat('The first one').click({ button: 'right' });
  await choose('Delete');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByText('No archived chat.').waitFor();
  // One of the twelve is gone.
  await expect.poll(() => chats.size).toBe(11);
  await services.close();
});
