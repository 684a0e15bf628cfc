import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/Dialog';
import { Text } from '@ui/Text';

/** Stands in for the dialog that publishes games. */
export const ShareDialogNotBuilt = ({ onClose }: { onClose: () => void }) => (
  <Dialog
    open
    title={t('Share')}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[
      <DialogPrimaryButton key="close" primary keyboardFocused label={t('Close')} onClick={onClose} />,
    ]}
  >
    <Text>{t("Games can't be exported yet.")}</Text>
  </Dialog>
);
