import { isSessionEnded, type PlatformApiClient } from '@editor/platform/PlatformApiClient';
import {
  endPlatformSession,
  getPlatformSession,
  type PlatformSession,
} from '@editor/platform/platformSession';
import { forgetWalletConnection } from '@editor/platform/wallets/walletConnector';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { describeWalletError } from '@runtime/wallets/wallets';
import { useRef, useState } from 'react';

/** What the user reads about a failed step. A sign-in that the platform has ended is over for the whole page. */
export function describeFailure(error: unknown, session: PlatformSession | null): string {
  if (!session || !isSessionEnded(error)) return describeWalletError(error);
  endPlatformSession(session);
  forgetWalletConnection();
  return t('Your sign-in has ended. Sign in again.');
}

export type Actions = ReturnType<typeof useActions>;

/**
 * Runs one action at a time, and keeps what the last one failed with. The platform may have done it nevertheless: `reload`
 * reads again what the action is about.
 */
export function useActions(api: PlatformApiClient, reload?: () => Promise<unknown>) {
  const [busy, setBusy] = useState<string | null>(null);
  const [error, setError] = useState('');
  const isRunning = useRef(false);
  const isMounted = useIsMounted();

  const run = async (name: string, action: () => Promise<unknown>): Promise<void> => {
    if (isRunning.current) return;
    const session = getPlatformSession(api.baseUrl);
    isRunning.current = true;
    setBusy(name);
    setError('');
    try {
      await action();
    } catch (failure) {
      const text = describeFailure(failure, session);
      if (isMounted.current) setError(text);
      void reload?.();
    } finally {
      isRunning.current = false;
      if (isMounted.current) setBusy(null);
    }
  };
  return { busy, error, setError, run };
}
