import { logIn } from '@editor/account/testing/logIn';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

let services: LocalServices;
let site: EditorSite;
let page: Page;
beforeAll(async () => {
  // The editor doesn't wait for it as long as a busy machine may take.
  void getCatalogue();
  site = await openEditorSite();
});
beforeEach(async () => {
  services = await startServices();
  page = await openEditorPage(site, { servicesUrl: services.url });
  await page.click('#home-shop-tab');
});
afterEach(async () => {
  await site.forgetPages();
  await services.close();
});
afterAll(() => site.close());

const getPurchases = (productId: string) =>
  services.state.purchases.filter(
    (purchase) => purchase.productId === productId && purchase.buyerId === people.ada.id,
  );

/** Pays on the page that opens, and presses the button again, as somebody does who is in doubt. */
async function pay(open: () => Promise<void>): Promise<void> {
  const [checkout] = await Promise.all([page.waitForEvent('popup'), open()]);
  const button = checkout.getByRole('button', { name: 'Pay' });
  await button.click();
  await checkout.getByText('Thank you').waitFor();
  await checkout.reload();
  await checkout.getByText('Thank you').waitFor();
  await checkout.close();
}

const clickIn = (dialog: string, name: string) =>
  page.locator(dialog).getByRole('button', { name, exact: true }).last().click();

test('a pack is paid for once, whatever the user presses, and its assets are shown', async () => {
  const id = '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01';
  await page.click(`#product-${id}`);
  await page.click('#license-commercial label');
  await page.click('#buy-asset_pack');
  const dialog = page.locator('#product-purchase-dialog');
  await clickIn('#product-purchase-dialog', 'Login');
  await logIn(page, people.ada);
  await pay(() => clickIn('#product-purchase-dialog', 'Continue'));
  await dialog.getByText('Your purchase has been processed!').waitFor();
  await clickIn('#product-purchase-dialog', 'Close');
  expect(getPurchases(id)).toMatchObject([{ usageType: 'commercial', paymentDetails: { total: 1200 } }]);

  await page.click('#open-asset_pack');
  const image = page.locator('#asset-card-Planet img');
  await expect.poll(() => image.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(1);
});

test('missing credits are bought on the way, and a bundle brings what is in it', async () => {
  const template = '0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02';
  services.state.credits.set(people.ada.id, 300);
  await page.click(`#product-${template}`);
  await page.click('#buy-game_template-with-credits');
  await logIn(page, people.ada);
  await page.click('#buy-game_template-with-credits');
  await page.getByText("You're 700 credits short").waitFor();
  await pay(() => page.locator('#credits-package-1000_credits button').click());
  await page.getByText('Your purchase has been processed!').waitFor();
  await clickIn('#product-purchase-dialog', 'Close');
  expect(services.state.credits.get(people.ada.id)).toBe(1300);

  await page.click('#buy-game_template-with-credits');
  await page.getByText('Credits available: 1,300').waitFor();
  services.failNext('shop POST /product/:id/action/buy-with-credits', 'answer is lost');
  await clickIn('#credits-usage-dialog', 'Purchase');
  await page.getByRole('button', { name: 'OK' }).click();
  await clickIn('#credits-usage-dialog', 'Purchase');
  await page.getByText('You already own this product').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  await clickIn('#credits-usage-dialog', 'Close');
  await page.getByText('OWNED').waitFor();
  expect(services.state.credits.get(people.ada.id)).toBe(300);

  await page.getByRole('button', { name: 'See this bundle' }).click();
  await page.getByText('1 Asset pack').waitFor();
  await pay(() => page.click('#buy-as-gift'));
  await page.getByText('Your gift is ready!').waitFor();
  await page.getByRole('button', { name: 'Copy gift link' }).waitFor();
  await clickIn('#gift-purchase-dialog', 'Close');
  await pay(() => page.click('#buy-bundle'));
  await page.getByText('Your purchase has been processed!').waitFor();
  await clickIn('#product-purchase-dialog', 'Close');
  await page.locator('#product-5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01').getByText('Owned').waitFor();
  expect(services.state.credits.get(people.ada.id)).toBe(800);

  await page.locator(`#product-${template}`).click();
  await page.click('#open-game_template');
  await page.locator('[data-object-name="Car"]').waitFor();
});
