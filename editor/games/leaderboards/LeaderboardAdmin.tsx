import type { Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { LeaderboardEntry } from '@editor/services/play';
import { useInterval } from '@foundation/hooks/useInterval';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { RecordBoundary } from '@ui/errors/RecordBoundary';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { Toggle } from '@ui/fields/Toggle';
import { AddIcon, ReloadIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Row } from '@ui/layout/Row';
import { RowStack } from '@ui/layout/RowStack';
import { isRendered } from '@ui/pointing/findRendered';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { GameRegistrationPrompt } from '../GameRegistrationPrompt';
import { LeaderboardDetails } from './LeaderboardDetails';
import { LeaderboardEntriesTable } from './LeaderboardEntriesTable';
import { LeaderboardProvider, useGameLeaderboards } from './LeaderboardProvider';
import { type LeaderboardRequests, useLeaderboardRequests } from './useLeaderboardRequests';

/** While the service resets a leaderboard. */
const resetPollingInterval = 5000;

export interface LeaderboardAdminProps {
  /** The open project, if the game is its game. */
  project: Project | null;
  leaderboardIdToSelectAtOpening?: string;
  /** Whether a change is being saved. */
  onLoading?(isLoading: boolean): void;
}

/** Manages the leaderboards of the game that the `LeaderboardProvider` around it is about. */
export function LeaderboardAdmin({
  project,
  leaderboardIdToSelectAtOpening: initialId,
  onLoading,
}: LeaderboardAdminProps) {
  const model = useGameLeaderboards();
  const isOnline = useOnlineStatus();
  const isSignedIn = useAuthenticatedUser(({ session }) => !!session);
  const leaderboards = useStoreValue(model, (state) => state.leaderboards);
  const requests = useLeaderboardRequests(onLoading);
  const [isUnregistered, setIsUnregistered] = useState(false);
  const { failure } = requests;

  const list = useStableCallback(async () => {
    setIsUnregistered(false);
    await requests.run('leaderboardsFetching', () =>
      model.listLeaderboards().catch((error) => {
        if (extractWebApiError(error)?.status !== 404) throw error;
        setIsUnregistered(true);
      }),
    );
  });
  useEffect(() => {
    if (initialId) model.selectLeaderboard(initialId);
    const isSelected = model.getState().currentLeaderboard?.id === initialId;
    // A list that arrives late must not take the user to another leaderboard.
    void list().then(() => initialId && !isSelected && model.selectLeaderboard(initialId));
  }, [list, model, initialId]);

  if (!isOnline)
    return (
      <CenteredEmptyMessage>
        {t("An internet connection is required to administrate your game's leaderboards.")}
      </CenteredEmptyMessage>
    );
  if (isUnregistered || !isSignedIn)
    return <GameRegistrationPrompt project={project} onGameRegistered={() => void list()} />;
  if (failure?.action === 'leaderboardsFetching')
    return <RetryPlaceholder onRetry={() => void list()}>{failure.message}</RetryPlaceholder>;
  if (!leaderboards) return <LoadingPlaceholder />;
  return <Panel requests={requests} />;
}

/** For a screen about a game that isn't open. */
export const LeaderboardAdminForGame = ({ gameId, ...props }: LeaderboardAdminProps & { gameId: string }) => (
  <LeaderboardProvider gameId={gameId}>
    <LeaderboardAdmin key={gameId} {...props} />
  </LeaderboardProvider>
);

function Panel({ requests }: { requests: LeaderboardRequests }) {
  const model = useGameLeaderboards();
  const leaderboards = useStoreValue(model, (state) => state.leaderboards) ?? [];
  const current = useStoreValue(model, (state) => state.currentLeaderboard);
  const maximumCount = useAuthenticatedUser(
    ({ limits }) => limits?.capabilities.leaderboards?.maximumCountPerGame ?? 0,
  );
  const [renaming, setRenaming] = useState<{ id: string; name: string } | null>(null);
  const newName = renaming && renaming.id === current?.id ? renaming.name : null;
  const [isLimitReached, setIsLimitReached] = useState(false);
  const { isPending, failure, run } = requests;

  const chooser = useRef<HTMLDivElement>(null);
  const isResetting = leaderboards.some(({ resetLaunchedAt }) => resetLaunchedAt);
  useInterval(
    () => {
      // The panel may be in a tab of the editor that isn't shown.
      if (chooser.current && isRendered(chooser.current))
        model.listLeaderboards().catch((error) => console.error('Unable to follow the reset:', error));
    },
    isResetting ? resetPollingInterval : null,
  );

  const create = () => {
    const count = leaderboards.filter(({ deletedAt }) => !deletedAt).length;
    const isFull = maximumCount > 0 && count >= maximumCount;
    setIsLimitReached(isFull);
    if (!isFull)
      void run('leaderboardCreation', () =>
        model.createLeaderboard({ name: t('New leaderboard'), sort: 'ASC' }),
      );
  };

  const notices: ReactNode = (
    <>
      <NoticeMessage kind="info">
        {t('Games cannot send scores yet. What you prepare here stays until an extension does that.')}
      </NoticeMessage>
      {isLimitReached && <LeaderboardLimitReachedMessage maximumCount={maximumCount} />}
      {failure?.action === 'leaderboardCreation' && (
        <NoticeMessage kind="error">{failure.message}</NoticeMessage>
      )}
    </>
  );

  if (leaderboards.length === 0)
    return (
      <ColumnStack expand>
        {notices}
        <EmptyStatePlaceholder
          title={t("Create your game's first leaderboard")}
          description={t('Leaderboards help retain your players')}
          actionLabel={t('Create a leaderboard')}
          actionButtonId="add-new-leaderboard-button"
          onAction={create}
          isLoading={isPending}
        />
      </ColumnStack>
    );
  return (
    <ColumnStack id="leaderboard-administration-panel" noMargin expand>
      {notices}
      <ResponsiveRowStack noMargin alignItems="flex-start" useLargeSpacer>
        <div ref={chooser} style={{ flex: 1, minWidth: 0 }}>
          <RowStack noMargin alignItems="center">
            <SelectField
              fullWidth
              floatingLabelText={t('Leaderboard name')}
              value={current?.id ?? ''}
              onChange={(_event, _index, id) => {
                setRenaming(null);
                model.selectLeaderboard(id);
              }}
            >
              {leaderboards.map(({ id, name, primary }) => (
                <SelectOption
                  key={id}
                  value={id}
                  label={primary ? t('{0} (default)', { 0: name }) : name}
                  shouldNotTranslate
                />
              ))}
            </SelectField>
            <IconButton
              tooltip={msg('Create a leaderboard')}
              disabled={isPending || newName !== null}
              onClick={create}
            >
              <AddIcon />
            </IconButton>
          </RowStack>
          {current && (
            <RecordBoundary>
              <LeaderboardDetails
                leaderboard={current}
                requests={requests}
                newName={newName}
                onChangeNewName={(name) => setRenaming(name === null ? null : { id: current.id, name })}
              />
            </RecordBoundary>
          )}
        </div>
        <div style={{ flex: 2, minWidth: 0 }}>
          <RecordBoundary>
            <Entries requests={requests} isBusy={isPending || newName !== null} />
          </RecordBoundary>
        </div>
      </ResponsiveRowStack>
    </ColumnStack>
  );
}

const LeaderboardLimitReachedMessage = ({ maximumCount }: { maximumCount: number }) => (
  <NoticeMessage kind="warning">
    <Text noMargin>
      {t("You've reached your maximum of {0} leaderboards for your game", { 0: maximumCount })}
    </Text>
    <Text noMargin color="secondary">
      {t('To keep using Varnoth leaderboards, consider deleting old, unused leaderboards.')}
    </Text>
  </NoticeMessage>
);

/** What players have sent to the current leaderboard. */
function Entries({ requests, isBusy }: { requests: LeaderboardRequests; isBusy: boolean }) {
  const model = useGameLeaderboards();
  const { currentLeaderboard, displayOnlyBestEntry, entries, haveEntriesFailed, pageIndex, pageUris } =
    useStoreValue(model, (state) => state);
  const { showConfirmation } = useAlertDialogs();
  const { failure, run } = requests;
  const id = currentLeaderboard?.id;
  const sort = currentLeaderboard?.sort;
  const isResetting = !!currentLeaderboard?.resetLaunchedAt;

  useEffect(() => {
    if (id) void model.reloadEntries();
  }, [model, id, sort, displayOnlyBestEntry, isResetting]);

  const goTo = (page: number) => () => void model.fetchLeaderboardEntries(page);
  const askToDelete = async ({ id: entryId, playerName, score }: LeaderboardEntry) => {
    const isConfirmed = await showConfirmation({
      title: msg('Delete score {0} from {1}', { 0: score, 1: playerName }),
      message: msg("Are you sure you want to delete this entry? This can't be undone."),
      confirmButtonLabel: msg('Delete Entry'),
      level: 'warning',
    });
    if (id && isConfirmed)
      await run('entryDeletion', () => model.deleteLeaderboardEntry(id, entryId), entryId);
  };

  return (
    <Column noMargin>
      <Row alignItems="center" justifyContent="space-between">
        <div
          title={t(
            'When checked, will only display the best score of each player (only for the display below).',
          )}
        >
          <Toggle
            label={t('Player best entry')}
            labelPosition="right"
            toggled={displayOnlyBestEntry}
            onToggle={(_event, isToggled) => model.setDisplayOnlyBestEntry(isToggled)}
          />
        </div>
        <FlatButton
          label={t('Refresh')}
          leftIcon={<ReloadIcon fontSize="small" />}
          disabled={isBusy}
          onClick={() => model.reloadEntries()}
        />
      </Row>
      {haveEntriesFailed ? (
        <RetryPlaceholder onRetry={goTo(pageIndex)}>
          {t('An error occurred when fetching the entries of the leaderboard, please try again.')}
        </RetryPlaceholder>
      ) : (
        <LeaderboardEntriesTable
          entries={entries}
          customizationSettings={currentLeaderboard?.customizationSettings ?? null}
          onDeleteEntry={(entry) => void askToDelete(entry)}
          isLoading={isBusy}
          erroredEntry={failure?.entryId ? { entryId: failure.entryId, message: failure.message } : undefined}
          navigation={{
            goToFirstPage: pageIndex > 0 ? goTo(0) : null,
            goToPreviousPage: pageIndex > 0 ? goTo(pageIndex - 1) : null,
            goToNextPage: pageUris[pageIndex + 1] ? goTo(pageIndex + 1) : null,
          }}
        />
      )}
    </Column>
  );
}
