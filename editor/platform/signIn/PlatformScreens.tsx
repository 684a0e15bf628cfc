import { delay } from '@foundation/async/delay';
import { isDesktop } from '@foundation/optionalRequire';
import { useEffect, useState } from 'react';
import { TokenLaunchDialog } from '../launch/TokenLaunchDialog';
import { type PlatformApiClient, PlatformApiError } from '../PlatformApiClient';
import { type PlatformSession, setPlatformSession } from '../platformSession';
import { DesktopAuthGate } from './DesktopAuthGate';
import { DesktopLoginHandoffDialog } from './DesktopLoginHandoffDialog';
import { DesktopOfflineGate } from './DesktopOfflineGate';
import { readStoredDesktopSession, writeStoredDesktopSession } from './desktopSession';
import { NicknameDialog } from './NicknameDialog';
import { WalletChoiceDialog } from './WalletChoiceDialog';
import { WalletSignInDialog } from './WalletSignInDialog';

/** In milliseconds. */
const retryInterval = 2000;

const isUnreachable = (failure: unknown): boolean =>
  failure instanceof PlatformApiError && failure.code === 'unreachable';

export interface PlatformScreensProps {
  api: PlatformApiClient;
  session: PlatformSession | null;
  isSignInOpen: boolean;
  isNicknameOpen: boolean;
  onCloseSignIn(): void;
  onOpenNickname(): void;
  onCloseNickname(): void;
  onSignOut(): void;
}

/** What signing in to the games platform shows over the whole window. */
export function PlatformScreens(props: PlatformScreensProps) {
  const { api, session, isSignInOpen, isNicknameOpen, onOpenNickname } = props;
  const needsNickname = session !== null && !session.nickname;
  return (
    <>
      {isDesktop ? (
        <DesktopScreens api={api} session={session} openNicknameDialog={onOpenNickname} />
      ) : (
        !isSignInOpen &&
        !needsNickname &&
        !isNicknameOpen && (
          <>
            <DesktopLoginHandoffDialog api={api} session={session} openNicknameDialog={onOpenNickname} />
            <TokenLaunchDialog api={api} session={session} />
          </>
        )
      )}
      <WalletChoiceDialog />
      {isSignInOpen && <WalletSignInDialog api={api} onClose={props.onCloseSignIn} />}
      {session && (needsNickname || isNicknameOpen) && (
        <NicknameDialog
          key={session.token}
          required={needsNickname}
          api={api}
          session={session}
          onClose={props.onCloseNickname}
          onSignOut={props.onSignOut}
        />
      )}
    </>
  );
}

function DesktopScreens(
  props: Pick<PlatformScreensProps, 'api' | 'session'> & { openNicknameDialog(): void },
) {
  const { api, session } = props;
  const [isVerifying, setIsVerifying] = useState(
    () => !session && readStoredDesktopSession(api.baseUrl) !== null,
  );

  useEffect(() => {
    if (!isVerifying) return undefined;
    let isGone = false;
    const verify = async () => {
      const stored = readStoredDesktopSession(api.baseUrl)!;
      while (!isGone)
        try {
          const { wallet, nickname = null } = await api.getMe(stored.token);
          if (!isGone) setPlatformSession({ ...stored, wallet, nickname });
          break;
        } catch (failure) {
          // A computer that was just switched on may have no connection yet. After any answer, the user can sign in anew.
          if (!isUnreachable(failure)) break;
          await delay(retryInterval);
        }
      if (!isGone) setIsVerifying(false);
    };
    void verify();
    return () => {
      isGone = true;
    };
  }, [api, isVerifying]);
  useEffect(() => {
    if (!isVerifying) writeStoredDesktopSession(session);
  }, [isVerifying, session]);

  return (
    <>
      <DesktopAuthGate {...props} isVerifying={isVerifying} />
      <DesktopOfflineGate apiUrl={api.baseUrl} />
    </>
  );
}
