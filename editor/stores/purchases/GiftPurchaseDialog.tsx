import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getPurchaseClaimUrl } from '@editor/services/getPurchaseClaimUrl';
import type { ProductListingData } from '@editor/services/shop';
import { useCopied } from '@foundation/hooks/useCopied';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { CheckIcon, CopyIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Text } from '@ui/text/Text';
import { Gift } from 'lucide-react';
import { BlockedPageLink, WaitingLine } from './ProductPurchaseDialog';
import { useCheckout, useOnce } from './useCheckout';

const GiftIcon = outlineIcon(Gift);

export const GiftButton = ({ onClick }: { onClick(): void }) => (
  <FlatButton id="buy-as-gift" color="success" leftIcon={<GiftIcon />} label={t('Gift')} onClick={onClick} />
);

function CopyGiftLinkButton({ giftClaimUrl }: { giftClaimUrl: string }) {
  const { isCopied, copy } = useCopied();
  return (
    <RaisedButton
      primary
      icon={isCopied ? <CheckIcon fontSize="small" /> : <CopyIcon fontSize="small" />}
      label={isCopied ? t('Copied to clipboard!') : t('Copy gift link')}
      onClick={() => copy(giftClaimUrl)}
    />
  );
}

interface GiftPurchaseDialogProps {
  productListingData: ProductListingData;
  usageType: string;
  onClose(): void;
}

/** Buys a product for somebody else, and gives the link with which that person activates it. */
export function GiftPurchaseDialog({ productListingData, usageType, onClose }: GiftPurchaseDialogProps) {
  const email = useAuthenticatedUser(({ profile }) => profile?.email);
  const { openCheckout, reopenCheckout, isPaying, isResumed, purchase, blockedUrl } = useCheckout(
    productListingData,
    {
      usageType,
      isGift: true,
      missingPriceMessage: msg('Unable to find the price for this product. Please try again later.'),
    },
  );
  useOnce(true, openCheckout);
  const productName = productListingData.name;
  const giftClaimUrl = purchase && getPurchaseClaimUrl(purchase);
  const hasStarted = isPaying || purchase !== null;

  const renderContent = () => {
    if (purchase)
      return (
        <>
          <Text size="sub-title">{t('Your gift is ready!')}</Text>
          <Text>
            {t(
              'Send this link to the person you want to offer {productName} to. They will be able to activate it on their Varnoth account. You also received it by email, and can find it again in your purchases, in your profile.',
              { productName },
            )}
          </Text>
          {giftClaimUrl && <CopyGiftLinkButton giftClaimUrl={giftClaimUrl} />}
        </>
      );
    if (!isPaying)
      return (
        <>
          <Text size="sub-title">{t('Offer {productName} to someone', { productName })}</Text>
          <Text>{t('A new secure window will open to complete the purchase.')}</Text>
        </>
      );
    return (
      <>
        <Text size="sub-title">{t('Complete your payment on the web browser')}</Text>
        <BlockedPageLink url={blockedUrl} />
        {email && <WaitingLine>{t('Waiting for the purchase confirmation...')}</WaitingLine>}
        <Text color="secondary">
          {email
            ? t(
                "Once you're done, you will receive the link to send to the person you want to offer {productName} to at {email}.",
                { productName, email },
              )
            : t(
                "Once you're done, you will receive the link to send to the person you want to offer {productName} to at the email you entered during the payment.",
                { productName },
              )}
        </Text>
      </>
    );
  };

  return (
    <Dialog
      open
      id="gift-purchase-dialog"
      title={t('Buy as a gift')}
      maxWidth="sm"
      fullscreen="never-even-on-mobile"
      onRequestClose={onClose}
      onApply={hasStarted ? onClose : openCheckout}
      actions={[
        <FlatButton key="close" label={hasStarted ? t('Close') : t('Cancel')} onClick={onClose} />,
        !hasStarted && <RaisedButton key="continue" primary label={t('Continue')} onClick={openCheckout} />,
        isPaying && (
          <FlatButton key="reopen" label={t('Open the payment page again')} onClick={reopenCheckout} />
        ),
        isResumed && purchase && (
          <FlatButton key="another" label={t('Buy as a gift')} onClick={reopenCheckout} />
        ),
      ]}
    >
      {renderContent()}
    </Dialog>
  );
}
