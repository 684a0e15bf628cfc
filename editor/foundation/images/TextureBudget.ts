import { imageSize } from 'image-size';
import { fetchBytes } from '../files/readResponse';
import { t } from '../i18n';

/** They take 4 GB. */
const mostMegapixels = 1000;

/** Images that aren't shown any more can make room. */
export class TexturesFullError extends Error {}

/** Bounds the images that are in memory at once: a hundred small files can hold more pixels than fit. */
export class TextureBudget {
  private pixels = 0;

  /** To call before an image is decoded. Throws when it doesn't fit any more. */
  reserve(pixels: number): void {
    if (this.pixels + pixels > mostMegapixels * 1_000_000)
      throw new TexturesFullError(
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
  const bytes = await fetchBytes(url);
  if (!bytes) return 0;
  const view = new DataView(bytes);
  if (view.byteLength > 2 && view.getUint16(0) === 0xffd8) return countJpegPixels(view);
  try {
    const { width, height } = imageSize(new Uint8Array(bytes));
    return width * height;
  } catch {
    return null;
  }
}

/**
 * Follows the segments as browsers do, where `image-size` fails: fill bytes may stand before a marker, and the metadata
 * may be empty or damaged.
 */
function countJpegPixels(view: DataView): number | null {
  let at = 2;
  while (at + 9 <= view.byteLength) {
    const marker = view.getUint8(at + 1);
    if (view.getUint8(at) !== 0xff || marker === 0xff) at++;
    else if (marker >= 0xc0 && marker <= 0xc2) return view.getUint16(at + 5) * view.getUint16(at + 7);
    // These have no length.
    else if (marker <= 1 || (marker >= 0xd0 && marker <= 0xd7)) at += 2;
    else at += 2 + view.getUint16(at + 2);
  }
  return null;
}
