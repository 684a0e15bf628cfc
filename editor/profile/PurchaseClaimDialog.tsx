/*
 * Activates a purchase for the signed-in user and shows the progress from the question to the
 * confirmation. The claim is sent to the shop; if its answer is lost, the user's received
 * purchases tell whether it worked. After a success the purchases are refreshed before the
 * confirmation appears, and a bundle also leads to the learn page. After a failure the dialog
 * closes and an alert gives the reason, picked by the status and code of the error.
 */
import {
  AuthenticatedUserContext,
  type PurchaseClaim,
  useAuthenticatedUser,
} from '@editor/account/AuthenticatedUserContext';
import { ProductThumbnail } from '@editor/account/ProductThumbnail';
import { createOnce } from '@editor/services/lostAnswers';
import { type Purchase, shopApi } from '@editor/services/shop';
import { refreshPurchases } from '@editor/stores/purchases/refreshPurchases';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { extractWebApiError, isRefused } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import type { AlertOptions } from '@ui/dialogs/AlertDialogContext';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ValidIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useState } from 'react';

/** By status and code; without a code, for every code of the status. */
const refusals: Record<string, MessageDescriptor> = {
  '400 purchase/already-claimed': msg('This purchase has already been activated.'),
  '400 purchase/cancelled': msg('This purchase was cancelled and cannot be activated anymore.'),
  '403 purchase/cannot-claim': msg('This purchase cannot be claimed.'),
  '403 purchase/invalid-token': msg('The token used to claim this purchase is invalid.'),
  '404': msg('This purchase could not be found. Please contact support for more information.'),
  '409 purchase/already-owned': msg(
    'This account already owns this product. The link stays valid: you can send it to someone else so they can activate it.',
  ),
  '500': msg('The server is currently unavailable. Please try again later.'),
};

/**
 * Looks for the most specific text first. A 403 with 'purchase/cannot-claim' matches as a pair,
 * while a 404 matches by its status whatever its code is. A 400 with an unlisted code matches
 * neither way and gets the general alert.
 */
function getFailure(error: unknown): AlertOptions {
  const title = msg('Could not activate purchase');
  // An error that didn't come from a web API leaves both undefined; no key matches then, and the
  // general alert is used.
  const { status, code } = extractWebApiError(error) ?? {};
  const message = refusals[`${status} ${code}`] ?? refusals[`${status}`];
  return message
    ? { title, message }
    : failureAlert(
        title,
        error,
        msg(
          'An error occurred while activating your purchase. Please contact support if the problem persists.',
        ),
      );
}

interface PurchaseClaimDialogProps {
  claim: PurchaseClaim;
  /** The user was asked to log in for it, so that it needs no second question. */
  activatesAtOnce: boolean;
  onClose(): void;
}

/** Adds a product to the user's account that was bought without one, or by somebody else. */
export function PurchaseClaimDialog({ claim, activatesAtOnce, onClose }: PurchaseClaimDialogProps) {
  const { productListingData: product, purchaseId, claimableToken } = claim;
  const user = useContext(AuthenticatedUserContext);
  const email = useAuthenticatedUser(({ session }) => session?.email);
  const { navigateToRoute } = useContext(RouterContext);
  const { showAlert } = useAlertDialogs();
  // Moves only forward. A failure doesn't lead back to 'ready' but closes the dialog, so another
  // attempt starts with a new one.
  const [state, setState] = useState<'ready' | 'activating' | 'activated'>('ready');

  const activate = useStableCallback(async () => {
    // Read from the store at the moment of the call, so that the request uses the current session
    // and not the one of an earlier render.
    const { session } = user.store.getState();
    // The apply action of the dialog calls this even while the button is disabled, so the state
    // has to stop a second claim here.
    if (!session || state !== 'ready') return;
    setState('activating');
    let purchase: Partial<Purchase>;
    try {
      // The claim is sent once. The function given along with it looks for the purchase among
      // those the user has received, which tells a claim whose answer got lost from one that never
      // took effect.
      const claiming = shopApi('POST /purchase/:id/action/claim', {
        path: { id: purchaseId },
        session,
        body: { claimableToken },
      });
      purchase = await createOnce<Partial<Purchase>>(claiming, async () =>
        (await shopApi('GET /purchase', { query: { role: 'receiver' }, session })).find(
          ({ id }) => id === purchaseId,
        ),
      );
    } catch (error) {
      console.error('Could not activate a purchase:', error);
      // Without an answer, the product may be the user's nevertheless. The store must not sell it to them again.
      if (!isRefused(error)) void refreshPurchases(user, product);
      // Goes first, so that the alert doesn't appear on top of a dialog stuck in 'activating'.
      // What follows must therefore not need this component to be mounted.
      onClose();
      await showAlert(getFailure(error));
      return;
    }
    // The answer may lack fields, so the product of the claim fills in for the type here and for
    // the id below.
    const productType = purchase.productType ?? product.productType;
    // Awaited before the confirmation, so that the user isn't told to use the product while the
    // editor still has the old purchases.
    await refreshPurchases(user, product);
    setState('activated');
    // Both the purchase and the product shown must be bundles. A purchase without a type passes by
    // the type of the product, and without a product id the page gets the id of the product shown.
    if (productType === 'BUNDLE' && product.productType === 'BUNDLE')
      navigateToRoute('learn', { bundle: purchase.productId ?? product.id });
  });
  // Runs once, on mounting: if activatesAtOnce changes later, nothing is activated without a
  // click.
  const activateAtFirst = useStableCallback(() => {
    if (activatesAtOnce) void activate();
  });
  useEffect(activateAtFirst, []);

  const { name } = product;
  // While busy, the dialog can't be dismissed and both buttons are disabled, so the outcome is
  // still seen. Once activated, the apply action closes the dialog, as the remaining button does.
  const isActivated = state === 'activated';
  const isBusy = state === 'activating';
  return (
    <Dialog
      open
      id="purchase-claim-dialog"
      title={t('Activate {name}', { name })}
      maxWidth="md"
      flexColumnBody
      cannotBeDismissed={isBusy}
      onRequestClose={onClose}
      onApply={isActivated ? onClose : () => void activate()}
      actions={[
        <FlatButton
          key="close"
          label={isActivated ? t('Close') : t('Cancel')}
          disabled={isBusy}
          onClick={onClose}
        />,
        !isActivated && (
          <DialogPrimaryButton
            key="activate"
            primary
            label={isBusy ? t('Activating...') : t('Activate')}
            disabled={isBusy}
            onClick={() => activate()}
          />
        ),
      ]}
    >
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 16 }}>
        <ProductThumbnail product={product} />
        <div style={{ flex: 1, minWidth: 200 }}>
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            {isActivated && <ValidIcon />}
            <Text size="sub-title">
              {isActivated
                ? t('{name} has been activated!', { name })
                : t('{name} will be linked to your account {email}', { name, email })}
            </Text>
          </div>
          {isActivated && <Text>{t('You can now go back to use your new product.')}</Text>}
        </div>
      </div>
    </Dialog>
  );
}
