/*
 * Shows the signed-in user's own profile in a dialog, or what stands in for it: a prompt to log
 * in, a placeholder while something loads, or the load error with a way to retry. Session,
 * profile, load error and login state come from the store of the authenticated user; the dialog
 * itself holds only whether a refresh is running. Mounting starts a refresh through the context,
 * and its outcome arrives through the store, not as a return value.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import { useAreSalesHidden } from '@editor/stores/products/useAreSalesHidden';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { hasService } from '@foundation/services/serviceUrls';
import { getServiceErrorText } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { useContext, useEffect, useState } from 'react';
import { AchievementsSection } from './AchievementsSection';
import { ContributionsSection } from './ContributionsSection';
import { CreditsSection } from './CreditsSection';
import { ProfileDetails } from './ProfileDetails';
import { PurchasesSection } from './PurchasesSection';

interface ProfileDialogProps {
  onClose(): void;
}

/**
 * The content is a component of its own because an error boundary catches only what is thrown
 * below it. Hooks called here would fail outside the boundary.
 */
export const ProfileDialog = ({ onClose }: ProfileDialogProps) => (
  <ErrorBoundary componentTitle={t('Profile')} scope="profile" onClose={onClose} showOnTop>
    <ProfileDialogContent onClose={onClose} />
  </ErrorBoundary>
);

function ProfileDialogContent({ onClose }: ProfileDialogProps) {
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const session = useAuthenticatedUser((state) => state.session);
  const loadError = useAuthenticatedUser(({ loadErrors }) => loadErrors.profile);
  // Without a session, this decides between the placeholder and the login prompt, so that the
  // prompt doesn't show before the login state is known to be 'done'.
  const isBusy = useAuthenticatedUser(({ loginState }) => loginState !== 'done');
  const areSalesHidden = useAreSalesHidden();
  const [isRefreshing, setIsRefreshing] = useState(false);

  // The effect below depends on this function, so it has to stay the same between renders. A new
  // one for each render would start another refresh whenever isRefreshing changes.
  const refresh = useStableCallback(async () => {
    if (!session) return;
    setIsRefreshing(true);
    // Not awaited: isRefreshing follows the profile alone, and slow limits or badges don't hold up
    // the retry button.
    void user.refresh('limits', 'badges');
    // What was loaded before is shown meanwhile, and stays without a connection.
    await user
      .onRefreshUserProfile()
      .catch((error) => console.error('Unable to refresh the profile:', error));
    // Also reached after a failure, because the catch above ends the rejection. If it were
    // skipped, the placeholder would stay and hide the retry.
    setIsRefreshing(false);
  });
  useEffect(() => void refresh(), [refresh]);

  // Closes the dialog only once the logout has succeeded. After a failure it stays open, so that
  // the user can try again.
  const logOut = async () => {
    try {
      await user.onLogout();
      onClose();
    } catch (rawError) {
      showErrorBox({ message: t('You could not be logged out. Try again.'), rawError, errorId: 'logout' });
    }
  };
  // The session decides first, then the profile. With a session and no profile, a load error shows
  // only between refreshes: a click on Retry sets isRefreshing, which swaps the error for the
  // placeholder until the attempt ends. Once there is a profile, it stays visible even if a later
  // refresh fails.
  return (
    <Dialog
      open
      id="profile-dialog"
      title={profile && t('My profile')}
      maxWidth={profile ? 'md' : 'sm'}
      fullHeight={!!profile}
      flexColumnBody
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/interface/profile" />,
        session && (
          <FlatButton
            key="logout"
            id="logout-button"
            label={t('Logout')}
            // Without a connection the profile doesn't load, and yet the user must be able to leave.
            disabled={isBusy && !!profile}
            onClick={() => logOut()}
          />
        ),
      ]}
    >
      {!session && isBusy && <LoadingPlaceholder />}
      {!session && !isBusy && (
        <CreateAccountOrLoginPrompt
          message={t(
            'Create an account to register your games and to get access to metrics collected anonymously, like the number of daily players and retention of the players after a few days.',
          )}
        />
      )}
      {session &&
        !profile &&
        (loadError && !isRefreshing ? (
          <RetryPlaceholder onRetry={() => void refresh()}>{getServiceErrorText(loadError)}</RetryPlaceholder>
        ) : (
          <LoadingPlaceholder />
        ))}
      {session && profile && (
        <ColumnStack noMargin useLargeSpacer>
          <ProfileDetails profile={profile} session={session} />
          <CreditsSection />
          {hasService('shop') && !areSalesHidden && <PurchasesSection session={session} />}
          {hasService('asset') && <ContributionsSection userId={profile.id} />}
          <AchievementsSection />
        </ColumnStack>
      )}
    </Dialog>
  );
}
