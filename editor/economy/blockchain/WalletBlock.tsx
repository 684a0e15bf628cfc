/*
 * Shows a sign-in prompt without a session, and otherwise the account with its sign-out button.
 * `isShared` chooses between two ways of being signed in: the editor-wide account with a nickname,
 * handled through the auth context, or a session with this project's platform alone. Both run
 * under the shared `actions`, so the buttons are disabled while another block is busy.
 */
import { usePlatformAuth } from '@editor/platform/PlatformAuthContext';
import { shortenAddress } from '@editor/platform/platformNames';
import { WalletSignInButton } from '@editor/platform/signIn/WalletSignInButton';
import { signOutOfPlatform } from '@editor/platform/signOutOfPlatform';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { ButtonRow } from '../PanelSection';
import { PanelSignIn } from '../PlatformPanel';
import type { Actions } from '../useActions';
import { type ProjectPlatform, signInToPlatform } from '../useProjectPlatform';

/**
 * The panel passes the platform's own session here, while the other blocks get null as long as a
 * shared account has no nickname. This block needs the real one to tell a missing nickname from a
 * missing sign-in.
 */
interface WalletBlockProps extends ProjectPlatform {
  actions: Actions;
  /** For which network the wallet signs in. */
  chainId: number;
}

/** Who is signed in to the project's platform. */
export function WalletBlock({ api, session, isShared, actions, chainId }: WalletBlockProps) {
  const { openNicknameDialog, signOut } = usePlatformAuth();
  const { busy, run } = actions;

  // Sign-out has to match the kind of session: a shared one ends through the auth context, any
  // other through this project's API client.
  const leave = () => run('sign-out', () => (isShared ? signOut() : signOutOfPlatform(api)));
  // Below this return `session` is not null, so the wallet and nickname can be read directly.
  if (!session)
    return (
      <PanelSignIn
        id="blockchain-sign-in"
        isShared={isShared}
        busy={busy}
        onSignIn={() => void run('sign-in', () => signInToPlatform(api, chainId))}
      />
    );
  return (
    <>
      <ButtonRow>
        {isShared ? (
          <WalletSignInButton id="blockchain-wallet-account" disabled={busy !== null} />
        ) : (
          <Text noMargin tooltip={session.wallet}>
            {t('Signed in as')}{' '}
            {session.nickname
              ? `@${session.nickname} (${shortenAddress(session.wallet)})`
              : shortenAddress(session.wallet)}
          </Text>
        )}
        {isShared && session.nickname && (
          <FlatButton
            id="blockchain-change-nickname"
            label={t('Change nickname')}
            disabled={busy !== null}
            onClick={openNicknameDialog}
          />
        )}
        <FlatButton
          id="blockchain-sign-out"
          label={t('Sign out')}
          disabled={busy !== null}
          onClick={() => leave()}
        />
      </ButtonRow>
      {isShared && !session.nickname && (
        <NoticeMessage
          kind="info"
          renderRightButton={() => (
            <RaisedButton
              primary
              id="blockchain-choose-nickname"
              label={t('Choose nickname')}
              disabled={busy !== null}
              onClick={openNicknameDialog}
            />
          )}
        >
          {t('Choose a nickname to publish this game on the platform or create a token.')}
        </NoticeMessage>
      )}
    </>
  );
}
