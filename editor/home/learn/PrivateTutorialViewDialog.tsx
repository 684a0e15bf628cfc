/*
 * Shows a dialog with the title and description of one tutorial and, for a user who is logged in,
 * a button that opens its download address. The session decides both what is requested and what is
 * rendered: without one no request is made, and a login prompt takes the place of the download.
 * With one, useLoaded asks the service for the address, and LoadedContent gives it to the button.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import { assetApi } from '@editor/services/asset';
import type { Tutorial } from '@editor/services/learning';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LoadedContent } from '@ui/status/LoadedContent';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';

interface PrivateTutorialViewDialogProps {
  tutorial: Tutorial;
  onClose: () => void;
}

/** A file that only users with an account may download. */
export function PrivateTutorialViewDialog({ tutorial, onClose }: PrivateTutorialViewDialogProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { id } = tutorial;
  // Without a session the loader returns that falsy value and never calls assetApi. The session is
  // a dependency next to the id, so that a login while the dialog is open leads to a request.
  const { value, error, retry } = useLoaded(
    async (signal) => session && assetApi('GET /pdf-tutorial/:id', { path: { id }, session, signal }),
    [session, id],
  );

  // The open prop is constant: the dialog shows as long as it is mounted, and the parent closes it
  // by no longer rendering it once onClose is called.
  return (
    <Dialog
      open
      title={selectLocalizedText(i18n, tutorial.titleByLocale) || tutorial.title}
      maxWidth="md"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    >
      <ColumnStack noMargin>
        <Text>{selectLocalizedText(i18n, tutorial.descriptionByLocale) || tutorial.description}</Text>
        {session ? (
          <LoadedContent
            value={value}
            error={error}
            errorText={t(
              'Unable to load the tutorial. Please try again later or contact us if the problem persists.',
            )}
            onRetry={retry}
          >
            {({ downloadUrl }) => (
              <>
                <div style={{ textAlign: 'center' }}>
                  <RaisedButton
                    primary
                    label={t('Download')}
                    onClick={() => EditorWindow.openExternalURL(downloadUrl)}
                  />
                </div>
                <NoticeMessage kind="info">
                  {t('Remember that your access to this resource is exclusive to your account.')}
                </NoticeMessage>
              </>
            )}
          </LoadedContent>
        ) : (
          <CreateAccountOrLoginPrompt message={t('Log in to download this tutorial.')} />
        )}
      </ColumnStack>
    </Dialog>
  );
}
