/*
 * Shows either the dashboard of one game or the list of all games, depending on whether the id in
 * the navigation store matches a loaded game. Opening a game, switching its view and going back
 * only write to that store, and the section renders again from it. Both views share one object for
 * operations on games, which supplies the busy state and the message at the bottom. A hook in the
 * same file turns the arguments of a link into the same kind of store update, but waits until the
 * user is signed in and the games are loaded.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { areSocialsHidden } from '@editor/account/community/communityLinkFields';
import { useProjectFilesForGame } from '@editor/games/projectFiles';
import type { UserGames } from '@editor/games/UserGames';
import { useGamesList } from '@editor/games/useGamesList';
import { EarningsWidget } from '@editor/games-dashboard/earnings/EarningsWidget';
import { WalletWidget } from '@editor/games-dashboard/earnings/WalletWidget';
import type { GameDashboardView } from '@editor/games-dashboard/GameDashboard';
import { useGamesNavigation } from '@editor/games-dashboard/gamesNavigation';
import { GamesList } from '@editor/games-dashboard/list/GamesList';
import { useGameOperations } from '@editor/games-dashboard/useGameOperations';
import { DashboardGrid } from '@editor/games-dashboard/widgets/DashboardWidget';
import { AskAiFormsContext } from '@editor/storage/AskAiFormsContext';
import { UrgentAnnouncements } from '@editor/stores/announcements/UrgentAnnouncements';
import { type RouteArguments, RouterContext, useSectionArguments } from '@editor/workbench/RouterContext';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Suspense, useContext, useEffect } from 'react';
import type { HomeSectionProps } from '../homeTabs';
import { StartingPoints } from './StartingPoints';

/**
 * The dashboard is imported only when it is first rendered, so it has to stay inside a Suspense
 * boundary that shows a placeholder meanwhile.
 */
const GameDashboard = loadLater(
  async () => (await import('@editor/games-dashboard/GameDashboard')).GameDashboard,
);

/**
 * The wide type lets `includes` take any string from a link, while `satisfies` still has the
 * compiler check each entry against the real views. The view 'details' is left out because it is
 * what an unlisted name falls back to.
 */
const dashboardViews: readonly string[] = [
  'feedback',
  'builds',
  'analytics',
  'leaderboards',
  'multiplayer',
] satisfies GameDashboardView[];
/**
 * A missing name becomes an empty string, which isn't in the list, so the guard is false for it.
 */
const isDashboardView = (name: string | undefined): name is GameDashboardView =>
  dashboardViews.includes(name ?? '');

/** The user's games, on this computer and on the service, and the dashboard of each. */
export function CreateSection({ project, isActive }: HomeSectionProps) {
  const { games, gamesFetchingError, userGames } = useGamesList(isActive);
  const navigation = useGamesNavigation();
  const openedGameId = useStoreValue(navigation, (place) => place.openedGameId);
  const dashboardView = useStoreValue(navigation, (place) => place.dashboardView);
  const widgetToScrollTo = useStoreValue(navigation, (place) => place.widgetToScrollTo);
  const { AskAiStandAloneForm, useIsFormShown, useIsStarting } = useContext(AskAiFormsContext);
  const isAskAiShown = useIsFormShown('home-page-create-section');
  const operations = useGameOperations();
  // Either an assistant form that is starting or a running operation on a game blocks the buttons,
  // in the list as well as in the dashboard.
  const disabled = useIsStarting() || operations.isBusy;
  const files = useProjectFilesForGame();
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  const filter = useStoreValue(navigation, (place) => place.filter);
  const hidesSocials = useAuthenticatedUser(({ limits }) => areSocialsHidden(limits));
  const { onRefreshUserProfile, refresh } = useContext(AuthenticatedUserContext);
  // Others may have shared one since.
  useEffect(() => {
    // Runs when the section becomes the active one, and again if `refresh` changes identity while
    // it is active. The result isn't awaited, so rendering goes on with the projects known so far.
    if (isActive) void refresh('cloudProjects');
  }, [isActive, refresh]);
  // The games aren't asked for before it has loaded.
  const hasProfileError = useAuthenticatedUser(({ loadErrors }) => !!loadErrors.profile);
  // An error counts only while there are no games at all. If a later fetch fails with games
  // already loaded, the list stays and no notice appears.
  const isCutOff = !games && (hasProfileError || !!gamesFetchingError);
  // A failed profile has to be loaded first, since fetching the games alone would not help then.
  // Only without a profile error does the button fetch the games directly.
  const retry = () =>
    hasProfileError
      ? onRefreshUserProfile().catch((error) => console.error('Unable to load the profile:', error))
      : userGames.fetchGamesAgain();
  // Has to stay above the early return for the dashboard, because React needs the same hooks in
  // the same order on each render.
  useLinkedGame(userGames);

  // Stays undefined while the games load or when the id isn't among them, for instance after the
  // game was unregistered. The list is shown in those cases.
  const openedGame = games?.find(({ id }) => id === openedGameId);
  // Resets the view and the widget along with the id, so that the next game opens at its details
  // and not where the last one was left.
  const closeDashboard = () =>
    navigation.update({ openedGameId: null, dashboardView: 'details', widgetToScrollTo: null });
  // Built once and placed in both results below, so a message of an operation is still shown when
  // that operation closes the dashboard.
  const message = (
    <MessageSnackbar
      visible={operations.message !== null}
      message={operations.message}
      hide={operations.hideMessage}
    />
  );

  if (openedGame)
    return (
      <SectionContainer>
        <Suspense fallback={<LoadingPlaceholder />}>
          <GameDashboard
            key={openedGame.id}
            game={openedGame}
            project={project}
            currentView={dashboardView}
            setCurrentView={(view) => navigation.update({ dashboardView: view, widgetToScrollTo: null })}
            initialWidgetToScrollTo={widgetToScrollTo}
            onBack={closeDashboard}
            onGameUpdated={userGames.onGameUpdated}
            onUnregisterGame={async () => {
              // Leaves the dashboard only when unregistering reports success; otherwise the user
              // stays on the game.
              if (await operations.unregisterGame(openedGame.id)) closeDashboard();
            }}
            onDeleteCloudProject={operations.deleteCloudProject}
            disabled={disabled}
          />
        </Suspense>
        {message}
      </SectionContainer>
    );

  // Most have some, so that the widgets stay in place when the games have loaded.
  const hasProject =
    project !== null ||
    files.length > 0 ||
    !games ||
    games.some(({ savedStatus }) => savedStatus !== 'draft');
  // Example: with no open project, no files and only games whose status is 'draft', `hasProject`
  // is false. The wallet then takes the full width, the earnings are left out, and the starting
  // points appear once the cloud projects are loaded and the filter is 'active'. While `games` is
  // still null, `hasProject` is true, so the starting points can't flash up during loading.
  return (
    <SectionContainer notices={<UrgentAnnouncements />}>
      {isAskAiShown && <AskAiStandAloneForm dismissableIdentifier="home-page-create-section" />}
      {!hidesSocials && (
        <SectionRow>
          <DashboardGrid>
            {hasProject && <EarningsWidget widgetSize="twoThirds" />}
            <WalletWidget widgetSize={hasProject ? 'oneThird' : 'full'} showOneItem={hasProject} />
          </DashboardGrid>
        </SectionRow>
      )}
      <SectionRow>
        {isCutOff && (
          <NoticeMessage
            kind="warning"
            renderRightButton={() => <FlatButton label={t('Retry')} onClick={() => retry()} />}
          >
            {t("Can't load the games. Verify your internet connection or retry later.")}
          </NoticeMessage>
        )}
        <GamesList
          project={project}
          games={games}
          isCutOff={isCutOff}
          onRefreshGames={userGames.fetchGamesAgain}
          operations={operations}
          disabled={disabled}
          onOpenGameManager={({ game, widgetToScrollTo: widget = null }) =>
            navigation.update({ openedGameId: game.id, widgetToScrollTo: widget })
          }
        />
      </SectionRow>
      {!hasProject && games && cloudProjects && filter === 'active' && <StartingPoints disabled={disabled} />}
      {message}
    </SectionContainer>
  );
}

