import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CreateAccountOrLoginPrompt } from '@editor/account/CreateAccountOrLoginPrompt';
import type { Course } from '@editor/services/learning';
import { getCheckoutUrl, type ProductListingData } from '@editor/services/shop';
import { useInterval } from '@foundation/hooks/useInterval';
import { i18n, msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { useContext, useState } from 'react';
import { findPrice } from './courseTexts';

const pollingIntervalMs = 3900;

interface CoursePurchaseDialogProps {
  course: Course;
  listing: ProductListingData;
  onClose: () => void;
}

/**
 * Waits while the user pays in the browser. The payment page only opens after a click here: the dialog can be shown anew
 * while a payment is under way, which must not ask for another one.
 */
export function CoursePurchaseDialog({ course, listing, onClose }: CoursePurchaseDialogProps) {
  const user = useContext(AuthenticatedUserContext);
  const profile = useAuthenticatedUser((state) => state.profile);
  const isBought = useAuthenticatedUser(
    ({ coursePurchases }) => coursePurchases?.some(({ productId }) => productId === listing.id) ?? false,
  );
  const { showAlert } = useAlertDialogs();
  const [isPaying, setIsPaying] = useState(false);
  const isDone = isBought || !course.isLocked;
  useInterval(() => user.refresh('coursePurchases'), isPaying && !isDone ? pollingIntervalMs : null);

  const openCheckout = () => {
    if (!profile || isDone || isPaying) return;
    const price = findPrice(listing);
    if (!price) {
      void showAlert({
        title: msg('An error happened'),
        message: msg('Unable to find the price for this course. Please try again later.'),
      });
      return;
    }
    const buyer = { userId: profile.id, email: profile.email, language: i18n.locale };
    EditorWindow.openExternalURL(getCheckoutUrl(listing, price.name, buyer));
    setIsPaying(true);
  };

  const renderContent = () => {
    if (!profile)
      return (
        <CreateAccountOrLoginPrompt
          message={t(
            'Courses will be linked to your user account and available indefinitely. Log in or sign up to purchase this course or restore a previous purchase.',
          )}
        />
      );
    if (isDone)
      return (
        <>
          <Text>{t('Your purchase has been processed!')}</Text>
          <Text>{t('You can now go back to the course.')}</Text>
        </>
      );
    if (isPaying)
      return (
        <>
          <Text>{t('Complete your payment on the web browser')}</Text>
          <span style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
            <CircularProgress size={20} />
            <Text noMargin>{t('Waiting for the purchase confirmation...')}</Text>
          </span>
        </>
      );
    return (
      <>
        <Text>
          {t('The course {0} will be linked to your account {1}.', { 0: listing.name, 1: profile.email })}
        </Text>
        <Text color="secondary">{t('A new secure window will open to complete the purchase.')}</Text>
      </>
    );
  };

  return (
    <Dialog
      open
      id="course-purchase-dialog"
      title={listing.name}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={isDone ? onClose : openCheckout}
      actions={[
        <FlatButton key="close" label={isDone ? t('Close') : t('Cancel')} onClick={onClose} />,
        profile && !isDone && !isPaying && (
          <RaisedButton key="continue" primary label={t('Continue')} onClick={openCheckout} />
        ),
      ]}
    >
      {renderContent()}
    </Dialog>
  );
}
