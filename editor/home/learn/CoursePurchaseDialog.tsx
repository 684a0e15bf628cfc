import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
  useAuthenticatedUser,
} from '@editor/account/AuthenticatedUserContext';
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
import { useContext, useEffect, useRef, useState } from 'react';
import { useCourses } from './Courses';
import { findCoursePrice } from './courseTexts';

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
  const courses = useCourses();
  const profile = useAuthenticatedUser((state) => state.profile);
  const isListed = ({ coursePurchases }: AuthenticatedUserState) =>
    coursePurchases?.some(({ productId }) => productId === listing.id) ?? false;
  const isBought = useAuthenticatedUser(isListed);
  const { showAlert } = useAlertDialogs();
  const [isPaying, setIsPaying] = useState(false);
  const isOpening = useRef(false);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  const isDone = !course.isLocked;
  const isWaiting = !isDone && (isPaying || isBought);
  useInterval(
    // The service may need a moment until it also unlocks what was bought.
    () => (isBought ? courses.unlock() : user.refresh('coursePurchases')),
    isWaiting ? pollingIntervalMs : null,
  );

  const openCheckout = async () => {
    if (!profile || isDone || isWaiting || isOpening.current) return;
    const price = findCoursePrice(listing);
    if (!price) {
      void showAlert({
        title: msg('An error happened'),
        message: msg('Unable to find the price for this course. Please try again later.'),
      });
      return;
    }
    isOpening.current = true;
    // The user may have paid after an earlier dialog was closed.
    await user.refresh('coursePurchases');
    isOpening.current = false;
    const state = user.store.getState();
    if (!isShown.current || state.profile?.id !== profile.id || isListed(state)) return;
    if (state.loadErrors.coursePurchases) {
      void showAlert({
        title: msg('An error happened'),
        message: msg('Unable to get the checkout URL. Please try again later.'),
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
    if (isWaiting)
      return (
        <>
          {!isBought && <Text>{t('Complete your payment on the web browser')}</Text>}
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
      cannotBeDismissed
      onRequestClose={onClose}
      onApply={isDone ? onClose : openCheckout}
      actions={[
        <FlatButton key="close" label={isDone ? t('Close') : t('Cancel')} onClick={onClose} />,
        profile && !isDone && !isWaiting && (
          <RaisedButton key="continue" primary label={t('Continue')} onClick={openCheckout} />
        ),
      ]}
    >
      {renderContent()}
    </Dialog>
  );
}
