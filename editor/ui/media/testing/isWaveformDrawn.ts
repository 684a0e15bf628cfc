import type { Page } from 'playwright-core';

/** Whether the sound player shows how loud the sound is, and not the flat line that it begins with. */
export const isWaveformDrawn = (page: Page): Promise<boolean> =>
  page
    .locator('.canvases canvas')
    .first()
    .evaluate((canvas: HTMLCanvasElement) =>
      canvas
        .getContext('2d')!
        .getImageData(0, 0, canvas.width, canvas.height / 4)
        .data.some(Boolean),
    );
