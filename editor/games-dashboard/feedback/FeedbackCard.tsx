/*
 * Shows one comment of a player and lets the owner of the game mark it as read or rate it. Both
 * controls keep an optimistic state that starts from the comment and sends a change through the
 * shared `update`. The comment that the service returns goes back into the game's data with
 * `showComment`, so that other users of this data see it as well. Errors end in a message box
 * instead of reaching the controls.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import { type GameComment, playApi, type QualityRating } from '@editor/services/play';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { shortenUuidForDisplay } from '@foundation/text/shortenUuidForDisplay';
import { IconButton } from '@ui/buttons/IconButton';
import { UserLink } from '@ui/chips/UserLink';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Card } from '@ui/layout/Card';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { Circle, CircleCheckBig, Flag, Heart, ThumbsDown, ThumbsUp } from 'lucide-react';
import { type ComponentType, useContext } from 'react';
import { useGameData } from '../GameData';
import { type CommentedBuild, getRatingRows } from './comments';
import { FeedbackRatings } from './FeedbackRatingBar';
import { useOptimisticState } from './useOptimisticState';

/**
 * Made once, outside the component: a new component type on each render would make React remount
 * the icon.
 */
const ReadIcon = outlineIcon(CircleCheckBig);
const UnreadIcon = outlineIcon(Circle);

/**
 * One button of the rating group, which is also the value that is sent to the service.
 */
interface Quality {
  rating: QualityRating;
  Icon: ComponentType<IconProps>;
  tooltip: MessageDescriptor;
  /** The theme's colour of messages of this kind. */
  color: 'valid' | 'warning' | 'error';
}

/**
 * The buttons appear in this order. The texts are descriptors made with `msg`, as the list is
 * built when the module loads, not when the card is rendered.
 */
const qualities: readonly Quality[] = [
  {
    rating: 'great',
    Icon: outlineIcon(Heart),
    tooltip: msg('Rank this comment as great'),
    color: 'valid',
  },
  {
    rating: 'good',
    Icon: outlineIcon(ThumbsUp),
    tooltip: msg('Rank this comment as good'),
    color: 'valid',
  },
  {
    rating: 'bad',
    Icon: outlineIcon(ThumbsDown),
    tooltip: msg('Rank this comment as bad'),
    color: 'warning',
  },
  {
    rating: 'harmful',
    Icon: outlineIcon(Flag),
    tooltip: msg('Report this comment as abusive, harmful or spam'),
    color: 'error',
  },
];

interface FeedbackCardProps {
  comment: GameComment;
  /** Null for a comment on the game itself. */
  build: CommentedBuild | null;
}

