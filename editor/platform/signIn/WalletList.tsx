import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { listWallets, watchWallets } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import type { Wallet } from '@wallet-standard/base';
import { useEffect, useState } from 'react';
import { WalletIcon } from './WalletIcon';

/** The wallets of this browser, as they come and go. */
export function useWallets(): Wallet[] {
  const [wallets, setWallets] = useState(() => listWallets());
  useEffect(() => watchWallets(setWallets), []);
  return wallets;
}

interface WalletListProps {
  wallets: readonly Wallet[];
  /** The one that is asked for something now. */
  busyWallet?: Wallet | null;
  onChoose(wallet: Wallet): void;
}

export const WalletList = ({ wallets, busyWallet = null, onChoose }: WalletListProps) => (
  <>
    {wallets.map((wallet) => (
      <FlatButton
        key={wallet.name}
        className="kelvaro-wallet"
        fullWidth
        leftIcon={<WalletIcon icon={wallet.icon} size={32} />}
        label={busyWallet === wallet ? `${wallet.name}: ${t('Check wallet')}` : wallet.name}
        disabled={busyWallet !== null}
        onClick={() => onChoose(wallet)}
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
  </>
);
