import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { Trophy } from 'lucide-react';
import { useState } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { type CommunityFollow, communityFollows, getRewardText } from './communityLinkFields';
import { CoinIcon } from './SocialFollowField';

const TrophyIcon = outlineIcon(Trophy);

interface EarnBadgesProps {
  /** Where the user claims the credits. */
  onOpenProfile(): void;
  /** Shows only one of the badges, which the user doesn't have yet. */
  showOneItem?: boolean;
}

/** The ways to earn credits by following the maker elsewhere. */
export function EarnBadges({ onOpenProfile, showOneItem }: EarnBadgesProps) {
  const badges = useAuthenticatedUser((user) => user.badges);
  const isOwned = ({ achievementId }: CommunityFollow) =>
    !!badges?.some((badge) => badge.achievementId === achievementId);
  const missing = communityFollows.filter((follow) => !isOwned(follow));
  const [draw] = useState(Math.random);
  const chosen = missing[Math.floor(draw * missing.length)];
  const shown = showOneItem ? [chosen ?? communityFollows[0]!] : communityFollows;
  return (
    <div
      style={{
        display: 'grid',
        gridTemplateColumns: 'repeat(auto-fit, minmax(min(320px, 100%), 1fr))',
        gap: 16,
        maxWidth: 1800,
      }}
    >
      {shown.map((follow) => (
        <BadgeItem
          key={follow.achievementId}
          follow={follow}
          isOwned={isOwned(follow)}
          onOpenProfile={onOpenProfile}
        />
      ))}
    </div>
  );
}

interface BadgeItemProps {
  follow: CommunityFollow;
  isOwned: boolean;
  onOpenProfile(): void;
}

function BadgeItem({ follow: { achievementId, url }, isOwned, onOpenProfile }: BadgeItemProps) {
  const achievements = useAuthenticatedUser((user) => user.achievements);
  const achievement = achievements?.find(({ id }) => id === achievementId);
  /** The user has seen the page that there is to follow. */
  const [isVisited, setVisited] = useState(!url);
  const getLabel = () => {
    if (isOwned) return t('Owned');
    return isVisited
      ? t('Claim credits')
      : t('Earn {0}', { 0: achievement ? getRewardText(achievements, achievementId) : t('credits') });
  };
  const earn = () => {
    if (isVisited) return onOpenProfile();
    EditorWindow.openExternalURL(url);
    setVisited(true);
  };
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 12 }}>
      {achievement?.iconUrl && isOwned ? (
        <img src={achievement.iconUrl} alt="" width={40} height={40} />
      ) : (
        <TrophyIcon color={isOwned ? 'secondary' : 'disabled'} style={{ fontSize: 40 }} />
      )}
      <Text noMargin color={isOwned ? 'primary' : 'secondary'} style={{ flex: 1 }}>
        {achievement
          ? selectLocalizedText(
              i18n,
              isOwned ? achievement.nameByLocale : achievement.shortDescriptionByLocale,
            )
          : '-'}
      </Text>
      <FlatButton
        primary
        leftIcon={!isOwned && <CoinIcon fontSize="small" />}
        label={getLabel()}
        disabled={isOwned}
        onClick={earn}
      />
    </div>
  );
}
