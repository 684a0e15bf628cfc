/*
 * Opens a checkout dialog, loaded on demand, for the bundle category found in the route at
 * mounting. The category is kept in state, and closing clears both that and the route argument.
 */
import { RouterContext } from '@editor/workbench/RouterContext';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { Suspense, useCallback, useContext, useState } from 'react';
import { useAreSalesHidden } from './useAreSalesHidden';

const BundleCheckoutFromLinkDialog = loadLater(
  async () => (await import('./BundleCheckoutFromLinkDialog')).BundleCheckoutFromLinkDialog,
);

/** Shows the bundle that the page's URL names. With "initial-dialog", the URL leads to a section of the home page. */
export function BundleLinkHost() {
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  // The initializer runs for the first render only, so a later change of the route does not open
  // the dialog.
  const [category, setCategory] = useState(() =>
    'initial-dialog' in routeArguments ? undefined : routeArguments['bundle-category'],
  );
  const areSalesHidden = useAreSalesHidden();
  const close = useCallback(() => {
    removeRouteArguments(['bundle-category']);
    setCategory(undefined);
  }, [removeRouteArguments]);
  // The category stays in state while sales are hidden, so the dialog can appear once they no
  // longer are.
  if (!category || areSalesHidden || !hasService('shop')) return null;
  return (
    <Suspense>
      <BundleCheckoutFromLinkDialog category={category} onClose={close} />
    </Suspense>
  );
}
