import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser } from '@editor/account/UserStore';
import type { Session } from '@editor/services/makeServiceClient';
import {
  getCheckoutUrl,
  type ProductListingData,
  type ProductType,
  type ProductTypeInQuery,
  type Purchase,
  shopApi,
} from '@editor/services/shop';
import { useInterval } from '@foundation/hooks/useInterval';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { getUserUuid } from '@foundation/services/userUuid';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useEffect, useRef, useState } from 'react';
import { findPrice } from '../products/productPrices';
import { stores } from '../stores';
import { getOwnershipFields, isProductPaidFor, isProductReceived, mayOwnProduct } from './ownedProducts';

export const purchasePollingInterval = 3900;

/** Nobody has received a gift yet, and credits are no product that one has. They are found among the payments. */
const listPurchases = (session: Session, type: ProductType, isGift: boolean): Promise<Purchase[]> =>
  shopApi('GET /purchase', {
    query: {
      role: 'receiver',
      ...(isGift || type === 'CREDITS_PACKAGE'
        ? { invoiceable: true }
        : { productType: type.toLowerCase().replace('_', '-') as ProductTypeInQuery }),
    },
    session,
  });

interface Payment {
  /** Who pays. Null for somebody without an account. */
  session: Session | null;
  /** The ids of the purchases that the user had before. The clocks of the service and of this computer may differ. */
  earlierIds: ReadonlySet<string>;
}

/**
 * The payments that have begun. They are remembered when their dialog is closed: the user may still be paying, and must not
 * be asked a second time.
 */
const useBegunPayments = keepWithUser(() => new Map<string, Payment>());

interface CheckoutOptions {
  usageType: string;
  isGift?: boolean;
  /** Leads to the payment at once, also without an account. */
  isFast?: boolean;
  missingPriceMessage: MessageDescriptor;
}

/**
 * The payment page of a product, in the user's browser, and the purchase that comes out of it. While the user pays, the
 * page isn't opened again: it would ask for the same payment twice. Nor is it for a product that the user has already.
 */
export function useCheckout(
  product: ProductListingData,
  { usageType, isGift = false, isFast, missingPriceMessage }: CheckoutOptions,
) {
  const user = useContext(AuthenticatedUserContext);
  const { creditsDialogs } = stores;
  const { showAlert, showConfirmation } = useAlertDialogs();
  const isMounted = useIsMounted();
  const isOpening = useRef(false);
  const begunPayments = useBegunPayments();
  const getPaymentKey = (session: Session | null) => [session?.userId, product.id, usageType, isGift].join();
  const [payment, setPayment] = useState(() => {
    const { session } = user.store.getState();
    const begun = begunPayments.get(getPaymentKey(session));
    return begun ? { ...begun, session } : null;
  });
  /** The user may have come to buy another gift, or more credits, and not for the payment of an earlier dialog. */
  const [isResumed] = useState(payment !== null);
  const [purchase, setPurchase] = useState<Purchase | null>(null);
  const isPaying = payment !== null && !purchase;
  /** The payment page that the browser didn't let the editor open. */
  const [blockedUrl, setBlockedUrl] = useState<string | null>(null);

  const say = (message: MessageDescriptor) => showAlert({ title: msg('An error happened'), message });

  const confirmPayment = () =>
    showConfirmation({
      title: msg('Pay for {name}?', { name: escapeMarkdown(product.name) }),
      message: msg(
        'You may have bought this before: the store cannot tell at the moment whether it is yours. Continue only if it is not.',
      ),
      confirmButtonLabel: msg('Continue'),
    });

  const findNewPurchase = (purchases: readonly Purchase[]) =>
    payment?.session &&
    purchases.find(
      (each) => each.productId === product.id && each.isGift === isGift && !payment.earlierIds.has(each.id),
    );
  const showPurchase = (found: Purchase) => {
    if (payment) begunPayments.delete(getPaymentKey(payment.session));
    setPurchase(found);
  };

  const open = async (): Promise<void> => {
    if (isOpening.current) return;
    const price = findPrice(product.prices, usageType);
    if (!price) {
      console.error('Unable to find the price for the usage type', usageType);
      return say(missingPriceMessage);
    }
    isOpening.current = true;
    try {
      const { session, profile } = user.store.getState();
      const [earlier] = await Promise.all([
        session ? listPurchases(session, product.productType, isGift) : [],
        // An earlier payment may have come through since they were loaded.
        isGift ? null : user.refresh(...getOwnershipFields(product)),
      ]);
      // The user may have cancelled while the service was slow.
      if (!isMounted.current) return;
      const found = findNewPurchase(earlier);
      if (found && !purchase) return showPurchase(found);
      if (!isGift) {
        const owned = user.store.getState();
        if (isProductReceived(owned, product.id) || isProductPaidFor(owned, product)) return;
        if (mayOwnProduct(owned, product) && !(await confirmPayment())) return;
      }
      // The profile may still be loading, but what a signed-in user buys belongs to the account.
      const buyer = session
        ? { userId: session.userId, email: profile?.email ?? session.email }
        : { userUuid: getUserUuid() };
      const password = await creditsDialogs.askForStorePassword();
      if (password === null) return;
      const url = getCheckoutUrl(product, price.name, {
        ...buyer,
        language: i18n.locale,
        isGift,
        isFast,
        password,
      });
      setBlockedUrl(EditorWindow.openPaymentPage(url) ? null : url);
      const begun = { session, earlierIds: new Set(earlier.map(({ id }) => id)) };
      begunPayments.set(getPaymentKey(session), begun);
      setPayment(begun);
      setPurchase(null);
    } catch (error) {
      console.error('Unable to get the checkout URL', error);
      await showAlert(failureAlert(msg('An error happened'), error, msg('Unable to get the checkout URL.')));
    } finally {
      isOpening.current = false;
    }
  };

  const findPurchase = async () => {
    if (!payment?.session) return;
    try {
      const found = findNewPurchase(await listPurchases(payment.session, product.productType, isGift));
      if (found) showPurchase(found);
    } catch (error) {
      console.error('Unable to check if the product was bought:', error);
    }
  };
  const canFind = isPaying && payment.session !== null;
  useInterval(findPurchase, canFind ? purchasePollingInterval : null);
  // Perhaps while the dialog was closed.
  useOnce(canFind, findPurchase);

  return {
    openCheckout: async () => {
      if (!payment) await open();
    },
    /** For a user who has closed the payment page, or buys the same again. */
    reopenCheckout: open,
    isPaying,
    isResumed,
    purchase,
    blockedUrl,
  };
}

/** Calls it once, as soon as it may be called. */
export function useOnce(canCall: boolean, call: () => unknown): void {
  const isCalled = useRef(false);
  useEffect(() => {
    if (!canCall || isCalled.current) return;
    isCalled.current = true;
    call();
  });
}
