/*
 * Renders the account part of the home toolbar: a link to the app, the sign-in or account button
 * and, for signed-in users, the notifications. Each piece reads what it needs from the user's
 * store and hides or changes itself accordingly. Clicks are passed on to the login dialogs, the
 * profile page or an external link.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getGravatarUrl } from '@editor/account/collaborators/getGravatarUrl';
import { UserAvatar } from '@editor/account/UserAvatar';
import { useNavigation } from '@editor/workbench/useNavigation';
import { msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { truncateText } from '@foundation/text/truncateText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import { DownloadIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext } from 'react';
import { NotificationChip } from './NotificationChip';

/** What the toolbar of the home page has about the signed-in user, or for whoever isn't signed in yet. */
export function AccountTools() {
  // Reduced to a boolean, as nothing else of the profile matters here.
  const isSignedIn = useAuthenticatedUser(({ profile }) => profile !== null);
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
      <GetAppButton />
      <AccountButton />
      {isSignedIn && <NotificationChip />}
    </div>
  );
}

function GetAppButton() {
  const { isMobile } = useWindowSize();
  const { downloadPageUrl } = ProductConfig;
  // There is nothing to offer within the desktop app itself, nor without a configured page to
  // download it from.
  if (isDesktop || !downloadPageUrl) return null;
  const open = () => EditorWindow.openExternalURL(downloadPageUrl);
  return isMobile ? (
    <IconButton size="small" color="default" tooltip={msg('Get the app')} onClick={open}>
      <DownloadIcon fontSize="small" />
    </IconButton>
  ) : (
    <TextButton icon={<DownloadIcon fontSize="small" />} label={t('Get the app')} onClick={open} />
  );
}

/**
 * The limit given to `truncateText` for the name beside the avatar.
 */
const longestName = 20;

/**
 * Goes through the states in order: logging in, not known yet, signed out, signed in. The later
 * branches rely on the earlier returns, so `profile` is set from the avatar on.
 */
function AccountButton() {
  const { onOpenLoginDialog, onOpenCreateAccountDialog } = useContext(AuthenticatedUserContext);
  const { onOpenProfile } = useNavigation();
  const profile = useAuthenticatedUser((user) => user.profile);
  const loginState = useAuthenticatedUser((user) => user.loginState);
  const { isMobile } = useWindowSize();

  // Needs both conditions: if a profile is already there, the account stays visible during a login
  // instead of giving way to the spinner.
  if (!profile && loginState === 'loggingIn') return <CircularProgress size={25} />;
  // It isn't known yet whether somebody is signed in.
  if (loginState === null) return null;
  if (!profile)
    return (
      <>
        <FlatButton label={t('Log in')} onClick={onOpenLoginDialog} />
        <RaisedButton primary label={t('Sign up')} onClick={onOpenCreateAccountDialog} />
      </>
    );
  const avatar = <UserAvatar iconUrl={getGravatarUrl(profile.email || '', { size: 50 })} />;
  // A small window has room for the avatar alone. Otherwise the username stands next to it, or the
  // email without one, or "My account" if both are missing. The name is kept from the browser's
  // translation, which could alter it.
  return isMobile ? (
    <IconButton size="small" tooltip={msg('My account')} onClick={onOpenProfile}>
      {avatar}
    </IconButton>
  ) : (
    <TextButton
      icon={avatar}
      label={truncateText(profile.username || profile.email || '', longestName) || t('My account')}
      allowBrowserAutoTranslate={false}
      onClick={onOpenProfile}
    />
  );
}
