/*
 * Feeds a slideshow with the promotions of the catalogue. Every promotion becomes an item with a
 * desktop picture, a mobile picture and a click handler, which is chosen from its product or its
 * link while rendering. Items that lack a picture are dropped before the slideshow gets them.
 */
import { useCatalogue } from '@editor/services/Catalogue';
import type { Promotion } from '@editor/services/release';
import { type Router, RouterContext } from '@editor/workbench/RouterContext';
import { i18n } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Slideshow } from '@ui/cards/Slideshow';
import { useContext } from 'react';
import { stores } from '../stores';
import { readEditorLink } from './announcements';

const promotionDesktopRatio = 5038 / 459;
const promotionMobileRatio = 18 / 7;

/** Opens a product in the store, a place in the editor, or a web page. */
function getPromotionClickHandler(
  { type, productId, linkUrl }: Pick<Promotion, 'type' | 'productId' | 'linkUrl'>,
  navigateToRoute: Router['navigateToRoute'],
): (() => void) | undefined {
  // The type is also the name of the route argument: a 'game-template' with the product id 'abc'
  // opens the store with `{ 'game-template': 'product-abc' }`. A product goes first, so its
  // `linkUrl` is ignored.
  if (productId && ['asset-pack', 'game-template'].includes(type))
    return () => navigateToRoute('store', { [type]: `product-${productId}` });
  if (!linkUrl) return undefined;
  // Null for a link outside the editor, and for one into it without an `initial-dialog`. Both open
  // as a web page.
  const target = readEditorLink(linkUrl, ProductConfig.webEditorUrl);
  return () => {
    if (target) navigateToRoute(target.route, target.routeArguments);
    else EditorWindow.openExternalURL(linkUrl);
  };
}

/** Nothing when they can't be loaded: the store works without them. */
export function PromotionsSlideshow() {
  const { promotions: catalogue } = stores;
  const promotions = useCatalogue(catalogue);
  const hasFailed = useStoreValue(catalogue.store, ({ error }) => error !== null);
  const { navigateToRoute } = useContext(RouterContext);
  // An error after an earlier success doesn't hide the promotions that are already there.
  if (!catalogue.isAvailable() || (hasFailed && !promotions)) return null;
  const items = promotions?.map((promotion) => ({
    id: promotion.id,
    imageUrl: selectLocalizedText(i18n, promotion.imageUrlByLocale) || promotion.imageUrl,
    mobileImageUrl: selectLocalizedText(i18n, promotion.mobileImageUrlByLocale) || promotion.mobileImageUrl,
    onClick: getPromotionClickHandler(promotion, navigateToRoute),
  }));
  // Both pictures are required whatever the window's size. Null, in contrast to an empty list,
  // means that the promotions haven't arrived.
  return (
    <Slideshow
      items={items?.filter(({ imageUrl, mobileImageUrl }) => imageUrl && mobileImageUrl) ?? null}
      itemDesktopRatio={promotionDesktopRatio}
      itemMobileRatio={promotionMobileRatio}
    />
  );
}
