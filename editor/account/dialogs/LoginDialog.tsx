import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { useState } from 'react';
import { getAccountErrorTexts } from './accountErrorTexts';

interface LoginDialogProps {
  onClose(): void;
  onLogin(form: { email: string; password: string }): Promise<void>;
  loginInProgress: boolean;
  error: unknown;
}

export function LoginDialog({ onClose, onLogin, loginInProgress, error }: LoginDialogProps) {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const errorTexts = getAccountErrorTexts(error);
  const logIn = () => {
    if (!loginInProgress) void onLogin({ email: email.trim(), password });
  };
  return (
    <Dialog
      open
      id="login-dialog"
      title={t('Log in to your account')}
      maxWidth="md"
      cannotBeDismissed={loginInProgress}
      onRequestClose={onClose}
      onApply={logIn}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <InlineLoader key="login" isLoading={loginInProgress}>
          <DialogPrimaryButton
            primary
            id="login-button"
            label={t('Login')}
            disabled={loginInProgress}
            onClick={logIn}
          />
        </InlineLoader>,
      ]}
    >
      <Form name="login" autoComplete="on" onSubmit={logIn}>
        <ColumnStack noMargin>
          <TextField
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Email')}
            type="email"
            name="email"
            autoComplete="username"
            value={email}
            onChange={(_, text) => setEmail(text)}
            disabled={loginInProgress}
            errorText={errorTexts.email}
          />
          <TextField
            fullWidth
            floatingLabelText={t('Password')}
            type="password"
            name="password"
            autoComplete="current-password"
            value={password}
            onChange={(_, text) => setPassword(text)}
            disabled={loginInProgress}
            errorText={errorTexts.password}
          />
        </ColumnStack>
      </Form>
    </Dialog>
  );
}
