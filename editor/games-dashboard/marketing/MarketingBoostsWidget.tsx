/*
 * Shows one recommended marketing plan for a game, with a link to the dialog of campaigns. What
 * was bought for the game comes from the shared store of the game's data, and the card derives its
 * state from it. The purchase hook gets a callback that loads this data again, so a purchase can
 * show up in the card through the store.
 */
import type { Game, MarketingPlan } from '@editor/services/game';
import { Trans, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { Surface } from '@ui/layout/Surface';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useState } from 'react';
import { useGameData } from '../GameData';
import { MarketingCampaignCard } from './MarketingCampaignCard';
import { MarketingCampaignsDialog } from './MarketingCampaignsDialog';
import { usePurchaseMarketingPlan } from './usePurchaseMarketingPlan';

/** The way to get more players that is recommended for the game. */
export function MarketingBoostsWidget({ game, plan }: { game: Game; plan: MarketingPlan }) {
  const { credits } = useContext(UiThemeContext);
  const { store, load } = useGameData(game.id);
  // Subscribes to just this part of the game's data. While it is null, the card shows its loading
  // state and can't be clicked.
  const featurings = useStoreValue(store, (state) => state.gameFeaturings);
  const purchase = usePurchaseMarketingPlan(game, featurings, () => load('gameFeaturings'));
  // The dialog is mounted only while this is true, so it starts afresh each time it is opened.
  const [isDialogOpen, setDialogOpen] = useState(false);
  // The link in the text below has no content of its own: the words between the numbered marks of
  // the translated message become its label, which lets translators place it freely.
  return (
    <Surface
      background="medium"
      style={{
        display: 'flex',
        flexDirection: 'column',
        gap: 12,
        padding: 16,
        borderRadius: 8,
        border: `2px solid ${credits.backgroundColor}`,
      }}
    >
      <Text size="sub-title" noMargin>
        {t('Get more players on your game')}
      </Text>
      <Surface background="dark" style={{ flex: 1, padding: 16, borderRadius: 8 }}>
        <MarketingCampaignCard
          hideBorder
          game={game}
          plan={plan}
          featurings={featurings}
          onPurchase={purchase}
        />
      </Surface>
      <Text size="body-small" noMargin>
        <Trans
          id="Make your game visible to the Varnoth community and to the world with <0>Marketing Boosts</0>."
          components={[
            <Link key="link" href="#" onClick={() => setDialogOpen(true)}>
              {null}
            </Link>,
          ]}
        />
      </Text>
      {isDialogOpen && <MarketingCampaignsDialog game={game} onClose={() => setDialogOpen(false)} />}
    </Surface>
  );
}
