/*
 * Drags panes in a browser, on the gallery page, to check that the outer edge of the layout wins
 * over the pane below the pointer.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

let gallery: Gallery;
beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery.close());

test.each([
  ['Properties', 'another pane'],
  ['Objects', 'the pane itself'],
])('%s are docked at the right edge of everything, over %s', async (title) => {
  const page = await gallery.open({ section: 'panes' });
  const pane = page.locator('.mosaic-tile', { hasText: title });
  const layout = (await page.locator('.mosaic').boundingBox())!;
  const bar = (await pane.locator('.mosaic-window-title').first().boundingBox())!;
  await page.mouse.move(bar.x + 20, bar.y + 10);
  await page.mouse.down();
  await page.mouse.move(bar.x + 40, bar.y + 20, { steps: 4 });
  // Five pixels from the right edge is within the 14 where docking applies, though a pane lies
  // there too.
  await page.mouse.move(layout.x + layout.width - 5, layout.y + layout.height / 2, { steps: 6 });
  await page.locator('.mosaic.docking').waitFor();
  await page.mouse.up();
  // A docked pane gets a quarter of the width.
  await expect
    .poll(() => pane.evaluate((tile) => [tile.style.left, tile.style.width]))
    .toEqual(['75%', '25%']);
  await page.context().close();
});
