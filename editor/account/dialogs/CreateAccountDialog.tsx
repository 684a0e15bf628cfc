import { Trans, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Checkbox } from '@ui/fields/Checkbox';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { Spacer } from '@ui/layout/Spacer';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { AccountCreationForm, LoginProviderName } from '../AuthenticatedUserContext';
import { isUsernameValid, UsernameField } from '../UsernameField';
import { AccountDialogFrame } from './AccountDialogFrame';
import { getAccountErrorTexts } from './accountErrorTexts';
import { LoginColumns } from './LoginColumns';

interface CreateAccountDialogProps {
  onClose(): void;
  onGoToLogin(): void;
  onCreateAccount(form: AccountCreationForm): Promise<void>;
  onLoginWithProvider(provider: LoginProviderName): Promise<void>;
  createAccountInProgress: boolean;
  error: unknown;
}

const emptyForm: AccountCreationForm = { email: '', password: '', username: '', getNewsletterEmail: false };

export function CreateAccountDialog(props: CreateAccountDialogProps) {
  const { createAccountInProgress: isBusy, error } = props;
  const [form, setForm] = useState(emptyForm);
  const [usernameStatus, setUsernameStatus] = useState<'checking' | 'taken' | 'free'>('free');
  const change = (changes: Partial<AccountCreationForm>) =>
    setForm((current) => ({ ...current, ...changes }));
  const errorTexts = getAccountErrorTexts(error);
  /** The error that a field had when its text was last changed: it says nothing about the new text. */
  const [formerErrors, setFormerErrors] = useState<{ email?: unknown; password?: unknown }>({});
  const changeText = (field: 'email' | 'password', text: string) => {
    change({ [field]: text });
    setFormerErrors((current) => ({ ...current, [field]: error }));
  };

  const canSubmit =
    !isBusy && usernameStatus === 'free' && isUsernameValid(form.username, { allowEmpty: true });
  const createAccount = () => {
    if (canSubmit) void props.onCreateAccount({ ...form, email: form.email.trim() });
  };
  return (
    <AccountDialogFrame
      id="create-account-dialog"
      title={t('Welcome to Varnoth!')}
      claimTitle={t('Create an account to activate your purchase!')}
      buttonId="create-account-button"
      buttonLabel={t('Create account')}
      isBusy={isBusy}
      canSubmit={canSubmit}
      onSubmit={createAccount}
      onClose={props.onClose}
    >
      <Form name="createAccount" autoComplete="on" fullWidth onSubmit={createAccount}>
        <LoginColumns error={error} disabled={isBusy} onLoginWithProvider={props.onLoginWithProvider}>
          <TextField
            fullWidth
            required
            floatingLabelText={t('Email')}
            type="email"
            name="email"
            autoComplete="email"
            value={form.email}
            onChange={(_, email) => changeText('email', email)}
            onBlur={() => change({ email: form.email.trim() })}
            disabled={isBusy}
            errorText={formerErrors.email === error ? undefined : errorTexts.email}
          />
          <TextField
            fullWidth
            required
            floatingLabelText={t('Password')}
            type="password"
            name="password"
            autoComplete="new-password"
            value={form.password}
            onChange={(_, password) => changeText('password', password)}
            disabled={isBusy}
            errorText={formerErrors.password === error ? undefined : errorTexts.password}
          />
          <UsernameField
            value={form.username}
            onChange={(username) => change({ username })}
            onStatusChange={setUsernameStatus}
            allowEmpty
            disabled={isBusy}
          />
          <Text noMargin>
            {t('Already a member?')}{' '}
            <Link href="" onClick={props.onGoToLogin} disabled={isBusy}>
              {t('Log in to your account')}
            </Link>
          </Text>
        </LoginColumns>
        <Spacer />
        <Checkbox
          label={t('I want to receive the Varnoth Newsletter')}
          checked={form.getNewsletterEmail}
          onCheck={(_, getNewsletterEmail) => change({ getNewsletterEmail })}
          disabled={isBusy}
        />
        <TermsNotice />
      </Form>
    </AccountDialogFrame>
  );
}

function TermsNotice() {
  const { termsUrl } = ProductConfig;
  if (!termsUrl) return null;
  return (
    <Text color="secondary">
      <Trans
        id="By creating an account and using Varnoth, you agree to the <0>Terms and Conditions</0>."
        components={[
          <Link key="terms" href={termsUrl} onClick={() => EditorWindow.openExternalURL(termsUrl)}>
            {null}
          </Link>,
        ]}
      />
    </Text>
  );
}
