/*
 * Shows the economy settings of a project's game behind a series of gates: a platform, a game id
 * of that platform, a session, and a session wallet that is the game's creator. When all of them
 * hold, one load reads the economy, the reward pool and the chain configuration together, and the
 * result is packed into one `game` object for the sections. Sections reach the platform through
 * `game.call`, which supplies the token, and change things through `game.save`, which also reads
 * everything again. Failed loads and ended sessions write to the one error text held by
 * `useActions`.
 */
import type { Project } from '@core/library';
import type { RewardPool } from '@editor/platform/economyRecords';
import { isSessionEnded, type PlatformApiClient } from '@editor/platform/PlatformApiClient';
import { isPlatformGameId, shortenAddress } from '@editor/platform/platformNames';
import { getProjectGame } from '@editor/platform/projectGame';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useCallback, useMemo } from 'react';
import { EconomyAirdropsSection } from './airdrops/EconomyAirdropsSection';
import { EconomyDailyQuestsLeaderboardsSection } from './blocks/EconomyDailyQuestsLeaderboardsSection';
import { ValuesAndRewards } from './blocks/ValuesAndRewards';
import type { CreatorEconomy } from './CreatorEconomy';
import { getEconomyAssets } from './economyTexts';
import { PanelSection, Stack } from './PanelSection';
import { PanelSignIn, PlatformPanel } from './PlatformPanel';
import { ProblemNotice } from './ProblemNotice';
import { RewardPoolCard } from './pool/RewardPoolCard';
import { describeFailure, useActions } from './useActions';
import { type ProjectPlatform, signInToPlatform, usePlatformGame } from './useProjectPlatform';

/** What players earn, spend and can take out of the game. All of it is on the games platform, not in the project. */
export function GameEconomyPanel({ project }: { project: Project }) {
  const { gameId } = getProjectGame(project);
  return (
    <PlatformPanel
      project={project}
      notConnected={t(
        'This build of the editor is not connected to the platform, so the economy cannot be set up from here yet.',
      )}
    >
      {(platform) =>
        isPlatformGameId(gameId) ? (
          <ConnectedPanel {...platform} gameId={gameId} />
        ) : (
          <NoticeMessage kind="info">
            <span id="economy-no-game">
              {t(
                'The economy of a game lives on the platform. Put this game on the platform first: open the tab "Blockchain" and press "Put this game on the platform".',
              )}
            </span>
          </NoticeMessage>
        )
      }
    </PlatformPanel>
  );
}

/** The pool appears by itself once the network has settled its creation. */
async function readPool(api: PlatformApiClient, token: string, gameId: string): Promise<RewardPool | null> {
  // A failed read becomes null here, so a pool that can't be read doesn't make the `Promise.all`
  // of the caller fail and the rest of the economy still appears.
  const read = () => api.getPool(token, gameId).catch(() => null);
  const pool = await read();
  // Confirming is asked for only when the pool has `contractsOnNetwork` but no address yet. A
  // missing pool, or one that has its address, is returned as it was read.
  if (!pool?.contractsOnNetwork || pool.address) return pool;
  const confirmed = await api.confirmPoolCreate(token, gameId).catch(() => null);
  // Only the status 'ready' leads to a second read. After any other status, or a failed
  // confirmation, the first pool is returned and the next reload asks again.
  return confirmed?.status === 'ready' ? read() : pool;
}

