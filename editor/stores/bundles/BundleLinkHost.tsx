import { RouterContext } from '@editor/workbench/RouterContext';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Suspense, useCallback, useContext, useEffect } from 'react';
import { useAreSalesHidden } from '../products/useAreSalesHidden';

const BundleCheckoutFromLinkDialog = loadLater(
  async () => (await import('./BundleCheckoutFromLinkDialog')).BundleCheckoutFromLinkDialog,
);

/** Shows the bundle that the page's URL names by its category. */
export function BundleLinkHost() {
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const { 'initial-dialog': route, 'bundle-category': category } = routeArguments;
  const areSalesHidden = useAreSalesHidden();
  // Some links have this route, too. The sections of the home page wait until it is gone.
  useEffect(() => {
    if (route === 'standalone') removeRouteArguments(['initial-dialog']);
  }, [route, removeRouteArguments]);
  const close = useCallback(() => removeRouteArguments(['bundle-category']), [removeRouteArguments]);
  if (!category || areSalesHidden || !hasService('shop')) return null;
  return (
    <ErrorBoundary componentTitle={t('Standalone dialog')} scope="standalone" onClose={close} showOnTop>
      <Suspense>
        <BundleCheckoutFromLinkDialog category={category} onClose={close} />
      </Suspense>
    </ErrorBoundary>
  );
}
