import { t } from '@foundation/i18n';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { Spacer } from '@ui/layout/Spacer';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { LoginProviderName } from '../AuthenticatedUserContext';
import { getAccountErrorTexts } from './accountErrorTexts';
import { LoginColumns } from './LoginColumns';
import { ResetPasswordDialog } from './ResetPasswordDialog';

interface LoginFormProps {
  email: string;
  onChangeEmail(email: string): void;
  password: string;
  onChangePassword(password: string): void;
  onLogin(): void;
  onLoginWithProvider(provider: LoginProviderName): Promise<void>;
  onForgotPassword(form: { email: string }): Promise<void>;
  onGoToCreateAccount?: () => void;
  loginInProgress: boolean;
  error: unknown;
}

export function LoginForm(props: LoginFormProps) {
  const { email, onChangeEmail, loginInProgress, onGoToCreateAccount } = props;
  const [isResetOpen, setIsResetOpen] = useState(false);
  const errorTexts = getAccountErrorTexts(props.error);
  return (
    <>
      <Form name="login" autoComplete="on" fullWidth onSubmit={props.onLogin}>
        <LoginColumns
          error={props.error}
          disabled={loginInProgress}
          onLoginWithProvider={props.onLoginWithProvider}
        >
          <TextField
            autoFocus="desktop"
            fullWidth
            floatingLabelText={t('Email')}
            type="email"
            name="email"
            autoComplete="username"
            value={email}
            onChange={(_, text) => onChangeEmail(text)}
            onBlur={() => onChangeEmail(email.trim())}
            disabled={loginInProgress}
            errorText={errorTexts.email}
          />
          <TextField
            fullWidth
            floatingLabelText={t('Password')}
            type="password"
            name="password"
            autoComplete="current-password"
            value={props.password}
            onChange={(_, text) => props.onChangePassword(text)}
            disabled={loginInProgress}
            errorText={errorTexts.password}
          />
          {onGoToCreateAccount && (
            <Text noMargin>
              {t("Don't have an account yet?")}{' '}
              <Link href="" onClick={onGoToCreateAccount} disabled={loginInProgress}>
                {t('Create an account')}
              </Link>
            </Text>
          )}
        </LoginColumns>
      </Form>
      <Spacer />
      <Text align="center">
        <Link href="" onClick={() => setIsResetOpen(true)} disabled={loginInProgress}>
          {t('Did you forget your password?')}
        </Link>
      </Text>
      {isResetOpen && (
        <ResetPasswordDialog
          onClose={() => setIsResetOpen(false)}
          onForgotPassword={props.onForgotPassword}
        />
      )}
    </>
  );
}
