/*
 * Shows a small dialog with a title, a message and one button. It is open as long as it is
 * mounted, so the parent has to remove it.
 */
import { i18n, type MessageDescriptor, t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Text } from '@ui/text/Text';

interface NotBuiltDialogProps {
  title: MessageDescriptor;
  message: MessageDescriptor;
  /**
   * Called by the button and by the dialog's own request to close.
   */
  onClose: () => void;
}

/** A placeholder for a dialog that isn't built yet. */
export const NotBuiltDialog = ({ title, message, onClose }: NotBuiltDialogProps) => (
  <Dialog
    open
    title={i18n._(title)}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[
      <DialogPrimaryButton key="close" primary keyboardFocused label={t('Close')} onClick={onClose} />,
    ]}
  >
    <Text>{i18n._(message)}</Text>
  </Dialog>
);
