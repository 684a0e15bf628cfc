/*
 * Lets the user type a new e-mail address and hands it to the caller, trimmed and checked. The
 * draft and the mark for a bad format live here, while the progress and the error of the request
 * come in as props. The button, the dialog's apply and the form's submit all go through `save`.
 */
import { t } from '@foundation/i18n';
import { emailPattern } from '@foundation/text/emailPattern';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { InlineLoader } from '@ui/status/InlineLoader';
import { useState } from 'react';
import { getAccountErrorText } from './accountErrorTexts';

interface ChangeEmailDialogProps {
  /** The present address. */
  email: string;
  onClose(): void;
  onChangeEmail(form: { email: string }): Promise<void>;
  changeEmailInProgress: boolean;
  error: unknown;
  onForgetError(): void;
}

export function ChangeEmailDialog(props: ChangeEmailDialogProps) {
  const { onClose, changeEmailInProgress: isBusy, error } = props;
  // Only the first render reads the prop, so a later change of it doesn't overwrite what the user
  // types.
  const [email, setEmail] = useState(props.email);
  const [isInvalid, setIsInvalid] = useState(false);

  const checkEmail = (): string | null => {
    const trimmed = email.trim();
    const isValid = emailPattern.test(trimmed);
    setEmail(trimmed);
    setIsInvalid(!isValid);
    return isValid ? trimmed : null;
  };
  const save = () => {
    const checked = checkEmail();
    // The busy check is needed because apply and submit don't pass through the disabled button.
    if (checked && !isBusy) void props.onChangeEmail({ email: checked });
  };
  return (
    <Dialog
      open
      id="change-email-dialog"
      title={t('Change your email')}
      maxWidth="xs"
      cannotBeDismissed={isBusy}
      onRequestClose={onClose}
      onApply={save}
      actions={[
        <FlatButton key="back" label={t('Back')} disabled={isBusy} onClick={onClose} />,
        <InlineLoader key="save" isLoading={isBusy}>
          <DialogPrimaryButton primary label={t('Save')} disabled={isBusy} onClick={save} />
        </InlineLoader>,
      ]}
    >
      <Form name="changeEmail" autoComplete="on" fullWidth onSubmit={save}>
        <TextField
          autoFocus="desktop"
          fullWidth
          required
          floatingLabelText={t('Email')}
          type="email"
          name="email"
          autoComplete="email"
          value={email}
          onChange={(_, text) => {
            setEmail(text);
            // Both errors are about the earlier text, so typing clears them. While both are set,
            // the one about the format is shown.
            setIsInvalid(false);
            props.onForgetError();
          }}
          onBlur={checkEmail}
          disabled={isBusy}
          errorText={isInvalid ? t('Invalid email address') : getAccountErrorText(error)}
        />
      </Form>
    </Dialog>
  );
}
