/*
 * Drives the gallery's pop-out section in a real browser and checks that dialogs, menus, tooltips
 * and row dragging work inside the second window. One gallery, main page and pop-out are opened
 * before the tests and shared by them, so what a test leaves behind is there for the next.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

let gallery: Gallery;
let page: Page;
let popOut: Page;

beforeAll(async () => {
  gallery = await openGallery();
  page = await gallery.open({ section: 'pop-out', theme: 'Nord' });
  // The wait starts before the click, otherwise the popup event could fire with nobody listening.
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Open' }).click();
  popOut = await opened;
});
afterAll(() => gallery.close());

test('a dialog opens in the window of its button, styled, and is answered there', async () => {
  await popOut.getByRole('button', { name: 'Confirmation' }).click();
  const dialog = popOut.getByRole('dialog', { name: 'Delete this scene?' });
  await dialog.waitFor();
  expect(await page.getByRole('dialog').count()).toBe(0);
  // The computed colour shows that the theme's styles reach the pop-out's own document, not just
  // the main page.
  expect(await dialog.evaluate((element) => getComputedStyle(element).backgroundColor)).toBe(
    'rgb(52, 59, 73)',
  );
  // It only handles keys a moment after it opens.
  await dialog.locator('button:focus').waitFor();
  await popOut.keyboard.press('Control+Enter');
  await popOut.locator('output', { hasText: 'true' }).waitFor();
});

test('menus, their submenus and tooltips open there too', async () => {
  await popOut.getByRole('button', { name: 'More choices' }).first().click();
  await popOut.getByRole('menuitem', { name: 'Move to folder' }).hover();
  await popOut.getByRole('menuitem', { name: 'Enemies' }).click();
  // Waits until the menu has left the page before hovering over the next button.
  await popOut.getByRole('menu').first().waitFor({ state: 'detached' });
  await popOut.getByRole('button', { name: 'Show the password' }).hover();
  await popOut.getByRole('tooltip', { name: 'Show the password' }).waitFor();
  expect(await page.getByRole('tooltip').count()).toBe(0);
});

test('rows are dragged there, while the main window has drags of its own', async () => {
  const tree = popOut.getByRole('tree', { name: 'Objects', exact: true });
  const boxOf = async (name: string) =>
    (await tree.getByRole('treeitem', { name, exact: true }).boundingBox())!;
  // Scrolls before measuring, because bounding boxes are relative to the viewport and the mouse
  // coordinates are built from them.
  await tree.scrollIntoViewIfNeeded();
  const [from, to] = [await boxOf('Bat'), await boxOf('Player')];
  await popOut.mouse.move(from.x + 100, from.y + 16);
  await popOut.mouse.down();
  await popOut.mouse.move(from.x + 120, from.y + 16, { steps: 3 });
  // Ends 4 pixels below the top edge of "Player", and the drop is expected to put "Bat" directly
  // before it.
  await popOut.mouse.move(to.x + 120, to.y + 4, { steps: 5 });
  await popOut.mouse.up();
  // Polls, since the rows may be drawn anew only after the button is released. The first of the
  // three names is the tree's top row.
  await expect
    .poll(async () => (await tree.locator('.itemName').allTextContents()).slice(0, 3))
    .toEqual(['Objects', 'Bat', 'Player']);
});

test('a dialog fills a small window, however large the main one is', async () => {
  // The size stays for the shared window, so a test added after this one would start with 420
  // pixels.
  await popOut.setViewportSize({ width: 420, height: 700 });
  await popOut.getByRole('button', { name: 'Dialog', exact: true }).click();
  const dialog = popOut.getByRole('dialog');
  await expect.poll(async () => (await dialog.boundingBox())?.width).toBe(420);
});
