/*
 * Presents a marketing plan as a card with its price, its selling points and one button. Whether
 * the game has an active purchase of the plan decides nearly everything: the texts, the border,
 * and the kind and label of the button. An active plan whose requirements the game doesn't meet
 * lists these problems in place of its benefits. The card buys nothing itself but hands the plan
 * to its parent.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Game, GameFeaturing, MarketingPlan } from '@editor/services/game';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CheckIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { Megaphone } from 'lucide-react';
import { useContext } from 'react';
import {
  findActiveFeaturing,
  getActiveMarketingPlanStatusText,
  getMarketingPlanPriceInCredits,
  getMarketingPlanRequirementsErrors,
} from './marketingPlans';

/**
 * Created once at module level, so the component stays the same between renders and isn't mounted
 * anew.
 */
export const MarketingIcon = outlineIcon(Megaphone);

interface MarketingCampaignCardProps {
  game: Game;
  plan: MarketingPlan;
  /** What was bought for the game. Null while it loads. */
  featurings: GameFeaturing[] | null;
  /**
   * Called for a first purchase and for an extension alike, and also from the button of an
   * activated plan, which stays clickable. The receiver has to tell these cases apart.
   */
  onPurchase(plan: MarketingPlan): void;
  hideBorder?: boolean;
}

/** A way to get more players, with its price. */
export function MarketingCampaignCard(props: MarketingCampaignCardProps) {
  const { game, plan, featurings, hideBorder } = props;
  const { message, palette } = useContext(UiThemeContext);
  // Undefined hides the price, while a price of 0 would still be shown.
  const price = useAuthenticatedUser(({ limits }) => getMarketingPlanPriceInCredits(plan, limits));
  const featuring = findActiveFeaturing(plan, featurings);
  // Requirements are checked only once the plan is active. Before that, the card tells what the
  // plan offers, even if the game doesn't qualify yet.
  const errors = featuring ? getMarketingPlanRequirementsErrors(game) : [];
  const bulletPoints = featuring ? plan.ownedBulletPointsByLocale : plan.bulletPointsByLocale;
  // Errors replace the bullet points entirely. A plan without bullet points leaves the list empty.
  const points =
    errors.length > 0 ? errors : (bulletPoints ?? []).map((text) => selectLocalizedText(i18n, text));
  // The icon is the same check mark for benefits and problems, so the colour is what sets them
  // apart.
  const pointColor = errors.length > 0 ? message.error : message.valid;
  // An active plan that can be extended doesn't count as owned here, so it keeps the prominent
  // button, labelled "Extend".
  const isOwned = featuring && !plan.canExtend;
  // The capital letter matters: JSX would take a lowercase name for an HTML element.
  const Button = isOwned ? FlatButton : RaisedButton;
  // The loading case has to come first. Otherwise a plan that was already bought could be labelled
  // "Purchase" until the data arrives.
  const getLabel = () => {
    if (!featurings) return t('Loading...');
    if (!featuring) return t('Purchase');
    return plan.canExtend ? t('Extend') : t('Activated');
  };

  return (
    <div
      style={{
        display: 'flex',
        flexDirection: 'column',
        gap: 12,
        boxSizing: 'border-box',
        height: '100%',
        ...(!hideBorder && {
          padding: 16,
          borderRadius: 8,
          border: featuring ? `2px solid ${message.valid}` : `1px solid ${palette.secondary}`,
        }),
      }}
    >
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <MarketingIcon />
        <Text size="sub-title" noMargin style={{ flex: 1 }}>
          {selectLocalizedText(i18n, plan.nameByLocale)}
        </Text>
        {price !== undefined && (
          <Text noMargin color="secondary">
            {t('{planCreditsAmount} credits', { planCreditsAmount: price })}
          </Text>
        )}
      </div>
      <ul style={{ display: 'flex', flexDirection: 'column', gap: 4, flex: 1, margin: 0, padding: 0 }}>
        {points.map((point) => (
          <li key={point} style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            <CheckIcon fontSize="small" htmlColor={pointColor} />
            <Text noMargin>{point}</Text>
          </li>
        ))}
      </ul>
      <Text noMargin color="secondary">
        {featuring
          ? getActiveMarketingPlanStatusText(featuring, errors.length > 0)
          : selectLocalizedText(i18n, plan.descriptionByLocale)}
      </Text>
      <Button
        primary={!isOwned}
        fullWidth
        disabled={!featurings}
        label={getLabel()}
        onClick={() => props.onPurchase(plan)}
      />
    </div>
  );
}
