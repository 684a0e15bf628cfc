import { openAs } from '@editor/storage/cloud/testing/cloudPeople';
import { expect, test } from 'vitest';
import { people } from '../../../services/people';
import { startServices } from '../../../services/startServices';
import { openChat } from '../testing/openGame';

test('a user whose quota is used up goes on with credits, and keeps what they have typed', async () => {
  const services = await startServices();
  const { state } = services;
  state.usedAiCredits.set(people.ada.id, state.aiQuota);
  state.credits.set(people.ada.id, 100);
  const { page } = await openAs(services, people.ada);
  await openChat(page);
  const tab = page.getByRole('tabpanel').filter({ hasText: 'What do you want to make?' });
  const input = tab.getByRole('textbox', { name: 'Ask AI' });
  await input.fill('Make a new game');
  // Until the program knows the quota, it leaves the decision to the service.
  await tab.getByRole('button', { name: '0% left' }).waitFor();
  await input.press('Enter');
  await tab.getByRole('button', { name: 'Use Varnoth Credits' }).click();
  expect(state.chats.size).toBe(0);
  expect(await input.inputValue()).toBe('Make a new game');
  await input.press('Enter');
  await page.getByText('Your game is ready.').waitFor();
  expect(state.credits.get(people.ada.id)).toBeLessThan(100);
  await services.close();
});
