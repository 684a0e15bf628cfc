/*
 * Shows the comments on a game that have no processedAt, and how many there are. When none are
 * unread, HowToGetFeedback takes their place and picks the next step for the owner. No state is
 * kept here: turning feedback on goes out through onUpdateGame, and the display changes when the
 * parent passes a changed game.
 */
import { GameLinkAndShareButtons } from '@editor/games/GameLinkAndShareButtons';
import type { Game, GameChanges } from '@editor/services/game';
import type { GameComment } from '@editor/services/play';
import { i18n, t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { Text } from '@ui/text/Text';
import { DashboardWidget, StatusDot } from './DashboardWidget';
import { PendingContent } from './PendingContent';
import { SeeMoreButton } from './SeeMoreButton';

/**
 * Limits the cards but not the count: with 5 unread comments, 3 cards appear under a subtitle that
 * says 5 new feedbacks.
 */
const shownCount = 3;
const longestText = 120;

interface FeedbackWidgetProps {
  game: Game;
  /** Null while they load. */
  feedbacks: GameComment[] | null;
  hasFailed: boolean;
  onSeeAll(): void;
  onUpdateGame(changes: GameChanges): void;
  /** On the games website. Null while the game isn't published. */
  gameUrl: string | null;
}

/** The latest that players say about a game, and the owner hasn't read. */
export function FeedbackWidget(props: FeedbackWidgetProps) {
  const { feedbacks, onSeeAll } = props;
  // Nothing is sorted here. The cards are the first ones in the order of the list, so showing the
  // latest depends on a list that has the newest first.
  const unread = feedbacks?.filter(({ processedAt }) => !processedAt) ?? [];
  // False for null as well as for an empty list. It has to be a real boolean, as React would print
  // the 0 of a bare length.
  const hasFeedback = !!feedbacks?.length;
  // The unread list is also empty while the comments load, so feedbacks itself is checked before
  // HowToGetFeedback is shown.
  return (
    <DashboardWidget
      widgetSize="oneThird"
      widgetName="feedback"
      minHeight
      title={t('Feedbacks')}
      topRightAction={hasFeedback && <SeeMoreButton label={t('See more')} onClick={onSeeAll} />}
      subtitle={
        hasFeedback && (
          <Text size="body-small" color="secondary" noMargin>
            {unread.length > 0 && <StatusDot color="notification" />}
            {describeUnreadCount(unread.length)}
          </Text>
        )
      }
    >
      {!feedbacks && <PendingContent hasFailed={props.hasFailed} />}
      {unread.slice(0, shownCount).map((comment) => (
        <UnreadFeedback key={comment.id} comment={comment} />
      ))}
      {feedbacks && unread.length === 0 && <HowToGetFeedback {...props} hasFeedback={hasFeedback} />}
    </DashboardWidget>
  );
}

/**
 * Called when there is at least one comment, so 0 means that all of them were read, not that none
 * exist.
 */
function describeUnreadCount(count: number): string {
  if (count === 0) return t('All feedbacks processed');
  return count === 1 ? t('1 new feedback') : t('{0} new feedbacks', { 0: count });
}

/**
 * The order of the cases matters: first whether feedback is collected, then whether the game is
 * published, then sharing. A game whose comments are all read skips the first case, even with
 * collecting turned off.
 */
function HowToGetFeedback(props: FeedbackWidgetProps & { hasFeedback: boolean }) {
  const { game, hasFeedback, gameUrl, onUpdateGame } = props;
  // The toggle can stay fixed at unchecked, because this branch is left as soon as the game
  // accepts comments.
  if (!hasFeedback && !game.acceptsGameComments)
    return (
      <>
        <CompactToggleField
          label={t('Collect game feedback')}
          hideTooltip
          checked={false}
          onCheck={(acceptsGameComments) => onUpdateGame({ acceptsGameComments })}
        />
        <Text noMargin color="secondary">
          {t('“Player feedback” is off, turn it on to start collecting feedback on your game.')}
        </Text>
      </>
    );
  // Past this point gameUrl is a string, which the share buttons need.
  if (!gameUrl)
    return (
      <Text noMargin color="secondary" align="center">
        {t('Share your game on the games website to collect feedback from players.')}
      </Text>
    );
  return (
    <>
      <Text noMargin color="secondary">
        {hasFeedback
          ? t('Share your game to collect more feedback from players.')
          : t(
              'You don’t have any feedback about your game. Share your game and start collecting player feedback.',
            )}
      </Text>
      <GameLinkAndShareButtons url={gameUrl} display="column" />
    </>
  );
}

/**
 * Players may write long words without a space, so the text can break anywhere and doesn't widen
 * the narrow column. A comment without text gets a placeholder in italics.
 */
const UnreadFeedback = ({ comment: { createdAt, text } }: { comment: GameComment }) => (
  <div style={{ paddingBottom: 12, borderBottom: '1px solid var(--theme-dialog-separator-color)' }}>
    <div style={{ display: 'flex', justifyContent: 'space-between', alignItems: 'center', gap: 8 }}>
      <Text size="body-small" color="secondary" noMargin>
        {new Date(createdAt).toLocaleDateString(i18n.locale)}
      </Text>
      <Text size="body-small" color="secondary" noMargin>
        <StatusDot color="notification" />
        {t('New')}
      </Text>
    </div>
    <Text noMargin allowSelection style={{ overflowWrap: 'anywhere' }}>
      {text ? truncateText(text, longestText) : <i>{t('Empty free text')}</i>}
    </Text>
  </div>
);
