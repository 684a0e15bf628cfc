import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { CircularProgress } from '@ui/status/CircularProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { PlatformApiClient } from '../PlatformApiClient';
import { getMatchCode, isSignInCode, shortenAddress } from '../platformNames';
import type { PlatformSession } from '../platformSession';
import { WalletSignInButton } from './WalletSignInButton';

const parameterName = 'desktopLogin';

function readCode(): string {
  const code = new URLSearchParams(location.search).get(parameterName)?.trim().toLowerCase() ?? '';
  // Inside of another page, the user could be made to press the button without seeing it.
  return window === window.top && isSignInCode(code) ? code : '';
}
function clearDesktopLoginParameter(): void {
  const url = new URL(location.href);
  url.searchParams.delete(parameterName);
  history.replaceState(history.state, '', url);
}

interface DesktopLoginHandoffDialogProps {
  api: PlatformApiClient;
  session: PlatformSession | null;
  openNicknameDialog(): void;
}

/**
 * The desktop application opened this page for a wallet to sign it in. Anybody can make such a link, so the user first
 * compares the codes.
 */
export function DesktopLoginHandoffDialog(props: DesktopLoginHandoffDialogProps) {
  const { api, session, openNicknameDialog } = props;
  const [code, setCode] = useState(readCode);
  const [phase, setPhase] = useState<'waiting' | 'completing' | 'done' | 'error'>('waiting');
  const [error, setError] = useState('');
  if (!code) return null;

  const close = () => {
    clearDesktopLoginParameter();
    setCode('');
  };
  const complete = async ({ token }: PlatformSession) => {
    setPhase('completing');
    try {
      await api.completeDesktopLogin(token, code);
      setPhase('done');
      clearDesktopLoginParameter();
    } catch (failure) {
      const message = failure instanceof Error ? failure.message : '';
      setError(message || t('Could not complete desktop sign-in. Start again from the desktop app.'));
      setPhase('error');
    }
  };

  const renderContent = () => {
    if (phase === 'done' && session)
      return (
        <NoticeMessage kind="info">
          <span id="desktop-handoff-done">
            {t('Signed in as @{0}. You can return to the Kelvaro desktop app and close this tab.', {
              0: session.nickname ?? shortenAddress(session.wallet),
            })}
          </span>
        </NoticeMessage>
      );
    if (phase === 'error')
      return (
        <NoticeMessage kind="error">
          <span id="desktop-handoff-error">{error}</span>
        </NoticeMessage>
      );
    if (!session)
      return (
        <>
          <Text noMargin>
            {t(
              'Connect your wallet in this browser and sign the message to sign in to the Kelvaro desktop app.',
            )}
          </Text>
          <WalletSignInButton id="desktop-handoff-connect" size="large" fullWidth />
        </>
      );
    if (!session.nickname)
      return (
        <>
          <Text noMargin>{t('Choose a nickname to finish signing in to the Kelvaro desktop app.')}</Text>
          <RaisedButton
            primary
            id="desktop-handoff-nickname"
            label={t('Choose nickname')}
            onClick={openNicknameDialog}
          />
        </>
      );
    if (phase === 'completing')
      return (
        <>
          <CircularProgress />
          <Text>{t('Finishing desktop sign-in…')}</Text>
        </>
      );
    return (
      <>
        <Text noMargin>
          {t('Continue only if you started this sign-in on your own device and see the same code there.')}
        </Text>
        <Text size="title" align="center">
          {getMatchCode(code)}
        </Text>
        <RaisedButton
          primary
          id="desktop-handoff-approve"
          label={t('Approve sign-in on my device')}
          onClick={() => complete(session)}
        />
      </>
    );
  };
  return (
    <Dialog
      open
      id="desktop-handoff-dialog"
      maxWidth="sm"
      title={t('Sign in to Kelvaro Desktop')}
      disableEnforceFocus
      onRequestClose={close}
      actions={[<FlatButton key="close" id="desktop-handoff-close" label={t('Close')} onClick={close} />]}
    >
      <ColumnStack noMargin>{renderContent()}</ColumnStack>
    </Dialog>
  );
}
