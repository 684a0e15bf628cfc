/*
 * Lists the purchases of a session for which an invoice can be had, and downloads these invoices
 * as PDF files. The list is loaded when the dialog opens; each row gets its texts from small
 * formatters that leave out what can't be shown instead of failing. The dialog keeps the id of the
 * invoice being prepared, which allows one download at a time. Gifts that wait for their
 * activation also get a link to share.
 */
import { getPurchaseClaimUrl } from '@editor/services/getPurchaseClaimUrl';
import type { Session } from '@editor/services/makeServiceClient';
import { type ProductType, type Purchase, shopApi } from '@editor/services/shop';
import { saveBlobAs } from '@foundation/files/blobs';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { DownloadIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { CircularProgress } from '@ui/status/CircularProgress';
import { LoadedContent } from '@ui/status/LoadedContent';
import { ShareLink } from '@ui/text/ShareLink';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

/**
 * The Record type demands a label for every known product type. A course and a chapter of it share
 * one. The labels are descriptors, translated only when they are looked up, so they follow the
 * current language.
 */
const productTypeLabels: Record<ProductType, MessageDescriptor> = {
  ASSET_PACK: msg('Asset pack'),
  GAME_TEMPLATE: msg('Game template'),
  CREDITS_PACKAGE: msg('Credits'),
  COURSE: msg('Course'),
  COURSE_CHAPTER: msg('Course'),
  BUNDLE: msg('Bundle'),
};

/** Empty for a type that is newer than the editor. */
const getProductTypeLabel = (type: ProductType): string =>
  Object.hasOwn(productTypeLabels, type) ? i18n._(productTypeLabels[type]) : '';

/** Returns null for a date or a currency that the browser doesn't know: the rest of the purchase can still be shown. */
function formatIfKnown(format: () => string): string | null {
  // The formatting is passed in as a function so that it runs inside this try; a value computed by
  // the caller would throw before getting here.
  try {
    return format();
  } catch (error) {
    console.warn('A part of a purchase cannot be shown:', error);
    return null;
  }
}

/**
 * Joins the date and the price, or gives just one of them, or an empty text if neither can be
 * shown. The total is in hundredths: 1999 with 'EUR' becomes €19.99 in English.
 */
export function formatPurchaseDetails({
  createdAt,
  paymentDetails,
}: Pick<Purchase, 'createdAt' | 'paymentDetails'>): string {
  // Missing payment details and a missing total both end up as null, which means no price. A total
  // of 0 is not null and is shown as a price.
  const { total = null, currency } = paymentDetails ?? {};
  const date = formatIfKnown(() => i18n.date(createdAt));
  const price =
    total === null
      ? null
      : formatIfKnown(() => i18n.number(total / 100, { style: 'currency', currency: currency || 'USD' }));
  // The filter drops the parts that are null, so no separator is left hanging.
  return [date, price].filter(Boolean).join(' · ');
}

/**
 * Gives null for a purchase that is no gift, and also for an activated gift whose date can't be
 * formatted; the row then has no status line.
 */
function getGiftStatus({ isGift, claimedAt }: Purchase): string | null {
  if (!isGift) return null;
  if (!claimedAt) return t('Gift - not activated yet');
  const date = formatIfKnown(() => i18n.date(claimedAt));
  return date && t('Gift - activated on {date}', { date });
}

interface PurchasesDialogProps {
  session: Session;
  onClose(): void;
}

/** What the user has bought, with the invoices, and the links to gifts that nobody has activated yet. */
export function PurchasesDialog({ session, onClose }: PurchasesDialogProps) {
  // The id of the invoice being prepared, or null. It marks one row as downloading and disables
  // the buttons of all rows.
  const [downloadedId, setDownloadedId] = useState<string | null>(null);

  // The session is a dependency, so a change of session loads the list again.
  const {
    value: purchases,
    error,
    retry,
  } = useLoaded(
    () => shopApi('GET /purchase', { query: { role: 'receiver', invoiceable: true }, session }),
    [session],
  );

  // The service generates the invoice on request, and the answer is saved under a name that
  // contains the purchase id, such as Varnoth-invoice-purchase-1.pdf.
  const downloadInvoice = async (id: string) => {
    setDownloadedId(id);
    try {
      const invoice = await shopApi('POST /purchase/:id/action/generate-invoice', {
        path: { id },
        session,
        body: {},
      });
      await saveBlobAs(invoice, `Varnoth-invoice-${id}.pdf`);
    } catch (rawError) {
      showErrorBox({
        message: t('The invoice could not be downloaded. Please try again later, or contact the support.'),
        rawError,
        errorId: 'invoice-generation-error',
      });
    } finally {
      // Has to happen after a failure too, or all download buttons would stay disabled until the
      // dialog is opened again.
      setDownloadedId(null);
    }
  };
  return (
    <Dialog
      open
      id="purchases-dialog"
      title={t('Purchases')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
    >
      <LoadedContent
        value={purchases}
        error={error}
        errorText={t('Unable to load your payments. Verify your internet connection or try again later.')}
        onRetry={retry}
      >
        {(purchases) => (
          <ColumnStack noMargin>
            {purchases.length === 0 && <Text color="secondary">{t('No purchases.')}</Text>}
            {purchases.map((purchase) => (
              <InvoiceRow
                key={purchase.id}
                purchase={purchase}
                isDownloading={downloadedId === purchase.id}
                disabled={downloadedId !== null}
                onDownload={() => void downloadInvoice(purchase.id)}
              />
            ))}
            <Text size="body-small" color="secondary">
              {t(
                'Payments made in the mobile app are billed by the App Store or Google Play, which provide their receipts.',
              )}
            </Text>
          </ColumnStack>
        )}
      </LoadedContent>
    </Dialog>
  );
}

/**
 * During a download, disabled is true for each row, but isDownloading only for the row whose
 * invoice is being prepared.
 */
interface InvoiceRowProps {
  purchase: Purchase;
  isDownloading: boolean;
  disabled: boolean;
  onDownload(): void;
}

function InvoiceRow({ purchase, isDownloading, disabled, onDownload }: InvoiceRowProps) {
  const giftStatus = getGiftStatus(purchase);
  // The same condition under which the status says that the gift isn't activated yet. Only then is
  // a link to activate it of use.
  const isWaitingGift = purchase.isGift && !purchase.claimedAt;
  // There may be no link even for a waiting gift; the row then says so instead of leaving the user
  // to search for it.
  const claimUrl = isWaitingGift ? getPurchaseClaimUrl(purchase) : null;
  return (
    <div>
      <ResponsiveRowStack noMargin alignItems="center" justifyContent="space-between">
        <div style={{ minWidth: 0 }}>
          <Text noMargin>{purchase.productName || getProductTypeLabel(purchase.productType)}</Text>
          <Text noMargin displayAsBlockContainer size="body-small" color="secondary">
            {formatPurchaseDetails(purchase)}
          </Text>
          {giftStatus && (
            <Text noMargin displayAsBlockContainer size="body-small" color="secondary">
              {giftStatus}
            </Text>
          )}
        </div>
        <FlatButton
          label={t('Download invoice')}
          leftIcon={isDownloading ? <CircularProgress size={16} /> : <DownloadIcon fontSize="small" />}
          disabled={disabled}
          onClick={onDownload}
        />
      </ResponsiveRowStack>
      {claimUrl && <ShareLink url={claimUrl} />}
      {isWaitingGift && !claimUrl && (
        <Text noMargin displayAsBlockContainer size="body-small" color="secondary">
          {t("The link to activate this gift isn't available here.")}
        </Text>
      )}
    </div>
  );
}
