/*
 * Sums up in small labels with icons whether a game is published and listed, shares ad revenue and
 * takes player feedback. The visibility label is there even without a game; the other two need its
 * record.
 */
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { Coins, MessageSquare } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';

/**
 * Made once per module: a component created during a render would be a new type each time, and
 * React would mount it afresh.
 */
const AdsIcon = outlineIcon(Coins);
const FeedbackIcon = outlineIcon(MessageSquare);

interface StatusLabelProps {
  Icon: ComponentType<IconProps>;
  children: ReactNode;
}

export const StatusLabel = ({ Icon, children }: StatusLabelProps) => (
  <span style={{ display: 'inline-flex', alignItems: 'center', gap: 4 }}>
    <Icon fontSize="small" />
    <Text noMargin size="body-small" color="secondary">
      {children}
    </Text>
  </span>
);

/** What the games website does with a game. A project without one is not published. */
export function GameStatusLabels({ game }: { game?: Game }) {
  const isPublished = !!game?.publicWebBuildId;
  // Reading game without a check is fine here, since isPublished can't be true without one.
  const isPublic = isPublished && game.discoverable;
  // A published game that isn't discoverable is "Hidden", and shares the crossed-out eye with an
  // unpublished one.
  const getVisibility = () => {
    if (!isPublished) return t('Not published');
    return isPublic ? t('Public on the games website') : t('Hidden on the games website');
  };
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', alignContent: 'flex-start', gap: '4px 16px' }}>
      <StatusLabel Icon={isPublic ? VisibilityIcon : VisibilityOffIcon}>{getVisibility()}</StatusLabel>
      {game && (
        <>
          <StatusLabel Icon={AdsIcon}>
            {game.displayAdsOnGamePage ? t('Ad revenue sharing on') : t('Ad revenue sharing off')}
          </StatusLabel>
          <StatusLabel Icon={FeedbackIcon}>
            {game.acceptsGameComments ? t('Player feedback on') : t('Player feedback off')}
          </StatusLabel>
        </>
      )}
    </div>
  );
}
