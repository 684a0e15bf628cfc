import { t } from '../i18n';
import { countSvgElements, loadXml } from './countSvgElements';

/** Detailed maps have some ten thousands. */
const mostSvgElements = 300_000;

/**
 * To call before the browser gets an image from outside that may be an SVG, at a URL that can be read. Rejects with a
 * message that completes "… can't be loaded: ".
 */
export async function assertDrawable(url: string): Promise<void> {
  const picture = await loadXml(url);
  if (picture && (await countSvgElements(picture)) > mostSvgElements)
    throw new Error(
      t('the SVG image repeats its parts until it has more than {count} shapes', { count: mostSvgElements }),
    );
}
