/*
 * Shows a game's thumbnail, creation date, name and status labels, with a button to edit its
 * details. It holds no state: the caller passes the game and the callbacks, and decides through
 * gameUrl and onPublishOnGamesWebsite what stands below the labels. A URL brings the link and
 * share buttons; without one there is a hint to publish, preceded by a toggle if publishing is
 * possible.
 */
import { GameLinkAndShareButtons } from '@editor/games/GameLinkAndShareButtons';
import { GameThumbnail } from '@editor/games/GameThumbnail';
import { getGameThumbnailUrl } from '@editor/games/gameInfo';
import type { Game } from '@editor/services/game';
import { i18n, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CompactToggleField } from '@ui/compactFields/CompactToggleField';
import { EditIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { GameStatusLabels } from './GameStatusLabels';

interface GameHeaderProps {
  /**
   * Its createdAt counts seconds, not the milliseconds that Date works with.
   */
  game: Game;
  /** The form for its details loads. */
  isLoadingDetails: boolean;
  /**
   * Can be called again while isLoadingDetails is true: the button then swaps its icon for a
   * spinner but isn't disabled.
   */
  onEditGame(): void;
  /** On the games website. Null while the game isn't published. */
  gameUrl: string | null;
  /** Null while there is no export that could be published. */
  onPublishOnGamesWebsite: (() => void) | null;
}

/** What a game is, above its dashboard. */
export function GameHeader({
  game,
  isLoadingDetails,
  onEditGame,
  gameUrl,
  onPublishOnGamesWebsite,
}: GameHeaderProps) {
  // Without the factor, dates would fall in January 1970: 1,700,000,000 seconds are in November
  // 2023, but as many milliseconds are less than 20 days.
  const creation = new Date(game.createdAt * 1000);
  // The publish toggle is fixed at unchecked, because it is rendered just while there is no
  // gameUrl. Switching it calls onPublishOnGamesWebsite, and it goes away once the caller passes a
  // URL.
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16, marginBottom: 16 }}>
      <GameThumbnail background="medium" gameName={game.gameName} thumbnailUrl={getGameThumbnailUrl(game)} />
      <div style={{ display: 'flex', flexDirection: 'column', gap: 12, flex: '1 1 300px', minWidth: 0 }}>
        <div
          style={{
            display: 'flex',
            flexWrap: 'wrap',
            justifyContent: 'space-between',
            alignItems: 'flex-start',
            gap: 8,
          }}
        >
          <div style={{ minWidth: 0 }}>
            <Text
              size="body-small"
              color="secondary"
              noMargin
              tooltip={creation.toLocaleString(i18n.locale, { dateStyle: 'short', timeStyle: 'short' })}
            >
              {t('Created on {0}', { 0: creation.toLocaleDateString(i18n.locale, { dateStyle: 'short' }) })}
            </Text>
            <Text
              size="block-title"
              noMargin
              allowBrowserAutoTranslate={false}
              style={{ overflowWrap: 'anywhere' }}
            >
              {game.gameName}
            </Text>
          </div>
          <RaisedButton
            primary
            icon={
              isLoadingDetails ? (
                <CircularProgress size={16} style={{ color: 'inherit' }} />
              ) : (
                <EditIcon fontSize="small" />
              )
            }
            label={t('Edit details')}
            onClick={onEditGame}
          />
        </div>
        <GameStatusLabels game={game} />
        {gameUrl ? (
          <GameLinkAndShareButtons url={gameUrl} display="line" />
        ) : (
          <>
            {onPublishOnGamesWebsite && (
              <CompactToggleField
                label={t('Publish on the games website')}
                hideTooltip
                checked={false}
                onCheck={onPublishOnGamesWebsite}
              />
            )}
            <Text noMargin color="secondary">
              {t('Publish on the games website to let players try your game.')}
            </Text>
          </>
        )}
      </div>
    </div>
  );
}
