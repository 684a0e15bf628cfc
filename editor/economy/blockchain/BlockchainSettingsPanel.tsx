import type { Project } from '@core/library';
import type { LaunchOptions, PlatformNetwork } from '@editor/platform/chainRecords';
import { usePlatformAuth } from '@editor/platform/PlatformAuthContext';
import { shortenAddress } from '@editor/platform/platformNames';
import { getPlatformSession, setPlatformSession } from '@editor/platform/platformSession';
import { getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { WalletSignInButton } from '@editor/platform/signIn/WalletSignInButton';
import { forgetWalletConnection } from '@editor/platform/wallets/walletConnector';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { ButtonRow, PanelSection, Stack } from '../PanelSection';
import { PanelSignIn, PlatformPanel } from '../PlatformPanel';
import { useActions } from '../useActions';
import { type ProjectPlatform, signInToPlatform, usePlatformGame } from '../useProjectPlatform';
import { TokenBlock } from './TokenBlock';

interface BlockchainSettingsPanelProps {
  project: Project;
  /** The panel has changed the project. */
  onChange(): void;
}

/** On which a new game of the platform starts, and which the project's extension declares as its own. */
const defaultNetwork = 'solana-devnet';
const longestName = 80;

/** Puts the project's game on the games platform, chooses its network, and links its token. */
export const BlockchainSettingsPanel = (props: BlockchainSettingsPanelProps) => (
  <PlatformPanel
    project={props.project}
    notConnected={t(
      'This build of the editor is not connected to the platform, so a token cannot be linked from here yet.',
    )}
  >
    {(platform) => <ConnectedPanel {...props} {...platform} />}
  </PlatformPanel>
);

function ConnectedPanel({
  project,
  onChange,
  api,
  session,
  isShared,
}: BlockchainSettingsPanelProps & ProjectPlatform) {
  const { openNicknameDialog, signOut } = usePlatformAuth();
  const { showConfirmation } = useAlertDialogs();
  const { busy, error, run } = useActions();
  const [networks, setNetworks] = useState<PlatformNetwork[]>([]);
  const [launchOptions, setLaunchOptions] = useState<LaunchOptions | null>(null);
  const [hasWritten, setHasWritten] = useState(false);
  const { gameId } = getProjectGame(project);
  const { loaded, problem, load } = usePlatformGame(api, gameId);

  const properties = project.getExtensionProperties();
  const projectNetwork = properties.getValue('Blockchain', 'Network') || defaultNetwork;
  const network = loaded?.config.network;
  const needsNickname = isShared && !session?.nickname;
  const isSignedIn = session !== null && !needsNickname;
  const isCreator = isSignedIn && loaded?.game.creator === session.wallet;

  useEffect(() => {
    let isCurrent = true;
    // The panel works without them: it then only knows the game's own network.
    api.getNetworks().then(
      (listed) => isCurrent && setNetworks(listed),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [api]);
  useEffect(() => {
    setLaunchOptions(null);
    if (network?.key !== 'solana') return;
    let isCurrent = true;
    api.getLaunchOptions(network.key).then(
      (options) => isCurrent && setLaunchOptions(options),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [api, network?.key]);

  const write = (name: 'Network' | 'MainnetWritesEnabled', value: string) => {
    properties.setValue('Blockchain', name, value);
    setHasWritten(true);
    onChange();
  };
  const signIn = () =>
    run('sign-in', () => {
      const own = networks.find(({ key }) => key === projectNetwork) ?? networks[0];
      return signInToPlatform(api, own?.chainId ?? 103);
    });
  const leave = () =>
    run('sign-out', async () => {
      if (isShared) return signOut();
      const current = getPlatformSession(api.baseUrl);
      setPlatformSession(null);
      forgetWalletConnection();
      // Whoever can't be told learns of it when the token expires.
      if (current) await api.signOut(current.token).catch(() => {});
    });
  const register = () =>
    run('register', async () => {
      if (!isSignedIn) return;
      const game = await api.registerGame(session.token, {
        name: (project.getName() || t('Untitled game')).slice(0, longestName),
        projectUuid: project.getProjectUuid(),
      });
      setProjectGame(project, { gameId: game.id, apiUrl: api.baseUrl });
      setHasWritten(true);
      onChange();
      const isOther = projectNetwork !== defaultNetwork && networks.some(({ key }) => key === projectNetwork);
      if (!game.alreadyRegistered && isOther)
        await api.setGameNetwork(session.token, game.id, projectNetwork);
    });
  const move = (key: string) =>
    run('network', async () => {
      if (!isCreator || key === network?.key) return;
      const agrees =
        !loaded?.config.token ||
        (await showConfirmation({
          title: msg('Move the game to another network?'),
          message: msg(
            "A token lives on one network, so the link to this game's token is removed. You can link a token on the new network afterwards.",
          ),
          confirmButtonLabel: msg('Move the game'),
        }));
      if (!agrees) return;
      await api.setGameNetwork(session.token, gameId, key);
      write('Network', key);
      await load();
    });
  const switchMainnet = () =>
    run('mainnet', async () => {
      if (!isCreator || !loaded) return;
      const isEnabled = !loaded.config.mainnetWritesEnabled;
      const agrees =
        !isEnabled ||
        (await showConfirmation({
          title: msg('Enable Solana Mainnet?'),
          message: msg(
            'Mainnet transactions use real funds. This setting does not create a token. Each transaction still requires a wallet signature.',
          ),
          confirmButtonLabel: msg('Enable'),
        }));
      if (!agrees) return;
      await api.setMainnetWrites(session.token, gameId, isEnabled);
      write('MainnetWritesEnabled', String(isEnabled));
      await load();
    });

  const renderWallet = () => {
    if (!session)
      return (
        <PanelSignIn id="blockchain-sign-in" isShared={isShared} busy={busy} onSignIn={() => void signIn()} />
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
            onClick={() => void leave()}
          />
        </ButtonRow>
        {needsNickname && (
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
  };

  const renderUnregistered = () => (
    <>
      <Text noMargin>
        {t(
          "The platform keeps the game's chain settings (network, token), so a published game follows changes without a new export.",
        )}
      </Text>
      <InlineLoader isLoading={busy === 'register'}>
        <RaisedButton
          primary={isSignedIn}
          id="blockchain-register"
          label={t('Put this game on the platform')}
          disabled={busy !== null || !isSignedIn}
          onClick={() => void register()}
        />
      </InlineLoader>
    </>
  );

  const renderGame = ({ game, config }: NonNullable<typeof loaded>) => {
    const listed = networks.some(({ key }) => key === config.network.key)
      ? networks
      : [config.network, ...networks];
    return (
      <>
        <Text noMargin style={{ overflowWrap: 'anywhere' }}>
          {t('Game ID')}{' '}
          <code id="blockchain-game-id" style={{ userSelect: 'text' }}>
            {gameId}
          </code>
        </Text>
        {isSignedIn && !isCreator && (
          <NoticeMessage kind="warning">
            {t(
              'This game was put on the platform by another wallet ({otherCreator}). Sign in with that wallet to change it.',
              { otherCreator: shortenAddress(game.creator) },
            )}
          </NoticeMessage>
        )}
        <SelectField
          fullWidth
          id="blockchain-platform-network"
          floatingLabelText={t('Network of the published game')}
          value={config.network.key}
          disabled={busy !== null || !isCreator}
          onChange={(_, __, key) => void move(key)}
        >
          {listed.map(({ key, name, isTestnet }) => (
            <SelectOption
              key={key}
              value={key}
              label={isTestnet ? name : `${name} (mainnet)`}
              shouldNotTranslate
            />
          ))}
        </SelectField>
        {config.network.key === 'solana' && isCreator && (
          <InlineLoader isLoading={busy === 'mainnet'}>
            <FlatButton
              id="blockchain-mainnet"
              label={
                config.mainnetWritesEnabled
                  ? t('Disable mainnet transactions')
                  : t('Enable mainnet transactions')
              }
              disabled={busy !== null}
              onClick={() => void switchMainnet()}
            />
          </InlineLoader>
        )}
        {config.mainnetWritesEnabled && !config.writes.enabled && (
          <Text noMargin>{t('The platform has paused transactions.')}</Text>
        )}
        {projectNetwork !== config.network.key && (
          <NoticeMessage
            kind="info"
            renderRightButton={() => (
              <FlatButton
                id="blockchain-use-network"
                label={t('Use it in the project too')}
                disabled={busy !== null}
                onClick={() => write('Network', config.network.key)}
              />
            )}
          >
            {t(
              'The project file is set to another network. A published game follows the platform: {platformNetworkName}.',
              { platformNetworkName: config.network.name },
            )}
          </NoticeMessage>
        )}
      </>
    );
  };

  return (
    <Stack isLoose>
      <PanelSection title={t('Your wallet')}>{renderWallet()}</PanelSection>
      <PanelSection title={t('This game on the platform')}>
        {problem && <NoticeMessage kind="warning">{problem}</NoticeMessage>}
        {!gameId && renderUnregistered()}
        {loaded && renderGame(loaded)}
        {hasWritten && (
          <Text noMargin color="secondary">
            {t('Press Apply and save the project to keep these settings in it.')}
          </Text>
        )}
      </PanelSection>
      <PanelSection title={t('Token')}>
        {loaded ? (
          <TokenBlock
            {...{ api, session, isCreator, launchOptions, busy, run, load }}
            gameId={gameId}
            loaded={loaded}
          />
        ) : (
          <Text noMargin>{t('Put the game on the platform first.')}</Text>
        )}
      </PanelSection>
      {error && (
        <NoticeMessage kind="error">
          <span id="blockchain-error">{error}</span>
        </NoticeMessage>
      )}
    </Stack>
  );
}
