/*
 * Lists the stored certificates and Auth Keys on two tabs, and lets the user remove them or open
 * the creation dialog. The credentials, the loading error and refresh come from the caller, so
 * this dialog keeps no copy of the list: after a removal or a creation it calls refresh and shows
 * what is passed in next. The selected tab filters the list, picks the texts for an empty one and
 * decides where the creation dialog starts. The type field of a credential selects its details,
 * its key and the form of the delete request.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import {
  type AppleAuthKey,
  type AppleCertificate,
  buildApi,
  type SigningCredential,
} from '@editor/services/build';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { AddIcon, MoreIcon } from '@ui/icons/icons';
import { Card } from '@ui/layout/Card';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Tabs } from '@ui/layout/Tabs';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { LoadedContent } from '@ui/status/LoadedContent';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { type ReactNode, useState } from 'react';
import { SigningCredentialCreationDialog } from './SigningCredentialCreationDialog';
import type { SigningCredentials } from './useSigningCredentials';

/**
 * Taken from the credentials themselves, so the tab values can be compared with the type of a
 * credential directly.
 */
export type CredentialType = SigningCredential['type'];

interface CredentialCardProps {
  name: string;
  /**
   * Dims the title when false. The menu stays available, so a credential that isn't ready can
   * still be removed.
   */
  isReady: boolean;
  removeLabel: string;
  onRemove(): void;
  children: ReactNode;
}

/**
 * The frame shared by both kinds of credentials. It knows nothing of their types: the caller
 * passes the label, the action and the details.
 */
const CredentialCard = ({ name, isReady, removeLabel, onRemove, children }: CredentialCardProps) => (
  <Card
    header={
      <Text noMargin size="sub-title" style={{ opacity: isReady ? 1 : 0.5 }}>
        {name}
      </Text>
    }
    cardCornerAction={
      <ElementWithContextMenu
        element={
          <IconButton size="small" tooltip={msg('More options')}>
            <MoreIcon />
          </IconButton>
        }
        buildMenuTemplate={() => [{ label: removeLabel, click: onRemove }]}
      />
    }
  >
    {children}
  </Card>
);

/**
 * The notices exclude each other, and readiness is checked first: a certificate that isn't ready
 * shows the error even if its kind is unknown. Without profiles, a button offers to add one
 * through onAddNew.
 */
function CertificateDetails({ certificate, onAddNew }: { certificate: AppleCertificate; onAddNew(): void }) {
  const { certificateSerial, kind, hasCertificateReady, provisioningProfiles } = certificate;
  return (
    <ColumnStack noMargin>
      <Text noMargin allowSelection>
        {t('Serial: {0}', { 0: certificateSerial })}
      </Text>
      {!hasCertificateReady ? (
        <NoticeMessage kind="error">
          {t('This certificate was not sent or is not ready to be used.')}
        </NoticeMessage>
      ) : kind === 'unknown' ? (
        <NoticeMessage kind="warning">
          {t('This certificate has an unknown type and is probably unable to be used by Varnoth.')}
        </NoticeMessage>
      ) : (
        <Text noMargin>{t('Certificate type: {0}', { 0: kind })}</Text>
      )}
      <Text noMargin size="sub-title">
        {t('Provisioning profiles')}
      </Text>
      {provisioningProfiles.map(({ uuid, name }) => (
        <Text key={uuid} noMargin allowSelection>
          {name}
          <br />
          {uuid}
        </Text>
      ))}
      {provisioningProfiles.length === 0 && (
        <NoticeMessage
          kind="warning"
          renderRightButton={() => <RaisedButton primary label={t('Add new')} onClick={onAddNew} />}
        >
          {t(
            'There are no provisioning profile created for this certificate. Create one in the Apple Developer interface and add it here.',
          )}
        </NoticeMessage>
      )}
    </ColumnStack>
  );
}

/**
 * Takes the fields of the credential as its props, which is why the dialog can spread the
 * credential into it.
 */
const AuthKeyDetails = ({ apiKey, apiIssuer, hasAuthKeyReady }: AppleAuthKey) => (
  <ColumnStack noMargin>
    <Text noMargin allowSelection>
      {t('API key: {0}', { 0: apiKey })}
    </Text>
    <Text noMargin allowSelection>
      {t('API Issuer ID: {0}', { 0: apiIssuer })}
    </Text>
    {!hasAuthKeyReady && (
      <NoticeMessage kind="error">
        {t('This Auth Key was not sent or is not ready to be used.')}
      </NoticeMessage>
    )}
  </ColumnStack>
);

/**
 * Identifies a credential within its type: the serial for a certificate, the API key for an Auth
 * Key. It serves as the React key and in the delete request. The list shows one type at a time, so
 * keys of the two types don't meet there.
 */
const getKey = (credential: SigningCredential): string =>
  credential.type === 'apple-certificate' ? credential.certificateSerial : credential.apiKey;

