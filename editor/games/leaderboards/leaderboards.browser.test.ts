/** Leaderboards of a game made from a template, in the built program, which is started again in between. */
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { action, always } from '@core/testing/writeEvents';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { openAs } from '@editor/storage/cloud/testing/cloudPeople';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { startServices } from '../../../services/startServices';

/**
 * The template claims to be this game, so its leaderboards are the ones to be replaced. The two
 * ids below go into the template's events, and must be gone from the saved project.
 */
const sourceGameId = 'ada-game-1';
const fastestRun = '5d0a3c1e-8f52-4a7b-9c64-2b1f0e7d9a10';
const mostCoins = '9b7e2f40-1c3d-4e8a-a5f6-7d8c9e0b1a20';

/** Its events send scores with a function of the project. */
function makeTemplate(): string {
  const { Project, EventsFunction } = createCoreLibrary();
  const project = new Project();
  // The id is an expression, hence the quotes inside the text. It stands between two empty
  // parameters, at index 1 counted from 0, which is the _PARAM1_ of the sentence below.
  const send = (id: string) => action('Arcade::Send', '', `"${id}"`, '');
  project.load({ layouts: [{ name: 'Level', events: [always(send(fastestRun), send(mostCoins))] }] });
  const functions = project.insertNewEventsFunctionsExtension('Arcade', 0).eventsFunctions;
  const sending = functions.insertNewEventsFunction('Send', 0);
  sending.setFunctionType(EventsFunction.Action);
  sending.setFullName('Send the score');
  sending.setSentence('Send the score to _PARAM1_');
  // The type marks the value as a leaderboard's id, not just any text.
  sending.parameters.insertNewParameter('Board', 0).setType('leaderboardId').setDescription('Leaderboard');
  // The round trip through JSON gives plain data, which can be spread and changed without touching
  // the project.
  const saved = JSON.parse(JSON.stringify(project.save()));
  // Only the project's id is exchanged; the other properties stay as they were saved.
  return JSON.stringify({ ...saved, properties: { ...saved.properties, projectUuid: sourceGameId } });
}

async function serveTemplate(): Promise<string> {
  const template = makeTemplate();
  const server = createServer((_request, response) => {
    // The page has another origin than this server, so the browser lets it read the answer only
    // with this header.
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*', 'Content-Type': 'application/json' });
    response.end(template);
  });
  // Port 0 makes the system choose a free one, so the address is known only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/game.json`;
}

async function openEvents(page: Page): Promise<void> {
  await page.locator('[data-type="layout-events"]').first().click();
  await page.getByText('Send the score to').first().waitFor();
}

test('a game made from a template gets its own leaderboards, and its events use them', async () => {
  const services = await startServices();
  onTestFinished(() => services.close());
  // Has to happen before the program starts and shows the lesson, so that its template comes from
  // the local server.
  services.state.chapters.get('first-game')![0]!.templates![0]!.url = await serveTemplate();
  // Set just for the first start: the variable is restored right after it, and the second start
  // below runs without it.
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  const editor = await openAs(services, people.ada);
  vi.unstubAllEnvs();
  const { page, folder } = editor;
  const click = (name: string) => page.getByRole('button', { name, exact: true }).click();
  // Reads the services anew at each call. Leaving out the source game's leaderboards leaves the
  // copies.
  const boards = () =>
    [...services.state.leaderboards.values()].filter(({ gameId }) => gameId !== sourceGameId);

  await page.click('#home-learn-tab');
  await page.getByText('Your first game', { exact: true }).click();
  await page.getByRole('button', { name: 'Open template' }).first().click();
  // Refuses one copy. Of the two leaderboards one is therefore made, and the error dialog appears.
  services.failNext('play POST /game/:gameId/leaderboard/action/copy', new Refusal(500));
  await page.click('#create-and-replace-new-leaderboard');
  await page.getByText('There were errors when preparing new leaderboards for the project.').waitFor();
  expect(boards()).toHaveLength(1);
  await click('Retry');
  await waitForShortcuts(page);
  // Two and not three: the retry copies only the one that had failed.
  expect(boards()).toHaveLength(2);

  await openEvents(page);
  await page.getByText('Most coins', { exact: true }).waitFor();
  await page.getByText('Fastest run', { exact: true }).click();
  await page.click('#open-leaderboard-admin-button');
  const panel = page.locator('#leaderboard-administration-panel');
  // The copy starts without the scores of the original.
  await panel.getByText('No entries').waitFor();
  await page.click('#edit-name-button');
  await page.fill('#edit-name-field', 'Speedrun');
  await page.keyboard.press('Enter');
  // The new name has to show up in the panel before it is closed, or the rename might still be
  // under way.
  await panel.getByTitle('Speedrun').waitFor();
  await page.click('#close-button');
  await page.keyboard.press('Escape');

  await waitForShortcuts(page);
  await page.keyboard.press('Control+s');
  await page.getByText('Your computer').click();
  await click('Continue');
  const file = join(folder, 'game.json');
  await chooseFile(editor, file);
  await page.getByText('Project properly saved').waitFor();
  const saved = readFileSync(file, 'utf8');
  // The events must have lost both old ids, and the saved file must contain each new one.
  expect(saved).not.toContain(fastestRun);
  expect(saved).not.toContain(mostCoins);
  for (const { leaderboard } of boards()) expect(saved).toContain(leaderboard.id);
  // The first program is closed before another one starts on the same folder.
  await editor.close();

  const { page: again } = await openAs(services, people.ada, folder);
  await again.click('#home-create-tab');
  await again.getByRole('button', { name: 'Open', exact: true }).first().click();
  await openEvents(again);
  // The reopened project's events show the new name, so they refer to the game's own, renamed
  // leaderboard.
  await again.getByText('Speedrun', { exact: true }).waitFor();
});