function ConnectedPanel({ api, session, isShared, gameId }: ProjectPlatform & { gameId: string }) {
  const actions = useActions(api);
  const { busy, error, setError, run } = actions;
  const { loaded, problem, load } = usePlatformGame(api, gameId);

  // False while the game is still loading, because `loaded` is then empty and its creator can't
  // match the wallet.
  const isCreator = session !== null && loaded?.game.creator === session.wallet;
  // The token doubles as the permission of this component. For a wallet other than the creator's
  // it is null, so the load below reads nothing, `call` refuses and `game` stays null.
  const token = isCreator ? session.token : null;

  // What was read belongs to whoever is signed in.
  const { value: read, refresh } = useLoaded(
    async (signal) => {
      if (!token) return null;
      try {
        // The economy and the chain configuration are required: if either fails, the whole load
        // fails. `readPool` gives null instead of failing.
        const [economy, pool, config] = await Promise.all([
          api.getEconomy(token, gameId),
          readPool(api, token, gameId),
          api.getChainConfig(gameId),
        ]);
        // An aborted load leaves the shared error alone, here and in the catch below, so a late
        // answer can't wipe or replace a message that belongs to a newer load.
        if (!signal.aborted) setError('');
        // Lists that are left out of the answer become empty ones, so sections can filter and map
        // them without checking first.
        const { quests = [], leaderboards = [] } = economy;
        return { economy: { ...economy, quests, leaderboards }, pool, config };
      } catch (failure) {
        if (!signal.aborted) setError(describeFailure(failure, session));
        throw failure;
      }
    },
    [api, gameId, token, session, setError],
  );
  // Resolves with the pool just read, so a caller can look at it without waiting for a render.
  // Null when there is no pool or nothing was read.
  const reload = useCallback(async () => (await refresh())?.pool ?? null, [refresh]);

  // Its identity changes with the session and the token. EconomyAirdropsSection has it among the
  // dependencies of its own load for that reason.
  const call = useCallback(
    async <Answer,>(request: (token: string) => Promise<Answer>): Promise<Answer> => {
      if (!token) throw new Error(t('Sign in first.'));
      try {
        return await request(token);
      } catch (failure) {
        // Other failures are passed on unchanged, because `giveAirdrop` looks at the class and
        // status of the error to tell a refusal from a lost answer.
        if (!isSessionEnded(failure)) throw failure;
        const text = describeFailure(failure, session);
        setError(text);
        throw new Error(text);
      }
    },
    [session, token, setError],
  );

  // Exists only when token, session, loaded game and read data are all there, so the sections
  // never have to check for a missing part.
  const game = useMemo<CreatorEconomy | null>(
    () =>
      token && session && loaded && read
        ? {
            api,
            gameId,
            session,
            ...read,
            withdrawable: read.economy.values.filter(({ claimable }) => claimable),
            assets: getEconomyAssets(read.config),
            isBusy: busy !== null,
            reload,
            call,
            // The reload is awaited, so a successful save settles only after the economy has been
            // read again.
            async save(request) {
              await reloadIfFailed(call(request), reload);
              await reload();
            },
          }
        : null,
    [api, gameId, token, session, loaded, read, busy, reload, call],
  );

  return (
    <Stack isLoose>
      <Text noMargin>
        {t(
          'What players earn, spend and can take out of your game. It is kept on the platform, not in the game: a game only says what happened, and the amounts and limits you set here decide what that gives.',
        )}
      </Text>
      {problem && <ProblemNotice kind="warning" problem={problem} onRetry={() => void load()} />}
      {!session && (
        <PanelSignIn
          id="economy-sign-in"
          isShared={isShared}
          busy={busy}
          onSignIn={() =>
            void run('sign-in', () => signInToPlatform(api, loaded?.config.network.chainId ?? 103))
          }
        />
      )}
      {session && loaded && !isCreator && (
        <NoticeMessage kind="warning">
          <span id="economy-not-owner">
            {t(
              'This game was put on the platform by another wallet ({creator}). Only that wallet can change its economy.',
              { creator: shortenAddress(loaded.game.creator) },
            )}
          </span>
        </NoticeMessage>
      )}
      {game && (
        <>
          <ValuesAndRewards game={game} actions={actions} />
          <EconomyDailyQuestsLeaderboardsSection game={game} />
          <PanelSection title={t('Reward pool')}>
            <RewardPoolCard game={game} />
          </PanelSection>
          <EconomyAirdropsSection game={game} />
        </>
      )}
      {error && (
        <ProblemNotice
          id="economy-error"
          problem={error}
          // What was read is still there.
          onRetry={token && !read ? () => void reload() : undefined}
        />
      )}
    </Stack>
  );
}
