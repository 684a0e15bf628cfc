/** What becomes of a user's games, in the built program. */
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { answer, openAs } from '@editor/storage/cloud/testing/cloudPeople';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';

/**
 * Started afresh for each test, so that no games or projects are left over from another one.
 */
let services: LocalServices;
beforeEach(async () => {
  services = await startServices();
});
afterEach(() => services.close());

/**
 * The games that are there from the start have ids such as ada-game-1, so any other id belongs to
 * a game made by the test. Undefined once that game is unregistered, which the test relies on
 * after the deletion.
 */
const findNewGame = () => [...services.state.games.values()].find(({ id }) => !/^(ada|ben)-game/.test(id));
/**
 * Takes whichever project comes first in the state, so the test's own project has to be the first
 * one there.
 */
const findProject = () => [...services.state.projects.values()][0];

/** The cards in the list of games, or one of them. */
const getCards = (page: Page, name = '') =>
  page
    .locator('.MuiPaper-root')
    .filter({ has: page.getByRole('button', { name: 'Manage', exact: true }) })
    .filter({ hasText: name });
/**
 * The button is named after the list that is shown, active or deleted, so both names must match.
 * Its menu holds the orders as well as the two lists.
 */
const chooseInList = async (page: Page, entry: string) => {
  await page.getByRole('button', { name: /^(Active|Deleted) projects$/ }).click();
  await page.getByRole('menuitemradio', { name: entry }).click();
};

test('a new game is registered, saved, photographed, managed, deleted and restored', async () => {
  const first = await openAs(services, people.ada);
  // Changes to the page of the second start below, so that the helpers defined later work on that
  // one.
  let { page } = first;
  await page.getByText('Your first game', { exact: true }).click();
  await page.getByRole('button', { name: 'Open template' }).first().click();
  await page.waitForSelector('#toolbar-preview-button');
  // Opening a template registers the game as a draft, before the project is saved anywhere. It
  // happens without a further click, hence the polling.
  await expect.poll(() => findNewGame()?.savedStatus).toBe('draft');

  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  await page.getByRole('dialog').getByRole('button', { name: 'Varnoth Cloud' }).click();
  await page.getByLabel('Project name').fill('Comet');
  await answer(page, 'Save');
  // Saving must update the game that is already registered: the draft becomes saved and takes the
  // name of the project.
  await expect.poll(() => findNewGame()).toMatchObject({ savedStatus: 'saved', gameName: 'Comet' });

  await page.click('#toolbar-preview-button');
  const preview = await first.waitForPage((each) => each.url().startsWith('http://play-'));
  await expect
    .poll(() => [...services.state.gamePictures.values()].some(({ content }) => content))
    .toBe(true);
  // The poll above has seen a picture with content arrive at the services, so closing the preview
  // can't come before it.
  await preview.close();
  await expect.poll(() => findNewGame()?.screenshotUrls).toHaveLength(1);

  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Game Dashboard' }).click();
  await page.getByRole('button', { name: 'Edit details' }).waitFor();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await expect.poll(() => getCards(page).count()).toBe(3);
  await getCards(page, 'Comet').getByText('Modifying').waitFor();
  // Chosen here to be checked twice: at once, and again after the second start.
  await chooseInList(page, 'Most sessions (all time)');
  await expect.poll(() => getCards(page).first().textContent()).toContain('Rooftop Robots');
  await first.close();

  // Uses the folder of the first start, so what was stored there is found again. The list must
  // begin with Rooftop Robots without the order being chosen anew.
  const second = await openAs(services, people.ada, first.folder);
  page = second.page;
  await page.click('#home-create-tab');
  await expect.poll(() => getCards(page).first().textContent()).toContain('Rooftop Robots');
  await expect
    .poll(() => getCards(page, 'Comet').getByRole('img', { name: 'Comet' }).getAttribute('src'))
    .toContain(findNewGame()!.screenshotUrls[0]);
  // Typed in lower case on purpose: the search has to find Comet all the same.
  await page.getByPlaceholder('Search by name').fill('comet');
  await expect.poll(() => getCards(page).count()).toBe(1);

  const deleteGame = async () => {
    await getCards(page, 'Comet').getByRole('button', { name: 'More options' }).click();
    await page.getByRole('menuitem', { name: 'Delete' }).click();
    await page.getByRole('dialog').getByRole('textbox').fill('delete');
    await answer(page, 'Delete game');
  };
  // Only the next request is refused, so the second deletion below gets through.
  services.failNext('game DELETE /game/:id', new Refusal(400, 'game-deletion/leaderboards-exist'));
  await deleteGame();
  await page.getByText('You cannot unregister a game that has active leaderboards.').waitFor();
  await answer(page, 'OK');
  // The project must be untouched when its game can't be unregistered.
  expect(findProject()).not.toHaveProperty('deletedAt');
  await deleteGame();
  await page.getByText('Comet has been deleted.').waitFor();
  expect(findNewGame()).toBeUndefined();
  // The game is gone from the state, but the project stays there with a mark, which is what lets
  // it be restored.
  expect(findProject()).toHaveProperty('deletedAt');

  await page.getByPlaceholder('Search by name').fill('');
  await chooseInList(page, 'Deleted');
  await getCards(page, 'Comet').getByRole('button', { name: 'Restore project' }).click();
  await page.getByText('Comet has been restored.').waitFor();
  expect(findProject()).not.toHaveProperty('deletedAt');
  await chooseInList(page, 'Active projects');
  // The game was unregistered with the deletion. Managing the restored project asks first, and
  // must end with the game registered again under its old name and author.
  await getCards(page, 'Comet').getByRole('button', { name: 'Manage', exact: true }).click();
  await answer(page, 'Continue');
  await page.getByRole('button', { name: 'Edit details' }).waitFor();
  expect(findNewGame()).toMatchObject({ gameName: 'Comet', authorName: 'Ada' });
});
