/*
 * Drives the whole editor in a browser through one long scenario over the instances list and the
 * layers list. The steps depend on each other: the layer added in the middle is the one that is
 * edited, reopened and finally deleted. Checks go through what the page shows, not through the
 * editor's model.
 */
import { afterEach, expect, test } from 'vitest';
import { openSceneEditor } from '../testing/openSceneEditor';

let editor: Awaited<ReturnType<typeof openSceneEditor>>;
afterEach(() => editor.close());

test('layers are added, edited and removed, and the instances list follows', async () => {
  // The x of each instance follows its zOrder, so the two sort orders differ: zOrder 5, 3, 1 at
  // first, then x 100, 300, 500 after the click on X.
  editor = await openSceneEditor(
    [1, 5, 3].map((zOrder) => ({ name: 'Ground', x: zOrder * 100, y: 300, zOrder })),
  );
  const { page } = editor;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const readColumn = (column: number) =>
    page.locator(`#instances-list td:nth-child(${column})`).allTextContents();
  await page.click('#toolbar-open-layers-panel-button');
  await page.click('#toolbar-open-instances-list-panel-button');
  await expect.poll(() => readColumn(4)).toEqual(['5', '3', '1']);
  await button('X').click();
  await expect.poll(() => readColumn(2)).toEqual(['100', '300', '500']);
  await page.locator('#instances-list tbody tr').first().click();
  await page.waitForSelector('#instances-list tr[aria-selected="true"]');

  await page.click('#add-layer-button');
  await page.locator('#layers-list input:focus').fill('Sky');
  await page.keyboard.press('Enter');
  const row = page.locator('#layers-list').getByText('Sky', { exact: true });
  await row.dblclick();
  const fieldOfView = page.getByLabel('Field of view (in degrees)');
  // 200 is refused with a message, and 60 is then accepted. Opening the dialog again after Apply
  // shows that 60 was kept.
  await fieldOfView.fill('200');
  await fieldOfView.blur();
  await page.getByText('The field of view cannot be lower').waitFor();
  await fieldOfView.fill('60');
  await page.getByRole('tab', { name: 'Effects' }).click();
  await page.waitForSelector('#add-effect-button');
  await button('Apply').click();
  await row.dblclick();
  expect(await fieldOfView.inputValue()).toBe('60');
  await button('Cancel').click();

  await row.click();
  await page.keyboard.press('Delete');
  await button('Continue').click();
  await row.waitFor({ state: 'detached' });
});
