import { useInterval } from '@foundation/hooks/useInterval';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { PersonIcon, ValidIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { type EmailVerificationOptions, useAuthenticatedUser } from '../AuthenticatedUserContext';
import { getAccountErrorText } from './accountErrorTexts';

const pollingIntervalMs = 5000;

interface EmailVerificationDialogProps extends EmailVerificationOptions {
  onSendEmail(): Promise<void>;
  /** Asks the service whether the address was verified meanwhile. */
  onRefresh(): Promise<void>;
  onClose(): void;
}

export function EmailVerificationDialog(props: EmailVerificationDialogProps) {
  const { sendEmailAutomatically, showSendEmailButton, onSendEmail, onRefresh, onClose } = props;
  const email = useAuthenticatedUser(({ session }) => session?.email);
  const isVerified = useAuthenticatedUser(({ session }) => !!session?.emailVerified);
  const [isSent, setIsSent] = useState(!showSendEmailButton);
  const [error, setError] = useState<unknown>(null);

  const send = async () => {
    setIsSent(true);
    setError(null);
    try {
      await onSendEmail();
    } catch (sendingError) {
      console.error('The e-mail to verify the address was not sent:', sendingError);
      setIsSent(false);
      setError(sendingError);
    }
  };
  const sendAtFirst = useStableCallback(() => {
    if (sendEmailAutomatically && !isVerified) void send();
  });
  useEffect(sendAtFirst, []);
  // The next time may succeed.
  useInterval(() => onRefresh().catch(() => {}), isSent && !isVerified ? pollingIntervalMs : null);

  const getErrorText = (): string | undefined => {
    if (Object(error).code === 'auth/too-many-requests')
      return t('An email has been sent recently, check your inbox or please try again later.');
    return getAccountErrorText(error);
  };
  return (
    <Dialog
      open
      id="email-verification-dialog"
      aria-label={t('Confirm your email')}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={onClose}
      actions={[
        isVerified ? (
          <DialogPrimaryButton key="done" primary label={t('Done!')} onClick={onClose} />
        ) : (
          <FlatButton key="later" label={t("I'll do it later")} onClick={onClose} />
        ),
      ]}
    >
      <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center', gap: 8 }}>
        <PersonIcon style={{ fontSize: 48 }} />
        {isVerified ? (
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            <ValidIcon />
            <Text size="section-title">{t('Email verified')}</Text>
          </div>
        ) : (
          <>
            <Text size="section-title">{t('Confirm your email')}</Text>
            <Text align="center">
              {t(
                'You will get access to special discounts on the Varnoth asset store, as well as weekly stats about your games.',
              )}
            </Text>
            {!!error && <NoticeMessage kind="error">{getErrorText()}</NoticeMessage>}
            {isSent ? (
              <EmptyMessage>
                <CircularProgress size={20} style={{ marginRight: 8, verticalAlign: 'middle' }} />
                {t('Email sent to {email}, waiting for validation...', { email })}
              </EmptyMessage>
            ) : (
              <RaisedButton primary label={t('Send it again')} onClick={() => send()} />
            )}
          </>
        )}
      </div>
    </Dialog>
  );
}
