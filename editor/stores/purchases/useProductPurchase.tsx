/*
 * Starts purchases of a product, paid either through a dialog or with credits. The first hook
 * remembers which of two dialogs is open and hands back that dialog, ready to render, with the
 * callbacks that open it. The second hook returns a function that goes through login, loaded
 * limits, price, missing credits and store password in that order, and stops at the first one that
 * fails. Only when all of them pass does it open a confirmation, and the request that spends the
 * credits is sent from there.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { type ProductListingData, type ProductType, shopApi } from '@editor/services/shop';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useState } from 'react';
import { findMissingCredits } from '../credits/findMissingCredits';
import { findPrice } from '../products/productPrices';
import { stores } from '../stores';
import { GiftPurchaseDialog } from './GiftPurchaseDialog';
import { ProductPurchaseDialog, type PurchaseOptions } from './ProductPurchaseDialog';

/** The purchases that a product's page starts, and the dialogs in which they go on. */
export function useProductPurchase(
  listing: ProductListingData,
  usageType: string,
  purchaseOptions?: PurchaseOptions,
) {
  const [openedDialog, setOpenedDialog] = useState<'purchase' | 'gift' | null>(null);
  // Closing sets the state back to null, which takes the dialog out of the tree, so the next
  // opening starts with a fresh one.
  const dialogProps = { productListingData: listing, usageType, onClose: () => setOpenedDialog(null) };
  return {
    buy: () => setOpenedDialog('purchase'),
    buyAsGift: () => setOpenedDialog('gift'),
    dialog:
      openedDialog === 'gift' ? (
        <GiftPurchaseDialog {...dialogProps} />
      ) : (
        openedDialog && <ProductPurchaseDialog {...dialogProps} {...purchaseOptions} />
      ),
  };
}

interface CreditsPurchaseTexts {
  /**
   * Translates when it is called, whereas the success message stays a descriptor for whoever shows
   * it.
   */
  getMessage(name: string, credits: number): string;
  successMessage: MessageDescriptor;
}

const assetPackTexts: CreditsPurchaseTexts = {
  // The keys of the values must match the placeholders in the text, so the name is passed under 0
  // to fill {0}.
  getMessage: (name, assetPackCreditsAmount) =>
    t('You are about to use {assetPackCreditsAmount} credits to purchase the asset pack {0}. Continue?', {
      assetPackCreditsAmount,
      0: name,
    }),
  successMessage: msg('🎉 You can now use your assets!'),
};
const courseTexts: CreditsPurchaseTexts = {
  getMessage: (translatedCourseTitle, creditsAmount) =>
    t(
      'You are about to use {creditsAmount} credits to purchase the course "{translatedCourseTitle}". Continue?',
      { creditsAmount, translatedCourseTitle },
    ),
  successMessage: msg('🎉 You can now follow your new course!'),
};
const gameTemplateTexts: CreditsPurchaseTexts = {
  getMessage: (name, gameTemplateCreditsAmount) =>
    t(
      'You are about to use {gameTemplateCreditsAmount} credits to purchase the game template {0}. Continue?',
      {
        gameTemplateCreditsAmount,
        0: name,
      },
    ),
  successMessage: msg('🎉 You can now use your template!'),
};

/**
 * Partial on purpose: a type without an entry here gets the asset pack texts at the lookup.
 */
const textsByType: Partial<Record<ProductType, CreditsPurchaseTexts>> = {
  COURSE: courseTexts,
  GAME_TEMPLATE: gameTemplateTexts,
};

/** Who has too few credits is offered more of them. */
export function useCreditsPurchase(): (listing: ProductListingData, usageType: string) => void {
  const user = useContext(AuthenticatedUserContext);
  const { creditsDialogs } = stores;
  const { showAlert } = useAlertDialogs();
  return async (listing, usageType) => {
    const { id, name, productType, creditPrices } = listing;
    // Read from the store at the moment of the call, so that a login since the last render counts.
    const { session } = user.store.getState();
    if (!session) return user.onOpenLoginDialog();
    // They are still loading right after a login.
    if (!user.store.getState().limits) await user.refresh('limits');
    // The store is read anew because the refresh may have ended without limits, and the missing
    // credits can't be told without them.
    if (!user.store.getState().limits)
      return showAlert({
        title: msg('Could not load your credits'),
        message: msg('Verify your internet connection or try again later.'),
      });
    const price = findPrice(creditPrices, usageType);
    if (!price) return console.error('Unable to find the price for the selected usage type', usageType);
    const missingCredits = await findMissingCredits(user, price.amount);
    // With any credits missing, the purchase ends here and has to be started again after buying
    // more.
    if (missingCredits > 0)
      return creditsDialogs.openCreditsPackageDialog({ missingCredits, placementId: 'asset-store' });
    const password = await creditsDialogs.askForStorePassword();
    if (password === null) return;
    const texts = textsByType[productType] ?? assetPackTexts;
    creditsDialogs.openCreditsUsageDialog({
      title: t('Purchase {0}', { 0: name }),
      message: texts.getMessage(name, price.amount),
      product: listing,
      successMessage: texts.successMessage,
      // Runs after the user agrees, with the session and password taken before. A failed request
      // rejects the promise, which leaves the error to the dialog.
      async onConfirm() {
        await shopApi('POST /product/:id/action/buy-with-credits', {
          path: { id },
          query: { password },
          session,
          body: { usageType: 'product-purchase', priceUsageType: usageType },
        });
      },
    });
  };
}
