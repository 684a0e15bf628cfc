/*
 * Walks through a purchase with credits in three steps: 'asking', 'spending' and 'done'. The
 * caller supplies the texts and the onConfirm that pays; this dialog awaits it, then has the
 * purchases refreshed. A failure leads back to 'asking' with an alert chosen by the error's code.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { i18n, msg, t } from '@foundation/i18n';
import { extractWebApiError, isRefused } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { refreshPurchases } from '../purchases/refreshPurchases';
import type { CreditsUsage } from './CreditsDialogsStore';
import { CreditsStatusBanner } from './CreditsStatusBanner';

/** Asks before credits are spent, spends them, and says what came of it. */
export function CreditsUsageDialog({ onClose, ...usage }: CreditsUsage & { onClose(): void }) {
  const user = useContext(AuthenticatedUserContext);
  const { showAlert } = useAlertDialogs();
  const [step, setStep] = useState<'asking' | 'spending' | 'done'>('asking');

  const spend = async () => {
    // The button is disabled while spending, but onApply still gets this function then, so a call
    // from there has to be turned away here.
    if (step !== 'asking') return;
    setStep('spending');
    try {
      await usage.onConfirm();
      setStep('done');
      // Not awaited: the success message needn't wait for the purchases to load.
      void refreshPurchases(user, usage.product);
    } catch (error) {
      // Set before the alerts, so the buttons work again once an alert is closed and the user can
      // retry.
      setStep('asking');
      const code = extractWebApiError(error)?.code;
      // This refusal means that the purchases known here may be behind, so the product is handed
      // to the refresh just as after a success.
      const isOwned = code === 'product-buy-with-credits/already-purchased';
      // The credits may be spent nevertheless: only the answer may have been lost.
      void refreshPurchases(user, isOwned || !isRefused(error) ? usage.product : undefined);
      if (code === 'auth/wrong-password') {
        await showAlert({
          title: msg('Operation not allowed'),
          message: msg('The password you entered is incorrect. Please try again.'),
        });
        // The password is asked for before this dialog opens.
        onClose();
      } else if (isOwned) {
        await showAlert({
          title: msg('You already own this product'),
          message: msg(
            "If you don't have access to it, restart Varnoth. If you still can't access it, please contact us.",
          ),
        });
      } else {
        // Errors without a text of their own are logged too, since the alert is all the user sees.
        console.error('An error happened while purchasing a product:', error);
        await showAlert(
          failureAlert(
            msg('Could not purchase this product'),
            error,
            msg('An error happened while purchasing this product.'),
          ),
        );
      }
    }
  };

  // Closing is blocked too, so the dialog is still there to tell the outcome.
  const isSpending = step === 'spending';
  return (
    <Dialog
      open
      id="credits-usage-dialog"
      title={usage.title}
      maxWidth="sm"
      cannotBeDismissed
      onRequestClose={onClose}
      onApply={step === 'done' ? onClose : spend}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={isSpending} onClick={onClose} />,
        step !== 'done' && (
          <RaisedButton key="purchase" primary label={t('Purchase')} disabled={isSpending} onClick={spend} />
        ),
      ]}
    >
      <CreditsStatusBanner />
      <Text>{step === 'done' ? i18n._(usage.successMessage) : usage.message}</Text>
      {isSpending && <LinearProgress />}
    </Dialog>
  );
}
