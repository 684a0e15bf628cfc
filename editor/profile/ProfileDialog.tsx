import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { useContext } from 'react';

export function ProfileDialog({ onClose }: { onClose(): void }) {
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const isSignedIn = useAuthenticatedUser(({ session }) => session !== null);
  const logOut = async () => {
    try {
      await user.onLogout();
      onClose();
    } catch (rawError) {
      showErrorBox({ message: t('You could not be logged out. Try again.'), rawError, errorId: 'logout' });
    }
  };
  return (
    <Dialog
      open
      id="profile-dialog"
      title={t('My profile')}
      maxWidth="md"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        isSignedIn && (
          <FlatButton key="logout" id="logout-button" label={t('Log out')} onClick={() => void logOut()} />
        ),
      ]}
    >
      {!isSignedIn && <CreateAccountOrLoginPrompt message={t('You are logged out.')} />}
      {isSignedIn && !profile && <LoadingPlaceholder />}
      {profile && (
        <>
          <Text size="block-title">{profile.username || t('No username')}</Text>
          <Text>{profile.email}</Text>
        </>
      )}
    </Dialog>
  );
}
