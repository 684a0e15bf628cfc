/*
 * Shows the marketing plans for one game and lets each card start a purchase. Two sources feed it:
 * the catalogue of plans, which the whole module shares, and the featurings in the data of this
 * game. The purchase hook gets the same featurings, to tell an extension from a first purchase,
 * and loads them again after each confirmed attempt, so that the cards show the new state.
 */
import { useCatalogue } from '@editor/services/Catalogue';
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoadedContent } from '@ui/status/LoadedContent';
import { useEffect } from 'react';
import { useGameData } from '../GameData';
import { HelpText } from '../widgets/HelpText';
import { MarketingCampaignCard } from './MarketingCampaignCard';
import { marketingPlans } from './marketingPlans';
import { usePurchaseMarketingPlan } from './usePurchaseMarketingPlan';

const marketingHelpPath = '/publishing/marketing-boosts';

/** All ways to get more players for a game. */
export function MarketingCampaignsDialog({ game, onClose }: { game: Game; onClose: () => void }) {
  const plans = useCatalogue(marketingPlans);
  const plansError = useStoreValue(marketingPlans.store, ({ error }) => error);
  const { store, load } = useGameData(game.id);
  const featurings = useStoreValue(store, (state) => state.gameFeaturings);
  const featuringsError = useStoreValue(store, ({ loadErrors }) => loadErrors.gameFeaturings);
  const loadFeaturings = () => load('gameFeaturings');
  // The void makes the effect return undefined: React would take a returned promise for a cleanup
  // function.
  useEffect(() => void load('gameFeaturings'), [load]);
  const purchase = usePurchaseMarketingPlan(game, featurings, loadFeaturings);

  // Featurings that failed to load hide the plans only while there are none from an earlier load:
  // the value is then null although the plans may be there. While they are still loading, the
  // plans are passed on already, and the cards get null as featurings.
  return (
    <Dialog
      open
      id="marketing-campaigns-dialog"
      title={t('Marketing campaigns')}
      maxWidth="md"
      onRequestClose={onClose}
      actions={[<FlatButton key="back" label={t('Back')} onClick={onClose} />]}
    >
      <LoadedContent
        value={featuringsError && !featurings ? null : plans}
        error={plansError || featuringsError}
        errorText={t(
          'Error while loading the marketing plans. Verify your internet connection or try again later.',
        )}
        onRetry={() => {
          // One error text stands for both sources, so a retry loads both, whichever of them
          // failed.
          void marketingPlans.load();
          void loadFeaturings();
        }}
      >
        {(allPlans) => (
          <>
            <HelpText
              text="Make your game visible to the Varnoth community and to the world with Marketing Boosts. <0>Read more</0> about how they increase your views."
              helpPath={marketingHelpPath}
            />
            <div
              style={{
                display: 'grid',
                gridTemplateColumns: 'repeat(auto-fit, minmax(min(260px, 100%), 1fr))',
                gap: 16,
                marginTop: 16,
              }}
            >
              {allPlans.map((plan) => (
                <MarketingCampaignCard
                  key={plan.id}
                  game={game}
                  plan={plan}
                  featurings={featurings}
                  onPurchase={purchase}
                />
              ))}
            </div>
          </>
        )}
      </LoadedContent>
    </Dialog>
  );
}
