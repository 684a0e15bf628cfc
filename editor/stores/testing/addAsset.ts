import type { Locator, Page } from 'playwright-core';

/** Adds an object of the asset store to the open scene. Returns its row in the list of objects. */
export async function addAsset(page: Page, name: string): Promise<Locator> {
  await page.click('#add-new-object-button');
  const dialog = page.locator('#new-object-dialog');
  await dialog.locator('#asset-store-tab').click();
  await dialog.locator('#asset-store-search-bar').fill(name.toLowerCase());
  await dialog.locator(`#asset-card-${name}`).click();
  await dialog.locator('#add-asset-button').click();
  await dialog.waitFor({ state: 'detached' });
  const object = page.locator(`[data-object-name="${name}"]`);
  await object.waitFor();
  return object;
}
