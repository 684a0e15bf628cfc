/*
 * Runs the whole way from the dialog for new projects to a finished game, against local services.
 * The first attempt is made to fail and the second succeeds, so that both ends of startNewGame are
 * seen with a project open.
 */
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { answer, createCloudGame, openAs } from '@editor/storage/cloud/testing/cloudPeople';
import { expect, test } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { startServices } from '../../../services/startServices';

test('a sentence starts a game, and the open one is only closed once the AI has begun', async () => {
  const services = await startServices();
  const { page } = await openAs(services, people.ada);
  await page.setViewportSize({ width: 1500, height: 900 });
  // Sorted, so that the comparison doesn't depend on the order in which the games were stored.
  const getProjects = () => [...services.state.projects.values()].map(({ name }) => name).sort();
  await createCloudGame(page, 'Former game');

  await runPaletteCommand('Create a new project')(page);
  const dialog = page.locator('#project-pre-creation-dialog');
  const input = dialog.getByRole('textbox', { name: 'Ask AI' });
  // Applies to the next such request, so the same sentence goes through when it is sent again.
  services.failNext('generation POST /ai-request', new Refusal(500));
  await input.fill('Make a new game');
  await input.press('Enter');
  // The question appears because a game is open; it comes before the request is sent.
  await answer(page, 'Continue');
  await dialog.getByText('An error happened when sending your request, please try again.').waitFor();
  // The input is cleared after the project has been closed, so a failed request leaves both the
  // sentence and the open game.
  expect(await input.inputValue()).toBe('Make a new game');
  await page.waitForSelector('#toolbar-preview-button');

  await input.press('Enter');
  await answer(page, 'Continue');
  await page.getByText('Your game is ready.').waitFor();
  await page.getByRole('tab', { name: 'Scene', exact: true }).waitFor();
  expect(getProjects()).toEqual(['Former game', 'My new game']);
  await services.close();
});
