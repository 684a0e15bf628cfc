import type { Page } from 'playwright-core';

/** In the open dialog for a new resource, where the store is shown. */
export async function addStoreSound(page: Page, name: string): Promise<void> {
  const dialog = page.locator('#new-resource-dialog');
  await dialog.locator('#resource-store-search-bar').fill(name);
  await dialog.getByRole('option', { name }).click();
  await dialog.locator('#add-store-resource-button').click();
  await dialog.waitFor({ state: 'detached' });
}
