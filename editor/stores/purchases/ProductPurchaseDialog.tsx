/*
 * Sends a user to the payment page for a store product and stays open until the product has
 * arrived. The payment's state comes from useCheckout, what is owned or paid for comes from the
 * user store, and the dialog derives one stage from both that decides its text and buttons. Once
 * something is bought, the user's data is refreshed at an interval until the product is there.
 * Closing before that hands the search over to refreshPurchases, which goes on without the dialog.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import { purchaseFields } from '@editor/account/userData';
import type { ProductListingData, ProductType } from '@editor/services/shop';
import { useInterval } from '@foundation/hooks/useInterval';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { type ReactNode, useContext, useEffect, useState } from 'react';
import { getOwnershipFields, isProductPaidFor, useIsOwned } from './ownedProducts';
import { refreshPurchases } from './refreshPurchases';
import { purchasePollingInterval, useCheckout, useOnce } from './useCheckout';

/**
 * Holds message descriptors instead of translated strings: these constants are created once when
 * the module loads, while i18n._ translates them at rendering.
 */
interface PurchaseTexts {
  /**
   * Not shown by the dialog itself but handed to useCheckout.
   */
  missingPrice: MessageDescriptor;
  logIn: MessageDescriptor;
  /**
   * {0} becomes the product's name and {1} the e-mail of the profile, so it is used just when
   * there is a profile.
   */
  ready: MessageDescriptor;
  waiting: MessageDescriptor;
  success: MessageDescriptor;
}

/**
 * Stands apart from the table because it is also the fallback for a product type without an entry
 * there.
 */
const assetPackTexts: PurchaseTexts = {
  missingPrice: msg('Unable to find the price for this asset pack. Please try again later.'),
  logIn: msg(
    'Asset packs will be linked to your user account and available for all your projects. Log-in or sign-up to purchase this pack (or restore your existing purchase).',
  ),
  ready: msg('The asset pack {0} will be linked to your account {1}.'),
  waiting: msg(
    "Once you're done, come back to Varnoth and the assets will be added to your account automatically.",
  ),
  success: msg('You can now go back to the asset store to use the assets in your games.'),
};

const texts: Partial<Record<ProductType, PurchaseTexts>> = {
  ASSET_PACK: assetPackTexts,
  GAME_TEMPLATE: {
    missingPrice: msg('Unable to find the price for this game template. Please try again later.'),
    logIn: msg(
      'Game templates will be linked to your user account and available for all your projects. Log-in or sign-up to purchase this game template. (or restore your existing purchase).',
    ),
    ready: msg('The game template {0} will be linked to your account {1}.'),
    waiting: msg(
      "Once you're done, come back to Varnoth and the game template will be added to your account automatically.",
    ),
    success: msg('You can now go back to the store to use your new game template.'),
  },
  BUNDLE: {
    missingPrice: msg('Unable to find the price for this bundle. Please try again later.'),
    logIn: msg(
      'Bundles and their content will be linked to your user account and available for all your projects. Log-in or sign-up to purchase this bundle. (or restore your existing purchase).',
    ),
    ready: msg('The bundle {0} will be linked to your account {1}.'),
    waiting: msg(
      "Once you're done, come back to Varnoth and the bundle will be added to your account automatically.",
    ),
    success: msg('You can now go back to use your new bundle.'),
  },
  COURSE: {
    missingPrice: msg('Unable to find the price for this course. Please try again later.'),
    logIn: msg(
      'Courses will be linked to your user account and available indefinitely. Log in or sign up to purchase this course or restore a previous purchase.',
    ),
    ready: msg('The course {0} will be linked to your account {1}.'),
    waiting: msg(
      "Once you're done, come back to Varnoth and the course will be added to your account automatically.",
    ),
    success: msg('You can now go back to the course.'),
  },
  CREDITS_PACKAGE: {
    missingPrice: msg('Unable to find the price for this credits package. Please try again later.'),
    logIn: msg(
      'Credits will be linked to your user account. Log-in or sign-up to purchase this credits package.',
    ),
    ready: msg('The credits package {0} will be linked to your account {1}.'),
    waiting: msg(
      "Once you're done, come back to Varnoth and the credits will be added to your account automatically.",
    ),
    success: msg('You can now use your new credits.'),
  },
};

