// @vitest-environment happy-dom
import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
} from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import type { ProductListingData, Purchase } from '@editor/services/shop';
import { msg } from '@foundation/i18n';
import { WebApiError } from '@foundation/services/WebApiError';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { act, renderHook, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import type { ComponentProps, ReactNode } from 'react';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { CreditsUsageDialog } from '../credits/CreditsUsageDialog';
import { stores } from '../stores';
import { GiftPurchaseDialog } from './GiftPurchaseDialog';
import { ProductPurchaseDialog } from './ProductPurchaseDialog';
import { purchasePollingInterval } from './useCheckout';
import { useCreditsPurchase } from './useProductPurchase';

/**
 * vi.mock factories are lifted above the imports, so what they use has to be created by
 * vi.hoisted. The tests change this shared object to decide what the service says.
 */
const service = vi.hoisted(() => ({
  purchases: [] as Partial<Purchase>[],
  // Awaited by the mocked shopApi before it returns. A test can hold the service back with a
  // pending promise, or put a spy here to see the arguments.
  answer: async (..._call: unknown[]) => {},
  getCheckoutUrl: vi.fn((..._args: unknown[]) => 'https://pay/'),
}));
vi.mock('@editor/services/shop', () => ({
  // Gives the same purchases for whichever route is asked. The list is read after the answer has
  // settled, so a list replaced during the wait is the one returned.
  shopApi: async (...call: unknown[]) => {
    await service.answer(...call);
    return service.purchases;
  },
  getCheckoutUrl: service.getCheckoutUrl,
}));

const openPage = vi.spyOn(EditorWindow, 'openPaymentPage').mockReturnValue(true);
// mockClear forgets the calls but keeps the return value set above, which mockReset would drop.
// The calls of getCheckoutUrl aren't cleared, so a test that reads them has to take the last one.
beforeEach(() => {
  openPage.mockClear();
  service.purchases = [];
  service.answer = async () => {};
});

/**
 * An empty array is truthy, so the dialog counts these purchase lists as loaded. A null list
 * without a load error would keep it loading instead.
 */
const ada = {
  session: { userId: 'ada', email: 'ada@example.org' },
  profile: { id: 'ada', email: 'ada@example.org' },
  ...{ assetPackPurchases: [], gameTemplatePurchases: [], coursePurchases: [], bundlePurchases: [] },
} as unknown as AuthenticatedUserState;

/**
 * The buyer is the state that the dialog starts from. The refreshed fields are merged over it at a
 * refresh, so a test can tell what was known at opening from what was learnt later.
 */
interface Scene {
  /** What the service says is in the store only after `refresh`. */
  refreshed?: Partial<AuthenticatedUserState>;
  buyer?: Partial<AuthenticatedUserState>;
}

/** Somebody who buys something: Ada, if nobody else is named. */
function prepare(
  productType: ProductListingData['productType'],
  { refreshed = {}, buyer = ada }: Scene = {},
) {
  // Ignores which fields are asked for and overwrites just those of the scene. With the default {}
  // a refresh changes nothing, so the product never arrives.
  const user = { ...makeUser(buyer), refresh: async () => user.store.update(refreshed) };
  const product = { id: 'thing', name: 'Thing', productType, prices: [{ usageType: 'default' }] };
  const onClose = vi.fn();
  const props = {
    productListingData: product as unknown as ProductListingData,
    usageType: 'default',
    onClose,
  };
  // Serves as a plain function for show and as a component for renderHook. The user object stays
  // the same within a scene, so a dialog that is opened a second time meets the same account and
  // store.
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>
  );
  const show = (dialog: ReactNode) => renderWidget(wrapper({ children: dialog }));
  return {
    store: user.store,
    wrapper,
    onClose,
    open: (more: Partial<ComponentProps<typeof ProductPurchaseDialog>> = {}) =>
      show(<ProductPurchaseDialog {...props} {...more} />),
    openGift: () => show(<GiftPurchaseDialog {...props} />),
  };
}

const isWaiting = () => screen.findByText('Waiting for the purchase confirmation...');

it('asks nobody to pay for what they have received', async () => {
  // The pack has the id of the product but reaches the store with the refresh. Then useIsOwned
  // turns true and the dialog's effect calls onClose without a payment.
  const receivedAssetPacks = [{ id: 'thing' }] as AuthenticatedUserState['receivedAssetPacks'];
  const { onClose, open } = prepare('ASSET_PACK', { refreshed: { receivedAssetPacks } });
  open();
  await expect.poll(() => onClose.mock.calls.length).toBeGreaterThan(0);
  expect(openPage).not.toHaveBeenCalled();
});

