import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { Gate } from './Gate';

/** In milliseconds. */
const checkInterval = 30_000;
const patience = 6000;

async function isReachable(apiUrl: string): Promise<boolean> {
  if (!navigator.onLine) return false;
  try {
    const { ok } = await fetch(`${apiUrl}/health`, {
      cache: 'no-store',
      signal: AbortSignal.timeout(patience),
    });
    return ok;
  } catch {
    return false;
  }
}

/** Covers the editor while the games platform can't be reached. */
export function DesktopOfflineGate({ apiUrl }: { apiUrl: string }) {
  const [isOffline, setIsOffline] = useState(!navigator.onLine);
  const [isChecking, setIsChecking] = useState(false);

  const check = async () => {
    setIsChecking(true);
    setIsOffline(!(await isReachable(apiUrl)));
    setIsChecking(false);
  };
  useEffect(() => {
    let isGone = false;
    const follow = async () => {
      const isThere = await isReachable(apiUrl);
      if (!isGone) setIsOffline(!isThere);
    };
    const onOnline = () => void follow();
    const onOffline = () => setIsOffline(true);
    void follow();
    const timer = setInterval(follow, checkInterval);
    window.addEventListener('online', onOnline);
    window.addEventListener('offline', onOffline);
    return () => {
      isGone = true;
      clearInterval(timer);
      window.removeEventListener('online', onOnline);
      window.removeEventListener('offline', onOffline);
    };
  }, [apiUrl]);

  if (!isOffline) return null;
  return (
    <Gate id="desktop-offline-gate" role="alertdialog" title={t('Internet connection required')}>
      <Text align="center" noMargin>
        {t(
          'Kelvaro Desktop requires an active internet connection and cannot be used offline. Reconnect to the internet to continue.',
        )}
      </Text>
      <RaisedButton
        primary
        id="desktop-offline-retry"
        icon={isChecking ? <CircularProgress size={20} /> : undefined}
        label={t('Retry connection')}
        disabled={isChecking}
        onClick={() => check()}
      />
    </Gate>
  );
}