export const WaitingLine = ({ children }: { children: ReactNode }) => (
  <span style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
    <CircularProgress size={20} />
    <Text noMargin>{children}</Text>
  </span>
);

/** Browsers may take the payment page for a pop-up that nobody has asked for. */
export const BlockedPageLink = ({ url }: { url: string | null }) =>
  url && (
    <Text>
      <Link href={url} onClick={() => EditorWindow.openExternalURL(url)}>
        {t('Your browser has blocked the payment page. Click here to open it.')}
      </Link>
    </Text>
  );

export interface PurchaseOptions {
  /** Leads to the payment at once. Whoever has no account gets an e-mail with what they need to make one. */
  fastCheckout?: boolean;
  /**
   * Called instead of onClose, not in addition to it, when the dialog is closed after the product
   * has arrived. Whoever passes it has to close the dialog there.
   */
  onCloseWhenPurchaseSuccessful?(): void;
}

/**
 * Without isUnlocked, the received packs, templates and bundles decide whether the product is
 * owned.
 */
interface ProductPurchaseDialogProps extends PurchaseOptions {
  productListingData: ProductListingData;
  usageType: string;
  /** For a product that isn't among those that the user has received, as a course. */
  isUnlocked?: boolean;
  /** Looks again whether it is unlocked, once it is bought. */
  onUnlock?(): Promise<void>;
  /**
   * May be called more than once: the effect for an already owned product runs again whenever this
   * function changes.
   */
  onClose(): void;
}

/** In milliseconds: what a user owns is usually loaded by then. */
const longestLoading = 3000;

/**
 * Turns true three seconds after the login is done and then stays true, even if the user logs out.
 * It keeps a list that neither loads nor fails from blocking the payment forever.
 */
function useIsLongAfterLogin(): boolean {
  const isLoggedIn = useAuthenticatedUser(({ loginState }) => loginState === 'done');
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    if (!isLoggedIn) return;
    const timer = setTimeout(() => setIsOver(true), longestLoading);
    // A logout or the closing of the dialog within the three seconds stops the timer, and a new
    // login starts it afresh.
    return () => clearTimeout(timer);
  }, [isLoggedIn]);
  return isOver;
}

