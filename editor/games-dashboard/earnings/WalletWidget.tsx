/*
 * Shows how many credits the user has, above the badges that can earn more. Everything is derived
 * from the signed-in user's state, so the widget keeps none of its own. Clicking the amount opens
 * the profile, or the dialog for creating an account when nobody is signed in.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { EarnBadges } from '@editor/account/community/EarnBadges';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useNavigation } from '@editor/workbench/useNavigation';
import { i18n, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { TextButton } from '@ui/buttons/TextButton';
import { CoinIcon } from '@ui/icons/icons';
import { useContext } from 'react';
import { DashboardWidget, type DashboardWidgetSize } from '../widgets/DashboardWidget';

/** The user's credits, and how to earn more of them. */
export function WalletWidget(props: { widgetSize: DashboardWidgetSize; showOneItem?: boolean }) {
  const { onOpenCreateAccountDialog } = useContext(AuthenticatedUserContext);
  const { onOpenProfile } = useNavigation();
  const { navigateToRoute } = useContext(RouterContext);
  // Missing limits or classroom settings don't hide the play tab: only an explicit `hidePlayTab`
  // does, or a games website that isn't configured. When this is false, `EarnBadges` gets no
  // `onPlayGame` at all.
  const canPlay = useAuthenticatedUser(
    ({ limits }) => hasService('gamesWebsite') && !limits?.capabilities.classrooms?.hidePlayTab,
  );
  const isSignedIn = useAuthenticatedUser(({ profile }) => profile !== null);
  // Shows 0 as long as there are no limits, for instance before they are loaded.
  const credits = useAuthenticatedUser(({ limits }) => limits?.credits.userBalance.amount ?? 0);
  return (
    <DashboardWidget
      widgetSize={props.widgetSize}
      widgetName="wallet"
      title={t('Wallet')}
      topRightAction={
        <TextButton
          edge="end"
          icon={<CoinIcon fontSize="small" />}
          label={i18n.number(credits)}
          aria-label={t('Credits available: {0}', { 0: i18n.number(credits) })}
          onClick={isSignedIn ? onOpenProfile : onOpenCreateAccountDialog}
        />
      }
    >
      <EarnBadges
        onOpenProfile={onOpenProfile}
        onPlayGame={canPlay ? () => navigateToRoute('play', { 'playable-game-id': 'random' }) : undefined}
        showRandomItem={props.showOneItem}
      />
    </DashboardWidget>
  );
}
