import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { Suspense } from 'react';
import { stores } from '../stores';

const CreditsPackagesDialog = loadLater(
  async () => (await import('./CreditsPackagesDialog')).CreditsPackagesDialog,
);
const CreditsUsageDialog = loadLater(async () => (await import('./CreditsUsageDialog')).CreditsUsageDialog);

const PasswordPromptDialog = loadLater(
  async () => (await import('../purchases/PasswordPromptDialog')).PasswordPromptDialog,
);

/** Shows the dialogs about credits and payments that are open. */
export function CreditsDialogs() {
  const { creditsDialogs } = stores;
  const { packages, usage, onPassword } = useStoreValue(creditsDialogs.store, (state) => state);
  return (
    <Suspense>
      {packages && <CreditsPackagesDialog {...packages} onClose={creditsDialogs.closeCreditsPackageDialog} />}
      {usage && <CreditsUsageDialog {...usage} onClose={creditsDialogs.closeCreditsUsageDialog} />}
      {onPassword && <PasswordPromptDialog onAnswer={onPassword} />}
    </Suspense>
  );
}
