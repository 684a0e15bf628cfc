import { shouldFetchResourceWithCredentials } from '../files/projectResourcesUrls';
import { t } from '../i18n';
import { countSvgElements, loadXml } from './countSvgElements';

/** Detailed maps have some ten thousands. */
const mostSvgElements = 300_000;
/** In milliseconds, for a copy an eighth as wide and high. */
const longestDrawingTime = 3000;
/** A small image may be shown as large as the screen. */
const fewestPixels = 1920 * 1080;

/**
 * To call before the browser gets an image from outside that may be an SVG, at a URL that can be read. Rejects with a
 * message that completes "… can't be loaded: ".
 */
export async function assertDrawable(url: string): Promise<void> {
  const picture = await loadXml(url);
  if (!picture) return;
  if ((await countSvgElements(picture)) > mostSvgElements)
    throw new Error(
      t('the SVG image repeats its parts until it has more than {count} shapes', { count: mostSvgElements }),
    );
  const image = new Image();
  image.crossOrigin = shouldFetchResourceWithCredentials(url) ? 'use-credentials' : 'anonymous';
  await new Promise((resolve) => {
    image.onload = resolve;
    image.onerror = resolve;
    image.src = url;
  });
  // Whoever loads a broken one reports it.
  if (image.naturalWidth > 0 && isSlow(image)) throw new Error(t('the SVG image takes too long to draw'));
}

/**
 * Filters can take hours, and nothing stops the browser once it draws. Their time grows with the size, so ever larger copies
 * tell, of which none takes much longer than the one before.
 */
function isSlow(image: HTMLImageElement): boolean {
  const fullSide = Math.sqrt(Math.max(fewestPixels, image.naturalWidth * image.naturalHeight));
  return [512, 128, 64, 32, 16, 8].some((divisor) => {
    const side = Math.ceil(fullSide / divisor);
    const context = new OffscreenCanvas(side, side).getContext('2d', { willReadFrequently: true })!;
    const start = performance.now();
    context.drawImage(image, 0, 0, side, side);
    // Waits until it is drawn.
    context.getImageData(0, 0, 1, 1);
    return performance.now() - start > longestDrawingTime;
  });
}
