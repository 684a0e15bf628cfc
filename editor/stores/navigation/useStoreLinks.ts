/*
 * Follows a product link in the route once all that it may refer to has loaded. The first known
 * argument selects the kind of product, an effect waits for the catalogues and the user's packs,
 * and then the argument is removed and its slug looked up. A match opens a page through the shared
 * navigator; no match shows the message for that kind.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import { RouterContext, useSectionArguments } from '@editor/workbench/RouterContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useEffect } from 'react';
import { findAssetPackBySlug, findListingBySlug } from '../productSlugs';
import { stores } from '../stores';

/** The route arguments that name a product, and what to say when it is gone. */
const missingProducts: Record<string, { title: MessageDescriptor; message: MessageDescriptor }> = {
  'asset-pack': {
    title: msg('Asset pack not found'),
    message: msg(
      "The link to the asset pack you've followed seems outdated. Why not take a look at the other packs in the asset store?",
    ),
  },
  'game-template': {
    title: msg('Game template not found'),
    message: msg(
      "The link to the game template you've followed seems outdated. Why not take a look at the other templates in the store?",
    ),
  },
  bundle: {
    title: msg('Bundle not found'),
    message: msg(
      "The link to the bundle you've followed seems outdated. Why not take a look at the other bundles in the store?",
    ),
  },
};

/** Opens the product that a link to the store names, once the catalogues are there. */
export function useStoreLinks(): void {
  const { navigator, assets, assetPackListings, bundles, gameTemplates } = stores;
  const { removeRouteArguments } = useContext(RouterContext);
  const { showAlert } = useAlertDialogs();
  const routeArguments = useSectionArguments();
  // If the route has several of these arguments, the order of the keys in `missingProducts`
  // decides which one is taken.
  const name = Object.keys(missingProducts).find((each) => each in routeArguments);
  const packs = useCatalogue(assets);
  const listedPacks = useCatalogue(assetPackListings);
  const listedBundles = useCatalogue(bundles);
  const templates = useCatalogue(gameTemplates);
  const receivedPacks = useAuthenticatedUser((user) => user.receivedAssetPacks);

  // May only be called when `isReady` holds: the non-null assertions inside depend on it. Returns
  // whether something was opened.
  const open = (slug: string): boolean => {
    if (name === 'asset-pack') {
      // Packs the user received come before public ones, and both open as a list of assets. Only
      // when neither matches is the pack looked for among the listings, which open as a product
      // page.
      const pack = findAssetPackBySlug(slug, receivedPacks!, packs!.publicAssetPacks);
      if (pack) navigator.openPackPage(pack);
      const listing = !pack && findListingBySlug(slug, listedPacks!);
      if (listing) navigator.openInformationPage({ openedPrivateAssetPackListingData: listing });
      return !!pack || !!listing;
    }
    // Only bundles and game templates get here. They differ just in the catalogue searched and the
    // field of the page that is filled.
    const isBundle = name === 'bundle';
    const listing = findListingBySlug(slug, isBundle ? listedBundles! : templates!);
    if (listing)
      navigator.openInformationPage({
        [isBundle ? 'openedBundleListingData' : 'openedPrivateGameTemplateListingData']: listing,
      });
    return !!listing;
  };
  // The effect below depends on this callback, so it needs a stable identity; otherwise a render
  // could run the effect again.
  const follow = useStableCallback(() => {
    if (!name) return;
    const slug = routeArguments[name]!;
    // The slug is read first, as the argument is then taken out of the route. This happens whether
    // or not the product is found, so the same link is not followed twice.
    removeRouteArguments([name]);
    if (!open(slug)) void showAlert(missingProducts[name]!);
  });
  // Waits for all sources, whatever the kind of link. Looking too early would report a product as
  // gone that has merely not loaded yet.
  const isReady = !!packs && !!listedPacks && !!listedBundles && !!templates && !!receivedPacks;
  useEffect(() => {
    if (name && isReady) follow();
  }, [name, isReady, follow]);
}
