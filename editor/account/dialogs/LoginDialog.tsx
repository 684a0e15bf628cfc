import { t } from '@foundation/i18n';
import { useState } from 'react';
import type { LoginProviderName } from '../AuthenticatedUserContext';
import { AccountDialogFrame } from './AccountDialogFrame';
import { LoginForm } from './LoginForm';

interface LoginDialogProps {
  onClose(): void;
  onGoToCreateAccount(): void;
  onLogin(form: { email: string; password: string }): Promise<void>;
  onLoginWithProvider(provider: LoginProviderName): Promise<void>;
  onForgotPassword(form: { email: string }): Promise<void>;
  loginInProgress: boolean;
  error: unknown;
}

export function LoginDialog({ onClose, onLogin, loginInProgress, ...others }: LoginDialogProps) {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const logIn = () => {
    if (!loginInProgress) void onLogin({ email: email.trim(), password });
  };
  return (
    <AccountDialogFrame
      id="login-dialog"
      title={t('Log in to your account')}
      claimTitle={t('Log in to your account to activate your purchase!')}
      buttonId="login-button"
      buttonLabel={t('Login')}
      isBusy={loginInProgress}
      canSubmit={!loginInProgress}
      onSubmit={logIn}
      onClose={onClose}
    >
      <LoginForm
        {...others}
        email={email}
        onChangeEmail={setEmail}
        password={password}
        onChangePassword={setPassword}
        onLogin={logIn}
        loginInProgress={loginInProgress}
      />
    </AccountDialogFrame>
  );
}
