import type { Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

let gallery: Gallery;
let page: Page;
let objects: Locator;
let manyObjects: Locator;

beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery.close());
beforeEach(async () => {
  page = await gallery.open({ section: 'trees' });
  objects = page.getByRole('tree', { name: 'Objects', exact: true });
  manyObjects = page.getByRole('tree', { name: 'Many objects' });
});
afterEach(() => page.context().close());

const row = (tree: Locator, name: string) => tree.getByRole('treeitem', { name, exact: true });
const firstNames = (tree: Locator) => namesOf(tree.getByRole('treeitem')).then((names) => names.slice(0, 4));
const namesOf = (rows: Locator) => rows.locator('.itemName').allTextContents();
const selected = (tree: Locator) => namesOf(tree.getByRole('treeitem', { selected: true }));

async function drag(from: Locator, to: Locator, part: number) {
  const [start, end] = [await from.boundingBox(), await to.boundingBox()];
  await page.mouse.move(start!.x + 80, start!.y + 16);
  await page.mouse.down();
  await page.mouse.move(start!.x + 100, start!.y + 20, { steps: 3 });
  await page.mouse.move(end!.x + 100, end!.y + end!.height * part, { steps: 5 });
  await page.mouse.up();
}

test('the keyboard navigates, selects, expands and collapses', async () => {
  await objects.focus();
  await page.keyboard.press('ArrowDown');
  expect(await selected(objects)).toEqual(['Player']);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Shift+ArrowDown');
  expect(await selected(objects)).toEqual(['Enemies', 'Bat']);
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('ArrowLeft');
  expect(await row(objects, 'Enemies').getAttribute('aria-expanded')).toBe('false');
  expect(await row(objects, 'Bat').count()).toBe(0);
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('ArrowRight');
  expect(await selected(objects)).toEqual(['Bat']);
  await page.keyboard.press('ContextMenu');
  await page.getByRole('menuitem', { name: 'Rename' }).click();
  await page.waitForFunction(() => document.activeElement?.matches('.rowContainer input'));
});

test('Enter presses the focused button of a row', async () => {
  await row(objects, 'Player').click();
  const button = objects.locator('button:not(.menuButton):visible').first();
  await button.evaluate((element) =>
    element.addEventListener('click', () => element.setAttribute('data-pressed', '')),
  );
  await button.press('Enter');
  expect(await objects.locator('[data-pressed]').count()).toBe(1);
});

test('keyboard navigation continues from a clicked row', async () => {
  await row(manyObjects, 'Object 2').click();
  for (let step = 0; step < 60; step++) await page.keyboard.press('ArrowDown');
  // Rows that come into view are rendered in the next frame.
  const getReached = async () => Number((await selected(manyObjects))[0]?.replace('Object ', ''));
  await expect.poll(getReached).toBeGreaterThan(50);
});

test('a row is renamed in place, and the focus returns to the tree', async () => {
  const rename = async (name: string, typed: string, key: string) => {
    await row(objects, name).click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Rename' }).click();
    await page.waitForFunction(() => document.activeElement?.matches('.rowContainer input'));
    await page.keyboard.type(typed);
    await page.keyboard.press(key);
  };
  await rename('Bat', '  Big bat ', 'Enter');
  await row(objects, 'Big bat').waitFor();
  await rename('Slime', 'Dropped', 'Escape');
  await row(objects, 'Slime').waitFor();
  expect(await page.evaluate(() => document.activeElement?.getAttribute('role'))).toBe('tree');
});

test('Alt with an arrow moves the selected rows past the next one', async () => {
  await row(objects, 'Player').click();
  await page.keyboard.press('Alt+ArrowDown');
  await expect.poll(() => firstNames(objects)).toEqual(['Objects', 'Enemies', 'Bat', expect.anything()]);
  await page.keyboard.press('Alt+ArrowUp');
  await expect.poll(() => firstNames(objects)).toEqual(['Objects', 'Player', 'Enemies', 'Bat']);
  await row(manyObjects, 'Object 2').click();
  await page.keyboard.press('Shift+ArrowUp');
  await page.keyboard.press('Alt+ArrowDown');
  await expect.poll(() => firstNames(manyObjects)).toEqual(['Folder 1', 'Object 3', 'Object 1', 'Object 2']);
});

test('rows are dragged before, into and after others, also of another list', async () => {
  await drag(row(objects, 'Bat'), row(objects, 'Player'), 0.2);
  await expect.poll(() => firstNames(objects)).toEqual(['Objects', 'Bat', 'Player', 'Enemies']);
  await drag(row(objects, 'Bat'), row(objects, 'Scenery'), 0.5);
  await row(objects, 'Scenery').getByRole('button', { name: 'Open' }).click();
  await expect.poll(() => row(objects, 'Bat').getAttribute('aria-level')).toBe('3');
  await drag(row(objects, 'Bat'), row(manyObjects, 'Object 2'), 0.8);
  await expect.poll(() => firstNames(manyObjects)).toEqual(['Folder 1', 'Object 1', 'Object 2', 'Bat']);
});

