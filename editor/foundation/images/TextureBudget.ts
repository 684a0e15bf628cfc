import { imageSize } from 'image-size';
import { t } from '../i18n';

/** They take 4 GB. */
const mostMegapixels = 1000;

/** Bounds the images that are in memory at once: a hundred small files can hold more pixels than fit. */
export class TextureBudget {
  private pixels = 0;

  /** To call before an image is decoded. Throws when it doesn't fit any more. */
  reserve(pixels: number): void {
    if (this.pixels + pixels > mostMegapixels * 1_000_000)
      throw new Error(
        t('with it, the images of the project have more than {count} megapixels', { count: mostMegapixels }),
      );
    this.pixels += pixels;
  }

  release(pixels: number): void {
    this.pixels -= pixels;
  }
}

/**
 * How many pixels an image unpacks to, without decoding it. None if it can't be fetched, which its loader reports, and
 * null if it is no image.
 */
export async function countPixels(url: string): Promise<number | null> {
  const bytes = await fetch(url)
    .then((response) => (response.ok ? response.arrayBuffer() : null))
    .catch(() => null);
  if (!bytes) return 0;
  try {
    const { width, height } = imageSize(new Uint8Array(bytes));
    return width * height;
  } catch {
    return null;
  }
}
