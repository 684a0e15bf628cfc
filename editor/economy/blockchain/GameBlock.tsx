/*
 * Registers the project's game on the platform and then lets its creator change the network and
 * the mainnet switch. There are two copies of these settings: the platform's, which a published
 * game follows, and the project's extension properties. Actions write to the platform first, then
 * to the project through `onChange`, and then have the game read again, so a refused request
 * leaves the project's settings as they were. Where the two networks differ, a notice offers to
 * copy the platform's choice into the project.
 */
import type { Project } from '@core/library';
import type { PlatformNetwork } from '@editor/platform/chainRecords';
import type { PlatformApiClient } from '@editor/platform/PlatformApiClient';
import { getNetworkName, shortenAddress } from '@editor/platform/platformNames';
import type { PlatformSession } from '@editor/platform/platformSession';
import { getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { msg, t } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { ProblemNotice } from '../ProblemNotice';
import type { Actions } from '../useActions';
import type { LoadedGame } from '../useProjectPlatform';

/** On which a new game of the platform starts, and which the project's extension declares as its own. */
const defaultNetwork = 'solana-devnet';
/**
 * In UTF-16 units, as `slice` counts them: a project name of 95 units is registered with its first
 * 80.
 */
const longestName = 80;

/**
 * `||` rather than `??`, so an empty property also gives the default. Registration, the wallet's
 * chain id and the mismatch notice all use this, and so agree on what an unset project means.
 */
export const getProjectNetwork = (project: Project): string =>
  project.getExtensionProperties().getValue('Blockchain', 'Network') || defaultNetwork;

interface GameBlockProps {
  project: Project;
  api: PlatformApiClient;
  /** Null for whoever may not put games on the platform. */
  session: PlatformSession | null;
  networks: readonly PlatformNetwork[];
  loaded: LoadedGame | null;
  problem: string;
  actions: Actions;
  /** Reads the game again. */
  load(): Promise<unknown>;
  /** Makes a change to the project. */
  onChange(change: () => void): void;
}

/** The project's game on the platform: the project remembers its id and network, so that the exported game knows them. */
export function GameBlock(props: GameBlockProps) {
  const { project, api, session, networks, loaded, problem, actions, load, onChange } = props;
  const { busy, run } = actions;
  const { showConfirmation } = useAlertDialogs();
  // Set by the first write to the project and not set back here, so the reminder to apply and save
  // stays as long as this block is mounted.
  const [hasWritten, setHasWritten] = useState(false);
  const { gameId } = getProjectGame(project);
  const projectNetwork = getProjectNetwork(project);
  // True only if there is both a session and a loaded game: without a game the left side is
  // undefined, which equals no wallet address. `move` depends on this when it reads
  // `loaded.config` right after testing `isCreator`.
  const isCreator = session !== null && loaded?.game.creator === session.wallet;

  // Writes to the project in this block go through here, so that the owner of the project learns
  // of them by `onChange` and the reminder to save appears.
  const change = (write: () => void) => {
    setHasWritten(true);
    onChange(write);
  };
  // Extension properties are stored as strings, so a boolean has to be converted by the caller.
  // This changes the project only; telling the platform is a separate step.
  const write = (name: 'Network' | 'MainnetWritesEnabled', value: string) =>
    change(() => project.getExtensionProperties().setValue('Blockchain', name, value));
  // A new game is accepted without a question. One that was already registered needs the user's
  // consent, because linking it means that edits here reach the players of that existing game.
  const register = () =>
    run('register', async () => {
      if (!session) return;
      const game = await api.registerGame(session.token, {
        name: (project.getName() || t('Untitled game')).slice(0, longestName),
        projectUuid: project.getProjectUuid(),
      });
      // A project from elsewhere can have the id of a game of the user.
      const isWanted =
        !game.alreadyRegistered ||
        (await showConfirmation({
          title: msg('Use your existing game?'),
          message: msg(
            'You have put "{name}" on the platform with the same project ID. What you change here, you change for its players. If somebody else made this project, save it as a new game first.',
            { name: escapeMarkdown(game.name) },
          ),
          confirmButtonLabel: msg('Use this game'),
        }));
      // Declining leaves the project without a game id, so the button to register stays and can be
      // pressed again.
      if (!isWanted) return;
      // A new game already starts on the default network, so only another one needs a request.
      // With `solana-devnet` in the project this is false; with `solana` it is true if the
      // platform lists that key; a key the platform does not list is passed over.
      const isOther = projectNetwork !== defaultNetwork && networks.some(({ key }) => key === projectNetwork);
      // `finally` stores the id even if setting the network fails. The game exists on the platform
      // by then, and without the id the project would not know of it. The error still goes on to
      // `run`, and the mismatch notice can then show the difference in networks.
      try {
        // A game that was registered before keeps its network, since moving it would affect a game
        // that may have players and a linked token.
        if (!game.alreadyRegistered && isOther)
          await api.setGameNetwork(session.token, game.id, projectNetwork);
      } finally {
        // Not before: the panel reads the game then, with its network.
        change(() => setProjectGame(project, { gameId: game.id, apiUrl: api.baseUrl }));
      }
    });
  // The select shows `config.network.key`, not the key just picked. It therefore stays on the old
  // network while this runs, and also if the user declines or the request fails.
  const move = (key: string) =>
    run('network', async () => {
      if (!isCreator || key === loaded.config.network.key) return;
      // The question is asked only if a token would lose its link. A game without one moves at
      // once.
      const agrees =
        !loaded.config.token ||
        (await showConfirmation({
          title: msg('Move the game to another network?'),
          message: msg(
            "A token lives on one network, so the link to this game's token is removed. You can link a token on the new network afterwards.",
          ),
          confirmButtonLabel: msg('Move the game'),
        }));
      if (!agrees) return;
      // The platform comes first: if it refuses, the error skips the write below and the project
      // keeps its old network. The reload comes last, so that the panel shows what the platform
      // now holds, including the removed token link.
      await api.setGameNetwork(session.token, gameId, key);
      write('Network', key);
      await load();
    });
  // Only switching on asks for confirmation; switching off goes through directly.
  const switchMainnet = () =>
    run('mainnet', async () => {
      if (!isCreator || !loaded) return;
      // The state to be reached, not the present one. If writes are enabled now, this is false, so
      // `agrees` is true without a dialog and `false` is sent to the platform.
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
      // Saved as the text `true` or `false`, and only after the platform has accepted the switch.
      write('MainnetWritesEnabled', String(isEnabled));
      await load();
    });

  const renderUnregistered = () => (
    <>
      <Text noMargin>
        {t(
          "The platform keeps the game's chain settings (network, token), so a published game follows changes without a new export.",
        )}
      </Text>
      <InlineLoader isLoading={busy === 'register'}>
        <RaisedButton
          primary={session !== null}
          id="blockchain-register"
          label={t('Put this game on the platform')}
          disabled={busy !== null || !session}
          onClick={() => register()}
        />
      </InlineLoader>
    </>
  );

  const renderGame = ({ game, config }: LoadedGame) => {
    // The select needs an option for its current value. While `networks` is still empty, or if it
    // lacks the game's network, that network is put in front: an empty list becomes a list of one.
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
        {session && !isCreator && (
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
              onClick={() => switchMainnet()}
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
              { platformNetworkName: getNetworkName(config.network) },
            )}
          </NoticeMessage>
        )}
      </>
    );
  };

  // With a game id but no loaded game, neither the registration nor the settings appear, only a
  // problem if there is one. A failed read thus does not invite the user to register again.
  return (
    <>
      {problem && <ProblemNotice kind="warning" problem={problem} onRetry={() => void load()} />}
      {!gameId && renderUnregistered()}
      {loaded && renderGame(loaded)}
      {hasWritten && (
        <Text noMargin color="secondary">
          {t('Press Apply and save the project to keep these settings in it.')}
        </Text>
      )}
    </>
  );
}
