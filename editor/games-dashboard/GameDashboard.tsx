import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { BuildsList } from '@editor/export/online/BuildsList';
import { getGameUrl } from '@editor/games/gameInfo';
import { LeaderboardAdminForGame } from '@editor/games/leaderboards/LeaderboardAdmin';
import { useUserGames } from '@editor/games/UserGames';
import type { Game, GameChanges } from '@editor/services/game';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TextButton } from '@ui/buttons/TextButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { RecordBoundary } from '@ui/errors/RecordBoundary';
import { BackIcon } from '@ui/icons/icons';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { type ComponentType, useEffect, useRef, useState } from 'react';
import { GameAnalytics } from './analytics/GameAnalytics';
import { GameDetailsDialog } from './details/GameDetailsDialog';
import { findWebBuild } from './details/gameDetails';
import { GameFeedback } from './feedback/GameFeedback';
import { ProjectsWidget } from './files/ProjectsWidget';
import { useGameData } from './GameData';
import { GameHeader } from './GameHeader';
import { LobbyConfigurationEditor } from './lobbies/LobbyConfigurationEditor';
import { AnalyticsWidget } from './widgets/AnalyticsWidget';
import { DashboardGrid } from './widgets/DashboardWidget';
import { ExportsWidget } from './widgets/ExportsWidget';
import { FeedbackWidget } from './widgets/FeedbackWidget';
import { PlayerServicesWidget } from './widgets/PlayerServicesWidget';

export type GameDashboardView =
  'details' | 'feedback' | 'builds' | 'analytics' | 'leaderboards' | 'multiplayer';

interface GameDashboardProps {
  game: Game;
  /** The open one, which may be another game. */
  project: Project | null;
  currentView: GameDashboardView;
  setCurrentView(view: GameDashboardView): void;
  /** By its name. */
  initialWidgetToScrollTo: string | null;
  onBack(): void;
  onGameUpdated(game: Game): void;
  /** These ask first, and report what failed. */
  onUnregisterGame(): Promise<void>;
  onDeleteCloudProject(file: FileMetadataAndStorageProviderName): Promise<void>;
  disabled: boolean;
}

const views: Record<GameDashboardView, ComponentType<GameDashboardProps>> = {
  details: GameOverview,
  feedback: GameFeedback,
  builds: BuildsList,
  analytics: GameAnalytics,
  leaderboards: ({ game, project }) => (
    <LeaderboardAdminForGame
      gameId={game.id}
      project={project?.getProjectUuid() === game.id ? project : null}
    />
  ),
  multiplayer: LobbyConfigurationEditor,
};

/** All about one registered game. */
export function GameDashboard(props: GameDashboardProps) {
  const { game, currentView, setCurrentView } = props;
  const { load } = useGameData(game.id);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const isShowingDetails = currentView === 'details';
  useEffect(() => {
    if (isShowingDetails && userId) void load();
  }, [load, userId, isShowingDetails]);

  const View = views[currentView];
  return (
    <>
      <div style={{ marginBottom: 8 }}>
        <TextButton
          edge="start"
          icon={<BackIcon fontSize="small" />}
          label={isShowingDetails ? t('Back') : t('Back to {0}', { 0: game.gameName })}
          onClick={isShowingDetails ? props.onBack : () => setCurrentView('details')}
        />
      </div>
      <RecordBoundary>
        <View {...props} />
      </RecordBoundary>
    </>
  );
}

function GameOverview(props: GameDashboardProps) {
  const { game, setCurrentView, onGameUpdated, initialWidgetToScrollTo } = props;
  const { store, load, reloadDetails } = useGameData(game.id);
  const { feedbacks, builds, gameMetrics, leaderboards, publicGame, loadErrors } = useStoreValue(
    store,
    (state) => state,
  );
  const hasFailed = Object.values(loadErrors).some((error) => error);
  const profile = useAuthenticatedUser((user) => user.profile);
  const userGames = useUserGames();
  const { showAlert } = useAlertDialogs();
  const [isEditing, setEditing] = useState(false);
  const edit = async () => {
    if (isEditing) return;
    setEditing(true);
    await reloadDetails(onGameUpdated);
    if (store.getState().publicGame) return;
    setEditing(false);
    await showAlert({
      title: msg('Unable to load the details of the game'),
      message: msg('Verify your internet connection or try again later.'),
    });
  };
  const grid = useRef<HTMLDivElement>(null);
  // The widgets above it grow when they have loaded.
  const isLoaded = hasFailed || !!(gameMetrics && feedbacks && builds && leaderboards);
  useEffect(() => {
    if (initialWidgetToScrollTo && isLoaded)
      grid.current
        ?.querySelector(`[data-widget-name="${CSS.escape(initialWidgetToScrollTo)}"]`)
        ?.scrollIntoView({ behavior: 'smooth', block: 'start' });
  }, [initialWidgetToScrollTo, isLoaded]);

  const showUpdatedGame = (updated: Game) => {
    onGameUpdated(updated);
    void load('publicGame');
  };
  const updateGame = async (changes: GameChanges) => {
    try {
      await userGames.update(game.id, changes);
      void load('publicGame');
    } catch (error) {
      console.error('Unable to update the game:', error);
      await showAlert(failureAlert(msg('Unable to update the game'), error));
    }
  };
  const gameUrl = game.publicWebBuildId ? getGameUrl(game) : null;
  const webBuild = findWebBuild(builds);

  return (
    <>
      <GameHeader
        game={game}
        gameUrl={gameUrl}
        isLoadingDetails={isEditing && !publicGame}
        onEditGame={() => void edit()}
        onPublishOnGamesWebsite={webBuild ? () => void updateGame({ publicWebBuildId: webBuild.id }) : null}
      />
      {hasFailed && (
        <div style={{ marginBottom: 16 }}>
          <NoticeMessage
            kind="warning"
            renderRightButton={() => <FlatButton label={t('Retry')} onClick={() => load()} />}
          >
            {t('Not everything about this game could be loaded. Verify your internet connection.')}
          </NoticeMessage>
        </div>
      )}
      <DashboardGrid ref={grid}>
        <AnalyticsWidget
          game={game}
          gameMetrics={gameMetrics}
          hasFailed={!!loadErrors.gameMetrics}
          gameUrl={gameUrl}
          onSeeAll={() => setCurrentView('analytics')}
        />
        <FeedbackWidget
          game={game}
          feedbacks={feedbacks}
          hasFailed={!!loadErrors.feedbacks}
          gameUrl={gameUrl}
          onUpdateGame={(changes) => void updateGame(changes)}
          onSeeAll={() => setCurrentView('feedback')}
        />
        <PlayerServicesWidget
          leaderboards={leaderboards}
          onSeeAllLeaderboards={() => setCurrentView('leaderboards')}
          onSeeLobbyConfiguration={() => setCurrentView('multiplayer')}
        />
        <ProjectsWidget
          gameId={game.id}
          disabled={props.disabled}
          onDeleteCloudProject={props.onDeleteCloudProject}
        />
        <ExportsWidget
          builds={builds}
          hasFailed={!!loadErrors.builds}
          onSeeAllBuilds={() => setCurrentView('builds')}
        />
      </DashboardGrid>
      {isEditing && publicGame && profile && (
        <GameDetailsDialog
          {...props}
          publicGame={publicGame}
          profile={profile}
          builds={builds}
          onGameUpdated={showUpdatedGame}
          onClose={() => setEditing(false)}
        />
      )}
    </>
  );
}