it('goes on with a payment whose dialog was closed, and opens its page again only if asked to', async () => {
  // Who logs in from the dialog pays like everybody else.
  const { store, open } = prepare('CREDITS_PACKAGE', { buyer: {} });
  const first = open();
  // The dialog was opened without a profile, so logging in doesn't start the checkout by itself:
  // the click on Continue is needed.
  act(() => store.update(ada));
  await first.user.click(await screen.findByText('Continue'));
  await isWaiting();
  first.unmount();
  const { user } = open();
  await isWaiting();
  // Still one call after the second opening: the dialog resumes the waiting payment instead of
  // starting another.
  expect(openPage).toHaveBeenCalledTimes(1);
  await user.click(screen.getByText('Open the payment page again'));
  await expect.poll(() => openPage.mock.calls.length).toBe(2);

  // The purchase arrives unnoticed, and the click on the button has to find it before a page
  // opens. That is why the count stays at 2 below.
  service.purchases = [{ id: 'new', productId: 'thing', isGift: false }];
  await user.click(screen.getByText('Open the payment page again'));
  await screen.findByText('Your purchase has been processed!');
  expect(openPage).toHaveBeenCalledTimes(2);
});

it('opens the payment page of a gift again', async () => {
  const { openGift } = prepare('BUNDLE');
  const first = openGift();
  await isWaiting();
  first.unmount();
  const { user } = openGift();
  await user.click(screen.getByText('Open the payment page again'));
  await expect.poll(() => openPage.mock.calls.length).toBe(2);
});

it.each([
  ['a gift', 'Your gift is ready!', 'Buy as a gift'],
  ['credits', 'Your purchase has been processed!', 'Get more credits'],
])('offers to buy %s anew to who comes back after the payment', async (what, ready, buyAnother) => {
  // The name in the test title also picks the dialog, so renaming the first row would silently
  // test credits twice.
  const isGift = what === 'a gift';
  const { open, openGift } = prepare(isGift ? 'BUNDLE' : 'CREDITS_PACKAGE');
  const show = () => (isGift ? openGift() : open());
  const first = show();
  await isWaiting();
  first.unmount();
  // The payment goes through while no dialog is open. The next one has to report it without
  // opening a page, hence the single call below.
  service.purchases = [{ id: 'first', productId: 'thing', isGift }];
  const { user } = show();
  await screen.findByText(ready);
  expect(openPage).toHaveBeenCalledTimes(1);
  await user.click(screen.getByRole('button', { name: buyAnother }));
  // The service still lists the purchase 'first' here. Waiting again shows that it isn't taken for
  // the result of the new payment.
  await isWaiting();
  expect(openPage).toHaveBeenCalledTimes(2);
});

it('opens no payment page once the dialog was closed', async () => {
  let answer = () => {};
  // Holds back the service's answers until the dialog is gone, so that the checkout is caught in
  // the middle of its work.
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  service.answer = () => isAnswered;
  const { unmount } = prepare('CREDITS_PACKAGE').open();
  unmount();
  answer();
  // A timeout runs after the pending promise callbacks. Without this pause the assertion would
  // pass before a late page had a chance to open.
  await new Promise((resolve) => setTimeout(resolve));
  expect(openPage).not.toHaveBeenCalled();
});

it('links a purchase to the account whose profile is still loading', async () => {
  // The profile is null but the session is there, so the id and e-mail expected in the checkout
  // URL have to come from the session. The fast checkout lets the dialog go on without a profile.
  prepare('BUNDLE', { buyer: { ...ada, profile: null } }).open({ fastCheckout: true });
  await expect.poll(() => openPage.mock.calls.length).toBe(1);
  expect(service.getCheckoutUrl.mock.lastCall![2]).toMatchObject({ userId: 'ada', email: 'ada@example.org' });
});

/**
 * A purchase made just now lies within the 24 hours in which isProductPaidFor trusts that the
 * product will still be unlocked.
 */
const createdAt = new Date().toISOString();
const purchases = [{ id: 'old', productId: 'thing', isGift: false, createdAt }] as Purchase[];
const bundle = { id: 'bundle', includedProducts: [{ productId: 'thing' }] };
it.each<[string, ProductListingData['productType'], Partial<AuthenticatedUserState>]>([
  ['a pack that is paid for, and not there yet', 'ASSET_PACK', { assetPackPurchases: purchases }],
  ['a course that is paid for, and still locked', 'COURSE', { coursePurchases: purchases }],
  [
    'a course of a bundle',
    'COURSE',
    { receivedBundles: [bundle] as unknown as AuthenticatedUserState['receivedBundles'] },
  ],
])('waits for %s', async (_, productType, refreshed) => {
  // A course isn't among the received products, so its state is passed in. For the pack isUnlocked
  // stays undefined, and the received lists decide.
  prepare(productType, { refreshed }).open(productType === 'COURSE' ? { isUnlocked: false } : {});
  await isWaiting();
  expect(openPage).not.toHaveBeenCalled();
});

