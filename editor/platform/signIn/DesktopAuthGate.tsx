/*
 * Keeps the desktop editor covered until a session with a nickname exists. Pressing the button
 * raises `attempt`, which makes the effect request a sign-in, open the system's browser with its
 * code and poll until another device has approved it. The session found goes to
 * `setPlatformSession`, and the gate then sees it through its `session` property and asks for a
 * nickname if there is none. Cancelling, unmounting or a new attempt aborts the running one
 * through the effect's cleanup.
 */
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ReleaseUpdateButton } from '@ui/buttons/ReleaseUpdateButton';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { type PlatformApiClient, PlatformApiError } from '../PlatformApiClient';
import { getMatchCode, shortenAddress } from '../platformNames';
import { type PlatformSession, setPlatformSession } from '../platformSession';
import { Gate } from './Gate';
import { pollSignIn } from './pollSignIn';

/** In milliseconds. */
const pollInterval = 1500;

interface DesktopAuthGateProps {
  api: PlatformApiClient;
  session: PlatformSession | null;
  /** The sign-in of an earlier run is being checked. */
  isVerifying: boolean;
  openNicknameDialog(): void;
}

/** Covers the editor until somebody with a nickname is signed in. The wallet is in the system's browser. */
export function DesktopAuthGate({ api, session, isVerifying, openNicknameDialog }: DesktopAuthGateProps) {
  /** Counts the attempts; 0 while none is going on. */
  const [attempt, setAttempt] = useState(0);
  // Empty until the platform has answered, so the waiting screen first appears without a code and
  // without the button that opens the browser again.
  const [code, setCode] = useState('');
  const [error, setError] = useState('');
  // The effect depends on the wallet and not on the session object, so a new nickname doesn't run
  // it again.
  const wallet = session?.wallet;

  useEffect(() => {
    if (attempt === 0 || wallet) return undefined;
    // Belongs to this run alone. Once it is aborted, neither a late answer nor a late failure may
    // touch the state, which could already belong to the next attempt.
    const end = new AbortController();
    const run = async () => {
      const started = await api.startDesktopLogin();
      // The user can cancel while the request is under way; without this check a browser window
      // would still open.
      if (end.signal.aborted) return;
      setCode(started.code);
      openBrowser(started.code);
      // Only a 404 says that the platform no longer knows the request. An outage has another
      // status, for example 0 when the platform is unreachable, and so doesn't count as the end.
      const isOver = (failure: unknown) => failure instanceof PlatformApiError && failure.status === 404;
      const found = await pollSignIn(api, started, { signal: end.signal, interval: pollInterval, isOver });
      if (end.signal.aborted) return;
      // Nothing found without an abort means that the request ran out. The error lands in the
      // `catch` below and is shown with the button to try again.
      if (!found)
        throw new Error(t('This sign-in request expired. Press "Try again" to open a new browser window.'));
      setPlatformSession(found);
      // If the count stayed above 0, signing out later would clear `wallet`, run the effect again
      // and open a browser that nobody asked for.
      setAttempt(0);
    };
    run().catch((failure: Error) => {
      // `attempt` keeps its value after a failure, which is why `renderState` has to look at
      // `error` before it looks at `attempt`.
      if (!end.signal.aborted)
        setError(
          failure.message ||
            t('Could not start browser sign-in. Check your internet connection and try again.'),
        );
    });
    return () => end.abort();
  }, [api, attempt, wallet]);

  // While an earlier sign-in is being checked, the gate stays even if the session already has a
  // nickname.
  if (!isVerifying && session?.nickname) return null;
  // Serves the first try and each retry: going from 1 to 2 changes the effect's dependency, so a
  // new request starts with a new code.
  const start = () => {
    setError('');
    setCode('');
    setAttempt((last) => last + 1);
  };
  // Setting the count to 0 makes the cleanup abort the polling, and the gate returns to its first
  // screen.
  const cancel = () => {
    setError('');
    setAttempt(0);
  };
  // The order of the cases matters: the check of an earlier sign-in hides everything else, and a
  // session without a nickname comes before any leftover error.
  const renderState = () => {
    if (isVerifying)
      return (
        <>
          <CircularProgress />
          <Text noMargin>{t('Checking your account…')}</Text>
        </>
      );
    if (session)
      return (
        <>
          <Text align="center" noMargin>
            {t('Choose a nickname for your account ({0}) to start using Kelvaro Desktop.', {
              0: shortenAddress(session.wallet),
            })}
          </Text>
          <RaisedButton
            primary
            id="desktop-auth-choose-nickname"
            label={t('Choose nickname')}
            onClick={openNicknameDialog}
          />
        </>
      );
    if (error)
      return (
        <>
          <NoticeMessage kind="error">
            <span id="desktop-login-error">{error}</span>
          </NoticeMessage>
          <RaisedButton primary id="desktop-login-retry" label={t('Try again')} onClick={start} />
          <FlatButton id="desktop-login-cancel" label={t('Cancel')} onClick={cancel} />
        </>
      );
    if (attempt > 0)
      return (
        <>
          <CircularProgress />
          <Text align="center" noMargin>
            {t('Waiting for you to sign in with your wallet in the browser…')}
          </Text>
          <Text align="center" noMargin size="body-small">
            {t(
              'Connect your wallet with Solana Wallet Standard in the browser tab that just opened. Kelvaro Desktop will unlock automatically as soon as you finish.',
            )}
          </Text>
          {code && (
            <>
              <Text size="title" noMargin>
                {getMatchCode(code)}
              </Text>
              <FlatButton
                id="desktop-login-reopen"
                label={t('Open browser again')}
                onClick={() => openBrowser(code)}
              />
            </>
          )}
          <FlatButton id="desktop-login-cancel" label={t('Cancel')} onClick={cancel} />
        </>
      );
    return (
      <>
        <Text align="center" noMargin>
          {t(
            'Sign in with your wallet in the browser to create, edit, and publish games in Kelvaro Desktop.',
          )}
        </Text>
        <RaisedButton
          primary
          id="desktop-auth-sign-in"
          label={t('Sign in with wallet in browser')}
          onClick={start}
        />
      </>
    );
  };
  return (
    <Gate
      id="desktop-auth-gate"
      role="dialog"
      title={t('Sign in to Kelvaro Desktop')}
      header={
        <>
          <img src="kelvaro.png" alt="Kelvaro" width={72} height={72} />
          <ReleaseUpdateButton id="desktop-login-update" />
        </>
      }
    >
      {renderState()}
    </Gate>
  );
}

/**
 * Also used to open the browser again, with the same code, so the polling that is under way still
 * finds the approval.
 */
const openBrowser = (code: string): void =>
  EditorWindow.openExternalURL(`${ProductConfig.webEditorUrl}/?desktopLogin=${encodeURIComponent(code)}`);
