/*
 * Lists the builds of one game, with a filter by type and a card for each build. The builds come
 * from useGameBuilds, which also follows the pending ones, while the game belongs to the owner and
 * comes back as a prop after each change. Cards make their changes through the shared update
 * function, which marks the list as busy, reports a failure and then loads the builds and the game
 * again. Without a session the list is replaced by a request to log in.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { BuildType } from '@editor/services/build';
import { type Game, gameApi } from '@editor/services/game';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Records } from '@ui/errors/RecordBoundary';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { LoadedContent } from '@ui/status/LoadedContent';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { Text } from '@ui/text/Text';
import { useCallback, useState } from 'react';
import { BuildCard, type UpdateBuilds } from './BuildCard';
import { useGameBuilds } from './useGameBuilds';

/**
 * The extra value stands beside the real build types and means no filtering.
 */
type BuildFilter = 'all-build' | BuildType;

/**
 * As a Record over the filter type, this fails to compile when a build type has no entry. The
 * order of the entries is also the order of the options in the select field.
 */
const buildFilterOptions: Record<BuildFilter, { label: MessageDescriptor; emptyMessage: MessageDescriptor }> =
  {
    'all-build': { label: msg('All builds'), emptyMessage: msg("You don't have any builds for this game.") },
    'web-build': {
      label: msg('Web builds'),
      emptyMessage: msg("You don't have any web builds for this game."),
    },
    'cordova-build': {
      label: msg('Android builds'),
      emptyMessage: msg("You don't have any Android builds for this game."),
    },
    'cordova-ios-build': {
      label: msg('iOS builds'),
      emptyMessage: msg("You don't have any iOS builds for this game."),
    },
    'electron-build': {
      label: msg('Desktop builds'),
      emptyMessage: msg("You don't have any desktop builds for this game."),
    },
  };

interface BuildsListProps {
  game: Game;
  /** The owner keeps the changed game, and passes it back. */
  onGameUpdated(game: Game): void;
}

/** The online builds that the user has made of a game: their progress, downloads and names, and which one is public. */
export function BuildsList({ game, onGameUpdated }: BuildsListProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { showAlert } = useAlertDialogs();
  const builds = useGameBuilds(game, { followsPending: true });
  const [filter, setFilter] = useState<BuildFilter>('all-build');
  // One flag for the whole list: while one card's change runs, every card is told so.
  const [isUpdating, setIsUpdating] = useState(false);
  const [isCopied, setIsCopied] = useState(false);
  // Keeps the same identity between renders, so the snackbar does not get a new hide function each
  // time the list renders.
  const hideCopied = useCallback(() => setIsCopied(false), []);

  /** The service may have done what failed: only the answer may have been lost. */
  const reload = async () => {
    // The builds are refreshed without waiting, so the game request starts at once and neither
    // holds up the other. Without a session only the builds are refreshed.
    void builds.refreshGameBuilds();
    if (session) onGameUpdated(await gameApi('GET /game/:id', { path: { id: game.id }, session }));
  };
  // Handles the failure itself, so the promise given to a card resolves after a failed change too,
  // and a card cannot tell the outcome from it. The title serves twice: its message id goes to the
  // log, the translated text to the alert.
  const update: UpdateBuilds = async (change, failureTitle) => {
    setIsUpdating(true);
    try {
      await change();
    } catch (error) {
      console.error(`${failureTitle.id}:`, error);
      // Not awaited, so the alert appears at once while the reload runs behind it. It has its own
      // catch because an error here would otherwise be an unhandled rejection.
      reload().catch((cause) => console.error('Unable to load the game again:', cause));
      await showAlert(failureAlert(failureTitle, error));
    }
    // Reached after success and after the alert of a failure, so the cards stay marked as updating
    // until the alert's promise resolves.
    setIsUpdating(false);
  };
  // Stays undefined until the builds have been loaded, which LoadedContent must be able to tell
  // from an empty array: the first is not loaded yet, the second means that no build matches the
  // filter.
  const shown = builds.gameBuilds?.filter(({ type }) => filter === 'all-build' || type === filter);

  return (
    <ColumnStack noMargin expand>
      <ResponsiveRowStack noMargin alignItems="center" justifyContent="space-between">
        <Text noMargin color="secondary">
          {t("This is the list of builds that you've done for this game.")}
          <br />
          {t(
            'Note that builds for mobile and desktop are available for 7 days, after which they are removed.',
          )}
        </Text>
        <SelectField
          value={filter}
          floatingLabelText={t('Show')}
          onChange={(_event, _index, value) => setFilter(value as BuildFilter)}
        >
          {Object.entries(buildFilterOptions).map(([value, { label }]) => (
            <SelectOption key={value} value={value} label={label} />
          ))}
        </SelectField>
      </ResponsiveRowStack>
      {session ? (
        <LoadedContent
          value={shown}
          error={builds.buildsError}
          errorText={t(
            'There was an issue getting the game builds, verify your internet connection or try again later.',
          )}
          onRetry={() => void builds.refreshGameBuilds()}
          empty={<EmptyMessage>{i18n._(buildFilterOptions[filter].emptyMessage)}</EmptyMessage>}
        >
          {(shown) => (
            <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
              <Records>
                {shown.map((build) => (
                  <BuildCard
                    key={build.id}
                    build={build}
                    game={game}
                    onGameUpdated={onGameUpdated}
                    onBuildUpdated={builds.onBuildUpdated}
                    onBuildDeleted={builds.onBuildDeleted}
                    isUpdating={isUpdating}
                    update={update}
                    onCopied={() => setIsCopied(true)}
                  />
                ))}
              </Records>
            </div>
          )}
        </LoadedContent>
      ) : (
        <EmptyMessage>{t('You need to login first to see your builds.')}</EmptyMessage>
      )}
      <MessageSnackbar visible={isCopied} message={t('Copied to clipboard!')} hide={hideCopied} />
    </ColumnStack>
  );
}
