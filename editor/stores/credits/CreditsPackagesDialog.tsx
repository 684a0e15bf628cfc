import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { areSocialsHidden } from '@editor/account/community/communityLinkFields';
import { CatalogueContent } from '@editor/services/CatalogueContent';
import type { ProductListingData } from '@editor/services/shop';
import { getHelpLink } from '@foundation/helpLinks';
import { i18n, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { StatusChip } from '@ui/chips/StatusChip';
import { Dialog } from '@ui/dialogs/Dialog';
import { CoinIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useState } from 'react';
import { defaultUsageType, findPrice, getProductPriceText } from '../products/productPrices';
import { ProductPurchaseDialog } from '../purchases/ProductPurchaseDialog';
import { stores } from '../stores';
import type { CreditsOffer } from './CreditsDialogsStore';
import {
  findBestValue,
  findSuggestedPackage,
  getCreditsAmountFromPackageId,
  getCreditsDialogVariant,
  getCreditsPackageValueDescription,
  getPackageSavingsPercentages,
} from './creditsPackages';

function getUsages(isAiFocused: boolean) {
  const assetStore = {
    title: t('Fill your game'),
    description: t('Buy asset packs, game templates and sounds in the Varnoth asset store.'),
  };
  const ai = {
    title: t('Build with the AI'),
    description: isAiFocused
      ? t(
          'Keep asking the AI to add features, fix bugs and build entire scenes, without waiting for your usage to reset.',
        )
      : t('Ask the AI to add features, fix bugs and build entire scenes for you.'),
  };
  const publish = {
    title: t('Publish and grow'),
    description: t('Export to Android and iOS, and get your game featured on the games website.'),
  };
  return isAiFocused ? [ai, assetStore, publish] : [assetStore, ai, publish];
}

function getExplanation(missingCredits: number, isAiFocused: boolean): string {
  if (missingCredits > 0)
    return t("You're {missingCredits} credits short - top up your account to purchase this item.", {
      missingCredits,
    });
  return isAiFocused
    ? t('Credits are spent only when you use them, never expire, and work everywhere in Varnoth.')
    : t(
        'One balance for everything: the asset store, the AI and publishing your games. Credits never expire.',
      );
}

/** What credits are for, and the packages in which they are sold. */
export function CreditsPackagesDialog(props: CreditsOffer & { onClose(): void }) {
  const { missingCredits, placementId, onClose } = props;
  const { creditsPackages } = stores;
  const user = useContext(AuthenticatedUserContext);
  const balance = useAuthenticatedUser(({ limits }) => limits?.credits.userBalance.amount);
  useEffect(() => void user.refresh('limits'), [user]);
  const [variant] = useState(() =>
    getCreditsDialogVariant(placementId, user.store.getState().limits?.creditsPackageDialogDisplayConfig),
  );
  const isAiFocused = variant === 'ai';
  const hidesSocials = useAuthenticatedUser(({ limits }) => areSocialsHidden(limits));
  const [bought, setBought] = useState<ProductListingData | null>(null);
  const helpLink = getHelpLink('/interface/profile/credits');

  return (
    <Dialog
      open
      id="credits-packages-dialog"
      title={isAiFocused ? t('Keep building with the AI') : t('Get more credits')}
      maxWidth="md"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    >
      {balance !== undefined && (
        <StatusChip
          icon={<CoinIcon fontSize="small" />}
          label={t('{0} credits', { 0: i18n.number(balance) })}
        />
      )}
      <Text>{getExplanation(missingCredits, isAiFocused)}</Text>
      {variant !== 'compact' &&
        getUsages(isAiFocused).map(({ title, description }) => (
          <Text key={title} noMargin>
            <b>{title}</b> {description}
          </Text>
        ))}
      <CatalogueContent
        catalogue={creditsPackages}
        errorText={t("Can't load the credits packages. Verify your internet connection or retry later.")}
      >
        {(packages) => {
          const suggested = findSuggestedPackage(packages, missingCredits);
          const savings = getPackageSavingsPercentages(packages);
          const highlightedId = suggested?.id ?? findBestValue(savings);
          return (
            <div
              style={{
                display: 'grid',
                gridTemplateColumns: 'repeat(auto-fit, minmax(180px, 1fr))',
                gap: 12,
                margin: '16px 0',
              }}
            >
              {packages.map((listing) => (
                <PackageCard
                  key={listing.id}
                  listing={listing}
                  savingsPercentage={savings.get(listing.id)}
                  highlight={
                    listing.id === highlightedId ? (suggested ? t('Recommended') : t('Best value')) : null
                  }
                  isAiFocused={isAiFocused}
                  onBuy={() => setBought(listing)}
                />
              ))}
            </div>
          );
        }}
      </CatalogueContent>
      {helpLink && (
        <Text color="secondary">
          {t('Not sure how many credits you need?')}{' '}
          <Link href={helpLink} onClick={() => EditorWindow.openExternalURL(helpLink)}>
            {t('Check this guide')}
          </Link>
        </Text>
      )}
      {placementId === 'profile' && !hidesSocials && (
        <Text color="secondary">
          {t('Follow Varnoth on socials and check your profile to get free credits!')}
        </Text>
      )}
      {bought && (
        <ProductPurchaseDialog
          productListingData={bought}
          usageType={
            (findPrice(bought.prices, defaultUsageType) ?? findPrice(bought.prices))?.usageType ?? ''
          }
          onClose={() => setBought(null)}
          onCloseWhenPurchaseSuccessful={() => {
            setBought(null);
            if (missingCredits > 0) onClose();
          }}
        />
      )}
    </Dialog>
  );
}

interface PackageCardProps {
  listing: ProductListingData;
  savingsPercentage: number | undefined;
  highlight: string | null;
  isAiFocused: boolean;
  onBuy(): void;
}

function PackageCard({ listing, savingsPercentage, highlight, isAiFocused, onBuy }: PackageCardProps) {
  const amount = getCreditsAmountFromPackageId(listing.id);
  const Button = highlight ? RaisedButton : FlatButton;
  return (
    <Surface
      id={`credits-package-${listing.id}`}
      variant="outlined"
      background={highlight ? 'light' : 'medium'}
      style={{
        display: 'flex',
        flexDirection: 'column',
        gap: 8,
        padding: 16,
        borderRadius: 8,
        ...(highlight && { borderColor: 'var(--theme-premium-teal)' }),
      }}
    >
      <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', minHeight: 28 }}>
        <CoinIcon />
        {highlight && <StatusChip size="small" tone="info" label={highlight} />}
      </div>
      <Text noMargin size="sub-title">
        {amount ? t('{0} credits', { 0: i18n.number(amount) }) : listing.name}
      </Text>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <Text noMargin>{getProductPriceText(listing, defaultUsageType) || getProductPriceText(listing)}</Text>
        {savingsPercentage && (
          <StatusChip
            size="small"
            tone="success"
            label={t('Save {savingsPercentage}%', { savingsPercentage })}
          />
        )}
      </div>
      <Text noMargin color="secondary" style={{ flex: 1 }}>
        {getCreditsPackageValueDescription(amount, isAiFocused)}
      </Text>
      <Button
        fullWidth
        primary={!highlight}
        color={highlight ? 'premium' : undefined}
        label={t('Purchase')}
        onClick={onBuy}
      />
    </Surface>
  );
}
