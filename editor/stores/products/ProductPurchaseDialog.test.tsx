// @vitest-environment happy-dom
import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import type { ProductListingData, Purchase } from '@editor/services/shop';
import { Store } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { beforeEach, expect, it, vi } from 'vitest';
import { ProductPurchaseDialog } from './ProductPurchaseDialog';

/**
 * Hoisted because vi.mock runs before the imports and its factory needs this object. The mock
 * reads the property at each call, so a test can replace the array halfway and the next request
 * sees it.
 */
const service = vi.hoisted(() => ({ purchases: [] as Partial<Purchase>[] }));
vi.mock('@editor/services/shop', () => ({
  // Answers each request with the purchases, whatever was asked for.
  shopApi: async () => service.purchases,
  getCheckoutUrl: () => 'https://pay/',
}));

/**
 * Keeps the tests from opening a real payment page. How often it was called is what they check.
 */
const openPage = vi.spyOn(EditorWindow, 'openPaymentPage').mockReturnValue(true);
// The spy and the purchases are shared by all tests. mockClear forgets the calls but keeps the
// mocked return value.
beforeEach(() => {
  openPage.mockClear();
  service.purchases = [];
});

/** Ada, who buys something. What the service says is in the store only after `onPurchaseSuccessful` or `refresh`. */
function open(
  productType: ProductListingData['productType'],
  answers: Partial<Record<'received' | 'refreshed', object>> = {},
  isUnlocked?: boolean,
) {
  // Only the fields that matter here are filled in, hence the cast.
  const store = new Store({
    ...signedOutState,
    session: { userId: 'ada' },
    profile: { id: 'ada', email: 'ada@example.org' },
  } as AuthenticatedUserState);
  const user = {
    ...signedOutUser,
    store,
    // Without answers the update is empty, so a test sees the user receive something only if it
    // says so.
    onPurchaseSuccessful: async () => store.update(answers.received ?? {}),
    refresh: async () => store.update(answers.refreshed ?? {}),
  };
  const product = { id: 'thing', name: 'Thing', productType, prices: [{ usageType: 'default' }] };
  const onClose = vi.fn();
  // A function, so that a test can render the dialog again after unmounting it, with the same user
  // store and the same onClose.
  const dialog = () => (
    <AuthenticatedUserContext value={user}>
      <ProductPurchaseDialog
        productListingData={product as unknown as ProductListingData}
        usageType="default"
        isUnlocked={isUnlocked}
        onClose={onClose}
      />
    </AuthenticatedUserContext>
  );
  return { ...renderWidget(dialog()), dialog, onClose };
}

const isWaiting = () => screen.findByText('Waiting for the purchase confirmation...');

it('asks nobody to pay for what they have received', async () => {
  const { onClose } = open('ASSET_PACK', { received: { receivedAssetPacks: [{ id: 'thing' }] } });
  // Polled, because the dialog first has to wait for the user's data before it closes.
  await expect.poll(() => onClose.mock.calls.length).toBeGreaterThan(0);
  expect(openPage).not.toHaveBeenCalled();
});

it('goes on with a payment whose dialog was closed, and opens its page again only if asked to', async () => {
  const { unmount, dialog } = open('CREDITS_PACKAGE');
  await isWaiting();
  unmount();
  const { user } = renderWidget(dialog());
  await isWaiting();
  // Two dialogs were mounted by now, but the second took up the payment of the first without
  // opening the page again.
  expect(openPage).toHaveBeenCalledTimes(1);
  await user.click(screen.getByText('Open the payment page again'));
  await expect.poll(() => openPage.mock.calls.length).toBe(2);

  // From here on the service knows a new purchase. The next click finds it and reports success, so
  // the count of opened pages stays at 2 instead of reaching 3.
  service.purchases = [{ id: 'new', productId: 'thing', isGift: false }];
  await user.click(screen.getByText('Open the payment page again'));
  await screen.findByText('Your purchase has been processed!');
  expect(openPage).toHaveBeenCalledTimes(2);
});

it('waits for a course that is paid for, and still locked', async () => {
  // The purchase is known to the service and, after a refresh, to the user's store. Only
  // isUnlocked, which is false, keeps the dialog waiting, and it must not ask for a second
  // payment.
  service.purchases = [{ id: 'old', productId: 'thing', isGift: false }];
  open('COURSE', { refreshed: { coursePurchases: service.purchases } }, false);
  await isWaiting();
  expect(openPage).not.toHaveBeenCalled();
});