/** The certificates and keys for iOS apps that the user has stored on the build service. */
export function SigningCredentialsDialog({
  credentials,
  error,
  refresh,
  onClose,
}: SigningCredentials & { onClose(): void }) {
  const session = useAuthenticatedUser((user) => user.session);
  const { showAlert, showConfirmation } = useAlertDialogs();
  // Also handed to the creation dialog, so adding from the Auth Key tab starts on the Auth Key
  // tab.
  const [tab, setTab] = useState<CredentialType>('apple-certificate');
  const [isAdding, setIsAdding] = useState(false);
  // Used by the button at the bottom, by the placeholder of an empty list and by a certificate
  // that has no profiles.
  const addNew = () => setIsAdding(true);

  // Asks, deletes, reports a failure and then loads the list again. The steps are awaited in turn,
  // so the new list isn't requested before the deletion has ended.
  const remove = async (credential: SigningCredential) => {
    const isCertificate = credential.type === 'apple-certificate';
    // The conditions run from left to right, so the question appears just for a certificate that
    // is ready. An Auth Key, or a certificate that isn't ready, is deleted without asking.
    if (
      isCertificate &&
      credential.hasCertificateReady &&
      !(await showConfirmation({
        level: 'warning',
        title: msg('Remove this certificate?'),
        message: msg(
          "Once removed, you'll need to generate a new certificate. Provisioning profiles will also be removed.",
        ),
        confirmButtonLabel: msg('Remove certificate'),
      }))
    )
      return;
    // After the question has been answered, a user without a session gets no request and no
    // message.
    if (!session) return;
    const { type } = credential;
    const key = getKey(credential);
    try {
      // The service expects the key under a different name for each type: certificateSerial for a
      // certificate, and appleApiKey for what the credential calls apiKey.
      await buildApi('DELETE /signing-credential', {
        query: isCertificate ? { type, certificateSerial: key } : { type, appleApiKey: key },
        session,
      });
    } catch (error) {
      console.error(`Unable to delete the ${isCertificate ? 'certificate' : 'auth key'}:`, error);
      // Awaited, so the list is loaded again after showAlert has finished.
      await showAlert(failureAlert(msg('It could not be removed'), error));
    }
    // Reached after a failure too, so the cards show what the service holds and not what the
    // removal was meant to do.
    await refresh();
  };

  // Chosen by the tab and not by the whole list: a user with certificates but no keys still sees
  // the Auth Key text on the second tab.
  const emptyTexts =
    tab === 'apple-certificate'
      ? {
          title: t('Create your Apple certificate for iOS'),
          description: t(
            'The certificate and its provisioning profile are created with your Apple Developer account. You will be guided step by step.',
          ),
        }
      : {
          title: t('Create your Auth Key to send your game to App Store Connect'),
          description: t(
            "Declare your app on App Store Connect and then register a key so that your game can be automatically uploaded when built. It's perfect to try your game with testers on Apple TestFlight.",
          ),
        };

  // Credentials that aren't loaded stay undefined or null through the optional filter, which keeps
  // loading apart from a tab without entries. The 'Add new' button below looks at the unfiltered
  // list: with no credentials at all, the placeholder alone offers to add one, while a single
  // certificate is enough to show the button on both tabs.
  return (
    <Dialog
      open
      id="signing-credentials-dialog"
      title={t('Signing Credentials')}
      maxWidth="md"
      minHeight="sm"
      onRequestClose={onClose}
      actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/publishing/ios" />,
        credentials && credentials.length > 0 && (
          <FlatButton key="add" primary leftIcon={<AddIcon />} label={t('Add new')} onClick={addNew} />
        ),
      ]}
      fixedContent={
        <Tabs
          value={tab}
          onChange={setTab}
          options={[
            { value: 'apple-certificate', label: t('Apple Certificates & Profiles') },
            { value: 'apple-auth-key', label: t('Auth Key (App Store upload)') },
          ]}
        />
      }
    >
      <LoadedContent
        value={credentials?.filter(({ type }) => type === tab)}
        error={error}
        errorText={t('An error happened while loading the certificates.')}
        onRetry={() => void refresh()}
        empty={
          <EmptyStatePlaceholder
            {...emptyTexts}
            actionLabel={t('Add')}
            actionButtonId="add-signing-credential-button"
            onAction={addNew}
          />
        }
      >
        {(shown) =>
          shown.map((credential) => (
            <CredentialCard
              key={getKey(credential)}
              name={credential.name}
              isReady={
                credential.type === 'apple-certificate'
                  ? credential.hasCertificateReady
                  : credential.hasAuthKeyReady
              }
              removeLabel={
                credential.type === 'apple-certificate'
                  ? t('Remove this certificate')
                  : t('Remove this Auth Key')
              }
              onRemove={() => void remove(credential)}
            >
              {credential.type === 'apple-certificate' ? (
                <CertificateDetails certificate={credential} onAddNew={addNew} />
              ) : (
                <AuthKeyDetails {...credential} />
              )}
            </CredentialCard>
          ))
        }
      </LoadedContent>
      {isAdding && (
        <SigningCredentialCreationDialog
          initialTab={tab}
          onClose={() => {
            // Unmounts the creation dialog and drops its state, so the next opening starts afresh
            // with the tab selected then.
            setIsAdding(false);
            // Done on every close, because the creation dialog doesn't tell whether anything was
            // stored.
            void refresh();
          }}
        />
      )}
    </Dialog>
  );
}