test('at the edge, the list scrolls under a pointer that rests, and the row lands where that is', async () => {
  const tree = (await manyObjects.boundingBox())!;
  const start = (await row(manyObjects, 'Object 2').boundingBox())!;
  await page.mouse.move(start.x + 80, start.y + 16);
  await page.mouse.down();
  await page.mouse.move(tree.x + 100, tree.y + tree.height - 5, { steps: 5 });
  const getScrolled = () => manyObjects.evaluate(({ scrollTop }) => scrollTop);
  await expect.poll(getScrolled).toBeGreaterThan(32 * 40);
  await page.mouse.up();
  const getDistance = async () =>
    Math.abs((await row(manyObjects, 'Object 2').boundingBox())!.y - (tree.y + tree.height));
  await expect.poll(getDistance).toBeLessThan(32 * 4);
});

test('under the last row, a drop lands at the end of the section', async () => {
  const tree = (await objects.boundingBox())!;
  const start = (await row(objects, 'Player').boundingBox())!;
  await page.mouse.move(start.x + 80, start.y + 16);
  await page.mouse.down();
  await page.mouse.move(tree.x + 100, tree.y + tree.height - 20, { steps: 5 });
  await page.mouse.up();
  await expect.poll(async () => (await namesOf(objects.getByRole('treeitem'))).at(-1)).toBe('Player');
});

test('the folder of the first visible row stays in view, and leads back to itself', async () => {
  const stuck = manyObjects.locator('.stickyRows .itemName');
  // In the frame that shows the new place: a click must not land on what is under it.
  await manyObjects.evaluate((element) => {
    element.scrollTo(0, 32 * 25);
    return new Promise(requestAnimationFrame);
  });
  expect(await stuck.count()).toBe(1);
  expect(await stuck.textContent()).toBe('Folder 2');
  await stuck.click();
  await expect.poll(() => manyObjects.evaluate((element) => element.scrollTop)).toBe(32 * 20);
});

test('a search that leaves fewer rows than the list was scrolled by shows them', async () => {
  await manyObjects.evaluate((element) => element.scrollTo(0, 32 * 25));
  await manyObjects.locator('.stickyRows .itemName').waitFor();
  await page.getByPlaceholder('Search').last().fill('Object 7 nowhere');
  await expect.poll(() => manyObjects.getByRole('treeitem').count()).toBe(0);
  await page.getByPlaceholder('Search').last().fill('');
  await row(manyObjects, 'Folder 1').waitFor();
});

test('a narrow panel shows names, and a menu button under the pointer', async () => {
  await objects.evaluate((element) => {
    element.parentElement!.style.width = '104px';
  });
  const player = row(objects, 'Player');
  const name = player.locator('.itemName');
  await expect.poll(() => name.evaluate((text) => text.scrollWidth - text.clientWidth)).toBe(0);
  await player.locator('.menuButton').click();
  await page.getByRole('menuitem').first().waitFor();
});

test('a long list renders only the rows around the visible ones, wherever it is scrolled to', async () => {
  await manyObjects.evaluate((element) => element.scrollTo(0, 32 * 200));
  await row(manyObjects, 'Folder 11').waitFor();
  expect(await manyObjects.getByRole('treeitem').count()).toBeLessThan(70);
});

test('a finger that rests first drags a row, and one that moves at once scrolls', async () => {
  const touchPage = await gallery.open({ section: 'trees', hasTouch: true });
  // Fake timers: on a busy machine, an immediate move would look like a hold.
  await touchPage.clock.install();
  await touchPage.clock.pauseAt(Date.now() + 10_000);
  const tree = touchPage.getByRole('tree', { name: 'Objects', exact: true });
  const boxOf = async (name: string) => (await row(tree, name).boundingBox())!;
  const session = await touchPage.context().newCDPSession(touchPage);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number, y?: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: x === undefined || y === undefined ? [] : [{ x, y }],
    });
  const dragWithFinger = async (restTime: number) => {
    const [from, to] = [await boxOf('Bat'), await boxOf('Player')];
    await touch('touchStart', from.x + 100, from.y + 16);
    await touchPage.clock.fastForward(restTime);
    for (let part = 0; part <= 1; part += 0.25)
      await touch('touchMove', from.x + 100, from.y + 16 + part * (to.y + 4 - from.y - 16));
    await touch('touchEnd');
  };

  await dragWithFinger(0);
  expect(await firstNames(tree)).toEqual(['Objects', 'Player', 'Enemies', 'Bat']);
  await dragWithFinger(400);
  await touchPage.clock.resume();
  await expect.poll(() => firstNames(tree)).toEqual(['Objects', 'Bat', 'Player', 'Enemies']);
  await touchPage.context().close();
});
