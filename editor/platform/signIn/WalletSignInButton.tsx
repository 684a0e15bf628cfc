import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { usePlatformAuth } from '../PlatformAuthContext';
import { shortenAddress } from '../platformNames';
import { getConnectedWallet } from '../wallets/walletConnector';
import { WalletIcon } from './WalletIcon';

interface WalletSignInButtonProps {
  id?: string;
  /** For toolbars. */
  compact?: boolean;
  size?: 'small' | 'medium' | 'large';
  fullWidth?: boolean;
  disabled?: boolean;
}

/** Who is signed in to the games platform, or the way to sign in. Takes no room in an editor without a platform. */
export function WalletSignInButton(props: WalletSignInButtonProps) {
  const { id, compact = false, size = compact ? 'medium' : 'large', fullWidth, disabled } = props;
  const { available, mode, session, startDesktopSignIn, openNicknameDialog, signOut } = usePlatformAuth();
  if (!available || mode === 'none') return null;
  const common = { size, fullWidth, disabled, style: compact ? { flexShrink: 0 } : undefined };

  if (!session) {
    const onDesktop = compact ? t('Sign in in browser') : t('Sign in with wallet in browser');
    return (
      <RaisedButton
        {...common}
        primary
        id={id ?? (compact ? 'header-wallet-connect' : 'wallet-connect')}
        icon={<WalletIcon />}
        label={mode === 'solana' ? t('Sign in with Solana') : onDesktop}
        onClick={startDesktopSignIn}
      />
    );
  }
  const { nickname, wallet } = session;
  if (!nickname)
    return (
      <RaisedButton
        {...common}
        primary
        id={id ?? 'wallet-choose-nickname'}
        label={t('Choose nickname')}
        onClick={openNicknameDialog}
      />
    );
  const account = (
    <FlatButton
      {...common}
      primary
      size="medium"
      id={id ?? 'wallet-account'}
      leftIcon={<WalletIcon icon={getConnectedWallet()?.wallet.icon} />}
      label={compact ? `@${nickname}` : `@${nickname} (${shortenAddress(wallet)})`}
      onClick={openNicknameDialog}
    />
  );
  if (!compact) return account;
  return (
    <>
      {account}
      <FlatButton
        id="header-wallet-sign-out"
        label={t('Sign out')}
        style={{ flexShrink: 0, marginLeft: 8 }}
        onClick={() => signOut()}
      />
    </>
  );
}
