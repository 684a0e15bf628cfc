/*
 * Follows a template from purchase to a saved game, in a real browser and against services started
 * for these tests. It buys the template with credits, opens it, checks in the preview that its
 * files load, saves the game to a folder and then reads that folder. The steps build on each
 * other: each needs the page as the one before left it.
 */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { answer, createCloudGame, openAs } from '@editor/storage/cloud/testing/cloudPeople';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

let services: LocalServices;
beforeAll(async () => {
  // The editor doesn't wait for it as long as a busy machine may take.
  getCatalogue();
  services = await startServices();
});
afterAll(() => services.close());

test('a game made from a bought template has all its files, and no link to the store', async () => {
  // Set only while the editor is opened, and removed right after.
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  const { page, folder, waitForPage } = await openAs(services, people.ada);
  vi.unstubAllEnvs();
  await createCloudGame(page, 'Other');
  await page.click('#tab-start-page-button');
  await page.click('#home-shop-tab');
  await page.click('#product-0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02');
  await page.click('#buy-game_template-with-credits');
  await page.locator('#credits-usage-dialog').getByRole('button', { name: 'Purchase' }).click();
  await page.getByText('You can now use your template!').waitFor();
  await page.locator('#credits-usage-dialog').getByRole('button', { name: 'Close' }).click();
  await page.click('#open-game_template');
  // Its 3D scene would run what the seller has made.
  await page.getByRole('button', { name: 'I trust this project' }).click();
  // The game has its files before it is saved.
  const game = page.frameLocator('iframe[title="Game Preview"]');
  // The game's own control shows that it runs, so its requests can be looked at.
  await game.getByLabel('Move').waitFor();
  // Runs inside the preview's frame, since each document lists only its own requests.
  const readStatuses = () =>
    game.locator('body').evaluate(() =>
      performance
        .getEntriesByType('resource')
        .filter(({ name }) => name.includes('/assets/'))
        .map((entry) => (entry as PerformanceResourceTiming).responseStatus),
    );
  // Files arrive one by one, hence the polling.
  await expect.poll(async () => (await readStatuses()).length).toBeGreaterThan(3);
  // As a set, so that one failure is enough: 200, 200, 404 becomes 200 and 404, which differs.
  expect(new Set(await readStatuses())).toEqual(new Set([200]));
  // Keys go to the game while it has the focus.
  await page.click('[data-object-name="Car"]');

  const file = join(folder, 'games', 'Race.json');
  // Creates a single level, so the folder itself must exist already and "games" must not.
  mkdirSync(dirname(file));
  await waitForShortcuts(page);
  await page.keyboard.press('Control+Shift+S');
  await page.getByRole('dialog').getByRole('button', { name: 'Your computer' }).click();
  await answer(page, 'Continue');
  await chooseFile({ waitForPage }, file);
  await page.getByText('Project properly saved').waitFor();
  const content = readFileSync(file, 'utf8');
  // These paths are relative to the saved game, so they are joined to its folder below.
  const files: string[] = JSON.parse(content).resources.resources.map(({ file }: { file: string }) => file);
  expect(files.length).toBeGreaterThan(10);
  // Compares the missing paths with an empty list, so a failure names them.
  expect(files.filter((path) => !existsSync(join(dirname(file), path)))).toEqual([]);
  // A blob URL ends with its page and a token is the user's own, so neither may be in the file.
  expect(content).not.toMatch(/blob:|token=|127\.0\.0\.1/);
});
