/*
 * Drives the draggable number icon in a real browser, because pointer lock depends on one. The
 * gallery is shared by the file, while the test closes the browser context of its own page.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

let gallery: Gallery;
beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery.close());

test('the icon of a number is dragged, and releases the pointer lock however short the click', async () => {
  const page = await gallery.open({ section: 'compact-fields' });
  const icon = page.locator('.leftIconContainer.control');
  const isLocked = () => page.evaluate(() => document.pointerLockElement !== null);
  await icon.hover();
  await page.mouse.down();
  await expect.poll(isLocked).toBe(true);
  const { x, y } = (await icon.boundingBox())!;
  // The target counts from the icon's left edge, but hovering put the pointer at its centre, so
  // the drag covers 28 less half the icon's width.
  await page.mouse.move(x + 28, y + 8, { steps: 5 });
  await page.mouse.up();
  await expect.poll(() => page.locator('.compactTextField input').first().inputValue()).toBe('130');
  await expect.poll(isLocked).toBe(false);

  // Both events fire before the browser has locked the pointer.
  const mouse = await page.context().newCDPSession(page);
  const send = (type: 'mousePressed' | 'mouseReleased') =>
    mouse.send('Input.dispatchMouseEvent', { type, x: x + 8, y: y + 8, button: 'left', clickCount: 1 });
  // Sent together, so that the release doesn't wait for the press to be handled.
  await Promise.all([send('mousePressed'), send('mouseReleased')]);
  // Leaves time for a late lock to arrive; without the wait, the poll could pass before the lock
  // was granted.
  await page.waitForTimeout(300);
  await expect.poll(isLocked).toBe(false);
  await page.context().close();
});
