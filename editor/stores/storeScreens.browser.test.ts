import { logInFromPalette } from '@editor/storage/cloud/testing/cloudPeople';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { getCatalogue } from '../../services/catalogue';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { addStoreSound } from './testing/addStoreSound';

let services: LocalServices;
let site: EditorSite;
beforeAll(async () => {
  // The editor doesn't wait for it as long as a busy machine may take.
  void getCatalogue();
  site = await openEditorSite();
});
beforeEach(async () => {
  services = await startServices();
});
afterEach(async () => {
  await site.forgetPages();
  await services.close();
});
afterAll(() => site.close());

const open = (query?: Record<string, string>) => openEditorPage(site, { servicesUrl: services.url }, query);

async function startGame(page: Page): Promise<void> {
  await page.getByText('Create', { exact: true }).click();
  await page.click('#home-create-project-button');
  await page.locator('#project-pre-creation-dialog').getByText('Meteor Watch').click();
  await page.click('#create-project-button');
  await page.waitForSelector('#add-new-object-button');
}

test('the shop is searched and filtered, and finds the way back', async () => {
  const page = await open();
  await page.setViewportSize({ width: 1440, height: 900 });
  await startGame(page);
  await page.click('#tab-start-page-button');
  await page.click('#home-shop-tab');
  const list = page.locator('#asset-store-listing');
  const getPosition = () => list.evaluate((element) => element.scrollTop);

  // A category, and back.
  await page.click('#asset-pack-category-game-template');
  await page.locator('#product-0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02').waitFor();
  expect(await page.locator('#asset-pack-cloud-hopper').count()).toBe(0);
  await page.click('#store-back-button');
  await page.locator('#asset-pack-cloud-hopper').waitFor();

  // What is found in a search is narrowed by its size.
  await page.fill('#asset-store-search-bar', 'cloud hopper');
  await list.locator('#asset-card-Coin').waitFor();
  const handle = page.getByRole('slider', { name: 'Pixel size' }).first();
  for (let step = 0; step < 8; step++) await handle.press('ArrowRight');
  await list.locator('#asset-card-Coin').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Clear all filters' }).click();
  await list.locator('#asset-card-Coin').waitFor();

  // The list is where it was left, with its search.
  await list.evaluate((element) => element.scrollTo({ top: 500 }));
  const card = list.locator('[id^="asset-card-"]').nth(12);
  await card.scrollIntoViewIfNeeded();
  const position = await getPosition();
  await card.click();
  await page.getByText('You might like').waitFor();
  await page.getByRole('button', { name: 'Cloud hopper', exact: true }).click();
  await page.locator('#asset-folder-items').waitFor();
  expect(await page.inputValue('#asset-store-search-bar')).toBe('');
  await page.click('#store-back-button');
  await page.click('#store-back-button');
  await expect.poll(getPosition).toBeGreaterThan(Math.max(100, position - 1));
  expect(await page.inputValue('#asset-store-search-bar')).toBe('cloud hopper');

  // A folder goes into the project that is open.
  await page.click('#home-button');
  await page.click('#asset-pack-cloud-hopper');
  await page.click('#asset-folder-items');
  await page.click('#add-assets-to-project-button');
  await page.getByRole('radio', { name: 'Title' }).check();
  services.disturb(async (path) => (path.includes('/assets/') ? 'connection ends' : undefined));
  await page.click('#add-assets-button');
  await page.getByText('There was an error while installing the assets.').waitFor();
  services.workAgain();
  await page.getByRole('button', { name: 'OK' }).click();
  await page.click('#add-assets-button');
  await page.locator('#asset-pack-install-dialog').waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: 'Title', exact: true }).click();
  await page.locator('[data-object-name="Coin"]').waitFor();
});

test('a link opens a product, or says that it is gone', async () => {
  const page = await open({ 'initial-dialog': 'store', bundle: 'x-7c2f9e14-3d5b-4a68-b1c0-9e8d7f6a5b03' });
  const buyButton = page.locator('#buy-bundle');
  await buyButton.waitFor();
  // It stays open for who logs in to buy it, and not for the next user.
  await logInFromPalette(page, people.ada);
  await page.getByRole('button', { name: 'Ada', exact: true }).click();
  await buyButton.waitFor();
  await page.locator('#logout-button').click();
  await buyButton.waitFor({ state: 'detached' });

  const checkout = await open({ 'initial-dialog': 'standalone', 'bundle-category': 'starter' });
  await checkout.locator('#bundle-checkout-dialog #buy-bundle').waitFor();
  await checkout.getByText('Close', { exact: true }).click();
  await expect.poll(() => new URL(checkout.url()).search).toBe('');

  const other = await open({ 'initial-dialog': 'store', 'asset-pack': 'gone' });
  await other.getByText('Asset pack not found').waitFor();
});

test('a sound of the store takes the place of another', async () => {
  const page = await open();
  await page.setViewportSize({ width: 1440, height: 900 });
  await startGame(page);
  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Resources' }).click();
  await page.getByText('assets/sfx/laser.ogg').click();
  await page.getByLabel('File', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'More choices' }).last().click();
  await page.getByRole('menuitem', { name: 'Choose from asset store' }).click();
  await addStoreSound(page, 'coin');
  await expect
    .poll(() => page.getByLabel('File', { exact: true }).inputValue())
    .toMatch(/public-assets.*coin\.ogg$/);
});

test('a game of the library is found, and becomes the start of a new one', async () => {
  const page = await open();
  await page.getByText('Create', { exact: true }).click();
  await page.click('#home-create-project-button');
  const dialog = page.locator('#project-pre-creation-dialog');
  await dialog.getByPlaceholder('Search examples').fill('night');
  await expect.poll(() => dialog.locator('[id^="product-"]').count()).toBe(0);
  await dialog.locator('#example-night-hopper').click();
  await dialog.getByText('Advanced').waitFor();
  expect(await dialog.getByLabel('Project name').inputValue()).toContain('(Night Hopper)');
  await page.click('#create-project-button');
  await page.waitForSelector('#add-new-object-button');
});