/** The links for which the user was asked to log in: once each, however often the section is shown. */
const askedLinks = new WeakSet<RouteArguments>();

/** Opens the dashboard that a link names, once it is known which games the user has. */
function useLinkedGame({ store, fetchGames }: UserGames): void {
  const { removeRouteArguments } = useContext(RouterContext);
  const link = useSectionArguments();
  const { 'game-id': gameId, 'games-dashboard-tab': view } = link;
  const { onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  const isSignedIn = useAuthenticatedUser(({ session }) => session !== null);
  // A missing session alone isn't enough, because it is also missing while the login is still
  // being restored. Only a finished login without a session means signed out.
  const isSignedOut = useAuthenticatedUser(({ session, loginState }) => !session && loginState === 'done');
  const { showAlert } = useAlertDialogs();
  const navigation = useGamesNavigation();
  // Null means not loaded yet; an empty list counts as loaded, so a link can still be answered for
  // a user without games.
  const isLoaded = useStoreValue(store, ({ games }) => games !== null);

  const openGame = useStableCallback(async () => {
    // Taking the arguments out first keeps the link from being handled again. The id and the view
    // were read during rendering, so they are still available below.
    removeRouteArguments(['game-id', 'games-dashboard-tab']);
    // Reads the store anew at each call, so that the second check sees what `fetchGames` has just
    // added.
    const isListed = () => store.getState().games?.some(({ id }) => id === gameId);
    // It may have been registered elsewhere.
    if (!isListed()) await fetchGames();
    // The view comes from the address and can be any text: 'builds' opens the builds, while 'foo'
    // or no view at all opens the details.
    if (isListed())
      navigation.update({
        openedGameId: gameId ?? null,
        dashboardView: isDashboardView(view) ? view : 'details',
        widgetToScrollTo: null,
      });
    else
      void showAlert({
        title: msg('Game not found'),
        message: msg(
          "The game you're trying to open is not registered online. Open the project file, then register it before continuing.",
        ),
      });
  });
  useEffect(() => {
    // What is about all games opens no dashboard, and must not choose the view of the next one.
    if (view && !gameId) removeRouteArguments(['games-dashboard-tab']);
  }, [view, gameId, removeRouteArguments]);
  useEffect(() => {
    // The set holds the arguments object itself, not its values, and lives outside the component.
    // Showing the section again with the same object doesn't ask twice, but a new object with the
    // same id does.
    if (!gameId || !isSignedOut || askedLinks.has(link)) return;
    askedLinks.add(link);
    onOpenLoginDialog();
  }, [link, gameId, isSignedOut, onOpenLoginDialog]);
  useEffect(() => {
    // The link waits in the arguments until all three conditions hold, so a user who logs in after
    // being asked still gets to the game.
    if (gameId && isSignedIn && isLoaded) void openGame();
  }, [gameId, isSignedIn, isLoaded, openGame]);
}
