/*
 * Merges registered games, project files and the open project into items, then shows them as cards
 * with search, filter, order and paging. Data flows through memoized steps: the open project is
 * described, active and deleted items are built, one of the two sets is chosen, and it is searched
 * or else sorted and cut to a page. The filter, page and search text live in the navigation store,
 * so they outlast this component, while the order is a saved preference. A null set means still
 * loading and shows placeholders; an empty one means there is nothing to list.
 */
import type { Project } from '@core/library';
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { isAiHidden } from '@editor/account/isAiHidden';
import { toggleCreatorPanel } from '@editor/commands/creatorPanel';
import { useLastModifiedInfoByProjectId, useProjectFilesForGame } from '@editor/games/projectFiles';
import type { Game } from '@editor/services/game';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import Skeleton from '@mui/material/Skeleton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import { Records } from '@ui/errors/RecordBoundary';
import { AddIcon, ReloadIcon } from '@ui/icons/icons';
import { SearchBar } from '@ui/search/SearchBar';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useMemo, useState } from 'react';
import { CloudListFailure } from '../CloudListFailure';
import { EmptyListNotice } from '../EmptyListNotice';
import { useGamesNavigation } from '../gamesNavigation';
import { Pager } from '../Pager';
import { countPages, getPage } from '../pages';
import { gamesDashboardPreferences } from '../preferences';
import type { GameOperations } from '../useGameOperations';
import {
  type GameDashboardItem,
  getActiveItems,
  getDeletedItems,
  isOpenedProject,
  type OpenedProject,
  searchItems,
  sortActiveItems,
} from './dashboardItems';
import { GameDashboardCard, type OpenGameManager } from './GameDashboardCard';
import { GamesListFilterMenu } from './GamesListFilterMenu';
import { useIsCloudOutOfReach } from './useIsCloudOutOfReach';

/**
 * Also the number of placeholder rows shown while loading.
 */
const pageLength = 10;
/**
 * Keeps the refresh button disabled for a while after a refresh has finished, which limits how
 * often it can be repeated.
 */
const refreshPauseMs = 2000;

interface GamesListProps {
  project: Project | null;
  /** Null while they load. */
  games: readonly Game[] | null;
  /** The games can't be loaded. The projects are shown without them. */
  isCutOff: boolean;
  onRefreshGames(): Promise<void>;
  operations: GameOperations;
  disabled: boolean;
  onOpenGameManager: OpenGameManager;
}

