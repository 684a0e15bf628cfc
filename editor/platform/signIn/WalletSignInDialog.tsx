import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { describeWalletError } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { Wallet } from '@wallet-standard/base';
import { useState } from 'react';
import type { PlatformApiClient } from '../PlatformApiClient';
import { type PlatformSession, setPlatformSession } from '../platformSession';
import { signInWithWallet } from '../wallets/signInWithWallet';
import { connectWalletAccount, forgetWalletConnection } from '../wallets/walletConnector';
import { PhoneWalletLoginPanel } from './PhoneWalletLoginPanel';
import { useWallets, WalletList } from './WalletList';

/** In a browser: with a wallet that is there, or with that of a phone. */
export function WalletSignInDialog({ api, onClose }: { api: PlatformApiClient; onClose(): void }) {
  const wallets = useWallets();
  const [busyWallet, setBusyWallet] = useState<Wallet | null>(null);
  const [error, setError] = useState('');
  const [usesPhone, setUsesPhone] = useState(false);
  const onPhoneComplete = useStableCallback((session: PlatformSession) => {
    forgetWalletConnection();
    setPlatformSession(session);
    onClose();
  });

  const signIn = async (wallet: Wallet) => {
    setBusyWallet(wallet);
    setError('');
    try {
      await signInWithWallet(api, await connectWalletAccount(wallet));
      onClose();
    } catch (failure) {
      forgetWalletConnection();
      setError(describeWalletError(failure));
    } finally {
      setBusyWallet(null);
    }
  };
  return (
    <Dialog
      open
      maxWidth="xs"
      title={t('Sign in with Solana')}
      cannotBeDismissed={busyWallet !== null}
      onRequestClose={onClose}
      secondaryActions={[
        <FlatButton
          key="phone"
          id="login-use-phone"
          label={usesPhone ? t('Use browser wallet') : t('Use phone')}
          disabled={busyWallet !== null}
          onClick={() => {
            setUsesPhone(!usesPhone);
            setError('');
          }}
        />,
      ]}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} disabled={busyWallet !== null} onClick={onClose} />,
      ]}
    >
      {usesPhone ? (
        <PhoneWalletLoginPanel api={api} onComplete={onPhoneComplete} />
      ) : (
        <ColumnStack noMargin>
          <Text noMargin>
            {wallets.length > 0
              ? t('Choose a wallet and sign the message for Kelvaro. Signing in costs no SOL.')
              : t('Unlock a browser wallet or choose Use phone to sign in with a QR code.')}
          </Text>
          <WalletList wallets={wallets} busyWallet={busyWallet} onChoose={(wallet) => void signIn(wallet)} />
          {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
        </ColumnStack>
      )}
    </Dialog>
  );
}
