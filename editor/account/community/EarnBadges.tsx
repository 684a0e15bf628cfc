import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { CoinIcon, TrophyIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { type CommunityFollow, communityFollows, getRewardText } from './communityLinkFields';

const itemStyle = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px 12px' } as const;
/** Below about that width, the button goes below the text. */
const textStyle = { flex: '1 1 110px' } as const;

interface EarnBadgesProps {
  /** Where the user claims the credits. */
  onOpenProfile(): void;
  /** Opens a game to give feedback on, where there is one. */
  onPlayGame?: () => void;
  /** Shows only one of the ways, which the user hasn't used yet. Small windows have no room for more. */
  showRandomItem?: boolean;
}

/** The ways to earn credits: following the maker elsewhere, and saying what one thinks of a game. */
export function EarnBadges({ onOpenProfile, onPlayGame, showRandomItem }: EarnBadgesProps) {
  const badges = useAuthenticatedUser((user) => user.badges);
  const isOwned = ({ achievementId }: CommunityFollow) =>
    !!badges?.some((badge) => badge.achievementId === achievementId);
  const missing = communityFollows.filter((follow) => !isOwned(follow));
  const { isMobile } = useWindowSize();
  const isOneShown = showRandomItem || isMobile;
  const [draw] = useState(Math.random);
  // The one after all badges is the game.
  const chosen = Math.floor(draw * (missing.length + (onPlayGame ? 1 : 0)));
  const shown = isOneShown ? missing.slice(chosen, chosen + 1) : communityFollows;
  const isGameShown = onPlayGame && (!isOneShown || chosen === missing.length);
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
      {isGameShown && (
        <div style={itemStyle}>
          <TrophyIcon color="disabled" style={{ fontSize: 40 }} />
          <Text noMargin color="secondary" style={textStyle}>
            {t('Give feedback on a game!')}
          </Text>
          <FlatButton
            primary
            leftIcon={<CoinIcon fontSize="small" />}
            label={t('Play a game')}
            onClick={onPlayGame}
          />
        </div>
      )}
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
    <div style={itemStyle}>
      {achievement?.iconUrl && isOwned ? (
        <img src={achievement.iconUrl} alt="" width={40} height={40} />
      ) : (
        <TrophyIcon color={isOwned ? 'secondary' : 'disabled'} style={{ fontSize: 40 }} />
      )}
      <Text noMargin color={isOwned ? 'primary' : 'secondary'} style={textStyle}>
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
