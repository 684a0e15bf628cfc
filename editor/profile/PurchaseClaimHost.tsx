/*
 * Connects the claim in the user's store with the dialog that activates it. The claim may arrive
 * before the login; the host then renders nothing but remembers the wait, and passes it on so that
 * the activation starts without another click. Closing the dialog clears the claim.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { loadLater } from '@foundation/loadLater';
import { Suspense, useContext, useEffect, useState } from 'react';

/**
 * Imported dynamically, which is why the dialog is rendered inside a Suspense.
 */
const PurchaseClaimDialog = loadLater(
  async () => (await import('./PurchaseClaimDialog')).PurchaseClaimDialog,
);

/** Shows the purchase that is being claimed, as soon as somebody is signed in. */
export function PurchaseClaimHost() {
  const user = useContext(AuthenticatedUserContext);
  const claim = useAuthenticatedUser(({ claimedProductOptions }) => claimedProductOptions);
  const isSignedIn = useAuthenticatedUser(({ profile }) => profile !== null);
  const [waitedForLogin, setWaitedForLogin] = useState(false);
  // Once set, the flag outlasts the login and is reset only when the claim is gone, so the next
  // claim of a signed-in user asks first.
  useEffect(() => {
    if (!claim) setWaitedForLogin(false);
    else if (!isSignedIn) setWaitedForLogin(true);
  }, [claim, isSignedIn]);
  if (!claim || !isSignedIn) return null;
  return (
    <Suspense>
      <PurchaseClaimDialog
        key={claim.purchaseId}
        claim={claim}
        activatesAtOnce={waitedForLogin}
        onClose={() => user.onOpenPurchaseClaimDialog(null)}
      />
    </Suspense>
  );
}
