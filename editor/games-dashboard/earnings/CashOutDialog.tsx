/*
 * Turns the user's whole earnings balance into a payout request or into credits, after a
 * confirmation. The dialog moves from asking to running to done, and falls back to asking when the
 * request fails. Both outcomes call `onSuccess`, through which the parent refreshes what it shows,
 * because a failed answer doesn't prove that nothing happened. The amounts come from the `balance`
 * prop, so they follow such a refresh while the dialog is open.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type UserEarningsBalance, usageApi } from '@editor/services/usage';
import { CreditsStatusBanner } from '@editor/stores/credits/CreditsStatusBanner';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { CoinIcon } from '@ui/icons/icons';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { formatUSD } from './formatUSD';

/** Whether the earnings are paid out or become credits. */
export type CashOutType = 'cash' | 'credits';

/**
 * The parent mounts the dialog to open it and has to unmount it in `onClose`, as there is no
 * `open` prop.
 */
interface CashOutDialogProps {
  type: CashOutType;
  balance: UserEarningsBalance;
  onClose(): void;
  /** Never rejects. */
  onSuccess(): Promise<void>;
}

/** Asks before it empties the balance. */
export function CashOutDialog({ type, balance, onClose, onSuccess }: CashOutDialogProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { showAlert } = useAlertDialogs();
  // Decides the content and the buttons: `running` shows progress and disables both, `done`
  // removes the confirm button and renames the other to Close.
  const [step, setStep] = useState<'asking' | 'running' | 'done'>('asking');
  const { amountInMilliUSDs, amountInCredits } = balance;
  const isForCredits = type === 'credits';

  const confirm = async () => {
    // Without a session nothing is sent. Outside the asking step a click is ignored, so one
    // confirmation can't send a second request while the first is under way.
    if (!session || step !== 'asking') return;
    setStep('running');
    try {
      // Only the type is sent, not an amount: the figures in the dialog are for the user to read.
      await usageApi('POST /user-earnings-balance/action/cash-out', { body: { type }, session });
      // Awaited, so that the progress bar stays until the refresh is over. If this rejected, the
      // `catch` below would report a failure although the cash-out went through, hence the promise
      // in the props.
      await onSuccess();
      setStep('done');
    } catch (error) {
      console.error('An error happened while cashing out:', error);
      // The answer may be lost although the service did it.
      void onSuccess();
      // Set before the alert, so that the dialog behind it is already usable again. A retry is
      // possible unless the refreshed balance turns out to be zero.
      setStep('asking');
      await showAlert(
        isForCredits
          ? failureAlert(
              msg('Could not transfer your credits'),
              error,
              msg('An error happened while transferring your credits.'),
            )
          : failureAlert(msg('Could not cash out'), error, msg('An error happened while cashing out.')),
      );
    }
  };

  const isRunning = step === 'running';
  // The final message names no amount, since the balance may already have been refreshed by then.
  // While asking, the amount is converted for reading: 12500 thousandths are shown as 12.50 USD.
  return (
    <Dialog
      open
      id="cash-out-dialog"
      title={isForCredits ? t('Credit out') : t('Cash out')}
      maxWidth="sm"
      cannotBeDismissed
      actions={[
        <FlatButton
          key="close"
          label={step === 'done' ? t('Close') : t('Cancel')}
          disabled={isRunning}
          onClick={onClose}
        />,
        step !== 'done' && (
          <RaisedButton
            key="confirm"
            primary
            label={isForCredits ? t('Convert') : t('Continue')}
            // It is empty when only the answer to an earlier attempt was lost.
            disabled={isRunning || amountInMilliUSDs === 0}
            onClick={confirm}
          />
        ),
      ]}
    >
      {isRunning ? (
        <LinearProgress />
      ) : step === 'done' ? (
        <>
          {isForCredits && <CreditsStatusBanner />}
          <Text align="center">
            {isForCredits
              ? t('🎉 You can now use your credits!')
              : t("🎉 Your request has been saved. Lay back, we'll contact you shortly.")}
          </Text>
        </>
      ) : (
        <div style={{ textAlign: 'center' }}>
          {isForCredits ? (
            <>
              <Text>
                {t('Exchange your earnings with Varnoth credits, and use them on the Varnoth store')}
              </Text>
              <CoinIcon fontSize="large" />
              <Text>
                {t("You'll convert {0} USD to {1} credits.", {
                  0: formatUSD(amountInMilliUSDs),
                  1: amountInCredits,
                })}
              </Text>
              <Text color="secondary">{t('This action cannot be undone.')}</Text>
            </>
          ) : (
            <>
              <Text>{t("You're about to cash out {0} USD.", { 0: formatUSD(amountInMilliUSDs) })}</Text>
              <Text color="secondary">
                {t('This action is not automatic yet, we will get in touch to gather your bank details.')}
              </Text>
            </>
          )}
          <Text>{t('Do you wish to continue?')}</Text>
        </div>
      )}
    </Dialog>
  );
}
