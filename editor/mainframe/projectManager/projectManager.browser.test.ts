/*
 * Drives the project manager and the command palette in a real browser. The pages are served once
 * for all tests, but each test opens the project anew and closes its browser context afterwards,
 * so no edits carry over. The tests act through keys, clicks and drags, then poll the tabs, rows
 * and dialogs, because the interface updates some time after the input.
 */
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { openTestPages, type TestPages } from '@foundation/testing/openTestPages';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';

let pages: TestPages;
let page: Page;
beforeAll(async () => {
  pages = await openTestPages(new URL('../testing/vite.config.ts', import.meta.url));
});
afterAll(() => pages.close());
beforeEach(async () => {
  page = await pages.open({ project: 'Lighthouse' });
  await page.getByRole('tab', { name: 'Menu', exact: true }).waitFor();
  await waitForShortcuts(page);
});
afterEach(() => page.context().close());

/**
 * Each key is awaited before the next one, so the order of the arguments is the order of the
 * input.
 */
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
/** Reads the tabs even while the drawer covers them. */
const getTabs = () => page.locator('[role=tab]').allTextContents();
/**
 * Returns the names in document order, so tests can check positions too. Folders carry a different
 * attribute, such as data-scene-folder, and are left out.
 */
const getNamesOf = (section: string) =>
  page
    .locator(`#project-manager [data-${section}]`)
    .evaluateAll((rows) => rows.map((row) => row.getAttribute('aria-label')));
/**
 * Keys typed before the field has the focus would go elsewhere, so tests wait for this before they
 * type a name.
 */
const waitForNameField = () =>
  page.waitForFunction(() => document.activeElement?.matches('[role=treeitem] input'));

test('a scene can be found, opened, renamed, copied and deleted by keyboard alone', async () => {
  await press('Control+Alt+e');
  await page.waitForFunction(() => document.activeElement?.matches('input'));
  await page.keyboard.type('shore');
  await press('Tab', 'ArrowDown', 'ArrowDown', 'Enter');
  await expect.poll(getTabs).toContain('Shore');

  await press('F2');
  await waitForNameField();
  await page.keyboard.type('Menu');
  await press('Enter');
  // Another scene has that name.
  await expect.poll(getTabs).toContain('Menu2');

  // The copy lands directly below its source: Menu2 and Menu become Menu2, Cliff and Menu once the
  // copy has its name.
  await press('Control+c', 'Control+v');
  await waitForNameField();
  await page.keyboard.type('Cliff');
  await press('Enter');
  await expect.poll(() => getNamesOf('scene')).toEqual(['Menu2', 'Cliff', 'Menu']);

  await press('Delete');
  const question = page.getByRole('dialog', { name: 'Remove scene' });
  // It only handles keys a moment after it opens.
  await question.locator('button:focus').waitFor();
  await press('Enter');
  await question.waitFor({ state: 'detached' });
  await expect.poll(() => getNamesOf('scene')).toEqual(['Menu2', 'Menu']);
  // The focus stays at the deleted scene's position.
  await press('ArrowDown');
  await expect.poll(() => row('Menu').getAttribute('aria-selected')).toBe('true');
  await press('Escape');
  await expect.poll(() => page.locator('[data-open=true]').count()).toBe(0);
});

test('new items are named in place, including the first one of a section', async () => {
  // Storm has to be the only external layout here, as the placeholder row appears only in an empty
  // section.
  await page.click('#main-toolbar-project-manager-button');
  await row('Storm').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await row('Start by adding a new external layout.').waitFor();
  await page.click('#add-new-external-layout-button');
  await waitForNameField();
  await page.keyboard.type('Calm');
  await press('Enter');
  await expect.poll(() => getNamesOf('external-layout')).toEqual(['Calm']);
});

test('after a click that opens a tab, nothing covers it', async () => {
  await page.click('#main-toolbar-project-manager-button');
  await row('Storm').click();
  await expect.poll(getTabs).toContain('Storm');
  await expect.poll(() => page.locator('[data-open=true]').count()).toBe(0);
});

test('several rows are dragged into a folder without being opened', async () => {
  await page.click('#main-toolbar-project-manager-button');
  // The same button is used twice on purpose. Escape keeps the suggested names, which gives
  // "Untitled external events" and "Untitled external events2".
  for (const name of ['Add external events', 'Add external events']) {
    await page.getByRole('button', { name }).click();
    await waitForNameField();
    await press('Escape');
  }
  const tabs = await getTabs();
  // More than one row may match this name, and Playwright refuses to click an ambiguous locator.
  await row('Weather')
    .first()
    .click({ modifiers: ['Control'] });
  await row('Untitled external events').click({ modifiers: ['Control'] });
  // Clicks with Ctrl only select, so the tabs must be the same as before.
  expect(await getTabs()).toEqual(tabs);

  await row('Untitled external events2').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Create new folder...' }).click();
  await waitForNameField();
  await press('Enter');
  await row('NewFolder').getByRole('button', { name: 'Open' }).click();
  // Measured after the folder is opened, since opening it can shift the rows below.
  const folder = (await row('NewFolder').boundingBox())!;
  const dragged = (await row('Untitled external events').boundingBox())!;
  await page.mouse.move(dragged.x + 90, dragged.y + 16);
  await page.mouse.down();
  // The intermediate moves let the page see a drag rather than a single jump of the pointer.
  await page.mouse.move(folder.x + 100, folder.y + 16, { steps: 6 });
  await page.mouse.up();
  // Level 1 is the section, level 2 the folder and level 3 a row inside it.
  await expect.poll(() => row('Untitled external events').getAttribute('aria-level')).toBe('3');
});

test('the palette finds commands, asks for their options, and restores the focus', async () => {
  await press('Control+p');
  await page.getByRole('combobox').pressSequentially('opsc');
  // The pattern skips longer commands in which "Open scene" is followed by a space and a lowercase
  // letter.
  await page.getByRole('option', { name: /Open scene(?! [a-z])/ }).click();
  // Once the command is chosen, the same list offers its options, here the scenes. Enter then
  // takes the first one.
  await expect.poll(() => page.getByRole('option').allTextContents()).toEqual(['Shore', 'Menu']);
  await press('Enter');
  await expect.poll(getTabs).toContain('Shore');

  await press('Control+k', 'Escape');
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  await press('Control+p');
  await page.getByRole('combobox').pressSequentially('search/import');
  await press('Enter');
  await page.getByRole('button', { name: 'Create a new extension' }).click();
  await waitForNameField();
  await page.keyboard.type('My tools!');
  await press('Enter');
  // The space and the exclamation mark of "My tools!" each became an underscore.
  await row('My_tools_').waitFor();
});
