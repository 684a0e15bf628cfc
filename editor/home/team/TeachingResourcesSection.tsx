/*
 * Presents the teaching samples and, below them, the form that requests them by email. FormArea
 * picks what to show from the login and from the status in the form's store: a login button, the
 * fields, a placeholder while sending, a retry or a confirmation. Fields writes each change to
 * that store and checks the form of the address before it calls send, which itself refuses empty
 * fields and leaves its reason in the store.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { emailPattern } from '@foundation/text/emailPattern';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Chip } from '@ui/chips/Chip';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { SectionContainer } from '@ui/layout/SectionContainer';
import { Surface } from '@ui/layout/Surface';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { useEducationForm } from './EducationForm';

/**
 * Longer names are cut to this length as they are typed or pasted, without a message.
 */
const longestName = 100;

/** Offers samples to whoever has no class here yet. */
export function TeachingResourcesSection() {
  return (
    <SectionContainer maxWidth={560}>
      <Surface background="medium" variant="outlined" style={{ padding: 20, borderRadius: 8 }}>
        <Chip
          size="small"
          variant="outlined"
          label={t('Free')}
          style={{ color: 'var(--theme-success-color)', borderColor: 'var(--theme-success-color)' }}
        />
        <Text size="title">{t('Get our teaching resources')}</Text>
        <Text>{t('Receive a copy of Varnoth’s teaching resources:')}</Text>
        <ul style={{ margin: 0, paddingLeft: 24 }}>
          <Text displayAsListItem>{t('Extract of our ready-to-teach Curriculum')}</Text>
          <Text displayAsListItem>{t("Poster with Varnoth's core concepts to use in your classroom")}</Text>
          <Text displayAsListItem>{t('“Game Development as an Educational wonder” PDF')}</Text>
        </ul>
        <Text size="sub-title">{t('Get a sample in your email')}</Text>
        <FormArea />
      </Surface>
    </SectionContainer>
  );
}

function FormArea() {
  const user = useContext(AuthenticatedUserContext);
  const isLoggedIn = useAuthenticatedUser(({ session }) => session !== null);
  const { store, reset } = useEducationForm();
  const status = useStoreValue(store, (state) => state.status);
  if (!isLoggedIn)
    return (
      <>
        <Text>{t('Please login to access free samples of the Education plan resources.')}</Text>
        <RaisedButton primary label={t('Login')} onClick={user.onOpenLoginDialog} />
      </>
    );
  // This unmounts the fields while the request runs. The typed text is in the store, so it is
  // there again after an error.
  if (status === 'sending') return <LoadingPlaceholder />;
  // Retrying only brings the fields back, with their text; the user has to press Send again.
  if (status === 'error')
    return (
      <RetryPlaceholder onRetry={() => store.update({ status: 'fill' })}>
        {t(
          'An error occurred when sending the form, please verify your internet connection and try again later.',
        )}
      </RetryPlaceholder>
    );
  // Unlike the retry after an error, reset also forgets the typed text, so the next form starts
  // with empty names and the profile's address.
  if (status === 'success')
    return (
      <>
        <Text>{t('Form sent with success. You should receive an email in the next minutes.')}</Text>
        <FlatButton label={t('Send a new form')} onClick={reset} />
      </>
    );
  return <Fields />;
}

function Fields() {
  const { store, change, send } = useEducationForm();
  const { typed, error } = useStoreValue(store, (state) => state);
  const knownEmail = useAuthenticatedUser(({ profile }) => profile?.email) ?? '';
  // The profile's address is shown until the user edits the field, even if the profile loads
  // later. A cleared field counts as edited, so the address doesn't jump back in.
  const { firstName = '', lastName = '', email = knownEmail } = typed;
  const [isEmailInvalid, setIsEmailInvalid] = useState(false);
  // Returns the result besides storing it, because the new state is not visible until the next
  // render and submit needs the answer at once.
  const checkEmail = (): boolean => {
    const isValid = emailPattern.test(email.trim());
    setIsEmailInvalid(!isValid);
    return isValid;
  };
  // An address such as "nowhere" stops here with a message at its field. A missing one goes on to
  // send, which sets its own error and makes no request.
  const submit = () => {
    // Without any address, the form asks for all that is missing.
    if (checkEmail() || !email.trim()) void send();
  };
  // A plain function that returns elements. As a component defined in here, it would be a new type
  // at each render, and the input would be remounted and lose the focus while typing.
  const renderName = (
    field: 'firstName' | 'lastName',
    label: string,
    value: string,
    autoComplete: string,
  ) => (
    <TextField
      fullWidth
      required
      floatingLabelText={label}
      autoComplete={autoComplete}
      value={value}
      onChange={(_, text) => change({ [field]: text.slice(0, longestName) })}
      onBlur={() => value !== value.trim() && change({ [field]: value.trim() })}
    />
  );
  return (
    <Form name="education-form" autoComplete="on" fullWidth onSubmit={submit}>
      <div style={{ display: 'flex', flexDirection: 'column', gap: 12 }}>
        <div style={{ display: 'flex', gap: 8 }}>
          {renderName('firstName', t('First name'), firstName, 'given-name')}
          {renderName('lastName', t('Last name'), lastName, 'family-name')}
        </div>
        <TextField
          fullWidth
          required
          type="email"
          floatingLabelText={t('Email')}
          autoComplete="email"
          value={email}
          onChange={(_, text) => {
            // The message goes away with the next keystroke and can come back on blur or
            // submission, not in the middle of typing.
            setIsEmailInvalid(false);
            change({ email: text });
          }}
          onBlur={() => {
            const trimmed = email.trim();
            // The comparison matters: change also clears the store's error, and it would turn the
            // profile's address into a typed one just because the field was left.
            if (trimmed !== email) change({ email: trimmed });
            checkEmail();
          }}
          errorText={isEmailInvalid && t('Invalid email address.')}
        />
        <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}>
          <Text noMargin color="error" role="alert">
            {error}
          </Text>
          <RaisedButton primary label={t('Send')} onClick={submit} />
        </div>
      </div>
    </Form>
  );
}
