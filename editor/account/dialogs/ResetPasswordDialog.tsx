import { t } from '@foundation/i18n';
import { emailPattern } from '@foundation/text/emailPattern';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { getAccountErrorText } from './accountErrorTexts';

interface ResetPasswordDialogProps {
  onClose(): void;
  /** Rejects when no e-mail can be sent now. Never says whether the address has an account. */
  onForgotPassword(form: { email: string }): Promise<void>;
}

export function ResetPasswordDialog({ onClose, onForgotPassword }: ResetPasswordDialogProps) {
  const [email, setEmail] = useState('');
  const [isInvalid, setIsInvalid] = useState(false);
  const [state, setState] = useState<'asking' | 'sending' | 'sent'>('asking');
  const [error, setError] = useState<unknown>(null);

  const checkEmail = (): string | null => {
    const trimmed = email.trim();
    setEmail(trimmed);
    const isValid = emailPattern.test(trimmed);
    setIsInvalid(!isValid);
    return isValid ? trimmed : null;
  };
  const send = async () => {
    const checked = checkEmail();
    if (state !== 'asking' || !checked) return;
    setState('sending');
    setError(null);
    try {
      await onForgotPassword({ email: checked });
      setState('sent');
    } catch (sendingError) {
      setError(sendingError);
      setState('asking');
    }
  };
  const isSending = state === 'sending';
  return (
    <Dialog
      open
      title={t('Reset your password')}
      maxWidth="xs"
      cannotBeDismissed={isSending}
      onRequestClose={onClose}
      onApply={() => send()}
      actions={[
        <FlatButton key="close" label={t('Close')} disabled={isSending} onClick={onClose} />,
        state !== 'sent' && (
          <InlineLoader key="reset" isLoading={isSending}>
            <DialogPrimaryButton
              primary
              label={t('Reset password')}
              disabled={isSending || isInvalid}
              onClick={() => send()}
            />
          </InlineLoader>
        ),
      ]}
    >
      {state === 'sent' ? (
        <Text>
          {t(
            "You should have received an email containing instructions to reset and set a new password. Once it's done, you can use your new password in Varnoth.",
          )}
        </Text>
      ) : (
        <Form name="resetPassword" autoComplete="on" onSubmit={() => void send()}>
          <TextField
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Email')}
            type="email"
            name="email"
            autoComplete="email"
            value={email}
            onChange={(_, text) => {
              setEmail(text);
              setIsInvalid(false);
              setError(null);
            }}
            onBlur={() => email && checkEmail()}
            disabled={isSending}
            errorText={isInvalid ? t('Invalid email address.') : getAccountErrorText(error)}
          />
        </Form>
      )}
    </Dialog>
  );
}
