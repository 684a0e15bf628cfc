/*
 * Draws each picture as an SVG on a canvas in the browser and saves the result. One page serves
 * all pictures in turn, and the ending of the path picks PNG or JPEG.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Browser } from 'playwright-core';
import type { Picture } from './art/draw';

/** Renders images into PNG or JPEG files, by path. */
export async function renderPictures(
  browser: Browser,
  pictures: ReadonlyMap<string, Picture>,
): Promise<void> {
  const page = await browser.newPage();
  for (const [path, { width, height, content }] of pictures) {
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`;
    const rendered = await page.evaluate(
      async ([source, width, height, type]) => {
        const image = new Image();
        image.src = `data:image/svg+xml,${encodeURIComponent(source)}`;
        // Drawing before the image is decoded could leave the canvas empty.
        await image.decode();
        const canvas = document.createElement('canvas');
        Object.assign(canvas, { width, height });
        canvas.getContext('2d')?.drawImage(image, 0, 0);
        return canvas.toDataURL(type, 0.9);
      },
      [svg, width, height, path.endsWith('.png') ? 'image/png' : 'image/jpeg'] as const,
    );
    mkdirSync(dirname(path), { recursive: true });
    // Only what follows the comma of the data URL is base64; missing folders were made just
    // before.
    writeFileSync(path, Buffer.from(rendered.slice(rendered.indexOf(',') + 1), 'base64'));
  }
  await page.close();
}
