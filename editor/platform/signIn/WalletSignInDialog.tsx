import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { Wallet } from '@wallet-standard/base';
import { useEffect, useState } from 'react';
import type { PlatformApiClient } from '../PlatformApiClient';
import { setPlatformSession } from '../platformSession';
import {
  connectWalletAccount,
  describeWalletError,
  forgetWalletConnection,
  listWallets,
  signWalletMessage,
  watchWallets,
} from '../wallets/walletConnector';
import { WalletIcon } from './WalletIcon';

async function signInWithWallet(api: PlatformApiClient, wallet: Wallet): Promise<void> {
  const connection = await connectWalletAccount(wallet);
  const { address, chains } = connection.account;
  const { message } = await api.prepareSignIn({
    address,
    chainId: chains.includes('solana:mainnet') ? 101 : 103,
    domain: location.host,
    uri: `${location.origin}/`,
  });
  const signature = await signWalletMessage(connection, address, message);
  const { token, wallet: signedIn, nickname = null } = await api.verifySignIn({ message, signature });
  if (signedIn !== address) throw new Error('Wallet changed.');
  setPlatformSession({ token, wallet: address, nickname, apiUrl: api.baseUrl });
}

/** In a browser, with a wallet that is there. */
export function WalletSignInDialog({ api, onClose }: { api: PlatformApiClient; onClose(): void }) {
  const [wallets, setWallets] = useState(() => listWallets());
  const [busyWallet, setBusyWallet] = useState<Wallet | null>(null);
  const [error, setError] = useState('');
  useEffect(() => watchWallets(setWallets), []);

  const signIn = async (wallet: Wallet) => {
    setBusyWallet(wallet);
    setError('');
    try {
      await signInWithWallet(api, wallet);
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
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} disabled={busyWallet !== null} onClick={onClose} />,
      ]}
    >
      <ColumnStack noMargin>
        <Text noMargin>
          {wallets.length > 0
            ? t('Choose a wallet and sign the message for Kelvaro. Signing in costs no SOL.')
            : t('Unlock a browser wallet.')}
        </Text>
        {wallets.map((wallet) => (
          <FlatButton
            key={wallet.name}
            className="kelvaro-wallet"
            fullWidth
            leftIcon={<WalletIcon icon={wallet.icon} size={32} />}
            label={busyWallet === wallet ? `${wallet.name}: ${t('Check wallet')}` : wallet.name}
            disabled={busyWallet !== null}
            onClick={() => void signIn(wallet)}
          />
        ))}
        {wallets.length === 0 &&
          Object.entries(ProductConfig.walletDownloadUrls).map(
            ([name, url]) =>
              url && (
                <a key={name} href={url} target="_blank" rel="noopener noreferrer">
                  {t('Get {name}', { name })}
                </a>
              ),
          )}
        {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
      </ColumnStack>
    </Dialog>
  );
}
