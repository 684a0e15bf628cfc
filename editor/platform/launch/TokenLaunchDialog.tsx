/*
 * Takes a game id from the page's `launchGame` parameter and leads the signed-in creator from
 * creating a token to linking it to that game. Once a wallet is known, the game, its chain
 * configuration and the launch options load together, and `CreateTokenDialog` is shown until it
 * hands back a mint. The plain dialog then takes over, and its button has the platform check the
 * token, the wallet sign the proof and the platform store the link. `coin` and `message` decide
 * which of the two dialogs appears.
 */
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { describeWalletError, signWalletMessage } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import type { GameChainConfig, LaunchOptions } from '../chainRecords';
import type { PlatformGame } from '../endpoints';
import type { PlatformApiClient } from '../PlatformApiClient';
import { isPlatformGameId } from '../platformNames';
import type { PlatformSession } from '../platformSession';
import { WalletSignInButton } from '../signIn/WalletSignInButton';
import { getConnectedWallet } from '../wallets/walletConnector';
import { CreateTokenDialog } from './CreateTokenDialog';
import { launchpadName } from './launchpad';

interface TokenLaunchDialogProps {
  api: PlatformApiClient;
  session: PlatformSession | null;
}

/**
 * Without the parameter this gives an empty string, which `isPlatformGameId` refuses, so the
 * dialog stays closed.
 */
const readLaunchedGame = () => new URLSearchParams(location.search).get('launchGame') ?? '';

interface Launch {
  game: PlatformGame;
  config: GameChainConfig;
  options: LaunchOptions;
}

/**
 * The three requests run in parallel, and one failure rejects the whole launch. The checks then
 * run in order, so a user with several problems reads about the wrong wallet first, then the
 * existing token, then the network.
 */
async function openLaunch(api: PlatformApiClient, wallet: string, gameId: string): Promise<Launch> {
  const [game, config, options] = await Promise.all([
    api.getGame(gameId),
    api.getChainConfig(gameId),
    api.getLaunchOptions('solana'),
  ]);
  if (game.creator !== wallet) throw new Error(t('Sign in with the game creator wallet.'));
  if (config.token) throw new Error(t('This game already has a token.'));
  // The options above were requested for `solana`, so a game configured for another network can't
  // use them.
  if (config.network.key !== 'solana') throw new Error(t('Select Mainnet in Game properties first.'));
  return { game, config, options };
}

/** The desktop has no wallet: it opens the web editor, which launches the coin of the game in the page's URL. */
export function TokenLaunchDialog({ api, session }: TokenLaunchDialogProps) {
  // React calls the function for the first render only, so a later change of the URL doesn't
  // switch the game.
  const [gameId, setGameId] = useState(readLaunchedGame);
  // The created token that still waits to be linked. It survives a failed `verify`, so linking can
  // be tried again without creating a second token.
  const [coin, setCoin] = useState<{ mint: string; creationSignature: string } | null>(null);
  const [message, setMessage] = useState('');
  const [busy, setBusy] = useState(false);
  const isOpen = isPlatformGameId(gameId);
  const wallet = session?.wallet;

  // It is about the game and the wallet that were there.
  useEffect(() => setMessage(''), [wallet, gameId]);
  // Gives null while no game or no wallet is known. A change of either one loads again, because
  // `openLaunch` compares the creator with that wallet.
  const { value: launch, error } = useLoaded(
    async () => (isOpen && wallet ? openLaunch(api, wallet, gameId) : null),
    [api, isOpen, wallet, gameId],
  );
  const problem = error ? describeWalletError(error) : '';

  // This return has to stay below the hooks: React needs the same hooks in the same order on every
  // render.
  if (!isOpen) return null;

  // Clearing the id closes the dialog, and dropping the parameter keeps a reload from opening it
  // again. Other parameters stay, and `replaceState` adds no entry to the browser's history.
  const close = () => {
    setGameId('');
    const url = new URL(location.href);
    url.searchParams.delete('launchGame');
    history.replaceState(history.state, '', url);
  };
  const link = async (
    { token, wallet: creator }: PlatformSession,
    { mint, creationSignature }: typeof coin & {},
  ) => {
    // An empty creation signature is sent as undefined, as if there were none.
    const { proof } = await api.checkToken(token, gameId, mint, creationSignature || undefined, true);
    const connection = getConnectedWallet();
    // The optional chaining covers a missing proof too: its signer is then undefined, which never
    // equals the creator. The message is only signed when the proof names the wallet of the
    // session.
    if (!connection || proof?.signer !== creator)
      throw new Error(t('Use the launch wallet to link this token.'));
    const signature = await signWalletMessage(connection, creator, proof.message);
    await api.linkToken(token, gameId, { address: mint, nonce: proof.nonce, signature });
  };
  const verify = async () => {
    if (!session || !coin) return;
    setBusy(true);
    try {
      await link(session, coin);
      // Without the message that is set next, dropping the coin would bring back the form that
      // creates a token, because `launch` is still loaded.
      setCoin(null);
      setMessage(t('Token linked. Reopen Game properties in Kelvaro to refresh.'));
    } catch (error) {
      setMessage(describeWalletError(error));
    } finally {
      setBusy(false);
    }
  };

  // A message of any kind, success or failure, keeps the creation form away; the dialog below
  // shows it instead.
  if (session && launch && !coin && !message)
    return (
      <CreateTokenDialog
        {...{ api, session, gameId }}
        gameName={launch.game.name}
        options={launch.options}
        enabled={launch.config.writes.enabled}
        onReturn={(mint, creationSignature) => setCoin({ mint, creationSignature })}
        onClose={close}
      />
    );
  return (
    <Dialog
      open
      id="token-launch-dialog"
      maxWidth="sm"
      title={t('Launch on {launchpadName}', { launchpadName })}
      cannotBeDismissed={busy}
      disableEnforceFocus
      onRequestClose={close}
      actions={[<FlatButton key="close" label={t('Close')} disabled={busy} onClick={close} />]}
    >
      <ColumnStack noMargin>
        {session ? (
          <Text noMargin>
            {message || problem || (coin ? t('Sign a free message to link the token.') : t('Checking game…'))}
          </Text>
        ) : (
          <WalletSignInButton id="token-launch-sign-in" />
        )}
        {session && coin && (
          <Text noMargin allowSelection style={{ overflowWrap: 'anywhere' }}>
            {coin.mint}
          </Text>
        )}
        {session && coin && (
          <div>
            <RaisedButton
              primary
              id="token-launch-link"
              label={t('Verify and link')}
              disabled={busy}
              onClick={() => verify()}
            />
          </div>
        )}
      </ColumnStack>
    </Dialog>
  );
}