/** What one player says, and what the owner of the game thinks of it. */
export function FeedbackCard({ comment, build }: FeedbackCardProps) {
  // The theme's message colours as values, because the icons take theirs through `htmlColor`.
  const { message } = useContext(UiThemeContext);
  const session = useAuthenticatedUser((user) => user.session);
  // Looked up by the comment's own game, so the reload and the updated comment go to the data of
  // that game.
  const { load, showComment } = useGameData(comment.gameId);
  const path = { id: comment.gameId, commentId: comment.id };
  // Sends either the read status or the rating, one at a time. The caller supplies the error text
  // and id, so that a failure names what the user tried to do.
  const update = async (
    body: { processed: boolean } | { qualityRating: QualityRating },
    failure: { text: string; errorId: string },
  ) => {
    // Without a session nothing is sent and no error is shown.
    if (!session) return;
    try {
      // Deliberately not awaited here: `reloadIfFailed` takes the pending request together with
      // the way to load the feedback again.
      const change = playApi('PATCH /game/:id/comment/:commentId', { path, body, session });
      const updated = await reloadIfFailed(change, () => load('feedbacks'));
      // There may be no updated comment to show, and then the data is left as it is.
      if (updated) showComment(updated);
    } catch (error) {
      // The error isn't thrown again, so the promise of `update` resolves after a failed request
      // too. Code that awaits it can't learn of the failure that way.
      console.error('Unable to update comment: ', error);
      showErrorBox({
        message: failure.text,
        rawError: error,
        errorId: failure.errorId,
      });
    }
  };
  // The service keeps a time, the card only needs to know whether there is one. Marking as unread
  // sends `processed: false` through the same request.
  const [isRead, setRead] = useOptimisticState(!!comment.processedAt, (processed) =>
    update(
      { processed },
      {
        text: t('Unable to change read status of feedback.'),
        errorId: 'feedback-card-set-processed-error',
      },
    ),
  );
  // Undefined until the owner has rated the comment. Ratings by other roles aren't looked at.
  const [quality, setQuality] = useOptimisticState<QualityRating | undefined>(
    comment.qualityRatingPerRole?.owner,
    async (qualityRating) => {
      // The state's type allows undefined, which the request doesn't. The buttons pass a rating in
      // each case, so pressing the active one sends it again instead of clearing it.
      if (qualityRating)
        await update(
          { qualityRating },
          {
            text: t('Unable to change quality rating of feedback.'),
            errorId: 'feedback-card-set-quality-rating-error',
          },
        );
    },
  );

  // A read comment is dimmed as a whole. The rating buttons need a text to judge, so a comment
  // without one only has the read button. At most one of the four is pressed, and just that one
  // takes its theme colour.
  return (
    <div style={{ opacity: isRead ? 0.5 : 1 }}>
      <Card
        background="medium"
        // In line with the body, whose padding is smaller.
        header={
          <Text style={{ marginLeft: -4 }}>
            {new Date(comment.createdAt).toLocaleDateString(i18n.locale)}
          </Text>
        }
        cardCornerAction={
          <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            {comment.text && (
              <fieldset
                aria-label={t('Quality')}
                style={{
                  display: 'flex',
                  margin: 0,
                  padding: 2,
                  border: '1px solid var(--theme-dialog-separator-color)',
                  borderRadius: 8,
                }}
              >
                {qualities.map(({ rating, Icon, tooltip, color }) => (
                  <IconButton
                    key={rating}
                    size="small"
                    color="default"
                    tooltip={tooltip}
                    aria-pressed={rating === quality}
                    onClick={() => setQuality(rating)}
                  >
                    <Icon fontSize="small" htmlColor={rating === quality ? message[color] : undefined} />
                  </IconButton>
                ))}
              </fieldset>
            )}
            <IconButton
              size="small"
              color="default"
              tooltip={isRead ? msg('Mark as unread') : msg('Mark as read')}
              onClick={() => setRead(!isRead)}
            >
              {isRead ? <ReadIcon htmlColor={message.valid} /> : <UnreadIcon />}
            </IconButton>
          </div>
        }
      >
        <CommentBody comment={comment} build={build} />
      </Card>
    </div>
  );
}

/**
 * Leaves out what a comment doesn't have, such as the build, the contact or the text. A build
 * without a name is shown by its shortened id, and a deleted one is marked as such.
 */
function CommentBody({ comment, build }: Pick<FeedbackCardProps, 'comment' | 'build'>) {
  const { playerId, contact, text } = comment;
  // An empty name gets the fallback too, not just a missing one. It also labels the link of a
  // player who has an id but no name.
  const playerName = comment.playerName || t('Anonymous player');
  // What the player wrote keeps its line breaks through `pre-line`, and `anywhere` lets a long
  // unbroken word wrap instead of widening the card. The name is kept out of the browser's
  // translation.
  return (
    <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
      {build && (
        <Text noMargin style={{ color: 'var(--theme-link-color)' }}>
          {build.name || shortenUuidForDisplay(build.id)}
          {build.isDeleted && ` ${t('(deleted)')}`}
        </Text>
      )}
      <Text noMargin allowBrowserAutoTranslate={false}>
        {playerId ? <UserLink user={{ id: playerId, username: playerName }} /> : playerName}
      </Text>
      {contact && (
        <Text noMargin allowSelection>
          {t('Contact:')} {contact}
        </Text>
      )}
      <FeedbackRatings rows={getRatingRows(comment)} />
      {text && (
        <Text noMargin allowSelection style={{ whiteSpace: 'pre-line', overflowWrap: 'anywhere' }}>
          {text}
        </Text>
      )}
    </div>
  );
}