/** Sends the user to the payment page at once, and waits until what was bought is there. */
export function ProductPurchaseDialog({
  productListingData,
  usageType,
  fastCheckout = false,
  isUnlocked,
  onUnlock,
  ...props
}: ProductPurchaseDialogProps) {
  const { name, productType } = productListingData;
  const kind = texts[productType] ?? assetPackTexts;
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const isReceived = useIsOwned(productListingData);
  // Uses ?? because a false from the caller must count: a locked course isn't owned, whatever the
  // received lists say.
  const isOwned = isUnlocked ?? isReceived;
  const isPaidFor = useAuthenticatedUser((state) => isProductPaidFor(state, productListingData));
  // Somebody who owns the product already must not be asked to pay. The checkout looks again.
  const isLoadingProfile = useAuthenticatedUser(
    (state) =>
      state.loginState === null ||
      (state.session !== null &&
        getOwnershipFields(productListingData).some((field) => !state[field] && !state.loadErrors[field])),
  );
  const isWaitOver = useIsLongAfterLogin();
  // The initial state is kept from the first render, so a login inside the dialog leaves it false.
  // That user sees which account the product goes to and presses Continue, instead of being sent
  // to the payment unasked.
  const [wasSignedIn] = useState(!!profile);
  const { openCheckout, reopenCheckout, isPaying, isResumed, purchase, blockedUrl } = useCheckout(
    productListingData,
    { usageType, isFast: fastCheckout, missingPriceMessage: kind.missingPrice },
  );
  // Credits never appear among the received products, so the purchase itself is the sign that they
  // have arrived.
  const hasNewCredits = productType === 'CREDITS_PACKAGE' && !!purchase;
  const isDone = isOwned || hasNewCredits;
  // A payment seen in the user's lists counts like one made in this dialog: someone who paid an
  // hour ago waits for the product and isn't asked to pay again.
  const isBought = purchase !== null || isPaidFor;

  // The promise settles when both the user's data and the unlocking have been looked up. The
  // stable identity matters for the effect below, which would otherwise refresh at each render.
  const refresh = useStableCallback(() => Promise.all([user.refresh(...purchaseFields), onUnlock?.()]));
  // Asks at once, since the interval makes its first call only after its delay.
  useEffect(() => {
    if (isBought) void refresh();
  }, [isBought, refresh]);
  // The service may need a moment until it also lists the product.
  useInterval(refresh, isBought && !isDone ? purchasePollingInterval : null);

  const canPay = !!profile || fastCheckout;
  // A list counts as settled when it is loaded or has failed. If receivedBundles does neither,
  // isLoadingProfile stays true and isWaitOver lets the payment through after three seconds. A
  // payment under way or a known purchase rules out another one.
  const isReady = canPay && (!isLoadingProfile || isWaitOver) && !isDone && !isPaying && !isBought;
  useOnce((wasSignedIn || fastCheckout) && isReady, openCheckout);
  const { onClose } = props;
  // Leaves out who has paid here. When their product arrives, they should see the success message
  // instead of a dialog that vanishes.
  const isAlreadyOwned = isOwned && !isPaying && !purchase;
  useEffect(() => {
    if (isAlreadyOwned) onClose();
  }, [isAlreadyOwned, onClose]);

  const close = () => {
    // The polling interval ends with the dialog. refreshPurchases uses timers of its own, so a
    // product that is paid for still turns up later.
    if (isBought && !isDone) void refreshPurchases(user, productListingData);
    // The payment may have come through since the last check.
    else if (isPaying) void refresh();
    (isDone ? (props.onCloseWhenPurchaseSuccessful ?? onClose) : onClose)();
  };

  // The order of the cases matters, because several can hold at once. The first match wins.
  const describe = (): [subtitle: string, body: ReactNode] => {
    if (!canPay)
      return [
        productType === 'COURSE' ? t('Log-in to purchase this course') : t('Log-in to purchase this item'),
        <CreateAccountOrLoginPrompt key="login" message={i18n._(kind.logIn)} />,
      ];
    // Has to come before the waiting case: a purchase stays set after the product has arrived, so
    // isBought is still true then.
    if (isDone)
      return [t('Your purchase has been processed!'), <Text key="done">{i18n._(kind.success)}</Text>];
    if (isPaying || isBought)
      return [
        t('Complete your payment on the web browser'),
        <div key="waiting">
          <BlockedPageLink url={blockedUrl} />
          {profile && <WaitingLine>{t('Waiting for the purchase confirmation...')}</WaitingLine>}
          <Text color="secondary">
            {profile
              ? i18n._(kind.waiting)
              : t(
                  "Once you're done, you will receive an email confirmation so that you can link the bundle to your account.",
                )}
          </Text>
        </div>,
      ];
    // Reached while the ownership lists are still loading, with no payment begun.
    if (!isReady) return [t('Loading your profile...'), <CircularProgress key="loading" />];
    // A missing profile gets this far just with fastCheckout, so there is no account to name and
    // the e-mail from the checkout is used.
    return [
      profile
        ? i18n._(kind.ready.id, { 0: name, 1: profile.email })
        : t('The bundle {0} will be sent to the email address provided in the checkout.', { 0: name }),
      <Text key="ready">{t('A new secure window will open to complete the purchase.')}</Text>,
    ];
  };
  const [subtitle, body] = describe();

  return (
    <Dialog
      open
      id="product-purchase-dialog"
      title={name}
      maxWidth="sm"
      // The click that brings the user back from the payment page may hit the backdrop.
      cannotBeDismissed={isPaying && productType !== 'BUNDLE'}
      onRequestClose={close}
      onApply={isDone ? close : isReady ? openCheckout : undefined}
      actions={[
        <FlatButton
          key="close"
          label={isDone || (fastCheckout && !profile) ? t('Close') : t('Cancel')}
          onClick={close}
        />,
        isReady && <RaisedButton key="continue" primary label={t('Continue')} onClick={openCheckout} />,
        isPaying && !isDone && !isBought && (
          <FlatButton key="reopen" label={t('Open the payment page again')} onClick={reopenCheckout} />
        ),
        isResumed && hasNewCredits && (
          <FlatButton key="more" label={t('Get more credits')} onClick={reopenCheckout} />
        ),
      ]}
    >
      <Text size="sub-title">{subtitle}</Text>
      {body}
    </Dialog>
  );
}
