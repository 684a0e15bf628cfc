import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { shopApi } from '@editor/services/shop';
import { type RouteArguments, RouterContext } from '@editor/workbench/RouterContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { useContext, useEffect } from 'react';
import { openProfile } from '../navigation/openProfile';
import type { Frame } from '../state/Frame';

const claimArguments = ['purchase-id', 'claimable-token', 'product-id', 'bundle'];

/** Links lead to the user's profile, to the creation of an account, and to a purchase that somebody made for the user. */
export function useAccountRoutes(frame: Frame): void {
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const isKnown = useAuthenticatedUser(({ loginState }) => loginState === 'done');
  const route = routeArguments['initial-dialog'];
  const follow = useStableCallback(() => {
    // At once: the token of a purchase must not stay in the page's URL.
    removeRouteArguments(['initial-dialog', ...(route === 'signup' ? claimArguments : [])]);
    if (route === 'profile') void openProfile(frame);
    else void signUp(frame, routeArguments);
  });
  useEffect(() => {
    if (isKnown && hasService('user') && (route === 'profile' || route === 'signup')) follow();
  }, [isKnown, route, follow]);
}

async function signUp(frame: Frame, routeArguments: RouteArguments): Promise<void> {
  const { authenticatedUser, dialogs } = frame.getServices();
  const { 'purchase-id': purchaseId, 'claimable-token': claimableToken } = routeArguments;
  if (purchaseId && claimableToken) {
    const id = routeArguments['product-id'] || routeArguments['bundle'] || '';
    const productListingData = await shopApi('GET /product/:id', { path: { id } }).catch((error) => {
      console.error(`Unable to fetch the product with id ${id}:`, error);
      return null;
    });
    if (!productListingData) {
      await dialogs.showAlert({
        title: msg('Unknown product'),
        message: msg(
          'The product you are trying to claim does not exist anymore. Please contact support if you think this is an error.',
        ),
      });
      return;
    }
    // Shown as soon as somebody is signed in.
    authenticatedUser.onOpenPurchaseClaimDialog({ productListingData, purchaseId, claimableToken });
  }
  // Asked only now: the user may have signed in while the product was fetched.
  const isSignedIn = authenticatedUser.store.getState().session !== null;
  if (!isSignedIn) authenticatedUser.onOpenCreateAccountDialog();
  else if (!purchaseId || !claimableToken) void openProfile(frame);
}
