import { Catalogue } from '@editor/services/Catalogue';
import { type Game, type GameFeaturing, gameApi, type MarketingPlan } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import type { Limits } from '@editor/services/usage';
import { i18n, t } from '@foundation/i18n';

/** What can be bought to get more players. */
export const marketingPlans = new Catalogue('marketing plans', 'game', () => gameApi('GET /marketing-plan'));

/** Undefined while the user can't buy the plan. */
export const getMarketingPlanPriceInCredits = (
  { id }: MarketingPlan,
  limits: Limits | null,
): number | undefined => limits?.credits.prices[id]?.priceInCredits;

/** Returns the plan's featuring that ends last, or has ended last. */
const findLatestFeaturing = (
  { id }: MarketingPlan,
  featurings: readonly GameFeaturing[] | null,
): GameFeaturing | undefined =>
  featurings
    ?.filter(({ marketingPlanId }) => marketingPlanId === id)
    .sort((one, other) => other.expiresAt - one.expiresAt)[0];

/** Returns the plan's latest featuring, unless it has ended. */
export function findActiveFeaturing(
  plan: MarketingPlan,
  featurings: readonly GameFeaturing[] | null,
): GameFeaturing | undefined {
  const latest = findLatestFeaturing(plan, featurings);
  return latest && latest.expiresAt * 1000 > Date.now() ? latest : undefined;
}

/**
 * Returns what buys a plan with credits, or makes it last longer. After a failure it can be called again: a plan that was
 * bought although the answer got lost isn't paid twice.
 */
export function makePlanPurchase(gameId: string, plan: MarketingPlan, session: Session): () => Promise<void> {
  let endBefore: number | undefined;
  return async () => {
    const featurings = await gameApi('GET /game-featuring', { query: { gameId }, session });
    // Even if it seems to have ended: the clock of this computer may be wrong.
    const end = findLatestFeaturing(plan, featurings)?.expiresAt ?? 0;
    endBefore ??= end;
    if (end > endBefore) return;
    const query = { gameId, usageType: plan.id };
    await gameApi('POST /game/action/buy-with-credits', { query, body: {}, session });
  };
}

/** Why players don't get to see the game although it is featured. */
export function getMarketingPlanRequirementsErrors(game: Game): string[] {
  const requirements = [
    { isMet: !!game.publicWebBuildId, error: t('Your game must be published on the games website.') },
    { isMet: game.discoverable, error: t('Your game must be visible in the search.') },
    {
      isMet: !!game.thumbnailUrl || game.screenshotUrls?.length > 0,
      error: t('Your game must have a thumbnail.'),
    },
  ];
  return requirements.filter(({ isMet }) => !isMet).map(({ error }) => error);
}

export function getActiveMarketingPlanStatusText({ expiresAt }: GameFeaturing, hasErrors: boolean): string {
  const date = new Date(expiresAt * 1000).toLocaleDateString(i18n.locale);
  return hasErrors
    ? t('Active until {date}, but players only see it once this is done.', { date })
    : t('Active until {date}.', { date });
}
