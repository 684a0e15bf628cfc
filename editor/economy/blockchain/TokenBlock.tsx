/*
 * Shows the token linked to a game, or the form to link one. Linking takes two steps: `check`
 * sends the address to the platform and keeps its answer in `result`, then `link` has the wallet
 * named in that answer sign a message and sends the signature back. A token can also be created in
 * a dialog, which fills in the same form, so a new token goes through the same check. After
 * linking or unlinking, the game is read again, and the token in its config decides which of the
 * two views appears.
 */
import type { GameChainConfig, LaunchOptions, TokenCheckResult } from '@editor/platform/chainRecords';
import { CreateTokenDialog } from '@editor/platform/launch/CreateTokenDialog';
import {
  getCoinPageUrl,
  hasLaunchpad,
  isLaunchpadUrl,
  launchpadName,
  parseLaunchpadCoinAddress,
} from '@editor/platform/launch/launchpad';
import { getNetworkName, isBase58Address, shortenAddress } from '@editor/platform/platformNames';
import type { PlatformSession } from '@editor/platform/platformSession';
import { checkSignedText } from '@editor/platform/projectPlatform';
import { forgetWalletConnection } from '@editor/platform/wallets/walletConnector';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { signWalletMessage } from '@runtime/wallets/wallets';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { TextField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { Card } from '@ui/layout/Card';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { ButtonRow, Stack } from '../PanelSection';
import type { Actions } from '../useActions';
import { findWallet, type LoadedGame, type ProjectPlatform } from '../useProjectPlatform';

/**
 * `session` may be null, for somebody who is signed out or lacks a required nickname. The token is
 * then still visible, but the form is disabled.
 */
interface TokenBlockProps extends Pick<ProjectPlatform, 'api' | 'session'> {
  gameId: string;
  loaded: LoadedGame;
  /** Only on a network with the launchpad. */
  launchOptions: LaunchOptions | null;
  actions: Actions;
  /** Reads the game again. */
  load(): Promise<unknown>;
}

const wrapping = { overflowWrap: 'anywhere' } as const;

/** Whose signature proves that a token may be linked. */
const signerRoles: Record<string, () => string> = {
  // The keys are values of `launcherKind` in a check result. For a kind without an entry,
  // `CheckedToken` shows the signer's address without a role. The texts are functions so that they
  // are translated when shown, not when the module loads.
  creator: () => t('Signed by the wallet that created it:'),
  'mint-authority': () => t('Signed by the wallet that can mint it:'),
};

/**
 * Any source other than `kova` is described as a plain SPL token.
 */
const describeSource = (source: string) =>
  source === 'kova' ? t('Launched on {launchpadName}', { launchpadName }) : t('SPL token');

/**
 * Empty parts leave no stray separator: `Gold` and `GLD` give `Gold · GLD`, no symbol gives
 * `Gold`, and with neither the translated word for a token stands alone.
 */
const nameToken = ({ name, symbol }: TokenCheckResult['token']) =>
  [name || t('Token'), symbol].filter(Boolean).join(' · ');

/**
 * Null if the network has no explorer, and the button is then left out. For base E and address A
 * the result is `E/address/A`, with `?cluster=devnet` added on any network marked as a testnet.
 */
function getExplorerUrl({ network }: GameChainConfig, address: string): string | null {
  if (!network.explorerUrl) return null;
  return `${network.explorerUrl}/address/${address}${network.isTestnet ? '?cluster=devnet' : ''}`;
}

/** The token of a game: linked, or the ways to link one. */
export function TokenBlock(props: TokenBlockProps) {
  const { api, session, gameId, loaded, launchOptions, actions, load } = props;
  const { busy, run } = actions;
  const { config, game } = loaded;
  const { network, token } = config;
  const { showConfirmation } = useAlertDialogs();
  const [address, setAddress] = useState('');
  const [creationSignature, setCreationSignature] = useState('');
  // Holds the answer for exactly the text now in the fields. Editing the address or signature, a
  // new sign-in, another network or a coin from the dialog clears it, so that the link button
  // cannot act on a token other than the one described beside it.
  const [result, setResult] = useState<TokenCheckResult | null>(null);
  // Doubles as the open state of the creation dialog: null means closed, and options mean open
  // with those options.
  const [launch, setLaunch] = useState<LaunchOptions | null>(null);
  const isBusy = busy !== null;
  // Without a session the left side is undefined and matches no creator, so this is false.
  const isCreator = session?.wallet === game.creator;

  // What was checked is for one sign-in, and one network.
  useEffect(() => setResult(null), [session?.token, network.key]);

  const unlink = () =>
    run('unlink', async () => {
      const agrees = await showConfirmation({
        title: msg('Unlink the token?'),
        message: msg(
          'The game stops showing this token. Prices and rewards set in it are switched off. The token itself is not touched.',
        ),
        confirmButtonLabel: msg('Unlink'),
      });
      // The token is unlinked on the platform only; nothing is written to the project here. The
      // reload then brings a config without a token, which turns this block back into the form.
      if (!agrees || !session) return;
      await api.unlinkToken(session.token, gameId);
      await load();
    });

  // Hooks have to stay above this return. The same mounted component changes between the two views
  // when a token is linked or unlinked, and React requires the same hooks in the same order on
  // each render.
  if (token) {
    const explorerUrl = getExplorerUrl(config, token.address);
    return (
      <Card>
        <Stack>
          <Text noMargin size="sub-title" id="blockchain-token-name">
            {nameToken(token)}
          </Text>
          <Text noMargin allowSelection style={wrapping}>
            {token.address}
          </Text>
          <Text noMargin color="secondary">
            {describeSource(token.source)} · {getNetworkName(network)}
          </Text>
          <ButtonRow>
            {explorerUrl && (
              <FlatButton
                label={t('Open in the explorer')}
                onClick={() => EditorWindow.openExternalURL(explorerUrl)}
              />
            )}
            {isCreator && token.source === 'kova' && (
              <FlatButton
                label={t('Trading and creator rewards on {launchpadName}', { launchpadName })}
                onClick={() => EditorWindow.openExternalURL(getCoinPageUrl(token.address))}
              />
            )}
            {isCreator && (
              <InlineLoader isLoading={busy === 'unlink'}>
                <FlatButton
                  id="blockchain-unlink"
                  label={t('Unlink')}
                  disabled={isBusy}
                  onClick={() => unlink()}
                />
              </InlineLoader>
            )}
          </ButtonRow>
        </Stack>
      </Card>
    );
  }

  const check = () =>
    run('check', async () => {
      if (!session) return;
      // The field takes a bare mint or a coin URL, and both are reduced to a mint address here.
      // Input that does not yield a base58 address stops at the error below, before any request is
      // made.
      const mint = parseLaunchpadCoinAddress(address);
      if (!isBase58Address(mint))
        throw new Error(
          t('This is not a token address. Enter a Solana mint or a {launchpadName} coin URL.', {
            launchpadName,
          }),
        );
      // Cleared before the request, so that a failed check does not leave an earlier token on
      // screen ready to be linked.
      setResult(null);
      // The signature is optional: an empty or blank field is sent as undefined, not as an empty
      // string.
      const signature = creationSignature.trim() || undefined;
      // The last argument looks at the text as entered, because `mint` no longer tells whether it
      // came from a launchpad URL or a bare address.
      setResult(await api.checkToken(session.token, gameId, mint, signature, isLaunchpadUrl(address)));
    });
  // Two wallets can be involved. The session token belongs to the signed-in creator of the game,
  // while the signature has to come from `proof.signer`, which may be another wallet. That is why
  // the user can switch wallets here and stay signed in.
  const link = ({ proof, token: checked }: TokenCheckResult, { token: sessionToken }: PlatformSession) =>
    run('link', async () => {
      // A check can come back without a proof, and then there is nothing to sign. `CheckedToken`
      // hides the button in that case too.
      if (!proof) return;
      const wallet = await findWallet();
      // Compared before signing, so that the user gets told which wallet is needed. The connection
      // is forgotten because the message asks for a switch of wallets and a second press, which
      // should not go on with the old one.
      if (wallet.address !== proof.signer) {
        forgetWalletConnection();
        throw new Error(
          t(
            "Your wallet is on {current}. Switch it to {signer} and press the button again. You stay signed in as the game's creator.",
            { current: shortenAddress(wallet.address), signer: shortenAddress(proof.signer) },
          ),
        );
      }
      // The message comes from the platform, so it is checked against the API address before the
      // wallet is asked to sign it. The return value is not used: only an exception can stop the
      // signing, and the order of these two lines matters.
      checkSignedText(proof.message, api.baseUrl);
      const signature = await signWalletMessage(wallet.connection, proof.signer, proof.message);
      // The address comes from the checked result, not from the text field, and the nonce belongs
      // to the message just signed. Both must be from the same check as the signature.
      await api.linkToken(sessionToken, gameId, { address: checked.address, nonce: proof.nonce, signature });
      // This component stays mounted while the linked token is shown. Without these resets, the
      // old address and result would be back in the form after an unlink.
      setResult(null);
      setAddress('');
      await load();
    });
  // Reads the options afresh on each press. The `launchOptions` prop only decides whether the
  // button is offered; the dialog works with what is fetched here. If the request fails, the
  // dialog stays closed.
  const create = () => run('create', async () => setLaunch(await api.getLaunchOptions(network.key)));

  return (
    <>
      <Text noMargin>
        {t(
          "A token is optional. Paste the address of the game's token. Find a token by its address, never by its name: anyone can make a token with the same name.",
        )}
      </Text>
      <TextFieldWithButtonRow
        renderTextField={() => (
          <TextField
            fullWidth
            id="blockchain-token-address"
            floatingLabelText={t('Solana mint or {launchpadName} coin URL', { launchpadName })}
            value={address}
            disabled={isBusy || !isCreator}
            onChange={(_, value) => {
              setAddress(value);
              setResult(null);
            }}
          />
        )}
        renderButton={(style) => (
          <RaisedButton
            style={style}
            primary={!result}
            id="blockchain-check-token"
            label={t('Check')}
            disabled={isBusy || !isCreator || !address.trim()}
            onClick={() => check()}
          />
        )}
      />
      {!network.isTestnet && (
        <TextField
          fullWidth
          id="blockchain-creation-signature"
          floatingLabelText={t('Creation transaction signature (for holder rewards)')}
          value={creationSignature}
          disabled={isBusy || !isCreator}
          onChange={(_, value) => {
            // The signature is part of what `check` sends, so a changed one makes the earlier
            // answer outdated, just as a changed address does.
            setCreationSignature(value);
            setResult(null);
          }}
        />
      )}
      {!session && <Text noMargin>{t('Sign in to link a token.')}</Text>}
      {result && session && (
        <CheckedToken
          result={result}
          isLinking={busy === 'link'}
          disabled={isBusy}
          onLink={() => void link(result, session)}
        />
      )}
      {hasLaunchpad && launchOptions ? (
        <ButtonRow>
          <Text noMargin>{t('No token yet?')}</Text>
          {isCreator && (
            <FlatButton
              id="blockchain-create-token"
              label={t('Create a token on {launchpadName}', { launchpadName })}
              disabled={isBusy}
              onClick={() => create()}
            />
          )}
        </ButtonRow>
      ) : (
        hasLaunchpad &&
        network.isTestnet && (
          <Text noMargin color="secondary">
            {t(
              'New tokens are created on {launchpadName}, which is on Solana (mainnet). On a testnet, link a token by its address.',
              { launchpadName },
            )}
          </Text>
        )
      )}
      {launch && session && (
        <CreateTokenDialog
          {...{ api, session, gameId }}
          gameName={game.name}
          options={launch}
          enabled={config.writes.enabled}
          onReturn={(mint, signature) => {
            // Fills in the form but does not check or link the new token: the user still presses
            // the check button, and then signs.
            setCreationSignature(signature);
            // By its page, it is checked as a coin of the launchpad.
            setAddress(getCoinPageUrl(mint));
            setResult(null);
            setLaunch(null);
          }}
          onClose={() => setLaunch(null)}
        />
      )}
    </>
  );
}

interface CheckedTokenProps {
  result: TokenCheckResult;
  isLinking: boolean;
  disabled: boolean;
  /**
   * Called without arguments, since the parent has already bound the result and session that are
   * on screen.
   */
  onLink(): void;
}

/**
 * A problem takes precedence over a proof: its warning is shown and the signing part is left out,
 * even if the result has both. With neither, only the description of the token appears.
 */
function CheckedToken({ result, isLinking, disabled, onLink }: CheckedTokenProps) {
  const { token, source, problem, proof, launcherKind } = result;
  return (
    <Card>
      <Stack>
        <Text noMargin size="sub-title" id="blockchain-checked-name">
          {nameToken(token)}
        </Text>
        <Text noMargin allowSelection style={wrapping}>
          {token.address}
        </Text>
        <Text noMargin color="secondary">
          {describeSource(source)} · {t('{checkedDecimals} decimals', { checkedDecimals: token.decimals })}
        </Text>
        {problem && <NoticeMessage kind="warning">{problem.message}</NoticeMessage>}
        {!problem && proof && (
          <>
            <Text noMargin style={wrapping}>
              {launcherKind && `${signerRoles[launcherKind]?.() ?? ''} `}
              <span id="blockchain-signer" style={{ userSelect: 'text' }}>
                {proof.signer}
              </span>
            </Text>
            <Text noMargin>
              {proof.signerIsYou
                ? t('That is the wallet you are signed in with. Signing sends nothing and costs nothing.')
                : t(
                    'That is another wallet than the one you are signed in with. Switch your wallet to it, then press the button. Signing sends nothing and costs nothing.',
                  )}
            </Text>
            <InlineLoader isLoading={isLinking}>
              <RaisedButton
                primary
                id="blockchain-link-token"
                label={t('Sign and link')}
                disabled={disabled}
                onClick={onLink}
              />
            </InlineLoader>
          </>
        )}
      </Stack>
    </Card>
  );
}
