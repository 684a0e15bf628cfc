/*
 * Loads a game's feedback and builds, then shows the comments filtered, cut into pages and grouped
 * under headings. `GameFeedback` waits for the comments alone; `FeedbackList` holds the filter,
 * grouping and page, and derives everything else from them on each render. The order is fixed:
 * filter first, then count and cut pages, then group what is on the page. Both the pager and the
 * menu sit beside the first group and change that state through callbacks. Marking comments as
 * read goes to the service, after which the feedback is loaded again instead of being edited here.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Build } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { type GameComment, playApi } from '@editor/services/play';
import { msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { useStoreValue } from '@foundation/Store';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { MoreIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { CircularProgress } from '@ui/status/CircularProgress';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { useGameData } from '../GameData';
import { Pager } from '../Pager';
import { countPages, getPage } from '../pages';
import {
  type CommentFilter,
  filterComments,
  findBuild,
  type Grouping,
  gamePage,
  getAverageRatingRows,
  getBuildLabel,
  groupComments,
} from './comments';
import { FeedbackCard } from './FeedbackCard';
import { FeedbackRatings } from './FeedbackRatingBar';

/**
 * Counted in comments, not in groups. A month with 30 comments therefore spans at least two pages,
 * with a heading on each.
 */
const pageLength = 20;

/** All that players say about a game. */
export function GameFeedback({ game }: { game: Game }) {
  // Only missing or failed feedback holds back the list. Without `builds` it still appears: the
  // select of exports is left out, and exports are named by their shortened ids.
  const { store, load } = useGameData(game.id);
  const { feedbacks, builds, loadErrors } = useStoreValue(store, (state) => state);
  const loadFeedback = () => void load('feedbacks', 'builds');
  // Loads when the component mounts, and again if `load` becomes another function.
  useEffect(() => void load('feedbacks', 'builds'), [load]);
  return (
    <LoadedContent
      value={feedbacks}
      error={loadErrors.feedbacks}
      errorText={t('An error occurred while retrieving feedbacks for this game.')}
      onRetry={loadFeedback}
    >
      {(comments) => <FeedbackList game={game} comments={comments} builds={builds} />}
    </LoadedContent>
  );
}

interface FeedbackListProps {
  game: Game;
  /**
   * Not filtered yet, since the averages are taken from all of them.
   */
  comments: GameComment[];
  /** Null until they are loaded. */
  builds: Build[] | null;
}

/**
 * Nothing derived is kept in state, so a reload that brings other comments updates the pages,
 * groups and averages without any syncing.
 */
function FeedbackList({ game, comments, builds }: FeedbackListProps) {
  const [filter, setFilter] = useState<CommentFilter>({ place: '', isUnreadOnly: false });
  const [grouping, setGrouping] = useState<Grouping>('month');
  // What the user asked for, which may lie past the last page. Use `page` for display.
  const [chosenPage, setPage] = useState(1);
  const shown = filterComments(comments, filter);
  // There may be fewer pages than before, once comments have been read.
  const pageCount = countPages(shown, pageLength);
  // With 21 unread comments shown, page 2 holds one. Once that one is read and filtered out, 20
  // remain on a single page, and min(2, 1) shows page 1 rather than an empty list.
  const page = Math.min(chosenPage, pageCount);
  // Takes `comments`, not `shown`, so the averages stay the same whatever filter is chosen.
  const averages = getAverageRatingRows(comments);

  // Merges the changes into the current filter, so choosing an export keeps the unread setting and
  // the reverse. The page goes back to 1 because the old number means nothing in another
  // selection.
  const changeFilter = (changes: Partial<CommentFilter>) => {
    setFilter({ ...filter, ...changes });
    setPage(1);
  };
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 16 }}>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 16 }}>
        <Text noMargin color="secondary" style={{ flex: '1 1 300px' }}>
          {t('This is all the feedback that players left on {0} on the games website.', { 0: game.gameName })}
        </Text>
        {builds && (
          <SelectField
            value={filter.place}
            floatingLabelText={t('Show')}
            onChange={(_event, _index, place) => changeFilter({ place })}
          >
            <SelectOption value="" label={msg('All exports')} />
            <SelectOption value={gamePage} label={msg('On game page only')} />
            {builds.map((build) => (
              <SelectOption
                key={build.id}
                value={build.id}
                label={getBuildLabel(build, { shorten: true })}
                shouldNotTranslate
              />
            ))}
          </SelectField>
        )}
      </div>
      {averages.length > 0 && (
        <Surface background="medium" style={{ padding: '16px 20px', borderRadius: 8 }}>
          <Text size="sub-title">{t('Average user feedback')}</Text>
          <FeedbackRatings rows={averages} />
        </Surface>
      )}
      {shown.length === 0 ? (
        <NoFeedback filter={filter} onShowAll={() => changeFilter({ isUnreadOnly: false })} />
      ) : (
        groupComments(getPage(shown, page, pageLength), grouping).map(({ key, comments: members }, index) => (
          <section key={key} style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
            <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
              <Text size="block-title" noMargin style={{ flex: 1 }}>
                {getGroupTitle(key, members.length, grouping, builds)}
              </Text>
              {index === 0 && (
                <>
                  <Pager page={page} pageCount={pageCount} onChange={setPage} />
                  <FeedbackMenu
                    shown={shown}
                    gameId={game.id}
                    grouping={grouping}
                    onChangeGrouping={(changed) => {
                      // Pages are cut before grouping, so page 1 holds the same comments under
                      // either grouping; only their headings differ.
                      setGrouping(changed);
                      setPage(1);
                    }}
                    isUnreadOnly={filter.isUnreadOnly}
                    onChangeUnreadOnly={(isUnreadOnly) => changeFilter({ isUnreadOnly })}
                  />
                </>
              )}
            </div>
            {members.map((comment) => (
              <FeedbackCard
                key={comment.id}
                comment={comment}
                build={comment.buildId ? findBuild(comment.buildId, builds) : null}
              />
            ))}
          </section>
        ))
      )}
    </div>
  );
}

