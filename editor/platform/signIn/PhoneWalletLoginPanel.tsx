import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { QrCode } from '@ui/media/QrCode';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import type { DesktopLoginStart } from '../endpoints';
import { type PlatformApiClient, PlatformApiError } from '../PlatformApiClient';
import { getMatchCode, isSignInCode } from '../platformNames';
import type { PlatformSession } from '../platformSession';
import { pollSignIn } from './pollSignIn';

/** In milliseconds. */
const pollInterval = 1800;
const codeLifetime = 600_000;

interface PhoneWalletLoginPanelProps {
  api: PlatformApiClient;
  onComplete(session: PlatformSession): void;
}

/** Shows a code that a phone scans: its wallet then signs this editor in. */
export function PhoneWalletLoginPanel({ api, onComplete }: PhoneWalletLoginPanelProps) {
  const [attempt, setAttempt] = useState(1);
  const [code, setCode] = useState('');
  const [error, setError] = useState('');

  useEffect(() => {
    const end = new AbortController();
    const run = async () => {
      let started: DesktopLoginStart | null = null;
      try {
        started = await api.startDesktopLogin();
      } catch {}
      if (end.signal.aborted) return;
      if (!started || !isSignInCode(started.code)) {
        setError(t('Could not start sign-in. Check your connection.'));
        return;
      }
      setCode(started.code);
      const isOver = (failure: unknown) =>
        failure instanceof PlatformApiError && [401, 404].includes(failure.status);
      const session = await pollSignIn(api, started, {
        signal: end.signal,
        interval: pollInterval,
        deadline: Date.now() + codeLifetime,
        isOver,
      });
      if (end.signal.aborted) return;
      if (session) onComplete(session);
      else setError(t('This code has expired. Get a new code.'));
    };
    void run();
    return () => end.abort();
    // `attempt` starts a new request.
  }, [api, attempt, onComplete]);

  if (error)
    return (
      <ColumnStack noMargin alignItems="center">
        <NoticeMessage kind="error">{error}</NoticeMessage>
        <FlatButton
          label={t('Try again')}
          onClick={() => {
            setError('');
            setCode('');
            setAttempt(attempt + 1);
          }}
        />
      </ColumnStack>
    );
  if (!code)
    return (
      <ColumnStack noMargin alignItems="center">
        <CircularProgress />
        <Text>{t('Getting a one-time code…')}</Text>
      </ColumnStack>
    );
  const link = new URL(`wallet.html#${code}`, location.href).href;
  return (
    <ColumnStack noMargin alignItems="center">
      <Text align="center" noMargin>
        {t('Scan with your phone camera or open this link in your wallet browser.')}
      </Text>
      <QrCode isRobust url={link} size={184} />
      <Text align="center" noMargin>
        {t('Match the code')} <strong>{getMatchCode(code)}</strong>{' '}
        {t('on your phone, then sign in. Keep this window open.')}
      </Text>
      <a id="phone-login-link" href={link} target="_blank" rel="noopener noreferrer">
        {t('Open on this device')}
      </a>
      <Text size="body-small" align="center" noMargin>
        {t('Sign-in only. You still approve transactions in your local wallet.')}
      </Text>
    </ColumnStack>
  );
}
