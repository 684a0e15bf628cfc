/*
 * Shows two creation panels behind tabs and guards a signing request that would be lost. The
 * certificate panel reports whether its request may be in use at Apple, and this dialog keeps that
 * flag. Both ways of dropping the request ask the same question first: closing the dialog, and
 * creating a new request in the panel.
 */
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Tabs } from '@ui/layout/Tabs';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';
import { AppleAuthKeyCreationPanel } from './AppleAuthKeyCreationPanel';
import { AppleCertificateCreationPanel } from './AppleCertificateCreationPanel';
import type { CredentialType } from './SigningCredentialsDialog';

interface SigningCredentialCreationDialogProps {
  /**
   * Read when the dialog mounts; later changes of this prop don't move the tab.
   */
  initialTab: CredentialType;
  onClose(): void;
}

/** Guides through what Apple asks for, and stores the result on the build service. */
export function SigningCredentialCreationDialog({
  initialTab,
  onClose,
}: SigningCredentialCreationDialogProps) {
  const [tab, setTab] = useState(initialTab);
  // The certificate panel is merely hidden on the other tab, whereas the Auth Key panel is
  // unmounted and loses what was typed in it.
  const isCertificate = tab === 'apple-certificate';
  const { showConfirmation } = useAlertDialogs();
  // Held here and not in the panel, because closing the dialog depends on it too.
  const [isRequestAtApple, setIsRequestAtApple] = useState(false);
  // Resolves to true at once when no request is at stake, so the user is asked solely when
  // something can be lost. Dismissing is made the primary button because forgetting can't be
  // undone.
  const mayForgetRequest = async () =>
    !isRequestAtApple ||
    (await showConfirmation({
      level: 'warning',
      title: msg('Forget the signing request?'),
      message: msg(
        'A certificate that Apple makes from the file that you downloaded only works with this request. To use it, come back with the certificate first.',
      ),
      confirmButtonLabel: msg('Forget the request'),
      makeDismissButtonPrimary: true,
    }));
  // Serves the Close button and the dialog's own close request alike. It also asks on the Auth Key
  // tab, since the hidden panel still holds the request.
  const close = async () => {
    if (await mayForgetRequest()) onClose();
  };
  return (
    <Dialog
      open
      id="signing-credential-creation-dialog"
      title={t('Create iOS certificate')}
      maxWidth="md"
      onRequestClose={() => void close()}
      actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={() => close()} />]}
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
        {/* It stays while the other tab is shown, and with it the request. */}
        <div hidden={!isCertificate}>
          <AppleCertificateCreationPanel
            mayForgetRequest={mayForgetRequest}
            onRequestAtApple={setIsRequestAtApple}
          />
        </div>
        {!isCertificate && <AppleAuthKeyCreationPanel />}
      </ColumnStack>
    </Dialog>
  );
}