/** All that the user works on: registered games, projects, and what was deleted from the cloud. */
export function GamesList(props: GamesListProps) {
  const { project, games, isCutOff, disabled } = props;
  const navigation = useGamesNavigation();
  const place = useStoreValue(navigation, (state) => state);
  const { set } = usePreferences();
  const order = usePreference(gamesDashboardPreferences.gamesDashboardOrderBy);
  const files = useProjectFilesForGame();
  const lastModifiedInfos = useLastModifiedInfoByProjectId();
  const cloudProjects = useAuthenticatedUser((user) => user.cloudProjects);
  const isWithoutAi = useAuthenticatedUser(isAiHidden);
  // Until then, games of the cloud would look as if they had no project.
  const areProjectsKnown = useAuthenticatedUser(
    (user) => !!user.cloudProjects || !!user.loadErrors.cloudProjects || !hasService('project'),
  );
  const isCloudOutOfReach = useIsCloudOutOfReach();
  const { fileMetadata, storageProvider, canOpen } = useProjectFileState();
  const { onOpenNewProjectSetupDialog, onChooseProject } = useProjectFiles();
  const { isMobile } = useWindowSize();

  // The identifier and name are read on each render and serve as memo dependencies in place of the
  // project, so a rename inside the same project object still yields a new description.
  const gameId = project?.getProjectUuid();
  const projectName = project?.getName() ?? '';
  const opened = useMemo(
    (): OpenedProject | null =>
      gameId
        ? { gameId, name: projectName, fileMetadata, storageProviderName: storageProvider.internalName }
        : null,
    [gameId, projectName, fileMetadata, storageProvider],
  );
  // Null until both games and projects are known. When cut off it doesn't wait for either: the
  // items are built from the files and the open project alone, with an empty list of games.
  const active = useMemo(() => {
    if (isCutOff) return getActiveItems([], files, opened);
    return games && areProjectsKnown ? getActiveItems(games, files, opened) : null;
  }, [games, isCutOff, areProjectsKnown, files, opened]);
  // A list that hasn't loaded counts as empty here, so this alone can't tell a failure from having
  // no deleted projects. The notice at the bottom checks isCloudOutOfReach for that.
  const deleted = useMemo(() => getDeletedItems(cloudProjects ?? []), [cloudProjects]);
  const isShowingDeleted = place.filter === 'deleted';
  const items = isShowingDeleted ? deleted : active;
  const pageCount = countPages(items ?? [], pageLength);
  // The stored page can exceed the count after deletions or a refresh: if it is 3 and only 2 pages
  // remain, page 2 is shown. The store itself is left alone.
  const page = Math.min(place.page, pageCount);
  // Text made only of spaces isn't a search, so paging and order stay in force.
  const isSearching = place.searchText.trim() !== '';
  // A search covers the whole chosen set and shows its matches without paging or the preferred
  // order. Otherwise the sort must come before the cut, or each page would be ordered only within
  // itself. Deleted items keep the order in which getDeletedItems returned them.
  const shown = useMemo((): GameDashboardItem[] | null => {
    if (!items) return null;
    if (isSearching) return searchItems(items, place.searchText);
    return getPage(isShowingDeleted ? items : sortActiveItems(items, order, opened), page, pageLength);
  }, [items, isSearching, place.searchText, isShowingDeleted, order, opened, page]);

  // A new filter or order changes which items fall on which page, so both go back to the first.
  const filterMenu = (
    <GamesListFilterMenu
      filter={place.filter}
      onFilterChange={(filter) => navigation.update({ filter, page: 1 })}
      orderBy={order}
      onOrderByChange={(value) => {
        set(gamesDashboardPreferences.gamesDashboardOrderBy, value);
        navigation.update({ page: 1 });
      }}
    />
  );
  // Disabled during a search, whose results aren't split into pages.
  const paging = (
    <Pager
      page={page}
      pageCount={pageCount}
      disabled={isSearching}
      onChange={(changed) => navigation.update({ page: changed })}
    />
  );
  // The page isn't reset by typing, so clearing the search leads back to the page the user was on.
  const search = (
    <SearchBar
      value={place.searchText}
      placeholder={msg('Search by name')}
      onChange={(searchText) => navigation.update({ searchText })}
    />
  );

  // The bar with filter, search and pages is hidden while there is nothing to list, except in the
  // deleted view: it holds the only way back to the active projects.
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <Text size="section-title">{t('Games')}</Text>
        <RefreshButton isLoading={!items} onRefreshGames={props.onRefreshGames} />
        <div style={{ flex: 1 }} />
        {canOpen && !isMobile && isDesktop && (
          <>
            {!isWithoutAi && (
              <TextButton
                id="create-game-with-ai"
                label={t('Connect your AI')}
                disabled={disabled}
                onClick={() => toggleCreatorPanel()}
              />
            )}
            <TextButton label={t('Open a project')} disabled={disabled} onClick={onChooseProject} />
          </>
        )}
        <RaisedButton
          primary
          id="home-create-project-button"
          icon={<AddIcon fontSize="small" />}
          label={isMobile ? t('Create') : t('Create new game')}
          disabled={disabled}
          onClick={onOpenNewProjectSetupDialog}
        />
      </div>
      {(!!active?.length || deleted.length > 0 || isShowingDeleted) &&
        (isMobile ? (
          <>
            {search}
            <div style={{ display: 'flex', justifyContent: 'space-between' }}>
              {filterMenu}
              {paging}
            </div>
          </>
        ) : (
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            {filterMenu}
            {search}
            {paging}
          </div>
        ))}
      {!shown &&
        Array.from({ length: pageLength }, (_, index) => index).map((row) => (
          <Skeleton key={row} variant="rectangular" height={138} style={{ borderRadius: 8 }} />
        ))}
      <Records>
        {shown?.map((item) => (
          <GameDashboardCard
            key={getKey(item)}
            item={item}
            isCurrentProjectOpened={isOpenedProject(item, opened)}
            isCutOff={isCutOff}
            lastModifiedInfos={lastModifiedInfos}
            operations={props.operations}
            disabled={disabled}
            onOpenGameManager={props.onOpenGameManager}
          />
        ))}
      </Records>
      {shown?.length === 0 && isSearching && (
        <EmptyListNotice>{t('No game matching your search.')}</EmptyListNotice>
      )}
      {shown?.length === 0 &&
        !isSearching &&
        isShowingDeleted &&
        (isCloudOutOfReach ? (
          <CloudListFailure />
        ) : (
          <EmptyListNotice>{t("You don't have any deleted projects.")}</EmptyListNotice>
        ))}
    </div>
  );
}

/**
 * The game's id comes first, so a card keeps its identity and state when the game's files change.
 * Items without a game fall back to the deleted project's id, then to the identifier of the first
 * file.
 */
const getKey = ({ game, projectFiles, deletedCloudProject }: GameDashboardItem): string =>
  game?.id ?? deletedCloudProject?.id ?? projectFiles?.[0]?.fileMetadata.fileIdentifier ?? '';

/**
 * Reloads cloud projects and games together, since the items are built from both.
 */
function RefreshButton({
  isLoading,
  onRefreshGames,
}: { isLoading: boolean } & Pick<GamesListProps, 'onRefreshGames'>) {
  const user = useContext(AuthenticatedUserContext);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    setIsRefreshing(true);
    // Waits for the slower of the two before the pause starts, so the button stays disabled during
    // the whole reload.
    await Promise.all([user.refresh('cloudProjects'), onRefreshGames()]);
    // Not awaited: the button is enabled again two seconds after both reloads are done.
    setTimeout(() => setIsRefreshing(false), refreshPauseMs);
  };
  return (
    <IconButton
      size="small"
      color="default"
      tooltip={msg('Refresh games')}
      disabled={isRefreshing || isLoading}
      onClick={() => refresh()}
    >
      <ReloadIcon fontSize="small" />
    </IconButton>
  );
}
