/*
 * Shows the user's credit balance with a button that opens the dialog for buying more, below a
 * sentence on what credits are for. The balance comes from the limits in the authenticated user's
 * state, and the dialog from the shared stores.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useAreSalesHidden } from '@editor/stores/products/useAreSalesHidden';
import { stores } from '@editor/stores/stores';
import { getHelpLink } from '@foundation/helpLinks';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { TextButton } from '@ui/buttons/TextButton';
import { CoinIcon } from '@ui/icons/icons';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';

/** What the user can pay with in the editor. */
export function CreditsSection() {
  // Undefined as long as there are no limits, which hides the balance and the button. A balance of
  // 0 is not undefined, so it is shown and packs can still be bought.
  const credits = useAuthenticatedUser(({ limits }) => limits?.credits.userBalance.amount);
  // Hides only the button; the balance stays visible.
  const areSalesHidden = useAreSalesHidden();
  const { creditsDialogs } = stores;
  // Can be missing, in which case the sentence stands without a link.
  const helpLink = getHelpLink('/interface/profile/credits');
  return (
    <div>
      <Text size="block-title">{t('Varnoth credits')}</Text>
      <Text>
        {t('Get perks and cloud benefits when getting closer to your game launch.')}{' '}
        {helpLink && (
          <Link href={helpLink} onClick={() => EditorWindow.openExternalURL(helpLink)}>
            {t('Learn more')}
          </Link>
        )}
      </Text>
      {credits !== undefined && (
        <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
          <CoinIcon fontSize="small" />
          <Text noMargin>{t('Credits available: {credits, number}', { credits })}</Text>
          {!areSalesHidden && (
            <TextButton
              label={t('Get credit packs')}
              onClick={() => creditsDialogs.openCreditsPackageDialog({ placementId: 'profile' })}
            />
          )}
        </div>
      )}
    </div>
  );
}
