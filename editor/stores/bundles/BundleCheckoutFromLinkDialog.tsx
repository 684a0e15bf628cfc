import { useCatalogue } from '@editor/services/Catalogue';
import { RouterContext } from '@editor/workbench/RouterContext';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoadedContent } from '@ui/status/LoadedContent';
import { useContext, useEffect } from 'react';
import { defaultUsageType, findPrice } from '../products/productPrices';
import { stores } from '../stores';
import { recordBundleOpenedUsage } from '../usageReports';
import { BundleInformationPage } from './BundleInformationPage';

interface BundleCheckoutFromLinkDialogProps {
  category: string;
  onClose(): void;
}

/** Sells the bundle to which a link on a web page leads, also to somebody without an account. */
export function BundleCheckoutFromLinkDialog({ category, onClose }: BundleCheckoutFromLinkDialogProps) {
  const { navigateToRoute } = useContext(RouterContext);
  const { bundles: catalogue } = stores;
  const bundles = useCatalogue(catalogue);
  const error = useStoreValue(catalogue.store, (state) => state.error);
  const bundle = bundles?.find(({ categories }) => categories.includes(category));
  const isMissing = bundles !== null && !bundle;
  useEffect(() => {
    if (isMissing) onClose();
  }, [isMissing, onClose]);
  useEffect(() => {
    if (!bundle) return;
    const price = findPrice(bundle.prices, defaultUsageType);
    recordBundleOpenedUsage({
      bundleName: bundle.name,
      bundleId: bundle.id,
      source: 'web-link',
      priceValue: price?.value,
      priceCurrency: price?.currency,
    });
  }, [bundle]);
  return (
    <Dialog
      open
      id="bundle-checkout-dialog"
      title=""
      fullscreen="always-even-on-desktop"
      flexColumnBody
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    >
      <LoadedContent
        value={bundle}
        error={error}
        errorText={t('An error occurred, please try again later.')}
        onRetry={() => void catalogue.reload()}
      >
        {(listing) => (
          <BundleInformationPage
            listing={listing}
            noActions
            purchaseOptions={{
              fastCheckout: true,
              onCloseWhenPurchaseSuccessful: () => {
                navigateToRoute('store', { bundle: listing.id });
                onClose();
              },
            }}
          />
        )}
      </LoadedContent>
    </Dialog>
  );
}
