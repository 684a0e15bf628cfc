/*
 * Draws the shell around an account form: heading, buttons for cancelling, submitting and help,
 * and the fields that come in as children. The caller owns the form and its state, and says
 * through `isBusy` and `canSubmit` what to block. Only the product that the user is claiming is
 * read from the context, and it changes the title and the picture above it.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { PersonIcon } from '@ui/icons/icons';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { ProductThumbnail } from '../ProductThumbnail';

interface AccountDialogFrameProps {
  id: string;
  title: string;
  /** Replaces the title while a purchase waits for the user to be signed in. */
  claimTitle: string;
  buttonId: string;
  buttonLabel: string;
  /**
   * Keeps the dialog from being dismissed and marks the submit button as loading.
   */
  isBusy: boolean;
  /**
   * Enables the button only. The dialog's `onApply` is given `onSubmit` without this check.
   */
  canSubmit: boolean;
  onSubmit(): void;
  onClose(): void;
  children: ReactNode;
}

/** What the dialogs for logging in and for creating an account have in common. */
export function AccountDialogFrame(props: AccountDialogFrameProps) {
  const { isBusy, onSubmit, onClose } = props;
  // Undefined while no product is claimed, which brings the person icon. A bundle shows its
  // thumbnail, and a product of another type shows neither picture.
  const product = useAuthenticatedUser(
    ({ claimedProductOptions }) => claimedProductOptions?.productListingData,
  );
  // Serves as the heading and as the dialog's accessible name.
  const title = product ? props.claimTitle : props.title;
  return (
    <Dialog
      open
      id={props.id}
      aria-label={title}
      maxWidth="md"
      flexColumnBody
      cannotBeDismissed={isBusy}
      onRequestClose={onClose}
      onApply={onSubmit}
      actions={[
        // Cancelling ends a login that waits for the page of another service, too.
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <InlineLoader key="submit" isLoading={isBusy}>
          <DialogPrimaryButton
            primary
            id={props.buttonId}
            label={props.buttonLabel}
            disabled={!props.canSubmit}
            onClick={onSubmit}
          />
        </InlineLoader>,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/interface/profile" />]}
    >
      <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center' }}>
        {product?.productType === 'BUNDLE' && <ProductThumbnail product={product} />}
        {!product && <PersonIcon style={{ fontSize: 48 }} />}
        <Text size="section-title" align="center">
          {title}
        </Text>
        <div style={{ width: '95%', marginTop: 10 }}>{props.children}</div>
      </div>
    </Dialog>
  );
}
