/*
 * Asks for one email address, checks it and hands it to the parent's `onInvite`, which does the
 * actual inviting. The button, the form and the dialog's `onApply` end in the same `send`. While
 * it waits, the field and both buttons are disabled. The parent decides whether the dialog closes
 * after a success. If it stays, the emptied field is ready for the next address.
 */
import { t } from '@foundation/i18n';
import { emailPattern } from '@foundation/text/emailPattern';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';

interface InviteByEmailDialogProps {
  title: string;
  formName: string;
  explanation: string;
  /** Says that an invitation was sent, while the dialog stays open for the next one. */
  lastInvited?: string | null;
  /**
   * Has to reject when the invitation fails, as the rejection is what `getErrorText` turns into
   * the message shown.
   */
  onInvite: (email: string) => Promise<void>;
  getErrorText: (error: unknown) => string;
  onClose: () => void;
}

export function InviteByEmailDialog(props: InviteByEmailDialogProps) {
  const { lastInvited, onInvite, onClose } = props;
  const [email, setEmail] = useState('');
  const [isInvalid, setIsInvalid] = useState(false);
  const [isSending, setIsSending] = useState(false);
  const [errorText, setErrorText] = useState<string | null>(null);

  const send = async () => {
    const address = email.trim();
    const isValid = emailPattern.test(address);
    // Set before the early return, so that a wrong address is marked even though nothing is sent.
    setIsInvalid(!isValid);
    if (isSending || !isValid) return;
    setIsSending(true);
    setErrorText(null);
    try {
      await onInvite(address);
      // Skipped after a failure: the address stays in the field and can be corrected.
      setEmail('');
    } catch (error) {
      console.error('An error occurred while inviting somebody to the team:', error);
      setErrorText(props.getErrorText(error));
    }
    setIsSending(false);
  };

  return (
    <Dialog
      open
      title={props.title}
      maxWidth="sm"
      cannotBeDismissed={isSending}
      onRequestClose={onClose}
      onApply={() => send()}
      actions={[
        <FlatButton key="back" label={t('Back')} disabled={isSending} onClick={onClose} />,
        <InlineLoader key="invite" isLoading={isSending}>
          <DialogPrimaryButton primary label={t('Invite')} disabled={isSending} onClick={() => send()} />
        </InlineLoader>,
      ]}
    >
      <Form name={props.formName} onSubmit={() => void send()}>
        <ColumnStack noMargin>
          <NoticeMessage kind="info">{props.explanation}</NoticeMessage>
          <TextField
            type="email"
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Email')}
            value={email}
            onChange={(_, text) => {
              setEmail(text);
              setIsInvalid(false);
              setErrorText(null);
            }}
            onBlur={() => {
              // `setEmail` doesn't change the `email` of this closure, so the check below trims it
              // again. An empty field isn't marked here, so that leaving it untouched shows no
              // error.
              setEmail(email.trim());
              setIsInvalid(email.trim() !== '' && !emailPattern.test(email.trim()));
            }}
            errorText={isInvalid && t('Invalid email address.')}
            disabled={isSending}
          />
          {errorText && <NoticeMessage kind="error">{errorText}</NoticeMessage>}
          {lastInvited && (
            <NoticeMessage kind="valid">
              {t('Invitation sent to {lastInvitedEmail}.', { lastInvitedEmail: lastInvited })}
            </NoticeMessage>
          )}
        </ColumnStack>
      </Form>
    </Dialog>
  );
}
