// @vitest-environment happy-dom
import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import type { ProductListingData } from '@editor/services/shop';
import { Store } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { ProductPurchaseDialog } from './ProductPurchaseDialog';

vi.mock('@editor/services/shop', () => ({ shopApi: async () => [], getCheckoutUrl: () => 'https://pay/' }));

it.each([
  { hasPaidMeanwhile: true, payments: 0 },
  { hasPaidMeanwhile: false, payments: 1 },
])('asks nobody to pay twice: %j', async ({ hasPaidMeanwhile, payments }) => {
  const openPage = vi.spyOn(EditorWindow, 'openPaymentPage').mockReset().mockReturnValue(true);
  const store = new Store({
    ...signedOutState,
    session: { userId: 'ada' },
    profile: { id: 'ada', email: 'ada@example.org' },
  } as AuthenticatedUserState);
  const onPurchaseSuccessful = async () => {
    if (hasPaidMeanwhile) store.update({ receivedAssetPacks: [{ id: 'pack' }] as never });
  };
  const pack = { id: 'pack', name: 'Pack', productType: 'ASSET_PACK', prices: [{ usageType: 'default' }] };
  const onClose = vi.fn();
  const { findByText } = renderWidget(
    <AuthenticatedUserContext value={{ ...signedOutUser, store, onPurchaseSuccessful }}>
      <ProductPurchaseDialog
        productListingData={pack as unknown as ProductListingData}
        usageType="default"
        onClose={onClose}
      />
    </AuthenticatedUserContext>,
  );
  if (hasPaidMeanwhile) await expect.poll(() => onClose.mock.calls.length).toBeGreaterThan(0);
  else await findByText('Complete your payment on the web browser');
  expect(openPage).toHaveBeenCalledTimes(payments);
});
