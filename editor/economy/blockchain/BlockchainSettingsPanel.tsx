/*
 * Shows the blockchain settings of a project in three parts: the wallet, the game on the platform,
 * and its token. Once the platform is connected, the panel reads the game by the id kept in the
 * project and passes the result down. The blocks share one `actions` object, so an action running
 * in one disables buttons in the others, and its error appears once, at the bottom. After a change
 * on the platform, a block calls `load` to have the game read again.
 */
import type { Project } from '@core/library';
import { getProjectGame } from '@editor/platform/projectGame';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { PanelSection, Stack } from '../PanelSection';
import { PlatformPanel } from '../PlatformPanel';
import { ProblemNotice } from '../ProblemNotice';
import { useActions } from '../useActions';
import { type ProjectPlatform, usePlatformGame } from '../useProjectPlatform';
import { GameBlock, getProjectNetwork } from './GameBlock';
import { TokenBlock } from './TokenBlock';
import { WalletBlock } from './WalletBlock';

interface BlockchainSettingsPanelProps {
  project: Project;
  /** Makes a change to the project. */
  onChange(change: () => void): void;
}

/** Puts the project's game on the games platform, chooses its network, and links its token. */
export const BlockchainSettingsPanel = (props: BlockchainSettingsPanelProps) => (
  <PlatformPanel
    project={props.project}
    notConnected={t(
      'This build of the editor is not connected to the platform, so a token cannot be linked from here yet.',
    )}
  >
    {(platform) => <ConnectedPanel {...props} platform={platform} />}
  </PlatformPanel>
);

function ConnectedPanel({
  project,
  onChange,
  platform,
}: BlockchainSettingsPanelProps & { platform: ProjectPlatform }) {
  const { api, isShared } = platform;
  const { gameId } = getProjectGame(project);
  const { loaded, problem, load } = usePlatformGame(api, gameId);
  const actions = useActions(api, load);
  // An empty list stands in until the networks have arrived, so code below must cope with having
  // none.
  const networks = useLoaded(() => api.getNetworks(), [api]).value ?? [];
  // This is the network the platform has for the game, not the one in the project file. It is
  // undefined until the game is loaded, and launch options are then not requested.
  const networkKey = loaded?.config.network.key;
  const { value: launchOptions = null } = useLoaded(
    async () => (networkKey === 'solana' ? api.getLaunchOptions(networkKey) : null),
    [api, networkKey],
  );

  // An unlisted key falls back to the first network. With an empty list this is undefined, and the
  // wallet block gets chain id 103.
  const projectNetwork = networks.find(({ key }) => key === getProjectNetwork(project)) ?? networks[0];
  // Where others see who somebody is, games need a name beside them.
  const session = isShared && !platform.session?.nickname ? null : platform.session;

  return (
    <Stack isLoose>
      <PanelSection title={t('Your wallet')}>
        <WalletBlock {...platform} actions={actions} chainId={projectNetwork?.chainId ?? 103} />
      </PanelSection>
      <PanelSection title={t('This game on the platform')}>
        <GameBlock {...{ project, api, session, networks, loaded, problem, actions, load, onChange }} />
      </PanelSection>
      <PanelSection title={t('Token')}>
        {loaded ? (
          <TokenBlock {...{ api, session, gameId, loaded, launchOptions, actions, load }} />
        ) : (
          <Text noMargin>{t('Put the game on the platform first.')}</Text>
        )}
      </PanelSection>
      {actions.error && <ProblemNotice id="blockchain-error" problem={actions.error} />}
    </Stack>
  );
}
