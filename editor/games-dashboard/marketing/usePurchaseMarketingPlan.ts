/*
 * Takes a plan through a row of checks to a dialog, and buys it once the user confirms. It ends
 * early without a session or limits, without a price, when the plan is active and can't be
 * extended, or when credits are missing. Credits are spent only in the confirm handler, which then
 * has the caller load the featurings again, whether the purchase worked or not.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Game, GameFeaturing, MarketingPlan } from '@editor/services/game';
import { findMissingCredits } from '@editor/stores/credits/findMissingCredits';
import { stores } from '@editor/stores/stores';
import { i18n, msg, t } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext } from 'react';
import { findActiveFeaturing, getMarketingPlanPriceInCredits, makePlanPurchase } from './marketingPlans';

/** Returns what buys a plan with credits, or makes it last longer. */
export function usePurchaseMarketingPlan(
  game: Game,
  featurings: GameFeaturing[] | null,
  onPurchased: () => Promise<void>,
): (plan: MarketingPlan) => Promise<void> {
  const user = useContext(AuthenticatedUserContext);
  const session = useAuthenticatedUser((state) => state.session);
  const limits = useAuthenticatedUser((state) => state.limits);
  const { creditsDialogs } = stores;
  const { showAlert } = useAlertDialogs();

  return async (plan) => {
    if (!session || !limits)
      return showAlert({
        title: msg('Select a game'),
        message: msg('In order to purchase a marketing boost, log-in and select a game in your dashboard.'),
      });
    const price = getMarketingPlanPriceInCredits(plan, limits);
    // Only a missing price ends it here, without a word to the user. A price of 0 would go on.
    if (price === undefined) return;
    const translatedName = selectLocalizedText(i18n, plan.nameByLocale);
    // Featurings that are null count as not active, just like one that has ended. The result also
    // chooses between the texts for extending and for buying below.
    const isActive = !!findActiveFeaturing(plan, featurings);
    if (isActive && !plan.canExtend) {
      // Other plans that can't be extended end here without an alert.
      if (plan.requiresManualContact)
        await showAlert({
          title: msg('Featuring already active'),
          message: msg(
            'You already have an active {translatedName} featuring for your game {0}. Check your emails or discord, we will get in touch with you to get the campaign up!',
            { translatedName: escapeMarkdown(translatedName), 0: escapeMarkdown(game.gameName) },
          ),
        });
      return;
    }
    // The purchase doesn't go on by itself after the package dialog: the user has to start it
    // again.
    const missingCredits = await findMissingCredits(user, price);
    if (missingCredits > 0) return creditsDialogs.openCreditsPackageDialog({ missingCredits });

    const values = { planCreditsAmount: price, translatedName, 0: game.gameName };
    // Made once for each dialog and not in onConfirm, because it remembers the plan's latest end
    // from its first call. Say that end was 0 and the answer got lost: on the next confirmation
    // the service reports an end later than 0, and nothing is paid. Made anew each time, it would
    // take the later end for the starting point and pay again.
    const buy = makePlanPurchase(game.id, plan, session);
    const nextStep = selectLocalizedText(i18n, plan.additionalSuccessMessageByLocale);
    creditsDialogs.openCreditsUsageDialog({
      title: isActive ? t('Extend Featuring') : t('Get Featuring'),
      message: isActive
        ? t(
            'You are about to use {planCreditsAmount} credits to extend the game featuring {translatedName} for your game {0} and push it to the top of the games website. Continue?',
            values,
          )
        : t(
            'You are about to use {planCreditsAmount} credits to purchase the game featuring {translatedName} for your game {0}. Continue?',
            values,
          ),
      async onConfirm() {
        // There is no catch, so the failure still reaches the dialog, but only after the
        // featurings have been loaded.
        try {
          await buy();
        } finally {
          // The plan may be bought even after a failure: only the answer may have been lost.
          await onPurchased();
        }
      },
      successMessage: msg(
        '🎉 Congrats on getting the {translatedName} featuring for your game {0}! {nextStep}',
        { ...values, nextStep },
      ),
    });
  };
}
