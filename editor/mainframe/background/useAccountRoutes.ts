import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { RouterContext } from '@editor/workbench/RouterContext';
import { hasService } from '@foundation/services/serviceUrls';
import { useContext, useEffect } from 'react';
import { openProfile } from '../navigation/openProfile';
import type { Frame } from '../state/Frame';

/** Links lead to the user's profile, and to the creation of an account. */
export function useAccountRoutes(frame: Frame): void {
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const isKnown = useAuthenticatedUser(({ loginState }) => loginState === 'done');
  const route = routeArguments['initial-dialog'];
  useEffect(() => {
    if (!isKnown || !hasService('user') || (route !== 'profile' && route !== 'signup')) return;
    removeRouteArguments(['initial-dialog']);
    const { authenticatedUser } = frame.getServices();
    if (route === 'profile' || authenticatedUser.store.getState().session) openProfile(frame);
    else authenticatedUser.onOpenCreateAccountDialog();
  }, [frame, isKnown, route, removeRouteArguments]);
}
