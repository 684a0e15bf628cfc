import type { Game, GameChanges } from '@editor/services/game';
import type { GameComment } from '@editor/services/play';
import { i18n, t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { ShareLink } from '@ui/text/ShareLink';
import { Text } from '@ui/text/Text';
import { DashboardWidget, StatusDot } from './DashboardWidget';
import { SeeMoreButton } from './SeeMoreButton';

const shownCount = 3;
const longestText = 120;

interface FeedbackWidgetProps {
  game: Game;
  /** Null while they load. */
  feedbacks: GameComment[] | null;
  onSeeAll(): void;
  onUpdateGame(changes: GameChanges): void;
  /** On the games website. Null while the game isn't published. */
  gameUrl: string | null;
}

/** The latest that players say about a game, and the owner hasn't read. */
export function FeedbackWidget(props: FeedbackWidgetProps) {
  const { game, feedbacks, onSeeAll } = props;
  const unread = feedbacks?.filter(({ processedAt }) => !processedAt) ?? [];
  return (
    <DashboardWidget
      widgetSize="oneThird"
      widgetName="feedback"
      minHeight
      title={t('Feedbacks')}
      topRightAction={feedbacks?.length ? <SeeMoreButton label={t('See more')} onClick={onSeeAll} /> : null}
      subtitle={
        feedbacks?.length ? (
          <Text size="body-small" color="secondary" noMargin>
            {unread.length > 0 && <StatusDot color="notification" />}
            {unread.length === 0
              ? t('All feedbacks processed')
              : unread.length === 1
                ? t('1 new feedback')
                : t('{0} new feedbacks', { 0: unread.length })}
          </Text>
        ) : null
      }
    >
      {!feedbacks ? (
        <LoadingPlaceholder />
      ) : unread.length > 0 ? (
        unread.slice(0, shownCount).map((comment) => <UnreadFeedback key={comment.id} comment={comment} />)
      ) : feedbacks.length === 0 && !game.acceptsGameComments ? (
        <>
          <CompactToggleField
            label={t('Collect game feedback')}
            hideTooltip
            checked={false}
            onCheck={(acceptsGameComments) => props.onUpdateGame({ acceptsGameComments })}
          />
          <Text noMargin color="secondary">
            {t('“Player feedback” is off, turn it on to start collecting feedback on your game.')}
          </Text>
        </>
      ) : props.gameUrl ? (
        <>
          <Text noMargin color="secondary">
            {feedbacks.length === 0
              ? t(
                  'You don’t have any feedback about your game. Share your game and start collecting player feedback.',
                )
              : t('Share your game to collect more feedback from players.')}
          </Text>
          <ShareLink url={props.gameUrl} />
        </>
      ) : (
        <Text noMargin color="secondary" align="center">
          {t('Share your game on the games website to collect feedback from players.')}
        </Text>
      )}
    </DashboardWidget>
  );
}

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