it('lets slow answers about a purchase arrive before it asks again', async () => {
  // Just the polling interval is faked. Promises and timeouts run on in real time, so the dialog
  // can reach its waiting stage.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // Never settles, so the refresh that contains it stays pending. Ten intervals pass below, yet
  // the polling may add just one call to the one made at once.
  const onUnlock = vi.fn(() => new Promise<void>(() => {}));
  prepare('COURSE', { buyer: { ...ada, coursePurchases: purchases } }).open({ isUnlocked: false, onUnlock });
  await isWaiting();
  vi.advanceTimersByTime(10 * purchasePollingInterval);
  vi.useRealTimers();
  // At once, and at the first interval.
  expect(onUnlock).toHaveBeenCalledTimes(2);
});

// In both rows isProductPaidFor is false but mayOwnProduct is true: receivedBundles could hold the
// pack and failed to load, or a purchase exists that is older than 24 hours.
it.each<[string, Partial<AuthenticatedUserState>]>([
  ['nobody can tell what the user owns', { loadErrors: { receivedBundles: new Error('No connection') } }],
  [
    'an old purchase was never unlocked, as after a refund',
    { assetPackPurchases: [{ ...purchases[0]!, createdAt: '2024-05-01T10:00:00Z' }] },
  ],
])('asks before a payment when %s', async (_, refreshed) => {
  const { user } = prepare('ASSET_PACK', { refreshed }).open();
  await screen.findByText('Pay for Thing?');
  expect(openPage).not.toHaveBeenCalled();
  // The dialog has a Continue button too. The last match in the document belongs to the question.
  await user.click(screen.getAllByText('Continue').at(-1)!);
  await expect.poll(() => openPage.mock.calls.length).toBe(1);
});

it('sells to who is logged in although a list that says nothing of the product is missing', async () => {
  // Game templates aren't among the ownership fields of an asset pack, so this error leaves no
  // doubt and no question is asked.
  const loadErrors = { receivedGameTemplates: new Error('No connection') };
  prepare('ASSET_PACK', { refreshed: { loadErrors } }).open();
  await isWaiting();
  expect(openPage).toHaveBeenCalledTimes(1);
});

it.each([
  ['until it is there, also once the dialog is closed', null, 2],
  ['also when the answer got lost', new TypeError('Failed to fetch'), 2],
  ['only once after a refusal', new WebApiError('', 403, 'auth/wrong-password', null), 1],
])('looks for what was bought with credits %s', async (_, failure, refreshes) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const received = { receivedAssetPacks: [{ id: 'thing' }] } as Partial<AuthenticatedUserState>;
  // One answer is used up before mockClear. Of the two that count, the first still lacks the pack
  // and the second brings it, which ends the search.
  const answers = [{}, {}, received];
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const buyer = makeUser(ada);
  const refresh = vi.fn(async () => buyer.store.update(answers.shift()!));
  const product = { id: 'thing' } as ProductListingData;
  const onConfirm = async () => {
    if (failure) throw failure;
  };
  const usage = { title: '', message: '', successMessage: msg('Done'), onConfirm, product };
  const { unmount } = renderWidget(
    <AuthenticatedUserContext value={{ ...buyer, refresh }}>
      <CreditsUsageDialog {...usage} onClose={() => {}} />
    </AuthenticatedUserContext>,
  );
  refresh.mockClear();
  // Clicks the element directly, because user-event waits on setTimeout between its steps and
  // would hang while that is faked.
  await act(async () => screen.getByRole('button', { name: 'Purchase' }).click());
  unmount();
  // Retries would fall at 2, 6, 14 and 30 seconds. A search that didn't stop once the pack arrived
  // would therefore show more than two refreshes.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(refresh).toHaveBeenCalledTimes(refreshes);
});

it('takes the credits of whoever has chosen the product, and of nobody who logs in later', async () => {
  // The balance of 500 covers the price of 100, so buy leaves a usage to confirm in
  // creditsDialogs.
  const limits = { credits: { userBalance: { amount: 500 } } } as AuthenticatedUserState['limits'];
  const { store, wrapper } = prepare('ASSET_PACK', { buyer: { ...ada, limits } });
  const creditPrices = [{ usageType: 'default', amount: 100 }];
  const buy = renderHook(useCreditsPurchase, { wrapper }).result.current;
  await buy({ id: 'thing', name: 'Thing', creditPrices } as unknown as ProductListingData, 'default');
  store.update({ session: { ...ada.session!, userId: 'ben' } });
  // Set after buy has finished, so that the spy records what the confirmation sends. The session
  // must be Ada's, although the store holds Ben's by now.
  service.answer = vi.fn(async () => {});
  await stores.creditsDialogs.store.getState().usage!.onConfirm();
  expect(service.answer).toHaveBeenCalledWith(
    'POST /product/:id/action/buy-with-credits',
    expect.objectContaining({ session: ada.session }),
  );
});
