import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

let gallery: Gallery;
beforeAll(async () => {
  gallery = await openGallery();
});
afterAll(() => gallery.close());

test('rows are as high as what is in them, also after their width changed', async () => {
  const page = await gallery.open({ section: 'search', viewport: { width: 1000, height: 800 } });
  /** Pixels between the end of each row and the start of the next one. */
  const getGaps = () =>
    page.locator('[data-index]').evaluateAll((rows) =>
      rows
        .map((row) => row.getBoundingClientRect())
        .slice(1)
        .map(({ top }, index) => Math.round(top - rows[index]!.getBoundingClientRect().bottom)),
    );
  const isDense = async () => (await getGaps()).every((gap) => gap === 0);
  await expect.poll(isDense).toBe(true);
  await page.setViewportSize({ width: 420, height: 800 });
  await expect.poll(isDense).toBe(true);
  await page.context().close();
});