/**
 * What `key` holds depends on `grouping`: a month that is ready for display, or else a build's id
 * or `gamePage`. The count covers the members on this page only. The key "May 2026" with 3 members
 * gives "May 2026 - 3 reviews".
 */
function getGroupTitle(key: string, count: number, grouping: Grouping, builds: Build[] | null): string {
  const reviews = count === 1 ? t('1 review') : t('{0} reviews', { 0: count });
  if (grouping === 'month') return `${key} - ${reviews}`;
  // `gamePage` is no build's id. Looked up in the loaded builds, it would be labelled as a deleted
  // export, so this group shows its count alone.
  return key === gamePage ? reviews : `${getBuildLabel(findBuild(key, builds))} - ${reviews}`;
}

/**
 * Names the reason for an empty list: the place, the unread filter, or both.
 */
function NoFeedback({ filter, onShowAll }: { filter: CommentFilter; onShowAll: () => void }) {
  const { place, isUnreadOnly } = filter;
  // Without the unread filter there are no read comments to reveal, so no button is offered.
  if (!isUnreadOnly)
    return (
      <EmptyMessage>
        {place
          ? t("You don't have any feedback for this export.")
          : t("You don't have any feedback for this game.")}
      </EmptyMessage>
    );
  // The button clears only the unread filter and keeps the chosen place. If that place has no read
  // comments either, the message above follows.
  return (
    <div
      style={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', alignItems: 'center', gap: 16 }}
    >
      <EmptyMessage>
        {place
          ? t("You don't have any unread feedback for this export.")
          : t("You don't have any unread feedback for this game.")}
      </EmptyMessage>
      <RaisedButton primary label={t('Show all feedbacks')} onClick={onShowAll} />
    </div>
  );
}

/**
 * The grouping and filter belong to the list; the menu shows them and asks for changes.
 */
interface FeedbackMenuProps {
  gameId: string;
  /** On all pages. */
  shown: GameComment[];
  grouping: Grouping;
  onChangeGrouping(grouping: Grouping): void;
  isUnreadOnly: boolean;
  onChangeUnreadOnly(isUnreadOnly: boolean): void;
}

/**
 * Only rendered along with a first group, so it is gone while the list is empty.
 */
function FeedbackMenu(props: FeedbackMenuProps) {
  const { gameId, shown, grouping, isUnreadOnly } = props;
  const { load } = useGameData(gameId);
  const session = useAuthenticatedUser((user) => user.session);
  // Covers the requests as well as the reload after them.
  const [isMarking, setMarking] = useState(false);

  // Acts on all comments that pass the filter, also those on other pages. With 45 shown and 15 of
  // them read, it sends 30 requests at once.
  const markAllAsSolved = async () => {
    // The requests need a session; without one nothing is sent and the menu stays as it is.
    if (!session) return;
    setMarking(true);
    try {
      const unread = shown.filter(({ processedAt }) => !processedAt);
      // `Promise.all` rejects at the first failure but does not stop the other requests. Five
      // failures thus lead to one error box, not five.
      await Promise.all(
        unread.map(({ id }) =>
          playApi('PATCH /game/:id/comment/:commentId', {
            path: { id: gameId, commentId: id },
            body: { processed: true },
            session,
          }),
        ),
      );
    } catch (error) {
      console.error('Unable to update one of the comments: ', error);
      showErrorBox({
        message: t('Unable to mark one of the feedback as read.'),
        rawError: error,
        errorId: 'all-feedback-card-set-processed-error',
      });
    }
    // Some may be marked although others failed.
    await load('feedbacks');
    // Reset only after the reload, so the menu does not come back while the old list is still
    // shown.
    setMarking(false);
  };

  // The disabled button takes the place of the whole menu, so marking cannot be started a second
  // time while it runs.
  return isMarking ? (
    <IconButton size="small" disabled>
      <CircularProgress size={20} />
    </IconButton>
  ) : (
    <ElementWithContextMenu
      element={
        <IconButton size="small" color="default" tooltip={msg('More options')}>
          <MoreIcon />
        </IconButton>
      }
      buildMenuTemplate={() => [
        {
          type: 'checkbox',
          label: t('Sort by most recent'),
          checked: grouping === 'month',
          // There are just two groupings, so unchecking the month means grouping by export.
          click: () => props.onChangeGrouping(grouping === 'month' ? 'export' : 'month'),
        },
        {
          type: 'checkbox',
          label: t('Show unread feedback only'),
          checked: isUnreadOnly,
          click: () => props.onChangeUnreadOnly(!isUnreadOnly),
        },
        { type: 'separator' },
        { label: t('Mark all as solved'), click: () => void markAllAsSolved() },
      ]}
    />
  );
}
