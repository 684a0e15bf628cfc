/*
 * Shows the user's remaining builds of one type and, when the limit is reached, offers to pay for
 * one with credits. The quota and the price both come from the account limits in the authenticated
 * user's state. Paying goes from a check of the balance to either the dialog that sells credits or
 * a confirmation, and only the confirmation calls back to the owner, which starts the build. The
 * card itself neither starts a build nor takes credits.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { BuildType } from '@editor/services/build';
import { findMissingCredits } from '@editor/stores/credits/findMissingCredits';
import { stores } from '@editor/stores/stores';
import { msg, Trans, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { Surface } from '@ui/layout/Surface';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { Gem } from 'lucide-react';
import { useContext } from 'react';

const BuildsIcon = outlineIcon(Gem);

interface BuildQuotaCardProps {
  type: BuildType;
  canStart: boolean;
  onStartBuildWithCredits(): void;
}

/** Says how many builds are left. Once there are none, a build can be paid with credits. */
export function BuildQuotaCard({ type, canStart, onStartBuildWithCredits }: BuildQuotaCardProps) {
  const user = useContext(AuthenticatedUserContext);
  const limits = useAuthenticatedUser((state) => state.limits);
  const error = useAuthenticatedUser(({ loadErrors }) => loadErrors.limits);
  const { creditsDialogs } = stores;
  const quota = limits?.quotas[type];
  const price = limits?.credits.prices[type]?.priceInCredits;
  // The retry view needs both an error and no limits. When limits are already there, a later
  // failed refresh leaves the card on show with the values it has.
  if (!limits && error)
    return (
      <RetryPlaceholder onRetry={() => void user.refresh('limits')}>
        {t("Can't load your account. Verify your internet connection or try again later.")}
      </RetryPlaceholder>
    );
  if (!limits || !quota || !price) return <LoadingPlaceholder />;
  const { current, max, limitReached, period } = quota;

  // Asks for the balance at the click, not at render. If 30 credits are missing, the package
  // dialog opens with that number and this call ends there, so no build starts from it.
  const pay = async () => {
    const missingCredits = await findMissingCredits(user, price);
    if (missingCredits > 0) return creditsDialogs.openCreditsPackageDialog({ missingCredits });
    creditsDialogs.openCreditsUsageDialog({
      title: t('Start build with credits'),
      message: t('You are about to use {usageCreditPrice} credits to start this build. Continue?', {
        usageCreditPrice: price,
      }),
      successMessage: msg('Build started!'),
      async onConfirm() {
        // The credits are only taken when the game has been uploaded, and the export shows its own progress.
        creditsDialogs.closeCreditsUsageDialog();
        // Reached only from the confirmation. The usage dialog is closed first, so it does not
        // cover the progress that the export shows.
        onStartBuildWithCredits();
      },
    });
  };

  // The count is held at zero because usage can exceed the maximum: with max 5 and current 7 the
  // text says 0 builds remaining and 7/5 used. The branch below follows limitReached, not this
  // number.
  const remaining = (
    <Text noMargin>
      <Trans
        id={
          period === '30days'
            ? 'You have <0>{remainingBuilds}</0> {remainingBuilds, plural, one {build} other {builds}} remaining — you have used {usageRatio} in the past 30 days.'
            : 'You have <0>{remainingBuilds}</0> {remainingBuilds, plural, one {build} other {builds}} remaining — you have used {usageRatio} in the past 24h.'
        }
        values={{ remainingBuilds: Math.max(0, max - current), usageRatio: `${current}/${max}` }}
        components={[<b key="count" />]}
      />
    </Text>
  );
  return (
    <Surface variant="outlined" background="medium" style={{ padding: 12, borderRadius: 10 }}>
      {limitReached ? (
        <ColumnStack noMargin>
          {remaining}
          <Text noMargin>{t('Use Varnoth credits to start an export.')}</Text>
          <RowStack noMargin>
            <RaisedButton
              primary
              id="pay-build-with-credits-button"
              label={t('Purchase with {usageCreditPrice} credits', { usageCreditPrice: price })}
              disabled={!canStart}
              onClick={() => pay()}
            />
          </RowStack>
        </ColumnStack>
      ) : (
        <RowStack noMargin alignItems="center">
          <BuildsIcon color="secondary" style={{ fontSize: 32 }} />
          {remaining}
        </RowStack>
      )}
    </Surface>
  );
}
