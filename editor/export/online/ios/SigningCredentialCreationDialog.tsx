import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Tabs } from '@ui/layout/Tabs';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';
import { AppleAuthKeyCreationPanel } from './AppleAuthKeyCreationPanel';
import { AppleCertificateCreationPanel } from './AppleCertificateCreationPanel';
import type { CredentialType } from './SigningCredentialsDialog';

interface SigningCredentialCreationDialogProps {
  initialTab: CredentialType;
  onClose(): void;
}

/** Guides through what Apple asks for, and stores the result on the build service. */
export function SigningCredentialCreationDialog({
  initialTab,
  onClose,
}: SigningCredentialCreationDialogProps) {
  const [tab, setTab] = useState(initialTab);
  const isCertificate = tab === 'apple-certificate';
  return (
    <Dialog
      open
      id="signing-credential-creation-dialog"
      title={t('Create iOS certificate')}
      maxWidth="md"
      onRequestClose={onClose}
      actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
      fixedContent={
        <Tabs
          value={tab}
          onChange={setTab}
          options={[
            { value: 'apple-certificate', label: t('New Apple Certificate/Profile') },
            { value: 'apple-auth-key', label: t('New Auth Key (App Store upload)') },
          ]}
        />
      }
    >
      <ColumnStack noMargin>
        <NoticeMessage
          kind="info"
          renderRightButton={() => (
            <FlatButton
              label={t('Open Apple Developer')}
              onClick={() => EditorWindow.openExternalURL('https://developer.apple.com/account')}
            />
          )}
        >
          {isCertificate
            ? t('You need a Apple Developer account to create a certificate.')
            : t(
                'You need a Apple Developer account to create an API key that will automatically publish your app.',
              )}
        </NoticeMessage>
        {isCertificate ? <AppleCertificateCreationPanel /> : <AppleAuthKeyCreationPanel />}
      </ColumnStack>
    </Dialog>
  );
}
